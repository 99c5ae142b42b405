/*
 * Draws the card for one kind of row: how many there are, a button to add one, and the list with
 * edit and delete buttons. A single state says which sheet is wanted and for which row; the
 * buttons set it, and `SheetHolder` is given it to draw the question or the form. Reading and
 * deleting go through hooks bound to the same kind and employee, while the form sheet does its own
 * saving. A change of texts or fields for a kind therefore belongs in its description, not here.
 */
import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { EmptyState } from '@/design/feedback/EmptyState';
import { IconButton } from '@/design/feedback/IconButton';
import { showToast } from '@/design/feedback/toastStore';
import { Card } from '@/design/layout/Card';
import { QueryView } from '@/design/lists/QueryView';
import { MdiIcon } from '@/design/MdiIcon';
import { ConfirmSheet } from '@/design/sheets/ConfirmSheet';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { isDenied } from '../api';
import { useDeleteSubRecord, useSubRecordRows } from '../queries';
import type { SubRecord } from '../records';
import { factsOf, labelOf, rowIdOf, type SubRecordKind } from './kinds';
import { SubRecordFormSheet } from './SubRecordFormSheet';

const TEXTS = {
  count: (count: number) => `${toPersianDigits(count)} مورد`,
  add: 'افزودن',
  addOne: (singular: string) => `افزودن ${singular}`,
  failed: (title: string) => `دریافت ${title} انجام نشد.`,
  none: (singular: string) => `${singular} ثبت نشده`,
  edit: (singular: string) => `ویرایش ${singular}`,
  delete: (singular: string) => `حذف ${singular}`,
  question: (label: string) => `«${label}» حذف شود؟`,
  confirm: 'حذف',
  deleted: (singular: string) => `${singular} حذف شد.`,
} as const;

const SKELETONS = [56, 56] as const;

/**
 * Only edit and delete carry a row, so the type lets `row` be read once `name` has ruled out
 * adding.
 */
type OpenSheet = { name: 'add' } | { name: 'edit' | 'delete'; row: SubRecord };
type SubRecordSectionProps = { kind: SubRecordKind; employeeId: string };

/** What is kept of one kind about an employee, with the ways to change it. */
export function SubRecordSection({ kind, employeeId }: SubRecordSectionProps) {
  const { endpoint, title, singular } = kind;
  const { space } = useTheme();
  const query = useSubRecordRows(kind, employeeId);
  const deletion = useDeleteSubRecord(kind, employeeId);
  // Holds the row object itself, as it was when its button was pressed. A list fetched again
  // meanwhile doesn't change what an open sheet was given.
  const [sheet, show] = useState<OpenSheet | null>(null);
  const close = () => show(null);

  // A failed deletion rejects out of here to `ConfirmSheet`, which called it. The toast and
  // `close` are then skipped, so nobody is told of a deletion that did not happen.
  async function remove(row: SubRecord) {
    await deletion.mutateAsync({ employeeId, id: rowIdOf(kind, row), seen: row });
    showToast(TEXTS.deleted(singular));
    close();
  }

  // The subtitle is left out until there is data; an empty list is truthy and is counted as zero.
  // The form closes by identity: each press makes a new object, so if a slow save is left and a
  // second add sheet opened, the late `onClose` compares two different objects and leaves the
  // second open. A plain `close` there would shut it.
  return (
    <Card
      testID={`card-subrecord-${endpoint}`}
      title={title}
      subtitle={query.data && TEXTS.count(query.data.length)}
      actions={
        <AddButton
          testID={`btn-${endpoint}-add`}
          label={TEXTS.addOne(singular)}
          onPress={() => show({ name: 'add' })}
        />
      }
    >
      <QueryView
        query={query}
        failed={TEXTS.failed(title)}
        tellsReason={false}
        hidesOldData={isDenied(query.error)}
        skeletons={SKELETONS}
      >
        {(rows) =>
          rows.length === 0 ? (
            <EmptyState testID={`empty-subrecord-${endpoint}`} title={TEXTS.none(singular)} />
          ) : (
            <View style={{ gap: space[2] }}>
              {rows.map((row) => (
                <SubRecordRow key={rowIdOf(kind, row)} kind={kind} row={row} show={show} />
              ))}
            </View>
          )
        }
      </QueryView>
      <SheetHolder sheet={sheet}>
        {(open) =>
          open.name === 'delete' ? (
            <ConfirmSheet
              testID={`sheet-${endpoint}-delete`}
              title={TEXTS.delete(singular)}
              message={TEXTS.question(labelOf(kind, open.row))}
              confirmLabel={TEXTS.confirm}
              onConfirm={() => remove(open.row)}
              onClose={close}
            />
          ) : (
            <SubRecordFormSheet
              kind={kind}
              employeeId={employeeId}
              row={open.name === 'edit' ? open.row : null}
              // It can be left while it is being saved, and another one opened.
              onClose={() => show((shown) => (shown === open ? null : shown))}
            />
          )
        }
      </SheetHolder>
    </Card>
  );
}

type AddButtonProps = { testID: string; label: string; onPress: () => void };

/**
 * `label` is taken out because it is only for screen readers, where it names the kind; the visible
 * text is the same short word on each card. What remains, `testID` and `onPress`, goes to
 * `Pressable` unchanged.
 */
function AddButton({ label, ...pressable }: AddButtonProps) {
  const { color, space } = useTheme();
  return (
    <Pressable
      {...pressable}
      accessibilityRole="button"
      accessibilityLabel={label}
      hitSlop={12}
      style={[styles.row, { gap: space[1] }]}
    >
      <MdiIcon name="plus" size={18} color={color.accentDefault} />
      <AppText variant="label" tone="accent">
        {TEXTS.add}
      </AppText>
    </Pressable>
  );
}

type SubRecordRowProps = { kind: SubRecordKind; row: SubRecord; show: (sheet: OpenSheet) => void };

/**
 * Hands the whole row to `show`, so a sheet can open without fetching it. The label of a fact
 * serves as its React key, which requires the field labels within a kind to differ.
 */
function SubRecordRow({ kind, row, show }: SubRecordRowProps) {
  const { endpoint, singular } = kind;
  const { color, radius, space } = useTheme();
  const id = rowIdOf(kind, row);
  return (
    <View
      testID={`row-${endpoint}-${id}`}
      style={[
        styles.row,
        styles.box,
        { gap: space[2], padding: space[3], borderRadius: radius.md, borderColor: color.borderSubtle },
      ]}
    >
      <View style={styles.texts}>
        <AppText variant="label">{labelOf(kind, row)}</AppText>
        {factsOf(kind, row).map(([label, value]) => (
          <AppText key={label} variant="caption" tone="muted">
            {`${label}: ${value}`}
          </AppText>
        ))}
      </View>
      <IconButton
        testID={`btn-${endpoint}-edit-${id}`}
        icon="pencil-outline"
        label={TEXTS.edit(singular)}
        onPress={() => show({ name: 'edit', row })}
      />
      <IconButton
        testID={`btn-${endpoint}-delete-${id}`}
        icon="trash-can-outline"
        danger
        label={TEXTS.delete(singular)}
        onPress={() => show({ name: 'delete', row })}
      />
    </View>
  );
}

/**
 * `flex: 1` gives the texts the width that the two buttons leave, and `minWidth: 0` lets that
 * column be narrower than its content, so a long name doesn't push the buttons out.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  box: { borderWidth: 1 },
  texts: { flex: 1, minWidth: 0 },
});

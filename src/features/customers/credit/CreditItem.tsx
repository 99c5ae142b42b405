/*
 * Draws one credit line with its type, status, amount, period and receipt, and offers the actions
 * on it. It writes nothing itself: a press is reported to the parent, which opens the sheet.
 * Deleting and ending need two consents, the user's permission and the state of the line, while
 * editing needs the permission alone. The small figure and button components below serve this item
 * only.
 */
import { Pressable, StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { formatJalaliDate } from '@/design/format/dates';
import { Money } from '@/design/format/Money';
import { Badge } from '@/design/layout/Badge';
import { MdiIcon } from '@/design/MdiIcon';
import { toneColors, useTheme } from '@/design/theme';
import { STATUS_VIEWS } from './customers';
import { RIAL } from './FigureTiles';
import type { CreditLine } from './records';
import { type CreditPermissions, creditRowActions, dayOf, lineAmountDigits } from './rules';

/**
 * `receipt` ends in a space because the number is joined straight to it.
 */
const TEXTS = {
  credit: 'اعتبار',
  amount: 'مقدار اعتبار',
  period: 'بازه تاریخ',
  from: 'تاریخ شروع',
  to: 'تاریخ پایان',
  receipt: 'رسید تضمین: ',
  delete: 'حذف',
  end: 'پایان اعتبار',
  endWithCheque: 'پایان اعتبار و عودت چک',
  edit: 'ویرایش',
} as const;

type CreditItemProps = {
  line: CreditLine;
  /**
   * What the user may do. What the line allows comes from `creditRowActions`, and the buttons
   * combine the two.
   */
  permissions: CreditPermissions;
  onEdit: () => void;
  /**
   * Only asks for a confirmation; nothing is deleted or ended by the press itself.
   */
  onConfirm: (kind: 'delete' | 'end') => void;
};

/**
 * A type description of blanks falls back to the general word for credit, and a description of
 * blanks is not drawn at all, so no empty line is left.
 */
export function CreditItem({ line, permissions, onEdit, onConfirm }: CreditItemProps) {
  const { color, radius, space } = useTheme();
  // `receiptNo` is tested against null and '' below, not for truthiness, so a number 0 would still
  // be shown.
  const { creditId, receiptNo } = line;
  // `hasReceipt` does not hide a button here; it changes the label of ending, to say that the
  // cheque goes back as well.
  const { hasReceipt, canDelete, canEnd } = creditRowActions(line);
  // The amount comes as text. An empty one must become null, since `Number('')` is 0 and a missing
  // amount would read as zero; '0' is truthy and is shown as 0.
  const digits = lineAmountDigits(line);
  // Taken from the flag of the line alone; the dates play no part here.
  const status = STATUS_VIEWS[line.isActive ? 'active' : 'inactive'];
  return (
    <View
      testID={`credit-row-${creditId}`}
      style={[
        styles.item,
        { gap: space[2], padding: space[3], borderRadius: radius.lg, borderColor: color.borderSubtle },
      ]}
    >
      <View style={[styles.row, { gap: space[2] }]}>
        <MdiIcon name="credit-card-outline" size={20} color={color.accentDefault} />
        <AppText variant="label" numberOfLines={2} style={styles.fill}>
          {line.creditTypeDesc?.trim() || TEXTS.credit}
        </AppText>
        <Badge label={status.label} tone={status.tone} />
      </View>
      <View>
        <AppText variant="caption" tone="muted">
          {TEXTS.amount}
        </AppText>
        <Money amount={digits ? Number(digits) : null} unit={RIAL} variant="heading4" />
      </View>
      {!!line.creditDesc?.trim() && (
        <AppText variant="caption" tone="muted">
          {line.creditDesc}
        </AppText>
      )}
      <View style={{ gap: space[1] }}>
        <AppText variant="caption" tone="muted">
          {TEXTS.period}
        </AppText>
        <View style={[styles.row, { gap: space[3] }]}>
          <Figure title={TEXTS.from} value={formatJalaliDate(dayOf(line.fromDate))} />
          <Figure title={TEXTS.to} value={formatJalaliDate(dayOf(line.toDate))} />
        </View>
      </View>
      {receiptNo != null && receiptNo !== '' && (
        <AppText variant="caption">{TEXTS.receipt + toPersianDigits(receiptNo)}</AppText>
      )}
      <View style={[styles.actions, { gap: space[2] }]}>
        {permissions.canDelete && canDelete && (
          <SmallAction
            testID={`btn-credit-delete-${creditId}`}
            label={TEXTS.delete}
            isDanger
            onPress={() => onConfirm('delete')}
          />
        )}
        {permissions.canEnd && canEnd && (
          <SmallAction
            testID={`btn-credit-end-${creditId}`}
            label={hasReceipt ? TEXTS.endWithCheque : TEXTS.end}
            onPress={() => onConfirm('end')}
          />
        )}
        {permissions.canEdit && (
          <SmallAction testID={`btn-credit-edit-${creditId}`} label={TEXTS.edit} onPress={onEdit} />
        )}
      </View>
    </View>
  );
}

/**
 * A caption over its value. Two of them share the row in equal halves through `fill`.
 */
function Figure({ title, value }: { title: string; value: string }) {
  return (
    <View style={styles.fill}>
      <AppText variant="caption" tone="muted">
        {title}
      </AppText>
      <AppText variant="label">{value}</AppText>
    </View>
  );
}

type SmallActionProps = { label: string; isDanger?: boolean; onPress: () => void; testID: string };

/**
 * A pill button that is red for a dangerous action and accented otherwise. Its background takes
 * the tone only while pressed.
 */
function SmallAction({ label, isDanger = false, onPress, testID }: SmallActionProps) {
  const theme = useTheme();
  // One tone supplies text, border and pressed background, so the three always match.
  const { fg, bg, border } = toneColors(theme, isDanger ? 'danger' : 'accent');
  return (
    <Pressable
      testID={testID}
      accessibilityRole="button"
      onPress={onPress}
      style={({ pressed }) => [
        styles.action,
        {
          minHeight: theme.controlHeight.md,
          paddingHorizontal: theme.space[3],
          borderRadius: theme.radius.full,
          borderColor: border,
          backgroundColor: pressed ? bg : theme.color.bgSurface,
        },
      ]}
    >
      <AppText variant="label" style={{ color: fg }}>
        {label}
      </AppText>
    </Pressable>
  );
}

/**
 * `minWidth: 0` lets a long text shrink inside its row, where it would otherwise push its
 * neighbours out. `actions` wraps, so three buttons can go on to a second line on a narrow screen.
 */
const styles = StyleSheet.create({
  item: { borderWidth: 1 },
  row: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1, minWidth: 0 },
  actions: { flexDirection: 'row', flexWrap: 'wrap' },
  action: { justifyContent: 'center', borderWidth: 1 },
});

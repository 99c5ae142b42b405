/*
 * Shows bank branches grouped under their banks in one flat list, with sheets to add, edit and
 * delete a branch. useBranchRows joins two queries, and rowsOf turns their data into a heading row
 * for each bank that has branches, followed by its branch rows. BankBranches draws both kinds of
 * row and keeps the open sheet in its state; the rows change nothing themselves but call back to
 * set that sheet. After a successful save or deletion the sheet is closed through the shared close
 * function.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { type Bank, useBanks } from '@/core/lookups/banks';
import { useRouteParams } from '@/core/routeParams';
import { toPersianDigits } from '@/core/text/digits';
import { together } from '@/core/together';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { EmptyState } from '@/design/feedback/EmptyState';
import { sayDone } from '@/design/feedback/sayDone';
import { MISSING } from '@/design/format/money';
import { Screen } from '@/design/layout/Screen';
import { FlashList } from '@/design/lists/FlashList';
import { PullToRefresh } from '@/design/lists/PullToRefresh';
import { QueryView } from '@/design/lists/QueryView';
import { ConfirmSheet } from '@/design/sheets/ConfirmSheet';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { MenuScreen } from '@/frame/navigation/MenuScreen';
import { menuBackOf } from '@/frame/navigation/menuRoutes';
import { BranchFormSheet } from './BranchFormSheet';
import { DefinitionCard } from './DefinitionCard';
import { useAllBranches, useDeleteBranch } from './queries';
import type { BankBranch } from './records';

const TEXTS = {
  title: 'تعریف شعب بانک',
  add: 'تعریف شعبه',
  addTo: 'افزودن شعبه',
  // The parameter hides the outer property of the same name; it is the number of branches under
  // one bank, not the total.
  count: (count: number) => `${toPersianDigits(count)} شعبه`,
  code: (code: string) => `کد شعبه: ${code}`,
  failed: 'دریافت شعب بانک انجام نشد.',
  empty: 'هنوز شعبه‌ای تعریف نشده است.',
  emptyHint: 'با «تعریف شعبه» اولین شعبهٔ بانک را ثبت کنید.',
  deleteTitle: 'حذف شعبه',
  deleteQuestion: (name: string) => `شعبهٔ «${name}» حذف شود؟`,
  remove: 'حذف',
  deleteFailed: 'حذف انجام نشد؛ دوباره تلاش کنید.',
  deleted: 'شعبه حذف شد.',
} as const;

/**
 * Goes to both MenuScreen and Screen, which keeps the two identifiers equal.
 */
const SCREEN = 'screen-bank-branches';

/**
 * The form has three uses: with neither field it adds a branch to a bank still to be chosen, with
 * bankNameId it adds one to that bank, and with branch it edits. No caller here sets both fields.
 */
type OpenSheet =
  { name: 'form'; branch?: BankBranch; bankNameId?: string } | { name: 'delete'; branch: BankBranch };

/**
 * There is no tag field: the list tells the two kinds apart by the presence of the bank key. A
 * branch row must therefore never be given a property called bank, not even an undefined one,
 * since the in operator would still find it.
 */
type Row = { key: string; bank: Bank; count: number } | { key: string; branch: BankBranch };

/** A bank without branches has no place in the list. */
const rowsOf = (banks: readonly Bank[], branches: readonly BankBranch[]): Row[] =>
  banks.flatMap((bank) => {
    // Banks keep the order they arrive in, and so do the branches within each. A branch whose
    // bankNameId matches none of the banks gets no row at all.
    const own = branches.filter(({ bankNameId }) => bankNameId === bank.bankNameId);
    // With no branches anywhere the result is an empty array even though banks exist, and that is
    // what brings up the empty state. A bank left out here also has no add button of its own, so
    // its first branch has to come through the button at the top.
    if (!own.length) return [];
    // Bank A with two branches and bank B with none give three rows: the heading of A with count
    // 2, then its two branches. The prefix on the heading's key keeps it apart from a branch whose
    // id equals the bank's id.
    return [
      { key: `bank-${bank.bankNameId}`, bank, count: own.length },
      ...own.map((branch) => ({ key: branch.bankBranchId, branch })),
    ];
  });

/** The rows need the banks and the branches. */
function useBranchRows() {
  const banks = useBanks();
  const branches = useAllBranches();
  // The data stays undefined until both lists are there. Empty arrays are truthy, so two loaded
  // but empty lists still reach rowsOf and give an empty list rather than missing data.
  return together([banks, branches], banks.data && branches.data && rowsOf(banks.data, branches.data));
}

/** The bank branches that the business works with, under their banks. */
export function BankBranchesScreen() {
  const { from } = useRouteParams<{ from?: string }>();
  return (
    <MenuScreen
      title={TEXTS.title}
      headerTestID="header-bank-branches"
      screenTestID={SCREEN}
      onBack={menuBackOf(from)}
    >
      <BankBranches />
    </MenuScreen>
  );
}

function BankBranches() {
  const { space } = useTheme();
  // A single state value holds the sheet, so opening one replaces the other and the form and the
  // confirmation can't be open together.
  const [sheet, show] = useState<OpenSheet | null>(null);
  const query = useBranchRows();
  const removal = useDeleteBranch();
  const close = () => show(null);
  // The list is told the kind of each row through getItemType, so that FlashList recycles headings
  // as headings and cards as cards. The test there has to agree with the one in renderItem, or a
  // recycled view would be built for the wrong kind.
  return (
    <>
      <Screen testID={SCREEN} scroll={false} insetTop={false}>
        <AppButton testID="btn-bank-branch-new" title={TEXTS.add} onPress={() => show({ name: 'form' })} />
        <QueryView
          testID="bank-branches-error"
          query={query}
          failed={TEXTS.failed}
          tellsReason={false}
          skeletons={[72, 72]}
          hidesOldData={!query.data?.length}
        >
          {(rows) =>
            rows.length ? (
              <FlashList
                testID="bank-branches-list"
                data={rows}
                keyExtractor={({ key }) => key}
                getItemType={(row) => ('bank' in row ? 'bank' : 'branch')}
                renderItem={({ item: row }) => (
                  <View style={{ paddingBottom: space[2] }}>
                    {'bank' in row ? (
                      <BankRow
                        bank={row.bank}
                        count={row.count}
                        onAdd={() => show({ name: 'form', bankNameId: row.bank.bankNameId })}
                      />
                    ) : (
                      <BranchCard
                        branch={row.branch}
                        onEdit={() => show({ name: 'form', branch: row.branch })}
                        onDelete={() => show({ name: 'delete', branch: row.branch })}
                      />
                    )}
                  </View>
                )}
                showsVerticalScrollIndicator={false}
                refreshControl={<PullToRefresh query={query} />}
              />
            ) : (
              <EmptyState testID="bank-branches-empty" title={TEXTS.empty} description={TEXTS.emptyHint} />
            )
          }
        </QueryView>
      </Screen>
      <SheetHolder sheet={sheet}>
        {(open) =>
          open.name === 'form' ? (
            <BranchFormSheet branch={open.branch} bankNameId={open.bankNameId} onClose={close} />
          ) : (
            <ConfirmSheet
              testID="sheet-bank-branch-delete"
              title={TEXTS.deleteTitle}
              message={TEXTS.deleteQuestion(open.branch.branchName ?? '')}
              confirmLabel={TEXTS.remove}
              failed={TEXTS.deleteFailed}
              onConfirm={async () => {
                // Waits for the deletion before closing. If it rejects, neither the message nor
                // close runs and the question stays on view for another try.
                sayDone(await removal.mutateAsync(open.branch), TEXTS.deleted);
                close();
              }}
              onClose={close}
            />
          )
        }
      </SheetHolder>
    </>
  );
}

/**
 * The count comes ready from rowsOf, so the heading needs no access to the branches.
 */
type BankRowProps = { bank: Bank; count: number; onAdd: () => void };

/**
 * onAdd already knows the bank, because the list binds its id when it draws the row; bankNameId
 * serves here only to make the button's identifier unique.
 */
function BankRow({ bank: { bankNameId, bankName }, count, onAdd }: BankRowProps) {
  const { space } = useTheme();
  return (
    <View style={[styles.bank, { gap: space[3], paddingTop: space[2] }]}>
      <View style={styles.texts}>
        <AppText variant="heading5" numberOfLines={1}>
          {bankName || MISSING}
        </AppText>
        <AppText variant="caption" tone="muted">
          {TEXTS.count(count)}
        </AppText>
      </View>
      <AppButton
        testID={`btn-bank-branch-add-${bankNameId}`}
        variant="secondary"
        title={TEXTS.addTo}
        onPress={onAdd}
      />
    </View>
  );
}

type BranchCardProps = { branch: BankBranch; onEdit: () => void; onDelete: () => void };

function BranchCard({ branch, onEdit, onDelete }: BranchCardProps) {
  // The title shows the MISSING mark for a name that is null or empty, while the spoken labels
  // just leave the name out. The address line is dropped when there is no address, but the code
  // line stays even with an empty code.
  const { bankBranchId, branchName, branchNo, address, isActive } = branch;
  return (
    <DefinitionCard
      testID={`bank-branch-${bankBranchId}`}
      title={branchName || MISSING}
      isActive={isActive}
      editLabel={`ویرایش شعبهٔ ${branchName ?? ''}`}
      onEdit={onEdit}
      deleteTestID={`btn-bank-branch-delete-${bankBranchId}`}
      deleteLabel={`حذف شعبهٔ ${branchName ?? ''}`}
      onDelete={onDelete}
    >
      <AppText variant="caption" tone="secondary" side="end">
        {TEXTS.code(branchNo ?? '')}
      </AppText>
      {!!address && (
        <AppText variant="caption" tone="muted" numberOfLines={2}>
          {address}
        </AppText>
      )}
    </DefinitionCard>
  );
}

/**
 * The texts take the width that the button leaves. With minWidth at 0 a long bank name can shrink
 * to one cut line instead of pushing the button out of the row.
 */
const styles = StyleSheet.create({
  bank: { flexDirection: 'row', alignItems: 'center' },
  texts: { flex: 1, minWidth: 0 },
});

/*
 * Lists the accounts that useBankAccounts returns, narrows them by a search text and shows one
 * sheet at a time to add, edit or delete. BankAccounts holds the query, the deletion and the
 * opened sheet, while Accounts holds the search text and reports presses on its cards through
 * onOpen. The sheet to show is worked out on each render, from local state first and the add
 * parameter of the address second, so closing has to clear both. An edit or a deletion carries the
 * whole account in the sheet value and needs no lookup by id.
 */
import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useRouteParams } from '@/core/routeParams';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { EmptyState } from '@/design/feedback/EmptyState';
import { sayDone } from '@/design/feedback/sayDone';
import { SearchField } from '@/design/inputs/SearchField';
import { Screen } from '@/design/layout/Screen';
import { StepsAside } from '@/design/layout/StepsAside';
import { CardList } from '@/design/lists/CardList';
import { QueryView } from '@/design/lists/QueryView';
import { searchOptions } from '@/design/pickers/searchOptions';
import { ConfirmSheet } from '@/design/sheets/ConfirmSheet';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { MenuScreen } from '@/frame/navigation/MenuScreen';
import { menuBackOf } from '@/frame/navigation/menuRoutes';
import { bankAccountSearchText } from './accounts';
import { BankAccountCard } from './BankAccountCard';
import { BankAccountFormSheet } from './BankAccountFormSheet';
import { useBankAccounts, useDeleteBankAccount } from './queries';
import type { OwnerBankAccount } from './records';

const TEXTS = {
  title: 'تعریف حساب بانکی',
  failed: 'دریافت حساب‌های بانکی انجام نشد.',
  empty: 'هنوز حساب بانکی تعریف نشده است.',
  emptyHint: 'با «تعریف حساب بانکی» اولین حساب را ثبت کنید.',
  search: 'جستجوی بانک، شعبه، شماره حساب، کارت، شبا یا دارنده',
  searchLabel: 'جستجوی حساب بانکی',
  count: (found: number, all: number) => `${toPersianDigits(found)} از ${toPersianDigits(all)} حساب`,
  noMatch: 'حسابی با این جستجو پیدا نشد.',
  deleteTitle: 'حذف حساب بانکی',
  // A missing account number leaves a gap in the question, while a bank name that is null or empty
  // is replaced by the general word for a bank.
  deleteQuestion: ({ accountNo, bankName }: OwnerBankAccount) =>
    `حساب ${accountNo ?? ''} در ${bankName || 'بانک'} حذف شود؟`,
  remove: 'حذف',
  deleteFailed: 'حذف انجام نشد؛ دوباره تلاش کنید.',
  deleted: 'حساب بانکی حذف شد.',
} as const;

const SCREEN = 'screen-bank-accounts';

/**
 * A form without an account defines a new one and a form with an account edits it. Deletion can't
 * be opened without an account, which lets the confirmation read open.account unchecked.
 */
type OpenSheet = { name: 'form'; account?: OwnerBankAccount } | { name: 'delete'; account: OwnerBankAccount };

/**
 * One constant serves both the button and the address, so the two ways in give the same sheet
 * value.
 */
const NEW_ACCOUNT: OpenSheet = { name: 'form' };

/** The bank accounts of the business. */
export function BankAccountsScreen() {
  const { from } = useRouteParams<{ from?: string }>();
  return (
    <MenuScreen
      title={TEXTS.title}
      headerTestID="header-bank-accounts"
      screenTestID={SCREEN}
      onBack={menuBackOf(from)}
    >
      <BankAccounts />
    </MenuScreen>
  );
}

function BankAccounts() {
  const { add } = useRouteParams<{ add?: string }>();
  const router = useRouter();
  // Null means that nothing was opened by a press here; the add parameter may still put the form
  // on view.
  const [opened, setOpened] = useState<OpenSheet | null>(null);
  const query = useBankAccounts();
  const removal = useDeleteBankAccount();

  // The tabs keep this screen: what opens the form is the address, until the form is closed.
  const sheet = opened ?? (add === '1' ? NEW_ACCOUNT : null);
  // Clearing the state alone isn't enough. With add at "1" and opened back at null, the next
  // render would fall through to NEW_ACCOUNT and show the form again.
  const close = () => {
    setOpened(null);
    // The address is touched only when it carries the parameter, so closing a sheet opened by a
    // press leaves the route alone.
    if (add) router.setParams({ add: undefined });
  };

  return (
    <>
      <Screen testID={SCREEN} scroll={false} insetTop={false}>
        <StepsAside>
          <AppButton
            testID="btn-bank-account-new"
            title={TEXTS.title}
            onPress={() => setOpened(NEW_ACCOUNT)}
          />
        </StepsAside>
        <QueryView
          testID="bank-accounts-error"
          query={query}
          failed={TEXTS.failed}
          tellsReason={false}
          hidesOldData={!query.data?.length}
        >
          {(accounts) =>
            accounts.length ? (
              <Accounts accounts={accounts} query={query} onOpen={setOpened} />
            ) : (
              <EmptyState testID="bank-accounts-empty" title={TEXTS.empty} description={TEXTS.emptyHint} />
            )
          }
        </QueryView>
      </Screen>
      <SheetHolder sheet={sheet}>
        {(open) =>
          open.name === 'form' ? (
            <BankAccountFormSheet row={open.account} onClose={close} />
          ) : (
            <ConfirmSheet
              testID="sheet-bank-account-delete"
              title={TEXTS.deleteTitle}
              message={TEXTS.deleteQuestion(open.account)}
              confirmLabel={TEXTS.remove}
              failed={TEXTS.deleteFailed}
              onConfirm={async () => {
                // The order matters: a deletion that rejects skips both the message and close, so
                // the sheet stays open and the user can try again.
                sayDone(await removal.mutateAsync(open.account), TEXTS.deleted);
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

type AccountsProps = {
  accounts: OwnerBankAccount[];
  query: ReturnType<typeof useBankAccounts>;
  /**
   * Takes setOpened of BankAccounts, so a press on a card replaces whatever sheet value was set
   * before.
   */
  onOpen: (sheet: OpenSheet) => void;
};

/**
 * Mounted only while there is at least one account, which is why an empty result here means that
 * the search found nothing and gets another text than a list without accounts. The search text
 * lives in this component and is lost when it unmounts, for example after the last account is
 * deleted.
 */
function Accounts({ accounts, query, onOpen }: AccountsProps) {
  const [search, setSearch] = useState('');
  // The length of the full list goes along as the last argument, and the count above the cards
  // sets the found rows against that same length: 3 matches among 12 accounts read as "3 of 12",
  // in Persian digits.
  const found = searchOptions(accounts, search, bankAccountSearchText, accounts.length).items;
  return (
    <>
      <SearchField
        testID="input-bank-account-search"
        placeholder={TEXTS.search}
        accessibilityLabel={TEXTS.searchLabel}
        value={search}
        onChangeText={setSearch}
      />
      {!!search.trim() && (
        <AppText testID="bank-accounts-count" variant="caption" tone="muted">
          {TEXTS.count(found.length, accounts.length)}
        </AppText>
      )}
      <CardList
        testID="bank-accounts-list"
        rows={found}
        keyOf={({ detailId }) => detailId}
        renderCard={(account) => (
          <BankAccountCard
            account={account}
            onEdit={() => onOpen({ name: 'form', account })}
            onDelete={() => onOpen({ name: 'delete', account })}
          />
        )}
        question={search}
        query={query}
        empty={<EmptyState testID="bank-accounts-no-match" title={TEXTS.noMatch} />}
      />
    </>
  );
}

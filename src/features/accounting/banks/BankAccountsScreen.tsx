import { useLocalSearchParams, useRouter } from 'expo-router';
import { useState } from 'react';
import { toPersianDigits } from '@/core/digits';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { EmptyState } from '@/design/feedback/EmptyState';
import { SearchField } from '@/design/inputs/SearchField';
import { Screen } from '@/design/layout/Screen';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { QueryView } from '@/design/lists/QueryView';
import { searchOptions } from '@/design/pickers/searchOptions';
import { menuBackOf } from '@/frame/navigation/menuRoutes';
import { useIsOpenTab } from '@/frame/navigation/openTab';
import { CardList } from '../CardList';
import { sayDone } from '../write';
import { bankAccountSearchText } from './accounts';
import { BankAccountCard } from './BankAccountCard';
import { BankAccountFormSheet } from './BankAccountFormSheet';
import { ConfirmDeleteSheet } from './ConfirmDeleteSheet';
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
  deleteQuestion: ({ accountNo, bankName }: OwnerBankAccount) =>
    `حساب ${accountNo ?? ''} در ${bankName || 'بانک'} حذف شود؟`,
  deleted: 'حساب بانکی حذف شد.',
} as const;

type OpenSheet = { name: 'form'; account?: OwnerBankAccount } | { name: 'delete'; account: OwnerBankAccount };

/** The bank accounts of the business. */
export function BankAccountsScreen() {
  const { add, from } = useLocalSearchParams<{ add?: string; from?: string }>();
  const router = useRouter();
  // The tabs keep a screen that was left; each visit begins anew.
  const isOpen = useIsOpenTab();
  const [opened, setOpened] = useState<OpenSheet | null>(null);
  const query = useBankAccounts();
  const removal = useDeleteBankAccount();

  // The tabs keep this screen: what opens the form is the address, until the form is closed.
  const sheet: OpenSheet | null = opened ?? (add === '1' ? { name: 'form' } : null);
  const close = () => {
    setOpened(null);
    if (add) router.setParams({ add: undefined });
  };

  return (
    <>
      <ScreenHeader
        testID="header-bank-accounts"
        title={TEXTS.title}
        belowAppHeader
        onBack={menuBackOf(from)}
      />
      <Screen testID="screen-bank-accounts" scroll={false} insetTop={false}>
        <AppButton
          testID="btn-bank-account-new"
          title={TEXTS.title}
          onPress={() => setOpened({ name: 'form' })}
        />
        <QueryView
          testID="bank-accounts-error"
          query={query}
          failed={TEXTS.failed}
          hidesOldData={!query.data?.length}
        >
          {(accounts) =>
            accounts.length ? (
              isOpen && <Accounts accounts={accounts} query={query} onOpen={setOpened} />
            ) : (
              <EmptyState testID="bank-accounts-empty" title={TEXTS.empty} description={TEXTS.emptyHint} />
            )
          }
        </QueryView>
      </Screen>
      {sheet?.name === 'form' && <BankAccountFormSheet row={sheet.account} onClose={close} />}
      {sheet?.name === 'delete' && (
        <ConfirmDeleteSheet
          testID="sheet-bank-account-delete"
          title={TEXTS.deleteTitle}
          message={TEXTS.deleteQuestion(sheet.account)}
          onConfirm={async () => {
            sayDone(await removal.mutateAsync(sheet.account.detailId), TEXTS.deleted);
            close();
          }}
          onClose={close}
        />
      )}
    </>
  );
}

type AccountsProps = {
  accounts: OwnerBankAccount[];
  query: ReturnType<typeof useBankAccounts>;
  onOpen: (sheet: OpenSheet) => void;
};

function Accounts({ accounts, query, onOpen }: AccountsProps) {
  const [search, setSearch] = useState('');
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

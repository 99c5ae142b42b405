/*
 * Registers bank transfers and lists those already made, through PaymentSection.
 * useTransferAccounts turns the ids in the draft into a payer side and, for a buyer, a payee side,
 * each with its query, chosen id and full account record. These drive the fields, the account
 * numbers below them, canSave and the body of the write. The user's own accounts are read again on
 * focus and when the picker opens, so an account created on the other screen can be chosen on
 * return.
 */
import { router, useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { useAccess } from '@/core/session/access';
import { AppText } from '@/design/AppText';
import { formatCode, MISSING } from '@/design/format/money';
import { onlyOr, SelectField } from '@/design/pickers/SelectField';
import { MENU_PATHS } from '@/frame/navigation/menuPaths';
import { FROM_CALLER } from '@/frame/navigation/menuRoutes';
import { usePaidOrder, usePaymentChannel } from '../channel';
import { useBankAccounts } from '../queries';
import type { BankAccountOption } from '../records';
import { rialText } from '../rules';
import { paymentWrites } from '../writes';
import { PaymentSection } from './PaymentSection';
import { AmountWithTracking } from './sectionParts';
import { type SectionProps, usePaymentDraft, usePaymentWrite } from './sectionWrites';

/**
 * Guards the shortcut for creating an account: a user without access to this menu gets no such
 * action in an empty list.
 */
const BANK_ACCOUNTS_MENU = { anyMenuPath: [MENU_PATHS.bankAccounts] };

const TEXTS = {
  amount: 'مبلغ',
  tracking: 'شماره پیگیری',
  sheba: 'شبا',
  card: 'شماره کارت',
  accountNumber: 'شماره حساب',
  account: 'حساب بانکی',
  payerAccount: 'حساب بانکی پرداخت‌کننده',
  chooseAccount: 'انتخاب حساب',
  newAccount: 'ایجاد حساب بانکی',
  payeeAccount: 'واریز به حساب فروشنده',
  choosePayee: 'انتخاب حساب فروشنده',
  payeeSheba: 'شبا فروشنده',
  sameAccount: 'حساب بانکی پرداخت‌کننده و گیرنده نمی‌توانند یکی باشند.',
  voucher: 'حواله',
  image: 'تصویر حواله',
  add: 'افزودن حواله',
  imageFirst: 'ابتدا تصویر حوالهٔ قبلی را پیوست کنید.',
} as const;

/**
 * A null id means that nothing was chosen. The payee id counts only where a payee side exists.
 */
const EMPTY = {
  amount: '',
  trackingNumber: '',
  ownerBankDetailId: null as string | null,
  payeeOwnerBankDetailId: null as string | null,
};

/**
 * Pushed, not replaced, so going back leads to this screen, where the focus effect reloads the
 * accounts.
 */
const openNewBankAccount = () =>
  router.push({ pathname: '/bank-accounts', params: { add: '1', from: FROM_CALLER } });

/** Bank transfers. The buyer also names the account of the seller that the money went to. */
export function VoucherSection({ orderHeaderId, orderPaymentId, remain, payments, onChanged }: SectionProps) {
  const { can } = useAccess();
  const add = usePaymentWrite(paymentWrites.addVoucher, onChanged);
  const form = usePaymentDraft(EMPTY, !payments.length, add.isPending);
  const { draft } = form;
  const { payer, payee, refreshOwn } = useTransferAccounts(draft);
  // The payee id is tested first, so two sides without a choice do not count as equal: null and
  // null give false, while 5 and 5 give true, which shows the error and blocks saving.
  const isSameAccount = !!payee?.id && payee.id === payer.id;
  const order = usePaidOrder(orderHeaderId);

  function save() {
    if (!draft || !form.check()) return;
    // The tracking number is sent as voucherDesc, the same field the registered rows read it from.
    // Without a payee side its id is left undefined.
    const body = {
      orderPaymentTermId: orderPaymentId,
      amount: draft.amount,
      voucherDesc: draft.trackingNumber,
      ownerBankDetailId: payer.id ?? '',
      payeeOwnerBankDetailId: payee?.id ?? undefined,
    };
    // A side without a chosen or found account has no record, so the list holds two, one or no
    // accounts.
    const accounts = [payer.account, payee?.account].filter((account) => !!account);
    add.mutate({ ...order, body, seen: payments, accounts }, { onSuccess: form.close });
  }

  // canSave asks for a payee only where that side exists. With payee null, the amount, the
  // tracking number and the payer are enough; with a payee, its id is needed too and must differ
  // from the payer's.
  return (
    <PaymentSection
      kind="voucher"
      orderHeaderId={orderHeaderId}
      payments={payments}
      factsOf={(payment) => [
        [TEXTS.amount, rialText(payment.amount)],
        [TEXTS.tracking, formatCode(payment.voucherDesc)],
        [TEXTS.sheba, payment.sheba],
        [TEXTS.card, formatCode(payment.cardNo)],
        [TEXTS.accountNumber, formatCode(payment.accountNo)],
      ]}
      deleteLabel={TEXTS.voucher}
      imageLabel={TEXTS.image}
      addLabel={TEXTS.add}
      imageFirst={TEXTS.imageFirst}
      form={form}
      canSave={
        !!draft?.amount && !!draft.trackingNumber && !!payer.id && (!payee || !!payee.id) && !isSameAccount
      }
      onSave={save}
      onChanged={onChanged}
    >
      {draft && (
        <>
          <AmountWithTracking kind="voucher" form={form} remain={remain} />
          <SelectField
            testID="select-voucher-account"
            label={payee ? TEXTS.payerAccount : TEXTS.account}
            required
            placeholder={TEXTS.chooseAccount}
            query={payer.query}
            value={payer.id}
            disabled={form.isSaving}
            onOpened={refreshOwn}
            emptyAction={
              can(BANK_ACCOUNTS_MENU) ? { label: TEXTS.newAccount, onPress: openNewBankAccount } : undefined
            }
            onChange={(ownerBankDetailId) => form.change({ ownerBankDetailId })}
          />
          <AccountNumbers label={TEXTS.sheba} account={payer.account} />
          {payee && (
            <>
              <SelectField
                testID="select-voucher-payee"
                label={TEXTS.payeeAccount}
                required
                placeholder={TEXTS.choosePayee}
                query={payee.query}
                value={payee.id}
                disabled={form.isSaving}
                error={isSameAccount ? TEXTS.sameAccount : undefined}
                onChange={(payeeOwnerBankDetailId) => form.change({ payeeOwnerBankDetailId })}
              />
              <AccountNumbers label={TEXTS.payeeSheba} account={payee.account} selectable />
            </>
          )}
        </>
      )}
    </PaymentSection>
  );
}

/** The accounts to choose from on either side, with what is chosen; no payee where the seller enters the transfer. */
function useTransferAccounts(draft: typeof EMPTY | null) {
  const { channel, payeeOwnerNetworkId } = usePaymentChannel();
  // Both conditions count: another channel, or a buyer without a network id for the seller, gives
  // no payee and thus no second field.
  const payee = channel === 'buyer' ? payeeOwnerNetworkId : null;
  const own = useBankAccounts();
  // Hooks may not be called conditionally, so this one runs without a payee too, with false and
  // null.
  const theirs = useBankAccounts(!!payee, payee);
  const { refetch } = own;
  // Focus and the opening picker can ask at nearly the same time; cancelRefetch false joins a
  // running request instead of restarting it. The callback depends on refetch alone, which keeps
  // its identity between renders. Depending on the whole query result would make a new callback
  // whenever that changes, and useFocusEffect would run again each time.
  const refreshOwn = useCallback(() => {
    refetch({ cancelRefetch: false });
  }, [refetch]);
  // The user may have left to create an account.
  useFocusEffect(refreshOwn);

  // The record is looked up with the resolved id, not the raw choice, so the numbers shown belong
  // to the selected entry. While the list is loading there is no record, and AccountNumbers
  // renders nothing.
  const choiceOf = (query: typeof own, chosen: string | null | undefined) => {
    const id = onlyOr(chosen, query.data);
    return { query, id, account: query.data?.find(({ value }) => value === id) };
  };
  return {
    payer: choiceOf(own, draft?.ownerBankDetailId),
    payee: payee ? choiceOf(theirs, draft?.payeeOwnerBankDetailId) : null,
    refreshOwn,
  };
}

type AccountNumbersProps = {
  label: string;
  account: BankAccountOption | undefined;
  /**
   * Passed for the seller's account, so a buyer can select its numbers, for instance to copy them
   * into a banking app.
   */
  selectable?: boolean;
};

const AccountNumbers = ({ label, account, selectable }: AccountNumbersProps) =>
  account && (
    <AppText variant="caption" tone="muted" selectable={selectable}>
      {`${label}: ${account.sheba || MISSING} · کارت: ${formatCode(account.cardNo)} · حساب: ${formatCode(account.accountNo)}`}
    </AppText>
  );

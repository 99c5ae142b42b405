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
import { AmountField, TrackingField } from './sectionParts';
import { type SectionProps, usePaymentDraft, usePaymentWrite } from './sectionWrites';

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

const EMPTY = {
  amount: '',
  voucherDesc: '',
  ownerBankDetailId: null as string | null,
  payeeOwnerBankDetailId: null as string | null,
};

const openNewBankAccount = () =>
  router.push({ pathname: '/bank-accounts', params: { add: '1', from: FROM_CALLER } });

/** Bank transfers. The buyer also names the account of the seller that the money went to. */
export function VoucherSection({ orderHeaderId, orderPaymentId, remain, payments, onChanged }: SectionProps) {
  const { can } = useAccess();
  const { channel, payeeOwnerNetworkId } = usePaymentChannel();
  const payee = channel === 'buyer' ? payeeOwnerNetworkId : null;

  const accounts = useBankAccounts();
  const payeeAccounts = useBankAccounts(!!payee, payee);
  const { refetch } = accounts;
  const refresh = useCallback(() => {
    refetch({ cancelRefetch: false });
  }, [refetch]);
  // The user may have left to create an account.
  useFocusEffect(refresh);

  const form = usePaymentDraft(EMPTY, !payments.length);
  const order = usePaidOrder(orderHeaderId);
  const add = usePaymentWrite(paymentWrites.addVoucher, onChanged);
  const remove = usePaymentWrite(paymentWrites.deleteVoucher, onChanged, true);
  const { draft } = form;
  const accountId = onlyOr(draft?.ownerBankDetailId, accounts.data);
  const payeeId = payee ? onlyOr(draft?.payeeOwnerBankDetailId, payeeAccounts.data) : null;
  const isSameAccount = !!payeeId && payeeId === accountId;

  function save() {
    if (!draft || !form.check()) return;
    const { amount, voucherDesc } = draft;
    const body = {
      orderPaymentTermId: orderPaymentId,
      amount,
      voucherDesc,
      ownerBankDetailId: accountId ?? '',
      payeeOwnerBankDetailId: payeeId ?? undefined,
    };
    const between = [
      ...(accounts.data ?? []).filter(({ value }) => value === accountId),
      ...(payeeAccounts.data ?? []).filter(({ value }) => value === payeeId),
    ];
    add.mutate({ ...order, body, seen: payments, accounts: between }, { onSuccess: form.saved });
  }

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
        !!draft?.amount && !!draft.voucherDesc && !!accountId && (!payee || !!payeeId) && !isSameAccount
      }
      saving={add.isPending}
      onSave={save}
      onDelete={(paymentId) => remove.mutateAsync({ ...order, paymentId })}
      onChanged={onChanged}
    >
      {draft && (
        <>
          <AmountField
            testID="input-voucher-amount"
            label={TEXTS.amount}
            value={draft.amount}
            remain={remain}
            error={form.amountError}
            onChange={(amount) => form.change({ amount })}
          />
          <TrackingField
            testID="input-voucher-tracking"
            value={draft.voucherDesc}
            onChange={(voucherDesc) => form.change({ voucherDesc })}
          />
          <SelectField
            testID="select-voucher-account"
            label={payee ? TEXTS.payerAccount : TEXTS.account}
            required
            placeholder={TEXTS.chooseAccount}
            query={accounts}
            value={accountId}
            onOpened={refresh}
            emptyAction={
              can(BANK_ACCOUNTS_MENU) ? { label: TEXTS.newAccount, onPress: openNewBankAccount } : undefined
            }
            onChange={(ownerBankDetailId) => form.change({ ownerBankDetailId })}
          />
          <AccountNumbers label={TEXTS.sheba} accounts={accounts.data} accountId={accountId} />
          {!!payee && (
            <>
              <SelectField
                testID="select-voucher-payee"
                label={TEXTS.payeeAccount}
                required
                placeholder={TEXTS.choosePayee}
                query={payeeAccounts}
                value={payeeId}
                error={isSameAccount ? TEXTS.sameAccount : undefined}
                onChange={(payeeOwnerBankDetailId) => form.change({ payeeOwnerBankDetailId })}
              />
              <AccountNumbers
                label={TEXTS.payeeSheba}
                accounts={payeeAccounts.data}
                accountId={payeeId}
                selectable
              />
            </>
          )}
        </>
      )}
    </PaymentSection>
  );
}

type AccountNumbersProps = {
  label: string;
  accounts: readonly BankAccountOption[] | undefined;
  accountId: string | null;
  selectable?: boolean;
};

function AccountNumbers({ label, accounts, accountId, selectable }: AccountNumbersProps) {
  const account = accounts?.find(({ value }) => value === accountId);
  if (!account) return null;
  return (
    <AppText variant="caption" tone="muted" selectable={selectable}>
      {`${label}: ${account.sheba || MISSING} · کارت: ${formatCode(account.cardNo)} · حساب: ${formatCode(account.accountNo)}`}
    </AppText>
  );
}

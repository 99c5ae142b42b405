import { useQueryClient } from '@tanstack/react-query';
import { useRouter } from 'expo-router';
import { useState } from 'react';
import { failureText } from '@/core/http/envelope';
import { writeQueueOf } from '@/core/writes/writeQueue';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { showToast } from '@/design/feedback/toast';
import { useTheme } from '@/design/theme';
import type { PaymentPlan } from '../../orders/payments';
import { saleKeys } from '../keys';
import { useSaleKind } from '../kinds';
import { type useChangeState, type useIssueProforma, useSellerTotals } from './queries';
import { finalizeBody, payableTextOf, returnToDraftBody } from './rules';
import type { Invoice } from './useInvoice';

const TEXTS = {
  confirmService: 'تایید سفارش',
  issueProforma: 'صدور پیش‌فاکتور',
  campaignBlock: (reason: string) => `پیش‌فاکتور صادر نمی‌شود: ${reason}`,
  payment: 'روش پرداخت',
  returnToDraft: 'اصلاح',
  unsaved: 'آخرین تغییر اقلام ثبت نشد؛ دوباره تلاش کنید.',
} as const;

type StateButtonsProps = {
  id: string;
  invoice: Invoice;
  change: ReturnType<typeof useChangeState>;
  /** Confirms a service, which has no proforma sheet. */
  confirm: ReturnType<typeof useIssueProforma>;
  onIssue: () => void;
};

/** What leads the invoice on, and back. */
export function StateButtons({ id, invoice, change, confirm, onIssue }: StateButtonsProps) {
  const router = useRouter();
  const client = useQueryClient();
  const { service, basePath } = useSaleKind();
  const { color } = useTheme();
  const { header, summary, editable, lineCount, campaignBlock } = invoice;
  const [isSavingLines, setSavingLines] = useState(false);
  const isBusy = isSavingLines || change.isPending || confirm.isPending;
  const payable = useSellerTotals(id).data?.totalStr || payableTextOf(summary);

  /** The order goes on with its last quantities, prices and allocations, or not at all. */
  const afterLineWrites = async (next: () => void) => {
    setSavingLines(true);
    try {
      await writeQueueOf(id).flush();
      next();
    } catch (error) {
      showToast(failureText(error, TEXTS.unsaved), 'danger');
    }
    setSavingLines(false);
  };
  const forward = () => {
    if (!editable) {
      return (
        <AppButton
          testID="btn-sale-payment"
          title={TEXTS.payment}
          disabled={!invoice.canPay}
          onPress={() =>
            router.push({
              pathname: `${basePath}/[id]/payment`,
              params: {
                id,
                shopGradeId: header?.ownerNetworkGradeId ?? '',
                poNo: invoice.poNo,
                origin: summary?.orderOriginType ?? '',
              },
            })
          }
        />
      );
    }
    if (!invoice.canIssueProforma) return null;
    if (service) {
      return (
        <AppButton
          testID="btn-sale-confirm-service"
          title={TEXTS.confirmService}
          loading={isBusy}
          disabled={lineCount === 0 || isBusy}
          // What stood there when it was pressed: with a last change the order may come to another sum.
          onPress={() =>
            afterLineWrites(() => confirm.mutate({ body: finalizeBody(id, header?.orderState), payable }))
          }
        />
      );
    }
    return (
      <>
        <AppButton
          testID="btn-sale-proforma"
          title={TEXTS.issueProforma}
          loading={isSavingLines}
          disabled={!invoice.isReadyForProforma || isBusy || !!campaignBlock}
          onPress={() => afterLineWrites(onIssue)}
        />
        {campaignBlock && (
          <AppText
            testID="sale-proforma-campaign-block"
            variant="caption"
            style={{ color: color.statusWarningText }}
          >
            {TEXTS.campaignBlock(campaignBlock)}
          </AppText>
        )}
      </>
    );
  };

  return (
    <>
      {forward()}
      {invoice.canReturnToDraft && (
        <AppButton
          testID="btn-sale-return-to-draft"
          variant="secondary"
          title={TEXTS.returnToDraft}
          loading={change.isPending}
          disabled={change.isPending}
          onPress={() =>
            change.mutate({
              body: returnToDraftBody(id, header?.orderState),
              payment: {
                plan: client.getQueryData<PaymentPlan | null>(saleKeys.seenPlan(id)) ?? null,
                shopGradeId: header?.ownerNetworkGradeId,
              },
            })
          }
        />
      )}
    </>
  );
}

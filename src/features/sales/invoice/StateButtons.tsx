import { useRouter } from 'expo-router';
import { useState } from 'react';
import { failureText } from '@/core/http/envelope';
import { writeQueueOf } from '@/core/writes/writeQueue';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { showToast } from '@/design/feedback/toast';
import { useTheme } from '@/design/theme';
import type { OrderStateChangeBody } from '../../orders/orderStateChange';
import { useSaleKind } from '../kinds';
import { finalizeBody, returnToDraftBody } from './rules';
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
  change: { isPending: boolean; mutate: (body: OrderStateChangeBody) => void };
  onIssue: () => void;
};

/** What leads the invoice on, and back. */
export function StateButtons({ id, invoice, change, onIssue }: StateButtonsProps) {
  const router = useRouter();
  const { service, basePath } = useSaleKind();
  const { color } = useTheme();
  const { header, summary, editable, lineCount, campaignBlock } = invoice;
  const [isSavingLines, setSavingLines] = useState(false);
  const isBusy = isSavingLines || change.isPending;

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
  const move = (body: OrderStateChangeBody) => {
    if (!change.isPending) change.mutate(body);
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
          onPress={() => afterLineWrites(() => move(finalizeBody(id, header?.orderState)))}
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
          onPress={() => move(returnToDraftBody(id, header?.orderState))}
        />
      )}
    </>
  );
}

/*
 * Offers the step an invoice can take next, and the way back to a draft. Each write carries,
 * besides its body, what the user had seen when pressing, so that a step can be stopped when that
 * no longer fits. A write stopped in this way leaves a `WriteStopped` error, which `Question`
 * shows above the button concerned, and the next press may go through. For a service, `typedLines`
 * decides whether the seen sum or the seen lines are sent.
 */
import { useQueryClient } from '@tanstack/react-query';
import { useRouter } from 'expo-router';
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { shownText } from '@/core/writes/failures';
import { type Field, valueSince } from '@/core/writes/field';
import { fieldOf } from '@/core/writes/fields';
import { WriteStopped } from '@/core/writes/write';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { useTheme } from '@/design/theme';
import type { PaymentPlan } from '../../orders/payments';
import { saleKeys } from '../keys';
import { useSaleKind } from '../kinds';
import { lineCells } from './lines/writes';
import { type useIssueProforma, type useReturnToDraft, useSellerTotals } from './queries';
import type { InvoiceLine } from './records';
import { finalizeBody, payableOf, returnToDraftBody } from './rules';
import type { Invoice } from './useInvoice';
import { discountOnWhole } from './writes';

const TEXTS = {
  confirmService: 'تایید سفارش',
  issueProforma: 'صدور پیش‌فاکتور',
  campaignBlock: (reason: string) => `پیش‌فاکتور صادر نمی‌شود: ${reason}`,
  payment: 'روش پرداخت',
  returnToDraft: 'اصلاح',
} as const;

/** What was typed into a field after `readAt`, when the screen was read. */
function typedSince<Value>(readAt: number, field: Field<Value>): { value: Value } | null {
  // A draft still being typed goes before a value that was already given. Only `undefined` counts
  // as no draft, so a typed 0 is kept, and the wrapping object keeps it truthy for the checks in
  // `typedLines`.
  const state = field.get();
  const typed = state.draft?.value;
  return typed === undefined ? valueSince(state, readAt) : { value: typed };
}

/** The lines as they stand on the screen, where something was typed since the sum was read: nobody knows the new one. */
function typedLines(orderHeaderId: string, lines: readonly InvoiceLine[], readAt: number) {
  // One entry for each line, in the same order, as the result is joined to the lines by index
  // further down.
  const typed = lines.map((line) => {
    const input = { orderHeaderId, line };
    return {
      qty: typedSince(readAt, fieldOf(lineCells.qty, input)),
      price: typedSince(readAt, fieldOf(lineCells.price, input)),
      discount: typedSince(readAt, fieldOf(lineCells.discount, input)),
    };
  });
  // One change anywhere is enough. A new discount on the whole order counts too, although it
  // belongs to no line, because it changes the sum just the same.
  const isTyped =
    typedSince(readAt, fieldOf(discountOnWhole, { orderHeaderId })) ||
    typed.some(({ qty, price, discount }) => qty || price || discount);
  // Nothing was typed since the reading, so the sum on the screen still holds and the caller sends
  // that instead.
  if (!isTyped) return null;
  // What was not typed stays as read: a line of 2 pieces with 5 typed over it becomes 5 at the old
  // price.
  return lines.map((line, index) => ({
    ...line,
    qty: typed[index]?.qty?.value ?? line.qty,
    price: typed[index]?.price?.value ?? line.price,
  }));
}

type StateButtonsProps = {
  id: string;
  invoice: Invoice;
  /** Confirms a service, which has no proforma sheet. */
  confirm: ReturnType<typeof useIssueProforma>;
  takeBack: ReturnType<typeof useReturnToDraft>;
  /** The sheet of the proforma is about to open. */
  isIssuing: boolean;
  onIssue: () => void;
  /** The list has to follow by so much. */
  onGrown: (height: number) => void;
};

/** What leads the invoice on, and back. */
export function StateButtons({
  id,
  invoice,
  confirm,
  takeBack,
  isIssuing,
  onIssue,
  onGrown,
}: StateButtonsProps) {
  const router = useRouter();
  const client = useQueryClient();
  const { service, basePath } = useSaleKind();
  const { color } = useTheme();
  const { header, summary, editable, lineCount, campaignBlock } = invoice;
  // Any step under way blocks the confirm and proforma buttons, so a second one cannot start from
  // them before the first is answered.
  const isBusy = isIssuing || confirm.isPending || takeBack.isPending;
  const totals = useSellerTotals(id);
  /** Whoever goes on has read why the last press was stopped. */
  const goOn = () => {
    // Both are cleared, since a question left by one step no longer fits once the other is taken.
    confirm.reset();
    takeBack.reset();
  };

  // The order of the cases matters: an invoice that can no longer be edited leads to payment, one
  // that may not be issued gets no button, a service is confirmed at once, and the rest goes
  // through the proforma sheet.
  const forward = () => {
    if (!editable) {
      return (
        <AppButton
          testID="btn-sale-payment"
          title={TEXTS.payment}
          disabled={!invoice.canPay}
          onPress={() => {
            goOn();
            // Missing values go along as empty strings.
            router.push({
              pathname: `${basePath}/[id]/payment`,
              params: {
                id,
                shopGradeId: header?.ownerNetworkGradeId ?? '',
                poNo: invoice.poNo,
                origin: summary?.orderOriginType ?? '',
              },
            });
          }}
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
          onPress={() => {
            const lines = typedLines(id, invoice.lines, totals.dataUpdatedAt);
            const payable = payableOf(totals.data, summary);
            // Has to come before `mutate`: a reset afterwards would detach the hook from the write
            // just started, and its outcome would not be shown.
            goOn();
            // `seen` holds either the lines or the payable, never both. With something typed since
            // the totals were read, the old payable would no longer match what the user expects.
            confirm.mutate({
              body: finalizeBody(id, header?.orderState),
              seen: { header, ...(lines ? { lines } : { payable }) },
            });
          }}
        />
      );
    }
    // The button only opens the sheet. A campaign that blocks the proforma disables it and gives
    // its reason right below.
    return (
      <>
        <AppButton
          testID="btn-sale-proforma"
          title={TEXTS.issueProforma}
          loading={isIssuing}
          disabled={!invoice.isReadyForProforma || isBusy || !!campaignBlock}
          onPress={onIssue}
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
      <Question write={confirm} onGrown={onGrown} />
      {forward()}
      <Question write={takeBack} onGrown={onGrown} />
      {invoice.canReturnToDraft && (
        <AppButton
          testID="btn-sale-return-to-draft"
          variant="secondary"
          title={TEXTS.returnToDraft}
          loading={takeBack.isPending}
          disabled={takeBack.isPending}
          onPress={() => {
            // Looks into the query cache at the moment of the press, without starting a reading.
            // With nothing cached, or an invalidated plan, `plan` is undefined, whereas a cached
            // null is passed on as null.
            const plan = client.getQueryState<PaymentPlan | null>(saleKeys.seenPlan(id));
            goOn();
            takeBack.mutate({
              body: returnToDraftBody(id, header?.orderState),
              // After a payment of one's own, one has seen more than was read.
              seen: { header, plan: plan?.isInvalidated ? undefined : plan?.data },
            });
          }}
        />
      )}
    </>
  );
}

/**
 * Typed after `confirm`, but `takeBack` is passed as well, so the two writes have to stay
 * compatible in shape.
 */
type QuestionProps = { write: StateButtonsProps['confirm']; onGrown: StateButtonsProps['onGrown'] };

/**
 * Why a press was stopped, right above its button. It stays to be read, as the next press may agree to it, and until that
 * one is answered.
 */
function Question({ write, onGrown }: QuestionProps) {
  // A copy, because the write drops its own error as soon as it starts again, and the text would
  // vanish under the user's eyes.
  const [error, setError] = useState(write.error);
  // A ref, since a new height needs no render of its own.
  const height = useRef(0);
  // Follows the write only while it rests: during a retry the old question stays, then gives way
  // to the new error or to none. The comparison keeps this update during render from repeating
  // endlessly.
  if (!write.isPending && error !== write.error) setError(write.error);
  // Other errors are not shown here, just the ones that stopped a write to ask the user.
  return (
    error instanceof WriteStopped && (
      <View
        onLayout={({ nativeEvent: { layout } }) => {
          // The button stays under the finger.
          if (layout.height > height.current) onGrown(layout.height - height.current);
          // Also set when the text shrinks, so growth is measured from the present height: going
          // from 0 to 40 reports 40, on to 60 reports 20, back to 40 reports nothing, and 60 again
          // reports 20.
          height.current = layout.height;
        }}
      >
        <InlineMessage testID="sale-state-question" tone="warning" text={shownText(error, '')} />
      </View>
    )
  );
}

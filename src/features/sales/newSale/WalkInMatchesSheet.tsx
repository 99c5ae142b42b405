/*
 * Shows the registered customers who already hold the mobile number typed for a walk-in sale, and
 * offers to sell to one of them as a fixed customer. The rows come in through `matches`, and the
 * first one that isn't inactive is handed back through `onTake`. When all of them are inactive the
 * footer shrinks to the cancel button and a message says why. The sheet has no state of its own:
 * whoever renders it decides when it goes away.
 */
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { SheetActions } from '@/design/sheets/SheetActions';
import type { BuyerLovRow } from './records';
import { buyerTitle, customerKindOf } from './rules';

const TEXTS = {
  title: 'مشتری ثابت با این شماره موبایل هست',
  known: 'مشتری ثابتی با همین شماره موبایل در سیستم ثبت شده است؛ فروش گذری با این شماره ممکن نیست:',
  inactive: ' — غیرفعال',
  allInactive: 'این مشتری غیرفعال است؛ برای فروش، ابتدا مشتری را فعال کنید.',
  asFixed: 'ثبت به عنوان مشتری ثابت',
  cancel: 'انصراف',
} as const;

type WalkInMatchesSheetProps = {
  matches: readonly BuyerLovRow[];
  onTake: (buyer: BuyerLovRow) => void;
  onClose: () => void;
};

/** Stops a walk-in sale to somebody who is a customer already. */
export function WalkInMatchesSheet({ matches, onTake, onClose }: WalkInMatchesSheetProps) {
  // A missing or null `isActive` counts as active; only an explicit false rules a row out. Of rows
  // with false, undefined and true, the second is taken.
  const active = matches.find(({ isActive }) => isActive !== false);
  const cancel = { testID: 'btn-walk-in-cancel', title: TEXTS.cancel, onPress: onClose };
  return (
    <BottomSheet
      visible
      testID="sheet-walk-in-matches"
      title={TEXTS.title}
      onClose={onClose}
      footer={
        active ? (
          <SheetActions
            primary={{
              testID: 'btn-walk-in-as-fixed',
              title: TEXTS.asFixed,
              // All matches are listed, but only this first active one can be taken.
              onPress: () => onTake(active),
            }}
            secondary={cancel}
          />
        ) : (
          <AppButton variant="secondary" {...cancel} />
        )
      }
    >
      <AppText>{TEXTS.known}</AppText>
      {matches.map((buyer) => (
        <AppText key={buyer.shopNetworkId} variant="label">
          {buyerTitle(customerKindOf(buyer), buyer) + (buyer.isActive === false ? TEXTS.inactive : '')}
        </AppText>
      ))}
      {!active && <InlineMessage tone="danger" text={TEXTS.allInactive} />}
    </BottomSheet>
  );
}

/*
 * Draws the sheet in which a buyer sets a quantity and picks the basket for one item. The state
 * and the saving live in `useBasketAddition`; this component only turns its result into texts,
 * button states and fields. The quantity flows from the hook through `useFormQty` into the stepper
 * and back by `setQty`, and the chosen basket comes back by `choose`. Whether that basket already
 * holds the item decides if saving means adding, changing or removing.
 */
import { View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { MISSING } from '@/design/format/money';
import { FieldError } from '@/design/inputs/FieldError';
import { FieldArea } from '@/design/layout/typedField';
import { QueryView } from '@/design/lists/QueryView';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { useTheme } from '@/design/theme';
import { kindLabel } from '../../../orders/kinds';
import { packSummary } from '../../quantity/orderUnits';
import { QtyStepper } from '../../quantity/QtyStepper';
import { useFormQty } from '../../quantity/qtyInput';
import { BasketTargets } from './BasketTargets';
import { type AddedItem, useBasketAddition } from './basketAddition';

const TEXTS = {
  title: 'افزودن به سبد خرید',
  qty: 'تعداد',
  qtyOfItem: 'تعداد کالا',
  saveQty: 'ذخیرهٔ تعداد',
  remove: 'حذف از سبد',
  create: 'ساخت سبد و افزودن',
  add: 'افزودن به سبد',
  draftsFailed: 'دریافت فهرست سبدهای خرید با خطا مواجه شد.',
  slow: 'پاسخ سرور طول کشیده است. می‌توانید این صفحه را ببندید؛ ثبت ادامه پیدا می‌کند.',
  linesFailed: 'دریافت کالاهای این سبد انجام نشد.',
  // Expects the quantity as text, with its digits already converted.
  inBasket: (qty: string) =>
    `این کالا الان ${qty} عدد در این سبد است؛ تعداد بالا جایگزین آن می‌شود (صفر یعنی حذف از سبد).`,
} as const;

/**
 * Everything but the store name and `onClose` is handed on to the hook as one object.
 */
type AddToBasketSheetProps = AddedItem & { storeName: string; onClose: () => void };

/** Puts an item into a basket that the buyer chooses, or changes how many of it lie there. */
export function AddToBasketSheet({ storeName, onClose, ...added }: AddToBasketSheetProps) {
  const { space } = useTheme();
  const { kind, item } = added;
  // `onClose` serves twice: the hook calls it after a successful save, and the sheet when the
  // buyer closes it.
  const addition = useBasketAddition(added, onClose);
  const { drafts, lines, held, qty, missing, isSaving } = addition;
  const input = useFormQty(qty, addition.setQty);
  // A missing basket is reported before a missing quantity, and both before the result of a save.
  // The first two stay null until a save was tried, so an untouched sheet shows no error.
  const message = missing.target ?? missing.qty ?? addition.message;
  // Empty when there is nothing to say about packs, and then its text is not drawn.
  const packing = packSummary(item);

  const toBasket = addition.isCreating ? TEXTS.create : TEXTS.add;
  // Zero is a removal only for an item the basket holds. With 4 held and 0 typed the button turns
  // into a red removal; with none held it keeps its adding title, and saving asks for a quantity.
  const isRemoval = !!held && qty <= 0;
  const inBasket = isRemoval ? TEXTS.remove : TEXTS.saveQty;
  // The sheet is busy during a save, except for a slow one into a basket that exists, which goes
  // on without the sheet. A save that has yet to make its basket keeps it busy to the end. A
  // failed refresh of the drafts disables the button only if no earlier list is there.
  return (
    <BottomSheet
      visible
      testID="sheet-add-to-basket"
      title={TEXTS.title}
      busy={isSaving && !addition.goesOnAlone}
      onClose={onClose}
      footer={
        <View style={{ gap: space[3] }}>
          {addition.isOverdue && (
            <InlineMessage testID="add-to-basket-slow" tone="warning" text={TEXTS.slow} />
          )}
          {message !== '' && <InlineMessage testID="add-to-basket-error" tone="danger" text={message} />}
          <AppButton
            testID="btn-add-to-basket-save"
            title={held ? inBasket : toBasket}
            variant={isRemoval ? 'danger' : 'primary'}
            // Until the drafts are known, "no target" would open one basket too many.
            disabled={!drafts.data && drafts.isError}
            loading={isSaving || drafts.isLoading || lines.isLoading}
            onPress={addition.save}
          />
        </View>
      }
    >
      <View style={{ gap: space[1] }}>
        <AppText variant="heading4" numberOfLines={2}>
          {item.title || MISSING}
        </AppText>
        <AppText variant="caption" tone="muted">
          {`فروشنده: ${storeName || MISSING} · ${kindLabel(kind)}`}
        </AppText>
      </View>
      <FieldArea style={{ gap: space[2], alignItems: 'flex-start' }}>
        <AppText variant="label">{`${TEXTS.qty} *`}</AppText>
        <QtyStepper
          testID="add-to-basket-qty"
          accessibilityLabel={TEXTS.qtyOfItem}
          input={input}
          pack={item}
        />
        <FieldError text={missing.qty} />
        {packing !== '' && (
          <AppText testID="add-to-basket-pack" variant="caption" tone="muted">
            {packing}
          </AppText>
        )}
      </FieldArea>
      {held && (
        <InlineMessage
          testID="add-to-basket-existing"
          text={TEXTS.inBasket(toPersianDigits(held.qty ?? 0))}
        />
      )}
      <QueryView query={drafts} failed={TEXTS.draftsFailed} skeletons={[80]}>
        {() => (
          <BasketTargets
            baskets={addition.baskets}
            campaigns={addition.campaigns}
            target={addition.target}
            error={missing.target}
            onChoose={addition.choose}
          />
        )}
      </QueryView>
      {/* The button shows that they are being read. */}
      <QueryView query={lines} failed={TEXTS.linesFailed} skeletons={[]}>
        {() => null}
      </QueryView>
    </BottomSheet>
  );
}

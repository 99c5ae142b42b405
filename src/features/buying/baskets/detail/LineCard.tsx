/*
 * Shows one line of a basket and lets the buyer change its quantity or delete it. Two hooks carry
 * the writing: `useBasketQty` for the stepper, and `useLineRemoval` for the question, the deletion
 * and its outcome. They meet in LineCard, which hands the removal's `forget` to the quantity input
 * and shows one problem at a time. Prices and net amounts are worked out by `lineFigures` from the
 * line and its estimate, and PriceBox and LineNet only lay them out.
 */
import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { shownText } from '@/core/writes/failures';
import { AppText } from '@/design/AppText';
import { IconButton } from '@/design/feedback/IconButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { showToast } from '@/design/feedback/toast';
import { formatMoney, MISSING } from '@/design/format/money';
import { withRial } from '@/design/format/texts';
import { useUntilPressIsOver } from '@/design/inputs/useUntilPressIsOver';
import { Badge } from '@/design/layout/Badge';
import { Card } from '@/design/layout/Card';
import { FieldArea } from '@/design/layout/typedField';
import { ConfirmSheet } from '@/design/sheets/ConfirmSheet';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { ItemUseRow } from '@/design/text/ItemUseRow';
import { useTheme } from '@/design/theme';
import { DIRECTION } from '@/platform/direction';
import { vehiclesFrom } from '../../../orders/items/uses';
import { FavoriteButton } from '../../items/FavoriteButton';
import { RialAmount } from '../../items/RialAmount';
import { orderQtyError, packSummary } from '../../quantity/orderUnits';
import { QtyStepper } from '../../quantity/QtyStepper';
import { useIsSlow } from '../../useIsSlow';
import { itemOfLine } from '../itemWrites';
import type { BasketLine } from '../records';
import { useBasketQty, useDeleteLine } from '../useItemWrites';
import { type LineEstimate, type LineFigures, lineFigures } from './lineFigures';

const TEXTS = {
  mandatory: 'اجباری طرح',
  price: 'قیمت',
  salePolicy: 'سیاست فروش',
  askPrice: 'استعلام قیمت',
  removeTitle: 'حذف قلم',
  remove: 'حذف',
  removed: 'قلم از سبد حذف شد.',
  removing: 'حذف این قلم در جریان است.',
  failed: 'تغییر ثبت نشد؛ دوباره تلاش کنید.',
  question: (item: string) => `آیا از حذف ${item} اطمینان دارید؟`,
} as const;

type LineCardProps = {
  line: BasketLine;
  orderHeaderId: string;
  ownerNetworkId: string;
  /** The basket's campaign names the item, so that the line cannot be taken out. */
  campaignItem: boolean;
  /**
   * Adds the badge and nothing else; whether the line can be deleted depends on `campaignItem`.
   */
  mandatory: boolean;
  estimate?: LineEstimate;
  onInfo: () => void;
};

export function LineCard(props: LineCardProps) {
  const { line, orderHeaderId, ownerNetworkId, campaignItem, mandatory, estimate, onInfo } = props;
  const { color, space } = useTheme();
  const { orderDetailId: id } = line;
  // Has to come before the quantity input, which takes `removal.forget` as an argument.
  const removal = useLineRemoval(orderHeaderId, line);
  // The input starts from the stored quantity, with 0 for a line that has none. From here on there
  // are two quantities: `input.qty`, which may be ahead of the service, and `line.qty`, which the
  // service holds.
  const input = useBasketQty(itemOfLine(orderHeaderId, line), line.qty ?? 0, line, removal.forget);
  // The next edit forgets the removal: until then it is what was tried last.
  const problem = removal.problem ?? input.problem;
  const figures = lineFigures(line, estimate);
  const name = line.itemDesc ?? '';
  const packing = packSummary(line);
  // Checks the quantity in the field, not the stored one, so the buyer is told while typing: with
  // cartons of 40, a 4 brings up the hint about multiples of 40.
  const warning = useUntilPressIsOver(orderQtyError(input.qty, line));

  // The delete button passes on `input.qty`, the number the buyer has in view, and is disabled
  // while a deletion runs. LineNet gets the stored `line.qty` instead and is left out when that is
  // 0 or absent, so the net amount can lag behind the stepper for a moment.
  return (
    <Card testID={`basket-line-${id}`}>
      <View style={[styles.top, { gap: space[2] }]}>
        <FavoriteButton
          testID={`btn-line-favorite-${id}`}
          marketSourceBaseItemId={line.msbiId}
          ownerNetworkId={ownerNetworkId}
          title={name}
        />
        <Pressable
          testID={`btn-line-info-${id}`}
          accessibilityRole="button"
          accessibilityLabel={`اطلاعات ${name}`}
          onPress={onInfo}
          style={[styles.fill, { gap: space[1] }]}
        >
          <AppText variant="label" numberOfLines={2}>
            {name || MISSING}
          </AppText>
          <View style={[styles.wrap, { gap: space[1] }]}>
            {!!line.partNumber && <Chip text={line.partNumber} isCode />}
            {!!line.producer && <Chip text={line.producer} />}
            {mandatory && <Badge testID={`line-mandatory-${id}`} tone="warning" label={TEXTS.mandatory} />}
          </View>
        </Pressable>
        {!campaignItem && (
          <IconButton
            testID={`btn-line-delete-${id}`}
            icon="trash-can-outline"
            label={`حذف ${name}`}
            disabled={removal.isPending}
            onPress={() => removal.ask(input.qty)}
          />
        )}
      </View>
      <View style={[styles.rule, { backgroundColor: color.borderSubtle }]} />
      <ItemUseRow
        testID={`line-vehicles-${id}`}
        kind="vehicles"
        titles={vehiclesFrom(line.vehicles).map(({ title }) => title)}
        size={20}
        textVariant="label"
      />
      <PriceBox line={line} figures={figures} />
      <FieldArea style={{ gap: space[3] }}>
        <View style={[styles.row, { gap: space[3] }]}>
          {!!line.qty && <LineNet id={id} qty={line.qty} netText={figures.netText} />}
          <QtyStepper
            testID={`line-qty-${id}`}
            accessibilityLabel={`تعداد ${name}`}
            size="sm"
            input={input}
            pack={line}
          />
        </View>
        {!!packing && (
          <AppText testID={`line-pack-${id}`} variant="caption" tone="muted">
            {packing}
          </AppText>
        )}
        {warning && <InlineMessage tone="warning" text={warning} />}
        {removal.isSlow && <InlineMessage text={TEXTS.removing} />}
        {problem && <InlineMessage tone="danger" text={problem} />}
      </FieldArea>
      <SheetHolder sheet={removal.seenQty}>
        {(seenQty) => (
          <ConfirmSheet
            testID="sheet-line-delete"
            confirmTestID="btn-line-delete-confirm"
            cancelTestID="btn-line-delete-cancel"
            title={TEXTS.removeTitle}
            message={TEXTS.question([line.partNumber, line.itemDesc].filter(Boolean).join(' '))}
            confirmLabel={TEXTS.remove}
            onConfirm={() => removal.remove(seenQty)}
            onClose={removal.close}
          />
        )}
      </SheetHolder>
    </Card>
  );
}

/** Takes the line out of the basket once the buyer has agreed. */
function useLineRemoval(orderHeaderId: string, line: BasketLine) {
  // The mutation holds the progress and the failure. The state below holds just the question, so
  // closing the sheet does not wipe out a failure message.
  const removal = useDeleteLine();
  /** What the buyer saw of its quantity when asked; null while nothing is asked. */
  const [seenQty, setSeenQty] = useState<number | null>(null);
  const close = () => setSeenQty(null);
  // Drives two things at once: the sheet gives way, and the card shows that the removal is in
  // progress.
  const isSlow = useIsSlow(removal.isPending);
  return {
    isPending: removal.isPending,
    isSlow,
    problem: removal.isError ? shownText(removal.error, TEXTS.failed) : null,
    // Resets a failed removal only. Typing while a deletion is still running must not reset it, or
    // the card would lose track of it and enable the delete button again.
    forget: () => removal.isError && removal.reset(),
    // Nobody has to wait before the question for an answer that is late.
    seenQty: isSlow ? null : seenQty,
    ask: setSeenQty,
    close,
    // Sends the quantity seen when the question was asked, not the current one, so that a change
    // made by someone else meanwhile can be noticed: asked at 200 while the service holds 120, the
    // line stays and the card says why.
    async remove(seen: number) {
      // The outcome is handled on the promise and not in callbacks given to `mutate`, which would
      // not run once the card is unmounted, as may happen when its line is gone. A failure is
      // swallowed here because `problem` already reads it from the mutation.
      await removal.mutateAsync({ ...itemOfLine(orderHeaderId, line), seenQty: seen }).then(
        () => showToast(TEXTS.removed),
        () => {},
      );
      // Runs after success and failure alike. For a slow removal the sheet is already out of
      // sight, and clearing the quantity keeps it from coming back when `isSlow` ends.
      close();
    },
  };
}

/**
 * A code, such as a part number, is set from left to right so that its characters keep their order
 * within the Persian text. For other texts the spread of `false` adds no props.
 */
function Chip({ text, isCode = false }: { text: string; isCode?: boolean }) {
  const { color, radius, space } = useTheme();
  return (
    <View
      style={{
        maxWidth: '100%',
        paddingHorizontal: space[2],
        borderRadius: radius.md,
        backgroundColor: isCode ? color.bgSurfaceSunken : color.accentSubtle,
      }}
    >
      <AppText
        variant="caption"
        tone={isCode ? 'secondary' : 'accent'}
        style={styles.figures}
        {...(isCode && DIRECTION.ltr)}
      >
        {text}
      </AppText>
    </View>
  );
}

/** What the line comes to, in the quantity that the service holds. */
function LineNet({ id, qty, netText }: { id: string; qty: number; netText: string }) {
  const { color } = useTheme();
  // The text and the upright rule are siblings in the caller's row, so the rule comes and goes
  // with the text and never stands alone beside the stepper.
  return (
    <>
      <View style={styles.fill}>
        <AppText testID={`line-net-qty-${id}`} variant="caption" tone="muted">
          {`تعداد ${toPersianDigits(qty)} عدد`}
        </AppText>
        <AppText testID={`line-net-${id}`} variant="heading5">
          <RialAmount text={netText} variant="heading5" />
        </AppText>
      </View>
      <View style={[styles.upright, { backgroundColor: color.borderSubtle }]} />
    </>
  );
}

/**
 * Decides between three cases, in this order. A sale policy wins even where a unit price is known,
 * and shows the line's own price text, or a fixed caption if that is blank. Without a unit price
 * the buyer is told to ask. Otherwise the price is shown: a unit of 1000 with 10 percent and a net
 * of 900 gives 1000 struck through, a badge of ۱۰٪ and 900 in large type.
 */
function PriceBox({ line, figures }: { line: BasketLine; figures: LineFigures }) {
  const { color, radius, space } = useTheme();
  const { orderDetailId: id, priceStr } = line;
  // `percent` is compared with null, so a discount of 0 would still show the struck price and the
  // badge. Where `unitNet` is null, the large figure falls back to `unit`.
  const { unit, percent, unitNet } = figures.pricing;
  return (
    <View
      testID={`line-price-${id}`}
      style={[
        styles.wrap,
        {
          columnGap: space[2],
          paddingHorizontal: space[3],
          paddingVertical: space[2],
          borderRadius: radius.lg,
          backgroundColor: color.bgSurfaceSunken,
        },
      ]}
    >
      <AppText variant="caption" tone="muted">
        {TEXTS.price}
      </AppText>
      {figures.policy ? (
        <AppText variant="label" tone="danger">
          {priceStr?.trim() ? toPersianDigits(priceStr) : TEXTS.salePolicy}
        </AppText>
      ) : unit === null ? (
        <AppText variant="label" tone="muted">
          {TEXTS.askPrice}
        </AppText>
      ) : (
        <>
          {percent !== null && (
            <>
              <AppText
                testID={`line-price-before-${id}`}
                variant="caption"
                tone="muted"
                style={styles.struck}
              >
                {formatMoney(unit)}
              </AppText>
              <Badge testID={`line-discount-${id}`} tone="danger" label={`${toPersianDigits(percent)}٪`} />
            </>
          )}
          <AppText variant="heading3" style={{ color: color.accentDefault }}>
            <RialAmount text={withRial(formatMoney(unitNet ?? unit))} variant="heading3" />
          </AppText>
        </>
      )}
    </View>
  );
}

/**
 * `minWidth: 0` in `fill` allows the column to become narrower than its text, so that a long name
 * wraps instead of pushing the buttons out. `upright` stretches itself because `row` centres its
 * children, which would leave a rule without a height invisible.
 */
const styles = StyleSheet.create({
  top: { flexDirection: 'row', alignItems: 'flex-start' },
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-end' },
  wrap: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center' },
  fill: { flex: 1, minWidth: 0 },
  rule: { height: StyleSheet.hairlineWidth },
  upright: { width: 1, alignSelf: 'stretch' },
  figures: { fontVariant: ['tabular-nums'] },
  struck: { textDecorationLine: 'line-through', fontVariant: ['tabular-nums'] },
});

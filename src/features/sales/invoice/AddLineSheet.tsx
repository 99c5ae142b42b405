/*
 * Shows a bottom sheet that adds one catalog item to an invoice in two steps: search and choose,
 * then type a quantity and submit. `useNewLine` holds the chosen item, the typed quantity and the
 * add request, and the sheet shows the search as long as no item is chosen. The search text
 * belongs to the parent, so it outlives this sheet. After a successful add the parent is told
 * through `onAdded`, or `onClose` runs when the new line has no id; the sheet does not clear its
 * own form.
 */
import { useRef, useState } from 'react';
import { Pressable } from 'react-native';
import type { useSettledSearch } from '@/core/debounced';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { EmptyState } from '@/design/feedback/EmptyState';
import { formatMoney } from '@/design/format/money';
import { withRial } from '@/design/format/texts';
import { showMistake } from '@/design/inputs/FieldError';
import { SearchField } from '@/design/inputs/SearchField';
import { TextField } from '@/design/inputs/TextField';
import { Card } from '@/design/layout/Card';
import { PagedResults } from '@/design/lists/PagedResults';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { VehicleBadges } from '@/design/text/VehicleBadges';
import { useTheme } from '@/design/theme';
import { vehiclesFrom } from '../../orders/items/uses';
import { type SaleKind, useSaleKind } from '../kinds';
import { LineSheetFooter } from './lines/LineSheetFooter';
import { useAddLine, useItemSearch } from './queries';
import type { QuickSearchItem } from './records';
import { minOrderOf, numberTextOf, parseNumberText } from './rules';

/**
 * Keyed by kind of sale, and `satisfies` makes a kind without an entry a compile error while the
 * literal types are kept.
 */
const TEXTS = {
  goods: {
    title: 'افزودن کالا',
    placeholder: 'جست‌وجوی کد یا شرح کالا',
    label: 'کد یا شرح کالا',
    hint: 'کد یا شرح کالا را بنویسید.',
    failed: 'جست‌وجوی کالا انجام نشد.',
    notFound: 'کالای پیدا نشد.',
    more: 'کالاهای بیشتر',
    another: 'کالا دیگر',
  },
  service: {
    title: 'افزودن خدمت',
    placeholder: 'جست‌وجوی کد یا شرح خدمت',
    label: 'کد یا شرح خدمت',
    hint: 'کد یا شرح خدمت را بنویسید.',
    failed: 'جست‌وجوی خدمت انجام نشد.',
    notFound: 'خدمتی پیدا نشد.',
    more: 'خدمت‌های بیشتر',
    another: 'خدمت دیگر',
  },
} as const satisfies Record<SaleKind, object>;

const QTY_TEXTS = {
  title: 'تعداد درخواست',
  field: 'درخواست',
  required: 'تعداد درخواست را وارد کنید.',
  salePolicy: 'این کالا دارای سیاست فروش است.',
  submit: 'ثبت درخواست',
  history: 'تاریخچه فروش',
} as const;

export const TYPING_PAUSE_MS = 400;

type AddLineSheetProps = {
  orderHeaderId: string;
  /** The last one stays for the next time. */
  search: ReturnType<typeof useSettledSearch>;
  onClose: () => void;
  /**
   * Called only when the add returned a line id; `qty` is the parsed number that was sent, not the
   * typed text.
   */
  onAdded: (orderDetailId: string, item: QuickSearchItem, qty: number) => void;
  onHistory: (item: QuickSearchItem) => void;
};

/** Finds an item of the seller's own catalog and adds it to the invoice. */
export function AddLineSheet({ orderHeaderId, search, onClose, onAdded, onHistory }: AddLineSheetProps) {
  const { kind, service } = useSaleKind();
  // Called before the early return below, as hooks must run in the same order on every render.
  const { item, choose, qtyText, setQtyText, qtyError, isAdding, error, submit } = useNewLine(
    orderHeaderId,
    onAdded,
    onClose,
  );

  // Choosing null brings this branch back, which is how the "another" button returns to the search
  // with its text intact.
  if (!item) {
    return (
      <BottomSheet visible testID="sheet-add-line" title={TEXTS[kind].title} onClose={onClose}>
        <ItemSearch input={search.input} onType={search.type} text={search.text.trim()} onChoose={choose} />
      </BottomSheet>
    );
  }

  // In a service sale the flag is ignored, so neither the red part number nor the policy notice
  // appears.
  const isSalePolicy = !service && !!item.hasDisplayColor;
  return (
    <BottomSheet
      visible
      testID="sheet-add-line"
      title={QTY_TEXTS.title}
      busy={isAdding}
      onClose={onClose}
      footer={
        <LineSheetFooter testID="sheet-add-line" error={error}>
          <AppButton
            fillsRow
            testID="btn-add-line-submit"
            title={QTY_TEXTS.submit}
            loading={isAdding}
            disabled={isAdding}
            onPress={submit}
          />
          <AppButton
            fillsRow
            testID="btn-add-line-history"
            variant="secondary"
            title={QTY_TEXTS.history}
            disabled={isAdding}
            onPress={() => onHistory(item)}
          />
          <AppButton
            fillsRow
            testID="btn-add-line-back"
            variant="secondary"
            title={TEXTS[kind].another}
            disabled={isAdding}
            onPress={() => choose(null)}
          />
        </LineSheetFooter>
      }
    >
      <Card>
        <AppText variant="label" tone={isSalePolicy ? 'danger' : 'primary'}>
          {toPersianDigits(item.partNumber ?? '')}
        </AppText>
        <AppText>{item.baseItemName || item.itemDesc}</AppText>
        <AppText variant="caption" tone="muted">
          {withRial(termsOf(item))}
        </AppText>
      </Card>
      {isSalePolicy && <AppText tone="danger">{QTY_TEXTS.salePolicy}</AppText>}
      <TextField
        testID="input-add-line-qty"
        label={QTY_TEXTS.field}
        required
        keyboardType="number-pad"
        ltr
        autoFocus
        editable={!isAdding}
        value={toPersianDigits(qtyText)}
        onChangeText={(typed) => setQtyText(numberTextOf(typed))}
        onSubmitEditing={submit}
        error={qtyError}
      />
    </BottomSheet>
  );
}

/** The item that was found, with the quantity that is typed for it. */
function useNewLine(orderHeaderId: string, onAdded: AddLineSheetProps['onAdded'], onFinished: () => void) {
  // Only the wording of the minimum message depends on the kind of sale; the check itself is the
  // same.
  const { noun } = useSaleKind();
  const [item, setItem] = useState<QuickSearchItem | null>(null);
  const [qtyText, setQtyText] = useState('');
  // Holds the error back until the first submit, so an untouched field does not open with a
  // complaint.
  const [tried, setTried] = useState(false);
  const add = useAddLine(orderHeaderId);
  // The button and the keyboard's key can both submit before the sheet shows that it is busy.
  const isAdding = useRef(false);

  // Derived on each render, so the error follows the typing. With a minimum of 4, an empty field
  // asks for a quantity, 3 gives the minimum message, and 4 gives no error. A quantity of 0 is
  // falsy and is treated as missing.
  const qty = parseNumberText(qtyText);
  const minimum = minOrderOf(item);
  const qtyError = !qty
    ? QTY_TEXTS.required
    : qty < minimum
      ? `حداقل تعداد خرید برای این ${noun} ${toPersianDigits(minimum)} است.`
      : undefined;

  return {
    item,
    // Starts over for the next item: the last request's error, the quantity and the shown
    // validation all go, so nothing typed for one item carries over to another.
    choose(next: QuickSearchItem | null) {
      add.reset();
      setItem(next);
      setQtyText('');
      setTried(false);
    },
    qtyText,
    setQtyText,
    qtyError: tried ? qtyError : undefined,
    isAdding: add.isPending,
    error: add.error,
    async submit() {
      // Set before any exit, so a press that is refused also reveals the field's error.
      setTried(true);
      // The ref changes at once, whereas `add.isPending` is seen only after a render; a second
      // submit in between would add the line twice.
      if (!item || isAdding.current) return;
      // `qtyError` here is the unfiltered one from the closure, so validation does not wait for
      // `tried` to take effect.
      if (!qty || qtyError) return showMistake();
      isAdding.current = true;
      try {
        const { ownerMarketSourceBaseItemId, marketSourceBaseItemId } = item;
        // Rejects when the add fails, which skips both callbacks and leaves item and quantity in
        // place for another try.
        const orderDetailId = await add.mutateAsync({
          orderHeaderId,
          ownerMarketSourceBaseItemId,
          marketSourceBaseItemId,
          orderQty: qty,
        });
        // A line that was not found is in the invoice all the same: the form must not offer it again.
        if (orderDetailId === null) onFinished();
        else onAdded(orderDetailId, item, qty);
      } catch {
        // It was told, and the form keeps what was typed.
      }
      // Reached after success and after failure alike, since the catch swallows the error; without
      // it a failed add would block every later submit.
      isAdding.current = false;
    },
  };
}

/**
 * Shared by the result row and the chosen item's card, so both show the same terms. A missing
 * minimum or price is shown as zero.
 */
const termsOf = ({ mrq, salePrice }: QuickSearchItem) =>
  `حداقل سفارش: ${toPersianDigits(mrq ?? 0)} · قیمت: ${formatMoney(salePrice ?? 0)}`;

type ItemSearchProps = {
  /**
   * The raw text in the field, which may be ahead of `text` while the user is still typing.
   */
  input: string;
  onType: (text: string) => void;
  /** What is searched for by now. */
  text: string;
  onChoose: (item: QuickSearchItem) => void;
};

function ItemSearch({ input, onType, text, onChoose }: ItemSearchProps) {
  const { kind } = useSaleKind();
  const texts = TEXTS[kind];
  const search = useItemSearch(text, kind);
  // Joins the pages loaded so far into one list; before the first answer there are no pages and
  // the list is empty.
  const items = search.data?.pages.flatMap(({ list }) => list) ?? [];

  // The field spins for a new search but not while a further page loads. With an empty `text` the
  // hint takes the place of the results, so old results are not shown under a cleared search.
  return (
    <>
      <SearchField
        testID="input-add-line-search"
        placeholder={texts.placeholder}
        accessibilityLabel={texts.label}
        value={input}
        onChangeText={onType}
        busy={search.isFetching && !search.isFetchingNextPage}
      />
      {text ? (
        <PagedResults
          testID="add-line"
          query={search}
          failed={texts.failed}
          empty={
            <EmptyState
              testID="add-line-empty"
              title={texts.notFound}
              description="عبارت جستجو را تغییر دهید."
            />
          }
          more={{ title: texts.more, testID: 'btn-add-line-more' }}
          skeletonHeight={56}
        >
          {items.map((item) => (
            <ItemRow key={keyOf(item)} item={item} onPress={onChoose} />
          ))}
        </PagedResults>
      ) : (
        <AppText variant="caption">{texts.hint}</AppText>
      )}
    </>
  );
}

/**
 * Joins both ids, so two offers that share a `marketSourceBaseItemId` but differ in the owner's id
 * keep separate keys. A missing owner id leaves the part before the bar empty.
 */
const keyOf = ({ ownerMarketSourceBaseItemId, marketSourceBaseItemId }: QuickSearchItem) =>
  `${ownerMarketSourceBaseItemId ?? ''}|${marketSourceBaseItemId}`;

type ItemRowProps = { item: QuickSearchItem; onPress: (item: QuickSearchItem) => void };

function ItemRow({ item, onPress }: ItemRowProps) {
  const { service } = useSaleKind();
  const { color, radius, space } = useTheme();
  // `display` wins when it is not empty; otherwise the row is labelled with part number and name,
  // each blank when missing.
  const { display, partNumber, baseItemName } = item;
  return (
    <Pressable
      testID={`add-line-item-${item.marketSourceBaseItemId}`}
      accessibilityRole="button"
      accessibilityLabel={display || `${partNumber ?? ''} ${baseItemName ?? ''}`}
      onPress={() => onPress(item)}
      style={({ pressed }) => ({
        gap: space[1],
        padding: space[3],
        borderWidth: 1,
        borderRadius: radius.md,
        borderColor: color.borderSubtle,
        backgroundColor: pressed ? color.bgSurfaceSunken : color.bgSurface,
      })}
    >
      <AppText variant="label" tone={item.hasDisplayColor && !service ? 'danger' : 'primary'}>
        {toPersianDigits(display || `${partNumber ?? ''} | ${baseItemName ?? ''}`)}
      </AppText>
      <AppText variant="caption" tone="muted">
        {termsOf(item)}
      </AppText>
      <VehicleBadges vehicles={vehiclesFrom(item.vehicles)} />
    </Pressable>
  );
}

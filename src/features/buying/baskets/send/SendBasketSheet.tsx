/*
 * Shows what of a basket will go to the seller, lets a buyer of goods choose the receiving
 * warehouse, and sends the basket when confirmed. Quantities typed last are settled first, and
 * only then is the header read that the totals come from. A confirmation stores the warehouse if
 * the basket does not hold it yet, and then sends together with the contents that were on screen,
 * so that a change made meanwhile can be told. Failures of these steps become one message in the
 * footer and leave the sheet open. Services skip the warehouse and the campaign.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { shownText } from '@/core/writes/failures';
import { AppText } from '@/design/AppText';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { Skeleton } from '@/design/feedback/Skeleton';
import { showToast } from '@/design/feedback/toast';
import { formatMoney, MISSING } from '@/design/format/money';
import { withRial } from '@/design/format/texts';
import { showMistake } from '@/design/inputs/FieldError';
import { StepsAside } from '@/design/layout/StepsAside';
import { MdiIcon, type MdiName } from '@/design/MdiIcon';
import { SearchableChoiceList } from '@/design/pickers/SearchableChoiceList';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { FormSection } from '@/design/sheets/FormSection';
import { SheetActions } from '@/design/sheets/SheetActions';
import { toneColors, useTheme } from '@/design/theme';
import type { BuyingKind } from '../../../orders/kinds';
import { kindLabel } from '../../../orders/kinds';
import { useBasketCampaign, useBasketCampaignEstimate, useSellerOfNetwork } from '../../campaigns/queries';
import { useBasketHeader, useSendBasket } from '../queries';
import type { BasketRow } from '../records';
import { contentsOf } from '../rules';
import { useReceivingWarehouse } from './receivingWarehouse';
import { useTypedQuantities } from './typedQuantities';

const TEXTS = {
  title: 'تأیید ارسال سبد به فروشنده',
  seller: 'فروشنده',
  none: 'هیچ ردیفی برای ارسال آماده نیست.',
  noneDetail: 'لطفاً تعداد حداقل یک کالا را مشخص کنید.',
  readyDetail: 'ردیف‌های دارای تعداد',
  zeroDetail: 'ردیف‌های با تعداد صفر؛ ارسال نمی‌شوند و از سبد حذف می‌شوند.',
  warehouse: 'انبار خود را انتخاب کنید',
  warehouseSearch: 'جستجوی انبار',
  warehouses: 'انبارها',
  noWarehouses: 'انباری تعریف نشده است.',
  warehouseRequired: 'انتخاب انبار الزامی است.',
  warehouseHint:
    'در صورت نیاز به اضافه کردن انبار جدیدی به لیست انبارها، از «آدرس انبارها» در وب اقدام کنید.',
  warehouseFailed: 'انبار ثبت نشد؛ دوباره تلاش کنید.',
  failed: 'سبد فرستاده نشد؛ دوباره تلاش کنید.',
  confirm: 'تأیید و ارسال',
  sending: 'در حال ارسال...',
  unsaved: 'تعداد یکی از کالاها هنوز ثبت نشده است؛ سبد تا ثبت آن فرستاده نمی‌شود.',
  cancel: 'انصراف',
  intro: (store: string) => `فقط ردیف‌هایی که تعداد سفارش آن‌ها بیشتر از صفر است، برای ${store} ارسال می‌شوند.`,
  ready: (count: string) => `${count} ردیف آماده ارسال`,
  allReady: (count: string) => `تمام ${count} ردیف سبد آماده ارسال هستند.`,
  leftOut: (count: string) => `${count} ردیف خارج از ارسال`,
  value: (value: string, kind: string, items: string) => `ارزش سبد: ${value} · تعداد ${kind}: ${items}`,
  warehouseType: (type: string) => `نوع انبار: ${type}`,
  // Without a store name both the name and the space after it are left out, so no double space
  // remains.
  sent: (store: string) => `سبد ${store && `${store} `}برای فروشنده ارسال شد.`,
} as const;

/**
 * The optional fields stand in for the header while it isn't read or can't be; an opener that
 * knows only the ids and the name can leave them out.
 */
type SendableBasket = Pick<BasketRow, 'orderHeaderId' | 'storeId' | 'storeName'> &
  Partial<Pick<BasketRow, 'itemCount' | 'totalStr' | 'total'>>;

type SendBasketSheetProps = {
  basket: SendableBasket;
  kind: BuyingKind;
  onClose: () => void;
  /**
   * Called after `onClose`, and only when the basket was sent; cancelling does not call it.
   */
  onSent?: () => void;
};

/**
 * `visible` is fixed, so the owner opens and closes the sheet by mounting and unmounting it. Each
 * mount starts without an attempt or a message, and settles the typed quantities anew.
 */
export function SendBasketSheet({ basket, kind, onClose, onSent }: SendBasketSheetProps) {
  const { orderHeaderId, storeName } = basket;
  const isGoods = kind === 'goods';
  // Set by the first confirmation and never taken back: a missing warehouse is marked as a mistake
  // only from then on, and the mark goes once one is chosen.
  const [attempted, setAttempted] = useState(false);
  // Why a write of this sheet failed. Problems with typed quantities are kept by `typed` and
  // cleared there.
  const [message, setMessage] = useState('');
  const typed = useTypedQuantities(orderHeaderId, TEXTS.failed);
  const { isSettling } = typed;

  // What was typed last is to be among the totals.
  const totals = useBasketHeader(orderHeaderId, !isSettling);
  // One that can't be read again says what the basket was at an earlier opening.
  const header = totals.isError ? undefined : totals.data;
  const contents = header && contentsOf(header);
  // A count of 0 from the header stands, because `??` passes over only null and undefined. Without
  // a header the basket's own count is used: unreadable header and `itemCount` 1 give 1.
  const rows = contents?.rows ?? basket.itemCount ?? 0;
  // Null until the header is read, or where it names none; the hook then falls back on what it has
  // written itself.
  const warehouse = useReceivingWarehouse(orderHeaderId, contents?.warehouseId ?? null, isGoods);
  const sendBasket = useSendBasket();
  // The time of the reading goes along, so that the estimate is asked for the lines as last read.
  // Without a readable header there is none.
  const estimate = useCampaignValue(basket, kind, header && totals.dataUpdatedAt);
  // From the most exact to the least: campaign estimate, header, text of the list, plain total.
  // `||` also passes over an empty text, which `??` would show.
  const value = estimate || contents?.value || basket.totalStr || formatMoney(basket.total);

  const zeroCount = header?.zeroQtyCount ?? 0;
  // Waits for the first answer, since `rows` is 0 until then for a basket that came without a
  // count, and the sheet would call it empty.
  const hasNothing = !totals.isPending && rows === 0;
  const isSending = sendBasket.isPending;
  // Only writes count. They lock the sheet, its cancel button and the choice of warehouse; during
  // a mere read the buyer can still leave.
  const isBusy = isSending || warehouse.isWriting;
  const lacksWarehouse = isGoods && !warehouse.chosen;
  // A failure of the sheet's own write goes before one of a typed quantity, as there is room for
  // one message.
  const problem = message || typed.problem;

  /** Whether it was done; the sheet says why not. */
  const attempt = async (write: () => Promise<unknown>, failed: string): Promise<boolean> => {
    // Turns a rejection into `false`, so callers can chain steps or leave the promise alone. An
    // earlier message is not cleared here; callers do that before they start.
    try {
      await write();
      return true;
    } catch (error) {
      setMessage(shownText(error, failed));
      return false;
    }
  };

  const writeWarehouse = (id: string) => attempt(() => warehouse.write(id), TEXTS.warehouseFailed);

  const pickWarehouse = ([next]: string[]) => {
    // An empty choice is ignored, so a warehouse can be replaced but not removed. A pick during a
    // write is dropped, which keeps two writes from crossing.
    if (!next || isBusy) return;
    setMessage('');
    // Not awaited: `attempt` has already caught a failure. The pick stays chosen though unstored,
    // and `send` writes it again.
    writeWarehouse(next);
  };

  const send = async (): Promise<boolean> => {
    // Taken once, before anything is awaited, so the warehouse written and the one named in `seen`
    // are the same.
    const { chosen, isStored } = warehouse;
    // The warehouse has to be in the basket before it goes. With `b` stored and a refused pick of
    // `a`, `a` is written again here, and a second refusal ends the sending.
    if (isGoods && chosen && !isStored && !(await writeWarehouse(chosen))) return false;
    // `seen` is what the buyer agreed to. Its warehouse is replaced by the chosen one, because the
    // header on screen may be older than the write just made, and the buyer's own change would
    // look like a colleague's. Without a readable header it is undefined: no contents were shown
    // to compare with.
    const shown = {
      seen: contents && { ...contents, warehouseId: chosen },
      isEstimated: !!estimate,
      nameOf: isGoods ? warehouse.nameOf : undefined,
    };
    return attempt(() => sendBasket.mutateAsync({ orderHeaderId, ...shown }), TEXTS.failed);
  };

  const confirm = async () => {
    // Set before the check below, which returns early; the list would otherwise not be marked.
    setAttempted(true);
    if (lacksWarehouse) return showMistake();
    setMessage('');
    // The order matters: if a quantity is still unsaved, `typed.confirm()` starts another try and
    // returns false, and nothing of the basket is written. After either failure the sheet stays
    // open with the reason.
    if (!typed.confirm() || !(await send())) return;
    showToast(TEXTS.sent(storeName ?? ''));
    onClose();
    onSent?.();
  };

  return (
    <BottomSheet
      visible
      testID="sheet-basket-send"
      title={TEXTS.title}
      onClose={onClose}
      busy={isBusy}
      footer={
        <SheetActions
          equal
          primary={{
            testID: 'btn-basket-send-confirm',
            title: isSending ? TEXTS.sending : TEXTS.confirm,
            loading: isSettling || totals.isFetching || warehouse.isWriting,
            disabled:
              isBusy || totals.isPending || hasNothing || (lacksWarehouse && !warehouse.options.length),
            onPress: confirm,
            iconAfter: true,
            icon: (color) => (
              <View style={styles.mirrored}>
                <MdiIcon name="send" size={18} color={color} />
              </View>
            ),
          }}
          secondary={{
            testID: 'btn-basket-send-cancel',
            title: TEXTS.cancel,
            disabled: isBusy,
            onPress: onClose,
          }}
        >
          {typed.isSlow && (
            <StepsAside>
              <InlineMessage testID="basket-send-unsaved" tone="warning" text={TEXTS.unsaved} />
            </StepsAside>
          )}
          {!!problem && <InlineMessage testID="basket-send-error" tone="danger" text={problem} />}
        </SheetActions>
      }
    >
      <AppText>{TEXTS.intro(storeName ? `«${storeName}»` : TEXTS.seller)}</AppText>
      {totals.isPending ? (
        <Skeleton height={120} />
      ) : hasNothing ? (
        <StatusRow
          testID="basket-send-none"
          tone="warning"
          icon="information"
          title={TEXTS.none}
          detail={TEXTS.noneDetail}
        />
      ) : (
        <SendSummary
          readyCount={toPersianDigits(rows)}
          leftOutCount={zeroCount > 0 ? toPersianDigits(zeroCount) : null}
          value={TEXTS.value(
            toPersianDigits(withRial(value)),
            kindLabel(kind),
            toPersianDigits(contents?.items ?? MISSING),
          )}
        />
      )}
      {isGoods && (
        <WarehouseChoice
          warehouse={warehouse}
          isMissing={attempted && lacksWarehouse}
          onPick={pickWarehouse}
        />
      )}
    </BottomSheet>
  );
}

/** What the basket comes to by its campaign; nothing where it has none, or that isn't known. */
function useCampaignValue(
  { orderHeaderId, storeId }: SendableBasket,
  kind: BuyingKind,
  linesReadAt: number | undefined,
): string | null | undefined {
  // Services ask for neither a seller nor a campaign.
  const isGoods = kind === 'goods';
  const seller = useSellerOfNetwork(isGoods ? storeId : null);
  const campaignId = useBasketCampaign(orderHeaderId, isGoods).data?.salesCampaignId;
  // The campaign is held back as null until the lines are read, so that no estimate is asked for
  // totals that may still change.
  const estimate = useBasketCampaignEstimate(
    seller,
    orderHeaderId,
    linesReadAt ? campaignId : null,
    linesReadAt ?? 0,
  ).data;
  // Both conditions are checked again, so nothing is given out without a campaign and a reading,
  // whatever the query returns. While the estimate loads this is undefined, and the caller falls
  // back on the other values.
  return campaignId && linesReadAt ? estimate?.totalNetStr : null;
}

/**
 * The counts come as finished texts. `leftOutCount` must be null for none: a zero as text is
 * truthy and would bring up the row of what is left out.
 */
type SendSummaryProps = { readyCount: string; leftOutCount: string | null; value: string };

function SendSummary({ readyCount, leftOutCount, value }: SendSummaryProps) {
  const { space } = useTheme();
  return (
    <View testID="basket-send-summary" style={{ gap: space[2] }}>
      <StatusRow
        testID="basket-send-ready"
        tone="success"
        icon="check-circle"
        title={leftOutCount ? TEXTS.ready(readyCount) : TEXTS.allReady(readyCount)}
        detail={leftOutCount ? TEXTS.readyDetail : undefined}
      />
      {leftOutCount && (
        <StatusRow
          testID="basket-send-zero"
          tone="neutral"
          icon="minus-circle"
          title={TEXTS.leftOut(leftOutCount)}
          detail={TEXTS.zeroDetail}
        />
      )}
      <AppText testID="basket-send-value" variant="caption" tone="muted">
        {value}
      </AppText>
    </View>
  );
}

type WarehouseChoiceProps = {
  /**
   * The state stays with the sheet, which also needs the choice for sending; this part only shows
   * it and reports picks.
   */
  warehouse: ReturnType<typeof useReceivingWarehouse>;
  /** The buyer has tried to send without one. */
  isMissing: boolean;
  /**
   * Gets a list although one warehouse is chosen; the sheet takes its first entry.
   */
  onPick: (ids: string[]) => void;
};

function WarehouseChoice({ warehouse, isMissing, onPick }: WarehouseChoiceProps) {
  // `current` is missing when the chosen warehouse isn't on the list; the list then shows no
  // selection.
  const { current, options, isLoading } = warehouse;
  const type = current?.warehouseTypeDesc;
  // Once the type of the warehouse is known it takes the place of the general hint. Neither is
  // shown beside the error of a missing choice.
  const hint = type ? TEXTS.warehouseType(type) : TEXTS.warehouseHint;
  return (
    <FormSection title={TEXTS.warehouse} required error={isMissing ? TEXTS.warehouseRequired : null}>
      {isLoading ? (
        <Skeleton height={48} />
      ) : (
        <SearchableChoiceList
          mode="single"
          testID="basket-send-warehouse"
          options={options}
          selected={current ? [current.warehouseId] : []}
          onChange={onPick}
          searchPlaceholder={TEXTS.warehouseSearch}
          listTitle={TEXTS.warehouses}
          emptyText={TEXTS.noWarehouses}
        />
      )}
      {!isMissing && (
        <AppText variant="caption" tone="muted">
          {hint}
        </AppText>
      )}
    </FormSection>
  );
}

type StatusRowProps = {
  tone: 'success' | 'neutral' | 'warning';
  icon: MdiName;
  title: string;
  detail?: string;
  testID: string;
};

function StatusRow({ tone, icon, title, detail, testID }: StatusRowProps) {
  const theme = useTheme();
  const { color, radius, space } = theme;
  const { fg, bg, border } = toneColors(theme, tone);
  // Neutral rows take their border and icon colour from the theme itself; title and background
  // follow the tone as in the others.
  const isNeutral = tone === 'neutral';
  return (
    <View
      testID={testID}
      style={[
        styles.status,
        {
          gap: space[3],
          padding: space[3],
          borderRadius: radius.lg,
          borderColor: isNeutral ? color.borderSubtle : border,
          backgroundColor: bg,
        },
      ]}
    >
      <MdiIcon name={icon} size={22} color={isNeutral ? color.textMuted : fg} />
      <View style={styles.texts}>
        <AppText variant="label" style={{ color: fg }}>
          {title}
        </AppText>
        {detail && (
          <AppText variant="caption" tone="muted">
            {detail}
          </AppText>
        )}
      </View>
    </View>
  );
}

/**
 * On the web a flex child does not get narrower than its content unless `minWidth` is 0; with it a
 * long title wraps beside the icon.
 */
const styles = StyleSheet.create({
  // The glyph points to the right; what is sent goes to the left.
  mirrored: { transform: [{ scaleX: -1 }] },
  status: { flexDirection: 'row', alignItems: 'center', borderWidth: 1 },
  texts: { flex: 1, minWidth: 0 },
});

import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useWarehouses, type Warehouse } from '@/core/lookups/warehouses';
import { toPersianDigits } from '@/core/text/digits';
import { shownText } from '@/core/writes/failures';
import { writeQueueOf } from '@/core/writes/writeQueue';
import { AppText } from '@/design/AppText';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { Skeleton } from '@/design/feedback/Skeleton';
import { showToast } from '@/design/feedback/toast';
import { formatMoney, MISSING } from '@/design/format/money';
import { withRial } from '@/design/format/texts';
import { MdiIcon, type MdiName } from '@/design/MdiIcon';
import { SearchableChoiceList } from '@/design/pickers/SearchableChoiceList';
import { onlyOr } from '@/design/pickers/SelectField';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { FormSection } from '@/design/sheets/FormSection';
import { SheetActions } from '@/design/sheets/SheetActions';
import { toneColors, useTheme } from '@/design/theme';
import type { BuyingKind } from '@/features/orders/kinds';
import { kindLabel } from '@/features/orders/kinds';
import { useBasketCampaign, useBasketCampaignEstimate, useSellerOfNetwork } from '../../campaigns/queries';
import { useBasketHeader, useSendBasket, useSetWarehouse } from '../queries';
import type { BasketRow } from '../records';
import { contentsOf } from '../rules';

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
  qtyFailed: 'تغییر ثبت نشد؛ دوباره تلاش کنید.',
  failed: 'سبد فرستاده نشد؛ دوباره تلاش کنید.',
  confirm: 'تأیید و ارسال',
  sending: 'در حال ارسال...',
  cancel: 'انصراف',
  intro: (store: string) => `فقط ردیف‌هایی که تعداد سفارش آن‌ها بیشتر از صفر است، برای ${store} ارسال می‌شوند.`,
  ready: (count: string) => `${count} ردیف آماده ارسال`,
  allReady: (count: string) => `تمام ${count} ردیف سبد آماده ارسال هستند.`,
  leftOut: (count: string) => `${count} ردیف خارج از ارسال`,
  value: (value: string, kind: string, items: string) => `ارزش سبد: ${value} · تعداد ${kind}: ${items}`,
  warehouseType: (type: string) => `نوع انبار: ${type}`,
  sent: (store: string) => `سبد ${store} برای فروشنده ارسال شد.`,
} as const;

type SendableBasket = Pick<BasketRow, 'orderHeaderId' | 'storeId' | 'storeName'> &
  Partial<Pick<BasketRow, 'itemCount' | 'totalStr' | 'total'>>;

type SendBasketSheetProps = {
  basket: SendableBasket;
  kind: BuyingKind;
  onClose: () => void;
  onSent?: () => void;
};

/** Also those that the buyer does not work in. */
const OWN_WAREHOUSES = { checkUser: false } as const;

type Step = 'quantities' | 'sending' | null;

type PickedWarehouse = {
  id: string;
  /** What stood there before. */
  seen: string | null;
  /** When the basket got it; from the next reading on, the basket says which it has. */
  writtenAt?: number;
};

function warehouseLabel({ warehouseName, warehouseTypeDesc: type }: Warehouse): string {
  const name = warehouseName?.trim() || MISSING;
  return type ? `${name} (${type})` : name;
}

export function SendBasketSheet({ basket, kind, onClose, onSent }: SendBasketSheetProps) {
  const { orderHeaderId, storeName } = basket;
  const isGoods = kind === 'goods';
  const [picked, setPicked] = useState<PickedWarehouse | null>(null);
  const [attempted, setAttempted] = useState(false);
  const [message, setMessage] = useState('');
  const [step, setStep] = useState<Step>(null);
  const [isSettling, setIsSettling] = useState(true);

  // What was typed last is to be among the totals.
  const totals = useBasketHeader(orderHeaderId, !isSettling);
  const warehouses = useWarehouses(OWN_WAREHOUSES, isGoods);
  const setWarehouse = useSetWarehouse();
  const sendBasket = useSendBasket();
  const seller = useSellerOfNetwork(isGoods ? basket.storeId : null);
  const campaignId = useBasketCampaign(orderHeaderId, isGoods).data?.salesCampaignId;
  const estimate = useBasketCampaignEstimate(
    seller,
    orderHeaderId,
    totals.data && campaignId,
    totals.dataUpdatedAt,
  ).data;

  const header = totals.data;
  const zeroCount = header?.zeroQtyCount ?? 0;
  const contents = contentsOf(header ?? basket);
  const hasNothing = !totals.isPending && contents.rows === 0;
  const value =
    (campaignId && estimate?.totalNetStr) ||
    header?.totalAmountStr ||
    basket.totalStr ||
    formatMoney(header?.totalAmount ?? basket.total ?? 0);

  const own = picked?.writtenAt && totals.dataUpdatedAt >= picked.writtenAt ? null : picked;
  const stored = own?.writtenAt ? own.id : contents.warehouseId;
  const listed = warehouses.data ?? [];
  const options = listed.map((row) => ({ value: row.warehouseId, label: warehouseLabel(row) }));
  const warehouse = onlyOr(own?.id ?? stored, options);
  const current = listed.find(({ warehouseId }) => warehouseId === warehouse);
  const isBusy = step !== null || setWarehouse.isPending;

  // What was typed last is written at once, so that the buyer sees here what will go, and what was refused.
  useEffect(() => {
    writeQueueOf(orderHeaderId)
      .flush()
      .catch((error) => setMessage(shownText(error, TEXTS.qtyFailed)))
      .finally(() => setIsSettling(false));
  }, [orderHeaderId]);

  const writeWarehouse = async (warehouseId: string): Promise<boolean> => {
    const seen = own && !own.writtenAt ? own.seen : stored;
    setPicked({ id: warehouseId, seen });
    try {
      await setWarehouse.mutateAsync({
        orderHeaderId,
        seen: { warehouseId: seen },
        typed: { warehouseId },
        nameOf: (id) => options.find(({ value }) => value === id)?.label,
      });
      setPicked({ id: warehouseId, seen, writtenAt: Date.now() });
      return true;
    } catch (error) {
      setMessage(shownText(error, TEXTS.warehouseFailed));
      return false;
    }
  };

  const pickWarehouse = ([next]: string[]) => {
    if (!next || isBusy) return;
    setMessage('');
    writeWarehouse(next);
  };

  const send = async (): Promise<boolean> => {
    setStep('quantities');
    try {
      await writeQueueOf(orderHeaderId).flush();
    } catch (error) {
      setMessage(shownText(error, TEXTS.qtyFailed));
      return false;
    }
    if (isGoods && warehouse && warehouse !== stored && !(await writeWarehouse(warehouse))) return false;
    setStep('sending');
    try {
      await sendBasket.mutateAsync({
        orderHeaderId,
        seen: isGoods ? { ...contents, warehouseId: warehouse } : contents,
      });
      return true;
    } catch (error) {
      setMessage(shownText(error, TEXTS.failed));
      return false;
    }
  };

  const confirm = async () => {
    setAttempted(true);
    if (isGoods && !warehouse) return;
    setMessage('');
    const isSent = await send();
    setStep(null);
    if (!isSent) return;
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
          primaryFirst
          primary={{
            testID: 'btn-basket-send-confirm',
            title: step === 'sending' ? TEXTS.sending : TEXTS.confirm,
            loading: isSettling || totals.isFetching || (isBusy && step !== 'sending'),
            disabled: isBusy || totals.isPending || hasNothing || (isGoods && !warehouse),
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
          {!!message && <InlineMessage testID="basket-send-error" tone="danger" text={message} />}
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
          readyCount={toPersianDigits(contents.rows)}
          leftOutCount={zeroCount > 0 ? toPersianDigits(zeroCount) : null}
          value={TEXTS.value(
            toPersianDigits(withRial(value)),
            kindLabel(kind),
            toPersianDigits(contents.items),
          )}
        />
      )}
      {isGoods && (
        <FormSection title={TEXTS.warehouse}>
          {warehouses.isLoading ? (
            <Skeleton height={48} />
          ) : (
            <SearchableChoiceList
              mode="single"
              testID="basket-send-warehouse"
              options={options}
              selected={current ? [current.warehouseId] : []}
              onChange={pickWarehouse}
              searchPlaceholder={TEXTS.warehouseSearch}
              listTitle={TEXTS.warehouses}
              emptyText={TEXTS.noWarehouses}
            />
          )}
          <WarehouseNote isMissing={attempted && !warehouse} type={current?.warehouseTypeDesc} />
        </FormSection>
      )}
    </BottomSheet>
  );
}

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

function WarehouseNote({ isMissing, type }: { isMissing: boolean; type: string | null | undefined }) {
  if (isMissing) {
    return (
      <AppText variant="caption" tone="danger">
        {TEXTS.warehouseRequired}
      </AppText>
    );
  }
  return (
    <AppText variant="caption" tone="muted">
      {type ? TEXTS.warehouseType(type) : TEXTS.warehouseHint}
    </AppText>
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

const styles = StyleSheet.create({
  // The glyph points to the right; what is sent goes to the left.
  mirrored: { transform: [{ scaleX: -1 }] },
  status: { flexDirection: 'row', alignItems: 'center', borderWidth: 1 },
  texts: { flex: 1, minWidth: 0 },
});

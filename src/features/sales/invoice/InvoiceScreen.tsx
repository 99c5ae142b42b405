import { useRouter } from 'expo-router';
import { useState } from 'react';
import { Platform, StyleSheet, View } from 'react-native';
import { useLastingFailure } from '@/core/lastingFailure';
import { useRouteParams } from '@/core/routeParams';
import { toPersianDigits } from '@/core/text/digits';
import { shownText } from '@/core/writes/failures';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { EmptyState } from '@/design/feedback/EmptyState';
import { ErrorState } from '@/design/feedback/ErrorState';
import { Skeleton } from '@/design/feedback/Skeleton';
import { SearchField } from '@/design/inputs/SearchField';
import { Screen } from '@/design/layout/Screen';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { FlashList } from '@/design/lists/FlashList';
import { PullToRefresh } from '@/design/lists/PullToRefresh';
import { useTheme } from '@/design/theme';
import { type FlatColumn, filterRowsBySearch } from '@/frame/tables/columns';
import { OrderCampaignPanel } from '../campaigns/OrderCampaignPanel';
import { type SaleKind, useSaleKind } from '../kinds';
import { InvoiceCustomerHeader } from './customer/InvoiceCustomerHeader';
import { type InvoiceSheet, InvoiceSheets, useInvoiceSheets } from './InvoiceSheets';
import { InvoiceTotals } from './InvoiceTotals';
import { InvoiceLineCard } from './lines/InvoiceLineCard';
import { canRegisterPurchase } from './purchase';
import { useChangeState, useRefreshInvoice, useSaveLine } from './queries';
import { canChangeCustomer } from './rules';
import { StateButtons } from './StateButtons';
import { type Invoice, useInvoice } from './useInvoice';

const TEXTS = {
  registerPurchase: 'ثبت خرید',
  notFound: 'این فاکتور پیدا نشد یا دریافت آن انجام نشد.',
  toList: 'بازگشت به فهرست',
  purchaseNo: (number: string) => `شماره خرید: ${number}`,
  salePolicy: 'کالاهای با رنگ قرمز دارای سیاست فروش می‌باشند.',
  notProcured: 'تأمین کششی این درخواست هنوز قطعی نشده است.',
  lines: (count: string) => `اقلام (${count})`,
  bulkAllocation: 'تخصیص گروهی',
  linesFailed: 'دریافت اقلام انجام نشد.',
  search: 'جستجو در اقلام (کد، نام یا برند)',
  searchLabel: 'جستجو در اقلام فاکتور',
  noMatch: 'قلمی با این جستجو پیدا نشد.',
  deleteInvoice: 'حذف فاکتور',
  draft: 'پیش‌نویس',
  proforma: 'پیش‌فاکتور',
  walkIn: 'مشتری گذری',
  legalCustomer: 'مشتری حقوقی',
  privateCustomer: 'مشتری حقیقی',
} as const;

const KIND_TEXTS = {
  goods: {
    title: 'فروش کالا',
    add: 'افزودن کالا',
    emptyDraft: 'هنوز کالای افزوده نشده است.',
    empty: 'کالای در این فاکتور نیست.',
    hint: 'با «افزودن کالا» کالا را جست‌وجو و اضافه کنید.',
  },
  service: {
    title: 'فروش خدمت',
    add: 'افزودن خدمت',
    emptyDraft: 'هنوز خدمتی افزوده نشده است.',
    empty: 'خدمتی در این فاکتور نیست.',
    hint: 'با «افزودن خدمت» خدمت را جست‌وجو و اضافه کنید.',
  },
} as const satisfies Record<SaleKind, object>;

const SEARCHED: readonly FlatColumn[] = [
  { field: 'partNumber', header: 'کد کالا' },
  { field: 'itemDesc', header: 'شرح کالا' },
  { field: 'producer', header: 'برند' },
  { field: 'itemNumber', header: 'شماره کالا' },
];
const LEGAL_PERSON = '2';

/** The seller's invoice of one sale, from its draft to the way to payment. */
export function SaleInvoiceScreen() {
  const { id = '' } = useRouteParams<{ id?: string }>();
  const router = useRouter();
  const { kind, service, basePath } = useSaleKind();
  const texts = KIND_TEXTS[kind];
  const { space } = useTheme();
  const [search, setSearch] = useState('');

  const invoice = useInvoice(id);
  const sheets = useInvoiceSheets(invoice);
  const refresh = useRefreshInvoice(id);
  const saveLine = useSaveLine(id);
  const change = useChangeState(id);

  const { header, headerQuery, linesQuery, summary, lines, locked, poNo } = invoice;
  const headerFailure = useLastingFailure(headerQuery, !headerQuery.data, false);
  const toList = () => router.dismissTo(basePath);

  if (headerFailure.failure && !header) {
    return (
      <>
        <ScreenHeader testID="header-sale-invoice" title={texts.title} onBack={toList} />
        <Screen testID="sale-invoice-error" insetTop={false}>
          <ErrorState
            message={TEXTS.notFound}
            retrying={headerQuery.isFetching}
            onRetry={headerFailure.retry}
          />
          <AppButton
            testID="btn-sale-invoice-to-list"
            variant="secondary"
            title={TEXTS.toList}
            onPress={toList}
          />
        </Screen>
      </>
    );
  }

  const shownLines = filterRowsBySearch(lines, SEARCHED, search);
  const gap = <View style={{ height: space[3] }} />;

  return (
    <>
      <ScreenHeader
        testID="header-sale-invoice"
        title={poNo ? `${texts.title} ${toPersianDigits(poNo)}` : texts.title}
        onBack={toList}
        action={
          canRegisterPurchase(summary) && (
            <AppButton
              testID="btn-sale-purchase"
              variant="secondary"
              title={TEXTS.registerPurchase}
              onPress={() => sheets.show({ name: 'purchase' })}
            />
          )
        }
      />
      <Screen testID="screen-sale-invoice" scroll={false} insetTop={false}>
        <FlashList
          data={shownLines}
          extraData={invoice}
          keyExtractor={({ orderDetailId }) => orderDetailId}
          keyboardShouldPersistTaps="handled"
          // A field that is scrolled away must be left first, or what was typed in it would be lost. The browser
          // would also leave the fields that it scrolls into view itself.
          keyboardDismissMode={Platform.OS === 'web' ? 'none' : 'on-drag'}
          showsVerticalScrollIndicator={false}
          maintainVisibleContentPosition={{ disabled: true }}
          refreshControl={
            <PullToRefresh
              query={{
                isRefetching: headerQuery.isRefetching || linesQuery.isRefetching,
                refetch: refresh,
              }}
            />
          }
          renderItem={({ item: line }) => (
            // The list reuses its rows; the key gives each line its own fields.
            <InvoiceLineCard
              key={line.orderDetailId}
              line={line}
              orderHeaderId={id}
              locked={locked}
              service={service}
              canAllocate={invoice.canAllocate}
              stale={invoice.isStale(line)}
              mandatory={invoice.isMandatory(line)}
              basePrice={invoice.basePriceOf(line)}
              onSave={saveLine}
              onEdit={() => sheets.show({ name: 'editLine', line })}
              onAllocate={() => sheets.allocateLine(line)}
              onDelete={() => sheets.deleteLine(line)}
              onHistory={() => sheets.showHistoryOf(line)}
              onMore={() => sheets.show({ name: 'lineActions', line })}
            />
          )}
          ItemSeparatorComponent={() => gap}
          ListHeaderComponent={
            <View style={{ gap: space[3], paddingBottom: space[3] }}>
              <Customer invoice={invoice} onShow={sheets.show} />
              <Notes invoice={invoice} />
              <LinesHeading invoice={invoice} onShow={sheets.show} />
              {lines.length > 0 && (
                <SearchField
                  testID="sale-lines-search"
                  placeholder={TEXTS.search}
                  accessibilityLabel={TEXTS.searchLabel}
                  value={search}
                  onChangeText={setSearch}
                />
              )}
            </View>
          }
          ListEmptyComponent={<NoLines invoice={invoice} />}
          ListFooterComponent={
            <View style={{ gap: space[3], paddingVertical: space[3] }}>
              <InvoiceTotals
                orderHeaderId={id}
                summary={summary}
                disabled={!invoice.editable}
                headerDiscountLocked={!!invoice.campaign}
              >
                <StateButtons
                  id={id}
                  invoice={invoice}
                  change={change}
                  onIssue={() => sheets.show({ name: 'proforma' })}
                />
              </InvoiceTotals>
              <AppButton
                testID="btn-sale-delete-invoice"
                variant="danger"
                title={TEXTS.deleteInvoice}
                disabled={change.isPending}
                onPress={() => sheets.show({ name: 'deleteInvoice' })}
              />
            </View>
          }
        />
      </Screen>
      <InvoiceSheets id={id} invoice={invoice} sheets={sheets} />
    </>
  );
}

type PartProps = { invoice: Invoice; onShow: (sheet: InvoiceSheet) => void };

function Customer({ invoice, onShow }: PartProps) {
  const { header, summary, headerQuery, isDraft, isProforma, campaign } = invoice;
  if (!header) return headerQuery.isPending && <Skeleton height={120} />;
  const kindLabel = String(summary?.legalType) === LEGAL_PERSON ? TEXTS.legalCustomer : TEXTS.privateCustomer;
  return (
    <>
      <InvoiceCustomerHeader
        stateLabel={isDraft ? TEXTS.draft : isProforma ? TEXTS.proforma : summary?.orderStateDesc}
        name={header.fullName ?? ''}
        detailCode={header.detailCode}
        kindLabel={header.ownerNetworkId ? kindLabel : TEXTS.walkIn}
        address={header.address}
        insertDate={header.insertDate}
        mobile={header.tel}
        onChangeCustomer={
          canChangeCustomer(header.orderType, header.orderState)
            ? () => onShow({ name: 'changeCustomer' })
            : undefined
        }
        onHistory={() => onShow({ name: 'customerHistory' })}
      />
      {!!summary?.purchaseNo && (
        <AppText variant="caption" tone="muted">
          {TEXTS.purchaseNo(toPersianDigits(summary.purchaseNo))}
        </AppText>
      )}
      {campaign && <OrderCampaignPanel state={campaign} />}
    </>
  );
}

function Notes({ invoice }: { invoice: Invoice }) {
  const { service } = useSaleKind();
  const { color } = useTheme();
  const { isDraft, isPullOrder, isReadyForProforma, editable, lineCount } = invoice;
  return (
    <>
      {!service && editable && <AppText tone="danger">{TEXTS.salePolicy}</AppText>}
      {isPullOrder && isDraft && lineCount > 0 && !isReadyForProforma && (
        <AppText style={{ color: color.statusWarningText }}>{TEXTS.notProcured}</AppText>
      )}
    </>
  );
}

function LinesHeading({ invoice, onShow }: PartProps) {
  const { kind, service } = useSaleKind();
  const { space } = useTheme();
  const { lineCount, editable, isPullOrder, canAllocate, locked, blocksAdd } = invoice;
  return (
    <View style={[styles.heading, { gap: space[2] }]}>
      <AppText variant="heading5" accessibilityRole="header" style={styles.title}>
        {TEXTS.lines(toPersianDigits(lineCount))}
      </AppText>
      {!service && editable && !isPullOrder && canAllocate && (
        <AppButton
          testID="btn-sale-bulk-allocation"
          variant="secondary"
          title={TEXTS.bulkAllocation}
          disabled={lineCount === 0}
          onPress={() => onShow({ name: 'bulk' })}
        />
      )}
      {!locked && !blocksAdd && (
        <AppButton
          testID="btn-sale-add-line"
          title={KIND_TEXTS[kind].add}
          onPress={() => onShow({ name: 'add' })}
        />
      )}
    </View>
  );
}

function NoLines({ invoice }: { invoice: Invoice }) {
  const { kind } = useSaleKind();
  const { lines, linesQuery, editable, blocksAdd } = invoice;
  const texts = KIND_TEXTS[kind];
  if (lines.length) return <EmptyState testID="sale-lines-no-match" title={TEXTS.noMatch} />;
  if (linesQuery.isError && !linesQuery.data) {
    return (
      <ErrorState
        testID="sale-lines-error"
        message={shownText(linesQuery.error, TEXTS.linesFailed)}
        retrying={linesQuery.isFetching}
        onRetry={() => void linesQuery.refetch()}
      />
    );
  }
  if (linesQuery.isPending) return <LoadingLines />;
  return (
    <EmptyState
      testID="sale-lines-empty"
      title={editable ? texts.emptyDraft : texts.empty}
      description={editable && !blocksAdd ? texts.hint : undefined}
    />
  );
}

function LoadingLines() {
  const { space } = useTheme();
  return (
    <View style={{ gap: space[3] }}>
      <Skeleton height={120} />
      <Skeleton height={120} />
    </View>
  );
}

const styles = StyleSheet.create({
  heading: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center' },
  title: { flex: 1 },
});

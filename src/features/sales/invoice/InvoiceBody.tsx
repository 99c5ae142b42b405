/*
 * Shows a whole invoice as a single scrolling list: customer, notes and search in the header, line
 * cards as rows, totals and state buttons in the footer. Data arrives ready-made in `invoice`, and
 * the parts below pick from it what to show or offer. Actions leave through `sheets`, which opens
 * the sheet concerned, while the search text is the one piece of state kept here. The footer can
 * report a growth in height, and the list then scrolls by that much.
 */
import type { FlashListRef } from '@shopify/flash-list';
import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { useFinishedTyping } from '@/core/writes/useField';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { EmptyState } from '@/design/feedback/EmptyState';
import { Skeleton } from '@/design/feedback/Skeleton';
import { SearchField } from '@/design/inputs/SearchField';
import { DISMISS_ON_DRAG } from '@/design/lists/dismissOnDrag';
import { FlashList } from '@/design/lists/FlashList';
import { PullToRefresh } from '@/design/lists/PullToRefresh';
import { QueryView } from '@/design/lists/QueryView';
import { useTheme } from '@/design/theme';
import { type FlatColumn, filterRowsBySearch } from '@/frame/tables/columns';
import { OrderCampaignPanel } from '../campaigns/OrderCampaignPanel';
import { type SaleKind, useSaleKind } from '../kinds';
import { InvoiceCustomerHeader } from './customer/InvoiceCustomerHeader';
import type { InvoiceSheet, InvoiceSheetsState } from './InvoiceSheets';
import { InvoiceTotals } from './InvoiceTotals';
import { InvoiceLineCard } from './lines/InvoiceLineCard';
import { useIssueProforma, useRefreshInvoice, useReturnToDraft } from './queries';
import type { InvoiceLine } from './records';
import { canChangeCustomer } from './rules';
import { StateButtons } from './StateButtons';
import type { Invoice } from './useInvoice';

const TEXTS = {
  purchaseNo: (number: string) => `شماره خرید: ${number}`,
  salePolicy: 'کالاهای با رنگ قرمز دارای سیاست فروش می‌باشند.',
  notProcured: 'تأمین کششی این درخواست هنوز قطعی نشده است.',
  lines: 'اقلام',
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

/**
 * `satisfies` makes the type check fail if a sale kind has no texts, while `as const` keeps the
 * exact strings for use at the call sites.
 */
const KIND_TEXTS = {
  goods: {
    add: 'افزودن کالا',
    emptyDraft: 'هنوز کالای افزوده نشده است.',
    empty: 'کالای در این فاکتور نیست.',
    hint: 'با «افزودن کالا» کالا را جست‌وجو و اضافه کنید.',
  },
  service: {
    add: 'افزودن خدمت',
    emptyDraft: 'هنوز خدمتی افزوده نشده است.',
    empty: 'خدمتی در این فاکتور نیست.',
    hint: 'با «افزودن خدمت» خدمت را جست‌وجو و اضافه کنید.',
  },
} as const satisfies Record<SaleKind, object>;

/**
 * The fields a search looks through. Price, quantity and the rest of a line are not searched, so a
 * new searchable field has to be added here.
 */
const SEARCHED: readonly FlatColumn[] = [
  { field: 'partNumber', header: 'کد کالا' },
  { field: 'itemDesc', header: 'شرح کالا' },
  { field: 'producer', header: 'برند' },
  { field: 'itemNumber', header: 'شماره کالا' },
];
/**
 * Kept as a string because the value it is compared with goes through `String()`, so 2 and '2'
 * both match.
 */
const LEGAL_PERSON = '2';

/** About the heights of what will stand there, so that the lines below stay under the finger. */
const ROOM = { customer: 56, campaign: 150 } as const;

type InvoiceBodyProps = { id: string; invoice: Invoice; sheets: InvoiceSheetsState };

/** One list for the whole invoice: its lines, between the customer and the totals. */
export function InvoiceBody({ id, invoice, sheets }: InvoiceBodyProps) {
  const { service } = useSaleKind();
  const { space } = useTheme();
  // Lives above the list so that the header, which holds the input, and the filtered data read the
  // same text.
  const [search, setSearch] = useState('');
  const refresh = useRefreshInvoice(id);
  // The allocation sheet uses a longer key that starts with these same three parts.
  useFinishedTyping(['invoice', id, 'line']);
  // `lines` is the full set. The search narrows just what the list gets, so counts and the check
  // for an empty invoice are not affected by it.
  const { headerQuery, linesQuery, lines, locked } = invoice;
  const gap = <View style={{ height: space[3] }} />;
  const list = useRef<FlashListRef<InvoiceLine>>(null);
  // Moves from the present offset without animation: at 300, a growth of 80 goes straight to 380.
  // Before the list is mounted the ref is null and nothing happens.
  const scrollBy = (height: number) =>
    list.current?.scrollToOffset({
      offset: list.current.getAbsoluteLastScrollOffset() + height,
      animated: false,
    });
  // Cards also draw on `invoice` for stale, mandatory and base price, so it is passed as
  // `extraData`; without it a change there could leave cards as they were when the line data is
  // the same. The header is given as an element, not an inline component, so the search input is
  // not remounted while someone types. The search field depends on the unfiltered lines and
  // therefore stays when nothing matches.
  return (
    <FlashList
      ref={list}
      data={filterRowsBySearch(lines, SEARCHED, search)}
      extraData={invoice}
      keyExtractor={({ orderDetailId }) => orderDetailId}
      keyboardDismissMode={DISMISS_ON_DRAG}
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
      ListFooterComponent={<InvoiceFooter id={id} invoice={invoice} sheets={sheets} onGrown={scrollBy} />}
    />
  );
}

type PartProps = { invoice: Invoice; onShow: (sheet: InvoiceSheet) => void };

/**
 * Draws the customer from the header query, with extras from the summary where there is one. The
 * summary may be absent while the header is there, hence the optional reads.
 */
function Customer({ invoice, onShow }: PartProps) {
  const { header, summary, headerQuery, isDraft, isProforma, campaign, awaitsCampaign } = invoice;
  // Without a header there is a placeholder while the first load runs, and nothing at all once it
  // has failed.
  if (!header) return headerQuery.isPending && <Skeleton height={ROOM.customer} />;
  // A missing legal type becomes the text "undefined" and so counts as private. The result is used
  // just when the header has an `ownerNetworkId`; otherwise the customer is shown as a walk-in.
  const kindLabel = String(summary?.legalType) === LEGAL_PERSON ? TEXTS.legalCustomer : TEXTS.privateCustomer;
  // Draft is checked before proforma, and the summary's own description serves for the other
  // states. Leaving `onChangeCustomer` undefined is how a change is refused. `!!` matters before
  // the purchase number: React Native cannot render a bare empty string or 0 outside a text
  // element.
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
      {awaitsCampaign && <Skeleton height={ROOM.campaign} />}
    </>
  );
}

/**
 * Two independent notes that can stand together: one for goods invoices that can be edited, one
 * for pull orders.
 */
function Notes({ invoice }: { invoice: Invoice }) {
  const { service } = useSaleKind();
  const { color } = useTheme();
  const { isDraft, isPullOrder, isReadyForProforma, editable, lineCount } = invoice;
  // The second note needs all four conditions, so a pull order with no lines yet is not told that
  // its supply is unsettled.
  return (
    <>
      {!service && editable && <AppText tone="danger">{TEXTS.salePolicy}</AppText>}
      {isPullOrder && isDraft && lineCount > 0 && !isReadyForProforma && (
        <AppText style={{ color: color.statusWarningText }}>{TEXTS.notProcured}</AppText>
      )}
    </>
  );
}

/**
 * Heading and actions for the lines. The two buttons follow different rules: bulk allocation asks
 * for `editable`, adding a line asks for not `locked` and not `blocksAdd`.
 */
function LinesHeading({ invoice, onShow }: PartProps) {
  const { kind, service } = useSaleKind();
  const { space } = useTheme();
  const { linesQuery, lineCount, editable, isPullOrder, canAllocate, locked, blocksAdd } = invoice;
  // The count appears once the lines have loaded, so a loading invoice does not claim to have 0 of
  // them. It is the invoice's count, not the number of search matches. Bulk allocation stays
  // visible but disabled at 0 lines, whereas the other conditions remove it.
  return (
    <View style={[styles.heading, { gap: space[2] }]}>
      <AppText variant="heading5" accessibilityRole="header" style={styles.title}>
        {linesQuery.data ? `${TEXTS.lines} (${toPersianDigits(lineCount)})` : TEXTS.lines}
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

/**
 * Shown whenever the list has no rows to draw, which has two causes: a search without a match, or
 * an invoice without lines.
 */
function NoLines({ invoice }: { invoice: Invoice }) {
  const { kind } = useSaleKind();
  const { space } = useTheme();
  const { lines, linesQuery, editable, blocksAdd } = invoice;
  const texts = KIND_TEXTS[kind];
  // Lines exist but none got through the filter, so the search is the reason, and the query need
  // not be looked at.
  if (lines.length) return <EmptyState testID="sale-lines-no-match" title={TEXTS.noMatch} />;
  // The empty text is handed to `QueryView` as a function, next to the query and the failure text,
  // to keep "no lines" apart from "could not load". The hint about adding is left out when adding
  // is blocked.
  return (
    <View style={{ gap: space[3] }}>
      <QueryView query={linesQuery} failed={TEXTS.linesFailed} testID="sale-lines-error">
        {() => (
          <EmptyState
            testID="sale-lines-empty"
            title={editable ? texts.emptyDraft : texts.empty}
            description={editable && !blocksAdd ? texts.hint : undefined}
          />
        )}
      </QueryView>
    </View>
  );
}

/** What the invoice comes to, and where it goes from here. */
function InvoiceFooter({
  id,
  invoice,
  sheets,
  onGrown,
}: InvoiceBodyProps & { onGrown: (height: number) => void }) {
  const { space } = useTheme();
  // Both mutations are created here and not inside `StateButtons`, because the delete button below
  // must also know when one of them is running.
  const confirm = useIssueProforma(id);
  const takeBack = useReturnToDraft(id);
  // Deleting is disabled while a state change is pending, so the two cannot be started on top of
  // each other from here. The footer's two spinners follow `sheets.awaited`, which names the sheet
  // being waited for. A campaign on the invoice locks the header discount.
  return (
    <View style={{ gap: space[3], paddingVertical: space[3] }}>
      <InvoiceTotals
        orderHeaderId={id}
        summary={invoice.summary}
        disabled={!invoice.editable}
        headerDiscountLocked={!!invoice.campaign}
      >
        <StateButtons
          id={id}
          invoice={invoice}
          confirm={confirm}
          takeBack={takeBack}
          isIssuing={sheets.awaited === 'proforma'}
          onIssue={() => sheets.show({ name: 'proforma' })}
          onGrown={onGrown}
        />
      </InvoiceTotals>
      <AppButton
        testID="btn-sale-delete-invoice"
        variant="danger"
        title={TEXTS.deleteInvoice}
        loading={sheets.awaited === 'deleteInvoice'}
        disabled={confirm.isPending || takeBack.isPending}
        onPress={() => sheets.show({ name: 'deleteInvoice' })}
      />
    </View>
  );
}

/**
 * The title takes the free width and pushes the buttons to the far end; on a narrow screen they
 * wrap below it.
 */
const styles = StyleSheet.create({
  heading: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center' },
  title: { flexGrow: 1 },
});

import { useShownFailure } from '@/core/lastingFailure';
import { campaignBlockReason } from '../../orders/campaigns/rules';
import { useMandatoryItemIds, useOrderCampaign } from '../campaigns/queries';
import { campaignBlocksAdd, hasCampaign, staleRowsOf } from '../campaigns/texts';
import { useSaleKind } from '../kinds';
import { useListedSale } from '../saleList/queries';
import { useCatalogPrices, useInvoiceHeader, useInvoiceLines, useInvoiceSummary } from './queries';
import type { InvoiceLine } from './records';
import { useSaleActionAccess } from './rights';
import { saleRules } from './rules';

/** An invoice as its screen and the sheets over it know it. */
export function useInvoice(id: string) {
  const { service } = useSaleKind();
  const headerQuery = useInvoiceHeader(id);
  const linesQuery = useInvoiceLines(id);
  const header = headerQuery.data;
  const summaryQuery = useInvoiceSummary(id);
  const summary = summaryQuery.data;
  const listed = useListedSale(id);
  const lines = linesQuery.data?.rows ?? [];
  const lineCount = linesQuery.data?.total || lines.length;
  const rules = saleRules(header, summary, lineCount);

  const campaignQuery = useOrderCampaign(id, !service);
  const campaign = hasCampaign(campaignQuery.data) ? campaignQuery.data : null;
  const mandatoryItems = useMandatoryItemIds(campaign?.salesCampaignId).data;
  const staleRows = staleRowsOf(campaign);
  // Without its header the whole invoice has failed, and the screen says so once.
  const isUnreadable = headerQuery.isError && !header;
  useShownFailure(linesQuery.error, isUnreadable);
  useShownFailure(summaryQuery.error, isUnreadable);
  useShownFailure(campaignQuery.error, isUnreadable);
  const prices = useCatalogPrices(rules.isDraft).data;

  return {
    ...rules,
    ...useSaleActionAccess(),
    /** Whether the invoice allows a proforma; `canIssueProforma` is the seller's right to issue one. */
    isReadyForProforma: rules.canIssueProforma,
    headerQuery,
    linesQuery,
    header,
    summary,
    lines,
    lineCount,
    locked: !rules.editable || rules.itemsLocked,
    poNo: String(header?.poNo || summary?.poNo || ''),
    campaign,
    /** The order has one, of which nothing more is known yet. */
    awaitsCampaign: campaignQuery.isLoading && !!(summary ?? listed)?.salesCampaignId,
    campaignBlock: campaignBlockReason(campaign?.progress),
    blocksAdd: campaignBlocksAdd(service, campaignQuery.isPending, campaign),
    isMandatory: ({ msbiId }: InvoiceLine) => !!msbiId && !!mandatoryItems?.has(msbiId),
    isStale: ({ rowNumber }: InvoiceLine) => rowNumber != null && staleRows.has(rowNumber),
    basePriceOf: ({ itemNumber }: InvoiceLine) => (itemNumber ? prices?.get(itemNumber) : undefined),
  };
}

export type Invoice = ReturnType<typeof useInvoice>;

/*
 * Wraps the receipt requests in React Query hooks, with the shop in every key made here. Replies
 * are reshaped on the way: pictures are grouped by instrument, names become lookups and the
 * instrument lists are joined into one result.
 */
import { useQueries, useQuery } from '@tanstack/react-query';
import { useCashBoxes } from '@/core/lookups/banks';
import { MINUTE_MS, useShopId } from '@/core/queries';
import { together } from '@/core/together';
import {
  fetchAccountNames,
  fetchInstrumentList,
  fetchPaymentHistory,
  fetchReceipt,
  fetchReceiptAttachments,
} from './api';
import { receiptsKeys } from './keys';
import { INCOMING_INSTRUMENTS, namesOf, picturesByInstrument } from './rules';

/**
 * Without retries a failure shows at once, and trying again is left to the user.
 */
const SHARED = { staleTime: MINUTE_MS, retry: false } as const;

export const useReceipt = (receiptId: string) =>
  useQuery({
    ...SHARED,
    queryKey: receiptsKeys.row(useShopId(), receiptId),
    queryFn: ({ signal }) => fetchReceipt(receiptId, signal),
  });

export function useReceiptInstruments(receiptId: string) {
  const shop = useShopId();
  return useQueries({
    queries: INCOMING_INSTRUMENTS.map((instrument) => ({
      ...SHARED,
      queryKey: receiptsKeys.instruments(shop, receiptId, instrument.key),
      queryFn: ({ signal }: { signal: AbortSignal }) => fetchInstrumentList(instrument, receiptId, signal),
    })),
    combine: (queries) => {
      // Each loaded query adds one list, so equal lengths mean that all have arrived. With two of
      // three loaded, the data stays undefined and no partial set is shown as if it were complete.
      const lists = queries.flatMap(({ data }) => data ?? []);
      return together(queries, lists.length === queries.length ? lists : undefined);
    },
  });
}

export const useReceiptPictures = (receiptId: string) =>
  useQuery({
    ...SHARED,
    queryKey: receiptsKeys.attachments(useShopId(), receiptId),
    // Grouping happens inside the query function, so the cache holds the grouped form and it isn't
    // rebuilt on each render.
    queryFn: async ({ signal }) => picturesByInstrument(await fetchReceiptAttachments(receiptId, signal)),
  });

/** What the accounts and cash boxes of the business are called. */
export function useReceiptNames() {
  const shop = useShopId();
  const accounts = useQuery({
    ...SHARED,
    staleTime: 5 * MINUTE_MS,
    queryKey: receiptsKeys.accounts(shop),
    queryFn: ({ signal }) => fetchAccountNames(signal),
  });
  const cashBoxes = useCashBoxes();
  // Names are an aid to reading and no condition for it: errors aren't passed on, and a failed
  // lookup just stays undefined.
  return {
    accounts: accounts.data,
    cashBoxes: cashBoxes.data && namesOf(cashBoxes.data, 'detailId', 'detailName'),
    isLoading: accounts.isLoading || cashBoxes.isLoading,
  };
}

type Id = string | null | undefined;

export function usePaymentHistory(orderId: Id, shopGradeId: Id) {
  // Missing ids become empty strings so that the key and the request always get text. The same
  // empty strings switch the query off, so no request goes out without both ids.
  const [order, grade] = [orderId ?? '', shopGradeId ?? ''];
  return useQuery({
    ...SHARED,
    queryKey: receiptsKeys.payments(useShopId(), order, grade),
    queryFn: ({ signal }) => fetchPaymentHistory(order, grade, signal),
    enabled: !!order && !!grade,
  });
}

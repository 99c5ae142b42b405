import { listOf } from '../http/replies';
import { api } from '../http/services';

/** A customer's credit with the seller. Each amount comes as a number of Rial and as the server's text (`…Str`). */
export type CreditCustomerRow = {
  ownerNetworkId: string;
  detailOwnerBusinessName?: string | null;
  /** Stands in for a missing business name. */
  detailOwnerFullDesc?: string | null;
  detailCode?: number | string | null;
  /** Only false makes the customer's credit inactive. */
  isActive?: boolean | null;
  remainingActiveCredit?: number | null;
  activeCredit?: number | null;
  creditorBalance?: number | null;
  usedCredit?: number | null;
  reservedCredit?: number | null;
  debtWithUnclearedCheque?: number | null;
  remainingActiveCreditStr?: string | null;
  activeCreditStr?: string | null;
  creditorBalanceStr?: string | null;
  usedCreditStr?: string | null;
  reservedCreditStr?: string | null;
  debtWithUnclearedChequeStr?: string | null;
};

/** All customers, or the one with that network id. */
export async function fetchCreditCustomers(
  signal?: AbortSignal,
  params?: { ownerNetworkId: string },
): Promise<CreditCustomerRow[]> {
  const { data } = await api.buz.get('ownerNetworkCredit', { params, signal });
  return listOf(data);
}

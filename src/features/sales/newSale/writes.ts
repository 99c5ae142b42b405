/*
 * Pairs each of two creating requests, one for a buyer and one for an order, with a read of
 * existing rows and a test that recognises the wanted row among them. Both entries take one input
 * object, which goes to the read, the test and the request alike. A recognised row is turned into
 * the same result type that the request gives, so callers needn't tell the two apart.
 */
import { creation } from '@/core/writes/kinds';
import type { SaleKind } from '../kinds';
import type { ConfirmedOrderRow } from '../records';
import { fetchPendingInvoices } from '../saleList/queries';
import { createBuyer, createInvoice, searchBuyers } from './api';
import type { BuyerLovRow, CreatedCustomer, CustomerKind, NewCustomerValues, SaleOrderBody } from './records';
import { isBuyerOf, isNewSaleOf, legalTypeOf } from './rules';

type NewBuyer = {
  kind: CustomerKind;
  values: NewCustomerValues;
  /** All numbers that the form was sent with: an earlier try may stand under another one. */
  mobiles: readonly string[];
};

export const newSaleWrites = {
  addBuyer: creation<NewBuyer, BuyerLovRow, CreatedCustomer | null>({
    record: ({ kind }) => ['buyers', kind],
    read: async ({ kind, mobiles }) => {
      // The searches run together, and the read fails if one of them fails. Only page 1 of each is
      // taken, and a buyer found under two numbers is in the flattened list twice.
      const pages = await Promise.all(mobiles.map((mobile) => searchBuyers(legalTypeOf(kind), mobile, 1)));
      return pages.flatMap(({ list }) => list);
    },
    idOf: ({ shopNetworkId }) => shopNetworkId,
    isOf: (row, { kind, values }) => isBuyerOf(kind, values, row),
    send: ({ kind, values }) => createBuyer(kind, values),
    found: ({ shopNetworkId }) => ({ shopNetworkId }),
  }),

  /** Gives the id of the new order; empty when the reply names none. */
  addSale: creation<{ body: SaleOrderBody; kind: SaleKind }, ConfirmedOrderRow, string>({
    record: ({ kind }) => ['sales', kind],
    read: ({ kind }) => fetchPendingInvoices(undefined, kind),
    idOf: ({ orderHeaderId }) => orderHeaderId,
    isOf: (row, { body }) => isNewSaleOf(row, body),
    unlisted: ({ body }) => body,
    send: ({ body }) => createInvoice(body),
    found: ({ orderHeaderId }) => orderHeaderId,
  }),
};

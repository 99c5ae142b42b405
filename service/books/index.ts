/**
 * The books: what the businesses offer, sell, receive and owe, each thing kept once. Every area reads and writes it
 * here, so that what one person does another one finds, with the same figures on every screen.
 *
 *     const { goods, orders, credits } = use(createBooks);      in an area
 *     const { goods, orders, credits } = booksOf(c);            in the answer to a request
 *
 *     goods    items of a store with price, packs and stock by warehouse (`shelves`). A new price goes through
 *              `offer`, pieces that come or go through `move`, which also writes the stock card (`movementsOf`).
 *     orders   baskets, requests, sales and their payments; whoever acts on one moves it on with `enterState`, which
 *              ships an invoiced order. `ship` does so earlier. `customers` are here too: `accountOf` gives the
 *              balance, the entries and what is open, `receive` books a payment for no particular order,
 *              `settleCheque` what becomes of a cheque.
 *     credits  what customers may buy on credit, and what they have used of it.
 *
 * What else holds goods in a warehouse, as a transfer does until it leaves, adds itself to `orders.holders`; `freeOf`
 * and `heldIn` count it.
 *
 * `payables` are what a business owes its suppliers. What it owes a seller here is that seller's account of it, read
 * the other way round (`purchaseEntriesOf`). `accounting/ledger.ts` writes all of this as documents, from which
 * the accountant's screens, the dashboards and the statements take their balances.
 *
 * `WAREHOUSES` are those of every business. Sums are never stored: they follow from the orders (`figures.ts`,
 * `payments.ts`, `accounts.ts`). An area keeps only what is its own (a note, a tick, a place on a shelf), by the id
 * of the record here, and seeds its own state from these books.
 */
import type { ServiceContext } from '../context';
import type { Asked } from '../requests';
import { createCredits } from './credits';
import { createGoods } from './goods';
import { createOrders } from './orders';

export const createBooks = ({ use }: Pick<ServiceContext, 'use'>) => ({
  goods: use(createGoods),
  orders: use(createOrders),
  credits: use(createCredits),
});
export type Books = ReturnType<typeof createBooks>;

export const booksOf = (c: Asked): Books => c.get('service').use(createBooks);

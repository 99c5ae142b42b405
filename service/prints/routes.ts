/** The documents that the app has printed. Each is made when it is asked for, and stands under an address of its own. */
import { randomUUID } from 'node:crypto';
import { businessOf } from '../access';
import type { Business } from '../accounts';
import { createBooks } from '../books';
import type { Area } from '../context';
import { invoiceNoOf } from '../orders/rows';
import { no, ok, refusal } from '../replies';
import { type Asked, readBody } from '../requests';
import { createLocations } from '../warehouse/locations';
import { documentsOf, ownWarehousesOf } from '../warehouse/ownRequisitions';
import type { Requisition } from '../warehouse/requisition';
import { invoiceOf, proformaOf, returnReceiptOf } from './invoices';
import { type Document, pageOf } from './page';
import { REQUISITION_DOCUMENTS } from './requisitions';

/**
 * Each report reads its own part of these: invoices the order, the return receipt its return id,
 * and warehouse documents headerIds or headerId.
 */
type Params = {
  orderHeaderId: string;
  orderHeaderReturnId: string;
  headerId: string;
  headerIds: string[];
  pageSize: string;
};

/**
 * The groups give the kind and the tax suffix: "sal_final_invoiceWithoutVat" yields "final" and
 * "WithoutVat". "sal_return_invoice" does not match and has its own branch below.
 */
const INVOICE = /^sal_(draft|final)_invoice(WithoutVat)?$/;
/** A label is the size that its report has by itself. */
const sizeOf = (reportName: string, pageSize: unknown) =>
  typeof pageSize === 'string' ? pageSize : reportName === 'inv_parcelLabel' ? 'label' : '';

/**
 * Asking and reading are two requests, joined by the map of pages, which lives in memory: an
 * address works only with the instance that made it.
 */
export const printsArea: Area = ({ state: { accounts }, area, app, use }) => {
  const { orders } = use(createBooks);
  const locations = use(createLocations);
  const pages = new Map<string, { business: Business; page: ReturnType<typeof pageOf> }>();

  /** Those that the user's warehouses send or receive. */
  function requisitionsOf(c: Asked): Requisition[] {
    // One end in an own warehouse is enough, so both the sender and the receiver can print the
    // same requisition. An end that is null never counts.
    const own = ownWarehousesOf(c);
    return [...documentsOf(c).requisitions.values()].filter(({ from, to }) =>
      [from, to].some((id) => id && own.has(id)),
    );
  }

  // Returns a list, since one request may print several requisitions. Whatever can't be printed is
  // thrown as a refusal, so no page is stored for it.
  function made(c: Asked, reportName: string, params: Partial<Params>): Document[] {
    const business = businessOf(c);
    // A size that ends in "u" asks for an unofficial paper: "a5lu" gives false, "a4p" gives true.
    const options = { accounts, withVat: true, isOfficial: !params.pageSize?.endsWith('u') };
    const [isInvoice, kind, withoutVat] = INVOICE.exec(reportName) ?? [];
    if (isInvoice) {
      const id = params.orderHeaderId;
      // The order may be one that the business sold or one that it bought; for everybody else it
      // counts as not found.
      const order = orders.findSold(id, business) ?? orders.findBought(id, business);
      if (!order) throw no('این سفارش پیدا نشد.');
      options.withVat = !withoutVat;
      // Has to stand before the check of the invoice number, because a proforma is also made for
      // an order that has none.
      if (kind === 'draft') return [proformaOf(order, business, options)];
      if (!invoiceNoOf(order)) throw no('فاکتور این سفارش هنوز صادر نشده است.');
      return [invoiceOf(order, options)];
    }
    if (reportName === 'sal_return_invoice') {
      // The test that the id is set matters: without it, a request with no return id would match
      // the first requisition that has none either.
      const found = requisitionsOf(c).find(
        ({ orderHeaderReturnId: id }) => id && id === params.orderHeaderReturnId,
      );
      if (!found?.returnOf) throw no('این برگشت از فروش پیدا نشد.');
      return [returnReceiptOf(found, found.returnOf, options)];
    }
    const documentOf = REQUISITION_DOCUMENTS[reportName];
    if (!documentOf) throw no('این گزارش وجود ندارد.');
    // Holds only the requisitions of the user's own warehouses, so the id of a foreign one is
    // refused just like an unknown one.
    const known = new Map(requisitionsOf(c).map((one) => [one.requisitionHeaderId, one]));
    // A list of ids wins over the single id. One unknown id refuses the whole print, not just its
    // own document.
    return (params.headerIds ?? [params.headerId ?? '']).map((id) => {
      const requisition = known.get(id);
      if (!requisition) throw no('این درخواست پیدا نشد.');
      return documentOf(requisition, business, locations(business));
    });
  }

  area('user').post('report', async (c) => {
    const { reportName, reportParams = {} } = await readBody<{
      reportName: string;
      reportParams: Partial<Params>;
    }>(c);
    if (!reportName) throw refusal(400);
    const pageSize = sizeOf(reportName, reportParams.pageSize);
    // The size goes back into the parameters after sizeOf has made it a string; any other type
    // sent by the client would fail at endsWith. The page is rendered here, so later changes to
    // the order do not reach it.
    const page = pageOf(made(c, reportName, { ...reportParams, pageSize }), pageSize);
    const id = randomUUID();
    pages.set(id, { business: businessOf(c), page });
    // Built on the address of the request, so the link leads to the same host that the client has
    // just reached.
    return ok(new URL(`/erp/report/${id}`, c.req.url).href);
  });

  // The page itself stands outside the API, so its refusals are no envelopes.
  app.get('/erp/report/:id', (c) => {
    const session = c.get('session');
    if (!session) return c.json({ error: 'برای دیدن گزارش دوباره وارد شوید.' }, 401);
    const found = pages.get(c.req.param('id') ?? '');
    // An unknown id leaves found undefined and fails this comparison too, so a foreign page and a
    // missing one get the same answer.
    if (found?.business !== session.business) return c.json({ error: 'این گزارش پیدا نشد.' }, 404);
    return c.html(found.page);
  });
};

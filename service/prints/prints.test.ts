/*
 * Runs the printing of invoices and warehouse documents end to end, against a service made afresh
 * for each test. A user signs in, asks for a report by name, gets the address of a page, and reads
 * that page with the same token. The pages are then stripped to plain text and compared with
 * figures worked out by hand or with the goods that the warehouse endpoints list. Refusals are
 * checked too: for a missing token, another business, an unissued invoice and an unknown
 * requisition.
 */
import {
  type RequisitionHeader,
  STATE_COLLECTION,
  STATE_SHIPPING,
} from '../../src/features/warehouse/requisitions/records';
import { BUYER, SELLER, shopIdOf, WAREHOUSEMAN } from '../accounts';
import { seededOrderId } from '../books/seed';
import { createTestClient } from '../testClient';

async function start() {
  const { service, tokenOf, withToken } = createTestClient();
  const as = async (who: string) => {
    const token = await tokenOf(who);
    const call = withToken(token);
    return {
      call,
      // The reply is an envelope whose data is the address of the page, not the page itself.
      ask: (reportName: string, reportParams: object) =>
        call<string>('POST', 'user/report', { reportName, reportParams }),
      // Goes round the envelope helper, because the page is HTML, and so has to set the token
      // header by itself.
      read: (url: string) => service.request(url, { headers: { authorization: `Bearer ${token}` } }),
    };
  };
  return { service, as };
}

/** As it is read: without marks, in one line. */
const textOf = (page: string) =>
  page
    .replace(/<(style|title)[\s\S]*?<\/\1>/g, '')
    .replace(/<[^>]+>/g, ' ')
    .replace(/\s+/g, ' ');

test('an invoice has the goods, the parties and the sums of the order, on the paper that was chosen', async () => {
  const { service, as } = await start();
  const [buyer, seller, warehouseman] = [await as(BUYER), await as(SELLER), await as(WAREHOUSEMAN)];
  // Two pads at ten million less a twentieth, with a tenth of tax.
  const orderHeaderId = seededOrderId({ shopId: shopIdOf(1) }, 7);
  // The description is printed on the invoice, so markup in it has to come out escaped; the page
  // is searched for the raw tag below.
  await seller.call('PUT', 'sal/order', { orderHeaderId, factorDescription: '<script>' });
  // The size has two parts to check: the paper, found in the page as "a5 landscape", and the
  // closing "u", which makes the invoice unofficial.
  const url = (await buyer.ask('sal_final_invoice', { orderHeaderId, pageSize: 'a5lu' })).data;
  const page = await (await buyer.read(url)).text();
  expect(page).toContain('a5 landscape');
  expect(page).not.toContain('<script>');
  // 2 × 10,000,000 is 20,000,000; less a twentieth it is 19,000,000, and with a tenth of tax
  // 20,900,000.
  expect(textOf(page)).toMatch(/فاکتور فروش .*فروشگاه نگین .*۲ ۱۰٬۰۰۰٬۰۰۰ .*۱۹٬۰۰۰٬۰۰۰ .*۲۰٬۹۰۰٬۰۰۰/);
  // The seller is a party to this order and still gets 404, because a page belongs to the business
  // that asked for it.
  expect([(await service.request(url)).status, (await seller.read(url)).status]).toEqual([401, 404]);

  // Without tax the total stays at 19,000,000, and the taxed sum must not appear anywhere in the
  // text.
  const untaxed = await warehouseman.ask('sal_final_invoiceWithoutVat', { orderHeaderId, pageSize: 'a4p' });
  const other = textOf(await (await warehouseman.read(untaxed.data)).text());
  expect(other).toMatch(/بدون مالیات \(ریال\): ۱۹٬۰۰۰٬۰۰۰/);
  expect(other).not.toContain('۲۰٬۹۰۰٬۰۰۰');

  // This order has no invoice number yet: the final invoice is refused with that reason, while the
  // proforma is made. A business that neither sold nor bought the order gets 400 even for the
  // proforma.
  const paid = { orderHeaderId: seededOrderId({ shopId: shopIdOf(1) }, 1) };
  expect((await buyer.ask('sal_final_invoice', paid)).description).toMatch(/صادر نشده/);
  expect((await buyer.ask('sal_draft_invoice', paid)).status).toBe(200);
  expect((await (await as('09120000004')).ask('sal_draft_invoice', paid)).status).toBe(400);
});

test('every document of the warehouse has the goods of its requisition', async () => {
  const { as } = await start();
  const seller = await as(SELLER);
  const listOf = async (query: string) =>
    (await seller.call<{ list: RequisitionHeader[] }>('GET', `inv/sellerRequisition?${query}`)).data.list;
  const collected = await listOf(`rStateId=${STATE_COLLECTION}`);
  const shipping = await listOf(`rStateId=${STATE_SHIPPING}`);
  // A sale that also has a bill of lading, so that one requisition can serve the waybill, the
  // packing list and the label.
  const sale = shipping.find((row) => row.billOfLanding && row.orderHeaderId);
  const returned = shipping.find((row) => row.orderHeaderReturnId);
  const arrived = await seller.call<{ list: RequisitionHeader[] }>('GET', 'inv/requisition/bol/bol');
  // Two ids in one request put two requisitions on one page; the goods of both are looked for
  // below.
  const headerIds = collected.slice(0, 2).map(({ requisitionHeaderId }) => requisitionHeaderId);
  const headerId = sale?.requisitionHeaderId;
  const receipt = arrived.data.list[0]?.requisitionHeaderId;

  // Each entry holds the report, its parameters, the requisitions whose goods must be printed, and
  // the paper size expected in the page.
  const reports: [
    name: string,
    params: object,
    rows: readonly (RequisitionHeader | undefined)[],
    size: string,
  ][] = [
    ['inv_requisition', { headerId: headerIds[0], headerIds }, collected.slice(0, 2), 'a4 landscape'],
    [
      'inv_multiRequisition',
      { headerId: receipt, headerIds: [receipt] },
      arrived.data.list.slice(0, 1),
      'a4 landscape',
    ],
    ['inv_waybill', { headerId }, [sale], 'a4 landscape'],
    ['inv_packingList', { headerId }, [sale], 'a4 landscape'],
    ['inv_parcelLabel', { headerId }, [sale], '100mm 150mm'],
    ['inv_parcelLabel', { headerId, pageSize: 'r80' }, [sale], '80mm'],
    [
      'sal_return_invoice',
      { orderHeaderReturnId: returned?.orderHeaderReturnId },
      [returned],
      'a4 landscape',
    ],
  ];
  for (const [name, params, rows, size] of reports) {
    const page = await (await seller.read((await seller.ask(name, params)).data)).text();
    expect(page).toContain(size);
    for (const row of rows) {
      const path = `inv/requisitionDetail/${row?.requisitionHeaderId}`;
      const { list } = (await seller.call<{ list: { partNumber: string; itemName: string }[] }>('GET', path))
        .data;
      // Without this an empty list would pass, since the loop below would have nothing to check.
      expect(list.length).toBeGreaterThan(0);
      for (const { partNumber, itemName } of list)
        expect(textOf(page)).toContain(`${partNumber} ${itemName}`);
    }
  }
  expect((await seller.ask('inv_waybill', { headerId: 'x' })).status).toBe(400);
  // The buyer can use this same endpoint for invoices, so the 403 comes from collecting the
  // warehouse requisitions, before the id is looked up.
  expect((await (await as(BUYER)).ask('inv_waybill', { headerId })).status).toBe(403);
});

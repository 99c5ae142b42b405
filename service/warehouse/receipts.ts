/** Goods that arrive: found by their bill of lading, received for the time being, counted and received for good. */
import { PERMANENT_LIST_BOL } from '../../src/features/warehouse/requisitions/documents';
import type { BolSummaryRow } from '../../src/features/warehouse/requisitions/records';
import { listPageOf } from '../../src/fixtures/gridRequest';
import { MENU_PATHS } from '../../src/frame/navigation/menuPaths';
import { businessOf, requireMenu } from '../access';
import { searchFormOf } from '../books/catalog';
import { warehouseNameOf } from '../books/warehouses';
import type { Area } from '../context';
import { ok } from '../replies';
import { type Asked, codeOf } from '../requests';
import { createDocuments } from './documents';
import { createLocations } from './locations';
import { ownWarehousesOf } from './ownRequisitions';
import type { Requisition, RequisitionLine } from './requisition';
import { lineRowsOf, receiptRowOf, sellerOfReceipt } from './rows';

const CITY = 'تهران';

/**
 * Both sides go through `searchFormOf`, so spelling differences it levels out do not matter. Part
 * number and title are joined with a space, so a search text may run from one into the other.
 */
const holds = ({ item }: RequisitionLine, text: string) =>
  searchFormOf(`${item.partNumber} ${item.title}`).includes(searchFormOf(text.trim()));

export const receiptRoutes: Area = ({ area, use }) => {
  const documentsOf = use(createDocuments);
  const locations = use(createLocations);
  const receipts = area('inv').basePath('/requisition/bol');

  /** What has arrived at the warehouses of the user, and is in one of these stages. */
  function arrivedOf(c: Asked, ...stages: Requisition['stage'][]): Requisition[] {
    // The menu is checked before anything is read, so each route below that starts with this
    // helper is guarded by it.
    requireMenu(c, MENU_PATHS.receiptRegistration);
    const business = businessOf(c);
    const warehouses = ownWarehousesOf(c);
    // Sorted newest first by insert date. The spread and the filter make a new array, so the sort
    // leaves the order of the stored map alone. A requisition without a destination is looked up
    // as '' among the user's warehouses.
    return [...documentsOf(business).requisitions.values()]
      .filter(({ stage, to }) => stages.includes(stage) && warehouses.has(to ?? ''))
      .sort((a, b) => Number(b.insertDate) - Number(a.insertDate));
  }

  // Registered before `:bill`, which has the same shape and would otherwise take `summery` for a
  // bill number.
  receipts.get('summery', (c) => {
    const rows = new Map<string, BolSummaryRow>();
    for (const requisition of arrivedOf(c, 'temporary')) {
      const sellerName = sellerOfReceipt(requisition, businessOf(c));
      // One row per seller and destination: three receipts of one seller, two for one warehouse
      // and one for another, give two rows with the counts 2 and 1.
      const key = `${sellerName}|${requisition.to}`;
      const known = rows.get(key)?.requisitionCount ?? 0;
      const warehouseName = warehouseNameOf(requisition.to ?? '');
      rows.set(key, { sellerName, requisitionCount: known + 1, warehouseName, warehouseCity: CITY });
    }
    return ok([...rows.values()]);
  });
  receipts.get('rhid/:id', (c) => {
    const { searchText = '', warehouseId, pageNumber, pageSize } = c.req.query();
    const id = c.req.param('id');
    const receipt = arrivedOf(c, 'temporary', 'permanent').find((one) => one.requisitionHeaderId === id);
    // An unknown id, another stage or a warehouse that is not the user's gives an empty page, not
    // an error.
    if (!receipt) return ok({ list: [], totalRecords: 0 });
    // The matching lines go into a copy of the receipt below, so the stored one keeps its full
    // list.
    const lines = receipt.lines.filter((line) => holds(line, searchText));
    // Locations are those of the asked warehouse, or of the destination if none is named. The sent
    // quantity is taken out of the rows, so the client is told `qty` without what it should be
    // compared with.
    const rows = lineRowsOf({ ...receipt, lines }, warehouseId ?? receipt.to, locations(businessOf(c))).map(
      ({ assignmentQty: _sent, ...row }) => row,
    );
    // Without a page size the whole list is one page; the minimum of 1 keeps the size from being 0
    // when no line matches.
    return ok(listPageOf(rows, { pageNumber, pageSize: pageSize ?? Math.max(1, rows.length) }));
  });
  receipts.get(':bill', (c) => {
    const bill = codeOf(c.req.param('bill')).toLowerCase();
    const text = c.req.query('searchText') ?? '';
    // One reserved value in place of a bill lists what waits for its permanent receipt, whatever
    // its bill. The path value is lower-cased first, so the constant has to be lower case to
    // match.
    const found =
      bill === PERMANENT_LIST_BOL
        ? arrivedOf(c, 'permanent')
        : arrivedOf(c, 'temporary').filter(({ transport }) => codeOf(transport.bill).toLowerCase() === bill);
    // A search keeps a whole receipt as soon as one of its lines matches; without a text, receipts
    // that have no lines stay too.
    return ok({
      list: found.filter(({ lines }) => !text || lines.some((line) => holds(line, text))).map(receiptRowOf),
    });
  });
};

/*
 * Checks that warehouse writes send their request on the first call. `PRESSES` pairs a name and an
 * expected request with a function that reads its records through the fetch functions and then
 * calls the write. For each entry the test serves new fixtures, runs the function once and
 * compares the writes that went out with the one expected. The helpers fetch as well, so they work
 * only after `servePreview` has run; that is why the table holds functions and not results.
 */
import { discrepancyFixtures } from '@/fixtures/discrepancies';
import { requisitionFixtures } from '@/fixtures/requisitions';
import { transferFixtures } from '@/fixtures/transfers';
import { demoId } from '@/fixtures/values';
import { allocationFixtures, warehouseMemberFixtures } from '@/fixtures/warehouseAccess';
import { servePreview } from '@/testing/preview';
import { linesOf } from '@/testing/server';
import { fetchMembers } from '../access/api';
import { memberWrites } from '../access/writes';
import { fetchAllocatePage } from '../allocation/api';
import { NO_FILTERS } from '../allocation/list';
import { locationWrites } from '../allocation/writes';
import { fetchDiscrepancyDetail } from '../discrepancy/api';
import { REASON_OPTIONS, reasonOf } from '../discrepancy/rules';
import { discrepancyWrites } from '../discrepancy/writes';
import { fetchRequisitionFreight, fetchShippingList } from '../requisitions/api';
import { transportValuesFromRow } from '../requisitions/documents';
import { freightValuesOf } from '../requisitions/freight';
import { billOfLadingOf, shippingWrites } from '../shipping/writes';
import { fetchTransferItems, fetchTransfers, fetchTransfersInProgress, fetchWarehouseProducts } from './api';
import { linesOfItem, withItems } from './rules';
import { transferWrites } from './writes';

/** Each time as nobody has written to it. */
const warehouse = () => [
  ...requisitionFixtures(),
  ...transferFixtures(),
  ...discrepancyFixtures(),
  ...warehouseMemberFixtures(),
  ...allocationFixtures(),
];

const CENTRAL = demoId(980);

/**
 * Returns the transfer in two shapes: `row` as it was listed, and `draft` with its items merged
 * in. Deleting from the list is tried with the bare row, the other presses on a draft use the full
 * one.
 */
async function openDraft() {
  const [row] = await fetchTransfers(true);
  if (!row) throw new Error('There is no draft.');
  const items = await fetchTransferItems(row.transferBetweenWarehouseId);
  return { row, draft: { ...withItems(row, items), items } };
}

/**
 * The ids are tied to the requests expected below: the master is 1002, and its first line has to
 * be 1013. A detail that was not found becomes an empty list and ends in the error.
 */
async function openDiscrepancy() {
  const masterId = demoId(1002);
  const lines = (await fetchDiscrepancyDetail(masterId))?.rows ?? [];
  const [line] = lines;
  if (!line) throw new Error('There is no discrepancy.');
  return { masterId, detailId: line.discrepancyDetailId, line, lines };
}

/**
 * Builds a press without running it. `decide('approve', false)` sends the kind `approveDetail`
 * with a detail id; `decide('approve', true)` sends `approveMaster` without one. The lines go
 * along in both cases.
 */
const decide = (kind: 'approve' | 'reject', isWhole: boolean) => async () => {
  const { masterId, detailId, lines } = await openDiscrepancy();
  return discrepancyWrites.decide(
    isWhole
      ? { kind: `${kind}Master`, masterId, label: '', lines }
      : { kind: `${kind}Detail`, masterId, detailId, label: '', lines },
  );
};

/**
 * The index counts within the fetched rows, so the presses with 0, 1 and 3 depend on the order of
 * the allocation fixtures.
 */
const placeOf = async (index: number) => {
  const item = (await fetchAllocatePage(demoId(901), NO_FILTERS, 1)).rows[index];
  if (!item) throw new Error('There is no such item.');
  return item;
};
/**
 * The same `save` is expected to go out as PUT for item 0 and as POST for item 3. Only the item
 * differs, so changing these fixtures can change the method.
 */
const move = (index: number) => async () => {
  const item = await placeOf(index);
  return locationWrites.save({
    ...item,
    seen: { address: item.omsbiLocation ?? '' },
    typed: { address: 'B-1-1' },
  });
};

const sendSale = async () => {
  const [row] = await fetchShippingList();
  if (!row) throw new Error('Nothing waits for its bill of lading.');
  const freight = freightValuesOf(await fetchRequisitionFreight(row.requisitionHeaderId));
  // `seen` is the bill of lading built from the row and its freight, while `typed` carries just
  // the one field that was changed.
  const seen = billOfLadingOf({ ...transportValuesFromRow(row), freight });
  return shippingWrites.billOfLading({ row, isSale: true, seen, typed: { billOfLanding: '7' } });
};

/**
 * The request is written as method and path without a query, the form that the test reduces the
 * sent lines to.
 */
const PRESSES: [name: string, request: string, press: () => Promise<unknown>][] = [
  [
    'begin a transfer',
    'POST transferbetweenwarehouses',
    () =>
      transferWrites.create({
        senderWarehouseId: CENTRAL,
        receiverWarehouseId: demoId(981),
        receiverWarehouseName: 'فروشگاه',
      }),
  ],
  [
    'add an item to a transfer',
    'POST transferbetweenwarehousesdetails',
    async () => {
      const { draft } = await openDraft();
      const item = (await fetchWarehouseProducts(CENTRAL, 'year'))[1];
      // The item is spread after the draft, so its value wins where both have a field of that
      // name. With fewer than two products nothing is sent, and the comparison at the end fails on
      // an empty list.
      if (item) await transferWrites.addItem({ ...draft, ...item, seen: { qty: 0 }, typed: { qty: 5 } });
    },
  ],
  [
    'delete an item of a transfer',
    'POST transferbetweenwarehouses/del',
    async () => {
      const { draft } = await openDraft();
      const [item] = draft.items;
      // Hands over the lines of the item found in the draft, as the detail screen does when it
      // confirms this step.
      if (item) await transferWrites.deleteItem({ ...draft, ...item, lines: linesOfItem(draft.items, item) });
    },
  ],
  [
    'finalize a transfer',
    'PUT updatetransferbetweenwarehouses',
    async () => transferWrites.finalize((await openDraft()).draft),
  ],
  [
    'delete a transfer from the list',
    'POST transferbetweenwarehousesHeader/del',
    async () => transferWrites.delete((await openDraft()).row),
  ],
  [
    'collect a transfer in progress',
    'PUT requisition/stateChange',
    async () => {
      const [row] = await fetchTransfersInProgress();
      if (row) await transferWrites.collect({ row });
    },
  ],
  ['send a sale', 'PUT requisition', sendSale],
  [
    'explain a line of a discrepancy',
    `PUT discrepancy/detail/${demoId(1013)}/reason`,
    async () => {
      // Taking `line` out leaves `masterId`, `detailId` and `lines` in `names`, which are passed
      // on as they are.
      const { line, ...names } = await openDiscrepancy();
      const typed = { reason: REASON_OPTIONS[0].value };
      return discrepancyWrites.setReason({ ...names, seen: reasonOf(line), typed });
    },
  ],
  ['approve a line', `PUT discrepancy/detail/${demoId(1013)}/approve`, decide('approve', false)],
  ['reject a line', `PUT discrepancy/detail/${demoId(1013)}/reject`, decide('reject', false)],
  ['approve a discrepancy', `PUT discrepancy/${demoId(1002)}/approve`, decide('approve', true)],
  ['reject a discrepancy', `PUT discrepancy/${demoId(1002)}/reject`, decide('reject', true)],
  [
    'add a member',
    'POST wrehouseOwnerUser',
    () =>
      memberWrites.addAll([{ warehouseId: demoId(801), ownerUserInfoId: demoId(813), isSupervisor: false }]),
  ],
  [
    'change the role of a member',
    'PUT wrehouseOwnerUser',
    async () => {
      const [member] = await fetchMembers(demoId(801));
      // `seen` and `typed` differ on purpose, so that there is a change to send.
      const role = { seen: { isSupervisor: true }, typed: { isSupervisor: false } };
      if (member) await memberWrites.changeRole({ ...member, ...role });
    },
  ],
  [
    'remove a member',
    'POST wrehouseOwnerUser/del',
    async () => {
      const [member] = await fetchMembers(demoId(801));
      if (member) await memberWrites.remove(member);
    },
  ],
  ['move an item', 'PUT warehouseOmsbi', move(0)],
  ['give an item its first place', 'POST warehouseOmsbi', move(3)],
  [
    'take the place of an item away',
    'POST warehouseOmsbi/del',
    async () => locationWrites.delete(await placeOf(1)),
  ],
];

test.each(PRESSES)('%s: the first press sends', async (_, request, press) => {
  const { sent } = servePreview(warehouse());
  await press();
  // The query has to be cut first, because the filter looks at the end of the line. `PUT
  // requisition?a=1` becomes `PUT requisition` and stays; a GET is dropped, and so is a line that
  // ends in `list` or `repinv`, whatever its method.
  const writes = linesOf(sent)
    .map((line) => line.replace(/\?.*/, ''))
    .filter((line) => !/^GET |list$|repinv$/.test(line));
  // Compares the whole list, so a write sent twice or a second write beside it fails just as a
  // missing one does.
  expect(writes).toEqual([request]);
});

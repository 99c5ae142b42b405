/*
 * Pins down the rules for requisitions with literal inputs and expected results, calling the
 * helpers directly without a server or rendered screen. Small row builders supply just the fields
 * that a case depends on, since a header requires nothing but its id. Several cases chain helpers
 * the way data passes through them: a selection goes from one toggle into the next, and freight is
 * read, turned into form values and made into a body again.
 */
import { isRecipientMobileEditable, normalizeRecipientMobile } from '../../orders/recipientMobile';
import { permanentBodyOf, toBillOfLadingBody } from './documents';
import {
  freightBodyOf,
  freightErrorsOf,
  freightValuesOf,
  mayBeSale,
  NO_FREIGHT_VALUES,
  requisitionFreightOf,
} from './freight';
import { batchableRows, collectionGroupKey, EMPTY_SELECTION, keepExisting, toggleInGroup } from './groups';
import { clampQtyDraft, parseQtyText, reducedItemRows } from './quantities';
import { REQUISITION_KIND, type RequisitionHeader } from './records';
import { historyEntriesOf, isCollecting, parseCollectionWarehouses, parseWarehouseLocations } from './rules';
import { filterRequisitions, NO_FILTERS } from './search';

const row = (requisitionHeaderId: string, more: Partial<RequisitionHeader> = {}): RequisitionHeader => ({
  requisitionHeaderId,
  ...more,
});

test('reads the packed texts of places and warehouses', () => {
  // The blank place between two bars is dropped after trimming, "4-5" gets an empty shelf from the
  // destructuring default, and the fourth part of "A-1-2-9" is ignored.
  expect(parseWarehouseLocations('1-2-3| |4-5|A-1-2-9')).toEqual([
    { row: '1', column: '2', shelf: '3' },
    { row: '4', column: '5', shelf: '' },
    { row: 'A', column: '1', shelf: '2' },
  ]);
  // The pattern needs a name before the brackets, so an entry that is nothing but brackets stays
  // whole as a name. Empty brackets give null, not an empty state.
  expect(parseCollectionWarehouses('مرکزی (جمع‌آوری)  ،  غرب ، (تنها) ، شرق ()')).toEqual([
    { name: 'مرکزی', state: 'جمع‌آوری' },
    { name: 'غرب', state: null },
    { name: '(تنها)', state: null },
    { name: 'شرق', state: null },
  ]);
  // The first three spellings have a blank, a zero-width non-joiner and nothing between the two
  // words. The pattern isn't anchored, so words before them don't matter.
  expect(['در حال جمع آوری', 'جمع‌آوری', 'جمعآوری', 'تمام شده', null].map(isCollecting)).toEqual([
    true,
    true,
    true,
    false,
    false,
  ]);
});

// Empty text counts as 0, but a fraction gives null instead of being rounded, whichever decimal
// sign is typed. Persian and Arabic digits both work, as does the Persian thousands separator.
test.each([
  ['۱٬۲۰۰', 1200],
  ['١٢', 12],
  ['', 0],
  ['12.5', null],
  ['12/5', null],
  ['۱۲٫۵', null],
  ['x', null],
])('reads the quantity %s', (text, qty) => expect(parseQtyText(text)).toBe(qty));

test('keeps quantities within their limits', () => {
  expect(clampQtyDraft('-3', 4, 10)).toBe(0);
  expect(clampQtyDraft('12', 4, 10)).toBe(10);
  // A draft that can't be read as a whole number falls back to the second argument, here 4; a null
  // limit, as in the next case, sets no upper bound.
  expect(clampQtyDraft('12.5', 4, 10)).toBe(4);
  expect(clampQtyDraft('5000', 4, null)).toBe(5000);
  const line = { requisitionDetailId: 'a' };
  expect(
    reducedItemRows([line, { ...line, assignmentQty: 5 }, { ...line, assignmentQty: 5, qty: 5 }]),
  ).toHaveLength(1);
});

test('chooses only within one group, and forgets what has left the list', () => {
  const [a, b, c] = [
    row('a', { toWarehouseId: 'w', fromWarehouseId: 'f' }),
    row('b', { ownerSourceId: 's' }),
    row('c', { toWarehouseId: 'w', fromWarehouseId: 'f' }),
  ];
  // Rows a and c share both warehouses; b has nobody to share its key with, and d has no fields to
  // form a group from.
  expect(batchableRows([a, b, c, row('d')], collectionGroupKey)).toEqual([a, c]);

  const one = toggleInGroup(EMPTY_SELECTION, 'a', collectionGroupKey(a)).selection;
  expect(toggleInGroup(one, 'b', collectionGroupKey(b))).toEqual({ selection: one, rejected: true });
  const two = toggleInGroup(one, 'c', collectionGroupKey(c)).selection;
  // `toBe` compares identity: when nothing has left the list the very same object must come back,
  // so a comparison by reference sees no change. An emptied selection is likewise the shared
  // constant.
  expect(keepExisting(two, ['a', 'c'])).toBe(two);
  expect(keepExisting(two, ['c']).ids).toEqual(['c']);
  expect(keepExisting(two, [])).toBe(EMPTY_SELECTION);
  // Taking out an id that is already chosen works even under a different key, because the group
  // matters just for additions.
  expect(toggleInGroup(one, 'a', 'x').selection).toBe(EMPTY_SELECTION);
});

test('finds Latin numbers and Persian letters however they are typed, within one value', () => {
  const rows = [
    row('a', { factorId: 1234, detailOwnerBusinessName: 'کالای یک', city: 'قم' }),
    row('b', { factorId: 99 }),
  ];
  const found = (search: string, filters = NO_FILTERS) =>
    filterRequisitions(rows, search, filters).map(({ requisitionHeaderId }) => requisitionHeaderId);
  expect(found(' ۲۳ ')).toEqual(['a']);
  expect(found('كالاي')).toEqual(['a']);
  // The number and the name both belong to row a, but a search may not run across the border
  // between two values.
  expect(found('1234 کالای')).toEqual([]);
  expect(found('', { ...NO_FILTERS, city: 'قم' })).toEqual(['a']);
});

test('asks for the freight of what costs something, and sends what was chosen', () => {
  const company = { ...NO_FREIGHT_VALUES, party: 'company', settlement: 3, carrierDetailId: 'c' } as const;
  expect(freightErrorsOf(0, NO_FREIGHT_VALUES)).toEqual({});
  expect(Object.keys(freightErrorsOf(1, { ...NO_FREIGHT_VALUES, party: 'customer' }))).toEqual(['mode']);
  expect(Object.keys(freightErrorsOf(1, { ...company, settlement: null }))).toEqual(['settlement']);
  expect(freightBodyOf(NO_FREIGHT_VALUES)).toEqual({});
  expect(freightBodyOf(company)).toEqual({
    freightPayer: 1,
    freightSettlement: 3,
    freightCarrierDetailId: 'c',
  });
  // The carrier is still among the values, yet another settlement sends null for it explicitly
  // instead of leaving the field out.
  expect(freightBodyOf({ ...company, settlement: 1 }).freightCarrierDetailId).toBeNull();
  expect(
    freightBodyOf(freightValuesOf(requisitionFreightOf([{ freightPayer: 3, freightSettlement: 2 }]))),
  ).toEqual({
    freightPayer: 3,
    freightSettlement: null,
    freightCarrierDetailId: null,
  });
  // A payer that arrives as text is not converted to a number; it counts as unknown.
  expect(requisitionFreightOf({ freightPayer: '1' }).payer).toBeNull();
  expect(
    [row('a'), row('b', { requisitionKindDesc: 'فروش' }), row('c', { requisitionKindDesc: 'انتقال' })].map(
      mayBeSale,
    ),
  ).toEqual([true, true, false]);
});

test('sends of a transport what was filled in, and empty what was emptied', () => {
  const values = { transporterCompanyName: '', billOfLanding: '', transportationCost: 0, description: 'd' };
  // Without earlier values, an empty company and a cost of 0 are left out, while the bill number
  // is sent even when empty. With earlier values, as in the next case, the emptied fields are sent
  // so that they overwrite the old ones.
  expect(toBillOfLadingBody('a', values)).toEqual({
    requisitionHeaderId: 'a',
    description: 'd',
    billOfLanding: '',
  });
  expect(
    toBillOfLadingBody('a', values, { transporterCompanyName: 'باربری', transportationCost: 5 }),
  ).toEqual({
    requisitionHeaderId: 'a',
    description: 'd',
    transporterCompanyName: '',
    billOfLanding: '',
    transportationCost: 0,
  });
  const full = { ...values, transporterCompanyName: 't', billOfLanding: '7', transportationCost: 9 };
  // The upper-case id must still be recognised as initial stock, whose body leaves out the
  // transport fields even when they are filled in.
  expect(
    permanentBodyOf(row('a', { requisitionKind: REQUISITION_KIND.initialStock.toUpperCase() }), full),
  ).toEqual({
    requisitionHeaderId: 'a',
    description: 'd',
  });
  expect(
    permanentBodyOf(row('a', { transporterCompanyName: 'باربری', transportationCost: 5 }), values),
  ).toEqual({
    requisitionHeaderId: 'a',
    description: 'd',
    transporterCompanyName: '',
    transportationCost: 0,
  });
  expect(permanentBodyOf(row('a', { billOfLanding: '5' }), full)).not.toHaveProperty('billOfLanding');
  // A bill number of "0" counts as none, so the typed 7 is sent; the existing 5 in the case before
  // keeps it out.
  expect(permanentBodyOf(row('a', { billOfLanding: '0' }), full)).toHaveProperty('billOfLanding', '7');
});

// The third sample has 13 digits and is cut to 11. The fourth starts with 98 but no mobile number
// follows, so it stays as typed and editable. The last shows that a well-formed number can be
// editable too.
test.each([
  ['+98 912 345 6789', '09123456789', false],
  ['00989123456789', '09123456789', false],
  ['۰۹۱۲۳۴۵۶۷۸۹۰۰', '09123456789', false],
  ['98123456789', '98123456789', true],
  ['09210001234', '09210001234', true],
])('reads the recipient %s', (typed, mobile, asks) => {
  expect(normalizeRecipientMobile(typed)).toBe(mobile);
  expect(isRecipientMobileEditable(typed)).toBe(asks);
});

test('gives each change of a history an id of its own, and its user', () => {
  const change = { stage: 'رسید', toState: 'ثبت', changeDateStr: '', changeTimeStr: '' };
  // Two changes share row number 1, so the index keeps their ids apart. An empty actor text falls
  // back to the user name, which `??` would not do.
  const entries = historyEntriesOf([
    { ...change, rowNumber: 1, actorText: '', changeUserName: 'سارا' },
    { ...change, rowNumber: 1, actorText: 'توسط رضا', changeUserName: 'رضا' },
    change,
  ]);
  expect(entries.map(({ id, user }) => [id, user])).toEqual([
    ['1-0', 'سارا'],
    ['1-1', 'توسط رضا'],
    ['r-2', undefined],
  ]);
});

/*
 * Exercises the customer, supplier and search routes as a signed-in user. The first test takes a
 * new customer through creation, a refused duplicate, a change of number and grade, and deletion,
 * checking the sales lookup before and after. The supplier test does much the same with a new
 * supplier. Their steps depend on order, since later calls use ids that earlier replies gave. The
 * last test only reads, and pools the results of several searches.
 */
import type { BuyerRow } from '../../src/features/customers/partners/buyers/records';
import { buyerSearches } from '../../src/features/customers/partners/buyers/rules';
import type { OwnerSource } from '../../src/features/customers/partners/vendors/records';
import { SELLER, TRAINEE } from '../accounts';
import { createTestClient } from '../testClient';

/**
 * Creates a new client on each call and signs in as SELLER unless another number is given. With no
 * filter text, buyers lists all of one legal type, up to endRow.
 */
const start = async (mobile = SELLER) => {
  const call = await createTestClient().signIn(mobile);
  const buyers = async (legalType: number, filter = '', endRow = 500) =>
    (
      await call<{ list: BuyerRow[]; totalCount: number }>('POST', 'shop/buyer/aggrid', {
        startRow: 0,
        endRow,
        filterModel: filter ? { mobileNumber: { filterType: 'text', type: 'contains', filter } } : {},
        model: { legalType },
      })
    ).data;
  return { call, buyers };
};

test('a customer that is defined here is one that sales know, until it is deleted', async () => {
  // The right to define customers during a sale is not asked for here.
  const { call, buyers } = await start(TRAINEE);
  // More than 30 with only 15 rows asked for shows that totalCount counts all matches, not the
  // page.
  for (const kind of [1, 2]) expect((await buyers(kind, '', 15)).totalCount).toBeGreaterThan(30);
  const body = { legalType: 1, firstName: 'نو', mobileNumber: '09350000077', cityId: '101', isActive: true };
  expect((await call('POST', 'shop/buyer', body)).status).toBe(200);
  // The same body again meets its own mobile number, now taken.
  expect((await call('POST', 'shop/buyer', body)).status).toBe(400);
  const [row] = (await buyers(1, body.mobileNumber)).list;
  const grades = await call<{ list: { shopGradeId: string; name: string }[] }>('GET', 'shopGrade/list');
  // Picks a grade other than the present one, so that finding it after the PUT proves the change.
  const { shopGradeId } = grades.data.list.find((grade) => grade.shopGradeId !== row?.shopGradeId) ?? {};
  // The listed row goes back whole, because the PUT finds the customer by userId and needs the
  // cityId.
  const changed = { ...row, mobileNumber: '09350000078', shopGradeId };
  expect((await call('PUT', 'shop/buyer', changed)).status).toBe(200);
  expect((await buyers(1, changed.mobileNumber)).list[0]).toMatchObject({ shopGradeId });
  const known = async () =>
    (
      await call<{ list: { mobileNumber: string }[] }>('POST', 'shop/buyer/lov/search', {
        legalType: 1,
        searchText: '09350000078',
      })
    ).data.list.length;
  expect(await known()).toBe(1);
  expect((await call('DELETE', `shop/buyer/${row?.shopId}/${row?.userId}`)).status).toBe(200);
  expect(await known()).toBe(0);

  const [trading] = (await buyers(1, '09350000001')).list;
  expect(trading?.canDelete).toBe(true);
  // Refused although canDelete is true: that flag looks only at whether the customer has a
  // business, while the route also looks for orders.
  expect((await call('DELETE', `shop/buyer/${trading?.shopId}/${trading?.userId}`)).status).toBe(400);
});

test('a supplier is kept as it was written, and not twice', async () => {
  const { call } = await start();
  const list = async () => (await call<{ list: OwnerSource[] }>('POST', 'buz/ownerSource/list')).data.list;
  const ownerSourceDtos = { ownerSourceName: 'نو', nationalCode: '0099999999', isActive: true };
  expect((await call('POST', 'buz/ownerSource', { ownerSourceDtos })).status).toBe(200);
  expect((await call('POST', 'buz/ownerSource', { ownerSourceDtos })).status).toBe(400);
  // New suppliers are put at the front, so the first one is the one just written.
  const [{ ownerSourceId } = {}] = await list();
  const selectable = { ownerSourceId, isBuyerSelectable: true };
  // Buyers may select a supplier only with a commission percent and a warehouse, and neither is
  // sent here.
  expect((await call('PUT', 'buz/ownerSource', { ownerSourceDtos: selectable })).status).toBe(400);
  expect((await call('POST', 'buz/ownerSource/del', { ownerSourceId })).status).toBe(200);
  expect((await list()).some((one) => one.ownerSourceId === ownerSourceId)).toBe(false);
});

test('somebody is found by first and last name together', async () => {
  const { call, buyers } = await start();
  const person = (await buyers(1)).list.find(({ firstName, lastName }) => firstName && lastName);
  const text = `${person?.firstName} ${person?.lastName}`;
  const found = await Promise.all(
    buyerSearches(text, 'private').map((filterModel) =>
      call<{ list: BuyerRow[] }>('POST', 'shop/buyer/aggrid', {
        endRow: 50,
        filterModel,
        model: { legalType: 1 },
      }),
    ),
  );
  expect(found.flatMap(({ data }) => data.list).map(({ userId }) => userId)).toContain(person?.userId);
});

/*
 * Plays one seller's session against the service and checks after each accepted or refused change
 * what active credit the customer list reports. The steps build on each other, so their order and
 * amounts matter: each expected total rests on the changes before it. At the end two other
 * accounts show who is kept out.
 */
import type { CreditCustomerRow } from '@/core/lookups/customerCredit';
import type { CreditLine } from '../../src/features/customers/credit/records';
import { GUARANTEE_CHEQUE_CREDIT_TYPE } from '../../src/features/customers/credit/rules';
import { CREDIT_TYPES } from '../../src/fixtures/credits';
import { OWNER_OF_TWO, SELLER, TRAINEE } from '../accounts';
import { createTestClient } from '../testClient';

const [REGULAR] = CREDIT_TYPES;

test('the figures of a customer follow each change of the credits', async () => {
  const client = createTestClient();
  const call = await client.signIn(SELLER);
  const customers = async () =>
    (await call<{ list: CreditCustomerRow[] }>('GET', 'buz/ownerNetworkCredit')).data.list;
  const ownerNetworkId = (await customers())[0]?.ownerNetworkId ?? '';
  const active = async () =>
    (await customers()).find((one) => one.ownerNetworkId === ownerNetworkId)?.activeCredit;
  const lines = async () =>
    (await call<{ list: CreditLine[] }>('POST', 'fin/credit/list', { ownerNetworkId })).data.list;
  // Taken before anything is added: a new credit goes to the front of the list and would shift
  // these positions.
  const [, confirmed, open] = await lines();

  const body = { ownerNetworkId, creditType: REGULAR.id, amount: '1000000', isActive: true };
  // The range is wide enough to hold today, so the credit counts as active at once.
  const dated = { ...body, fromDate: '2020-01-01', toDate: '2120-01-01' };
  expect(await active()).toBe(500_000_000);
  expect((await call('POST', 'fin/credit', body)).status).toBe(400);
  expect(
    (await call('POST', 'fin/credit', { ...dated, creditType: GUARANTEE_CHEQUE_CREDIT_TYPE })).status,
  ).toBe(400);
  expect((await call('POST', 'fin/credit', dated)).status).toBe(200);
  expect(await active()).toBe(501_000_000);

  const [added] = await lines();
  const edited = { ...dated, creditId: added?.creditId, amount: '2000000' };
  expect((await call('PUT', 'fin/credit', edited)).status).toBe(200);
  // The dates are valid, so what is refused here is another type or amount for a credit with a
  // guarantee receipt.
  expect((await call('PUT', 'fin/credit', { ...dated, creditId: confirmed?.creditId })).status).toBe(400);
  expect(await active()).toBe(502_000_000);

  expect((await call('POST', 'fin/credit/del', { creditIds: [confirmed?.creditId] })).status).toBe(400);
  expect((await call('POST', 'fin/credit/end', { creditId: open?.creditId })).status).toBe(400);
  expect((await call('POST', 'fin/credit/end', { creditId: confirmed?.creditId })).status).toBe(200);
  expect((await call('POST', 'fin/credit/del', { creditIds: [added?.creditId] })).status).toBe(200);
  // Deleting the added credit takes 2,000,000 from 502,000,000, and ending the confirmed one takes
  // the other 200,000,000.
  expect(await active()).toBe(300_000_000);

  const trainee = await client.signIn(TRAINEE);
  // The body is one that a seller may send; the role alone decides, before the body is read.
  expect((await trainee('POST', 'fin/credit', dated)).status).toBe(403);
  const other = await client.signIn(OWNER_OF_TWO);
  // A customer of another business is answered like one that doesn't exist.
  expect((await other('POST', 'fin/credit/list', { ownerNetworkId })).status).toBe(404);
});

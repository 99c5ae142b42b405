/*
 * Declares, for adding, changing, ending and deleting a customer's credit, what the user presses,
 * what a colleague writes to the same records and which credits should then be held, and hands
 * these cases to simulate. Two helpers prepare the ground through the colleague's requests: one
 * remembers the credits that already exist, the other adds one credit to work on. Results are
 * compared as short texts, built from a fresh read. Three tests then play out single sequences in
 * which the order of requests matters, and a random simulation of edits to one credit closes the
 * file.
 */
import { fetchCreditCustomers } from '@/core/lookups/customerCredit';
import { toServerDate } from '@/design/format/dates';
import { fetchCredits } from '@/features/customers/credit/api';
import {
  buildAddCreditBody,
  buildUpdateCreditBody,
  creditFormOf,
  creditRowActions,
} from '@/features/customers/credit/rules';
import { creditWrites } from '@/features/customers/credit/writes';
import { CREDIT_TYPES } from '@/fixtures/credits';
import { formGround } from './random/ground';
import { simulateAtRandom } from './random/user';
import { type Kind, simulate } from './simulate';
import { createWorld, type World } from './world';

const FORM = {
  creditType: CREDIT_TYPES[0].id,
  amount: '1000000',
  fromDate: '2026-01-01',
  toDate: '2120-01-01',
  creditDesc: '',
  isActive: true,
};

/** The credits that a customer gets from now on. */
async function openCredits({ colleague }: World) {
  const [customer] = await fetchCreditCustomers();
  const { ownerNetworkId = '' } = customer ?? {};
  // The ids present at opening are set aside, so read returns just the credits made afterwards and
  // the fixtures don't enter the expected texts. This has to be awaited before the scenario adds
  // anything, or its own credit would count as old.
  const old = new Set((await fetchCredits(ownerNetworkId)).map(({ creditId }) => creditId));
  const read = async () => (await fetchCredits(ownerNetworkId)).filter(({ creditId }) => !old.has(creditId));
  // The part is spread last and so wins over the form: add({}) posts a credit of 1000000 without a
  // description, add({ amount: '5' }) the same one with another amount.
  const add = (part: object) =>
    colleague('POST', 'fin/credit', { ...buildAddCreditBody(FORM, ownerNetworkId), ...part });
  // A credit becomes amount, description and active flag. An empty description leaves two spaces
  // in a row, hence '1000000  true' in the expectations.
  const held = async () =>
    (await read()).map(creditFormOf).map((form) => `${form.amount} ${form.creditDesc} ${form.isActive}`);
  return { ownerNetworkId, add, held, read };
}

async function openCredit(world: World) {
  const credits = await openCredits(world);
  await credits.add({ creditDesc: 'قدیم' });
  const [line] = await credits.read();
  if (!line) throw new Error('No credit was made.');
  // The body is rebuilt from the line as it was first read, not from its present state. So put({})
  // writes the old values back, which is how 'undone' returns to 'قدیم' after a change to 'نو',
  // and put({ amount: '5' }) resets the other fields as well.
  const put = (part: object) =>
    world.colleague('PUT', 'fin/credit', {
      ...buildAddCreditBody(creditFormOf(line), line.ownerNetworkId),
      ...part,
      creditId: line.creditId,
    });
  return { ...credits, line, put };
}

const KINDS: Kind[] = [
  {
    name: 'add a credit',
    writes: ['POST fin/credit', 'PUT fin/credit'],
    cases: ['corrected', 'agreed', 'elsewhere'],
    async open(world) {
      const { ownerNetworkId, add, held } = await openCredits(world);
      const body = buildAddCreditBody(FORM, ownerNetworkId);
      return {
        press: (form) => creditWrites.add({ body, seen: [] }, form),
        held,
        after: ['1000000  true'],
        corrected: {
          press: (form) => creditWrites.add({ body: { ...body, amount: '2000000' }, seen: [] }, form),
          after: ['2000000  true'],
        },
        // The same one, given by a colleague.
        opposite: {
          act: () => add({}),
          after: ['1000000  true'],
          stops: true,
          agreed: ['1000000  true', '1000000  true'],
        },
        elsewhere: {
          act: () => add({ creditDesc: 'دیگر' }),
          after: ['1000000  true', '1000000 دیگر true'],
        },
      };
    },
  },
  {
    name: 'change a credit',
    writes: ['PUT fin/credit'],
    cases: ['corrected', 'undone', 'elsewhere'],
    async open(world) {
      const { line, put, held } = await openCredit(world);
      const seen = creditFormOf(line);
      // The description is fixed first and the form comes later, so the correction starts from the
      // same seen values as the first press. Only creditDesc is typed: a colleague's isActive of
      // false has to survive, giving '1000000 نو false'.
      const write = (creditDesc: string) => (form: object) =>
        creditWrites.change({ ...line, seen, typed: { creditDesc } }, form);
      return {
        press: write('نو'),
        held,
        after: ['1000000 نو true'],
        corrected: { press: write('نوتر'), after: ['1000000 نوتر true'] },
        opposite: { act: () => put({ creditDesc: 'دیگر' }), after: ['1000000 دیگر true'], stops: true },
        undone: { act: () => put({}), after: ['1000000 قدیم true'] },
        elsewhere: { act: () => put({ isActive: false }), after: ['1000000 نو false'] },
      };
    },
  },
  {
    name: 'end a credit',
    writes: ['POST fin/credit/end'],
    cases: ['agreed', 'elsewhere'],
    async open(world) {
      const { line, add, put, held } = await openCredit(world);
      return {
        press: (form) => creditWrites.end(line, form),
        held,
        after: ['1000000 قدیم false'],
        opposite: {
          // Ending switches the credit off but keeps the colleague's amount: '5 قدیم true' becomes
          // '5 قدیم false' once the user agrees.
          act: () => put({ amount: '5' }),
          after: ['5 قدیم true'],
          stops: true,
          agreed: ['5 قدیم false'],
        },
        elsewhere: { act: () => add({ amount: '5' }), after: ['5  true', '1000000 قدیم false'] },
      };
    },
  },
  {
    name: 'delete a credit',
    writes: ['POST fin/credit/del'],
    cases: ['agreed', 'elsewhere'],
    async open(world) {
      const { line, add, put, held } = await openCredit(world);
      return {
        press: (form) => creditWrites.delete(line, form),
        held,
        after: [],
        opposite: { act: () => put({ amount: '5' }), after: ['5 قدیم true'], stops: true, agreed: [] },
        elsewhere: { act: () => add({ amount: '5' }), after: ['5  true'] },
      };
    },
  },
];

simulate(KINDS);

test('a credit that a colleague has only deactivated is not called ended', async () => {
  const { line, put, read } = await openCredit(await createWorld());
  // Deactivating leaves toDate in 2120. The end must therefore be refused with a word on the
  // state, and the credit must stay as the colleague left it.
  await put({ isActive: false });
  await expect(creditWrites.end(line)).rejects.toThrow('وضعیت');
  expect(await read()).toMatchObject([{ isActive: false, toDate: expect.stringMatching(/^2120/) }]);
});

test('the cheque behind a credit is not called given back where a colleague has closed the credit', async () => {
  const world = await createWorld();
  const customers = await fetchCreditCustomers();
  const lines = await Promise.all(customers.map(({ ownerNetworkId }) => fetchCredits(ownerNetworkId)));
  const line = lines.flat().find((one) => one.receiptId && creditRowActions(one).canEnd);
  if (!line) throw new Error('No credit has a confirmed cheque.');
  // Here the colleague's credit gets today as its last day and is inactive too, so by its fields
  // it resembles an ended one. The end must still be refused, because the cheque is a separate
  // matter.
  const body = buildUpdateCreditBody({ ...creditFormOf(line), toDate: toServerDate(new Date()) }, line);
  await world.colleague('PUT', 'fin/credit', { ...body, isActive: false });
  await expect(creditWrites.end(line)).rejects.toThrow('وضعیت');

  // The values first read are written back before the second half, so the end no longer meets the
  // colleague's change. Then the answer to the request is lost, and the end has to resolve all the
  // same.
  await world.colleague('PUT', 'fin/credit', buildUpdateCreditBody(creditFormOf(line), line));
  world.befall('lost', ['POST fin/credit/end']);
  await creditWrites.end(line);
});

test('a later edit is not told that a try which has arrived left no trace', async () => {
  const world = await createWorld();
  const { line, held } = await openCredit(world);
  const seen = creditFormOf(line);
  world.befall('cut', ['PUT fin/credit']);
  await expect(creditWrites.change({ ...line, seen, typed: { amount: '5' } })).rejects.toThrow('معلوم نیست');
  world.reconnect();
  // The first try was rejected with its outcome unknown, yet it had arrived. This edit starts from
  // a screen that shows 5 and types only a description, so '5 نو true' proves that both edits are
  // held.
  await creditWrites.change({ ...line, seen: { ...seen, amount: '5' }, typed: { creditDesc: 'نو' } });
  expect(await held()).toEqual(['5 نو true']);
});

simulateAtRandom([
  {
    name: 'a credit',
    async open(world) {
      const { line, put, read } = await openCredit(world);
      return formGround({
        // If the credit is no longer listed, the line from the opening stands in, so the read
        // yields a form in either case.
        read: async () =>
          creditFormOf((await read()).find(({ creditId }) => creditId === line.creditId) ?? line),
        types: { creditDesc: ['نو', 'نوتر', 'دیگر'], amount: ['5', '6', '7'], isActive: [false, true] },
        press: (edit, form) => creditWrites.change({ ...line, ...edit }, form),
        put,
      });
    },
  },
]);

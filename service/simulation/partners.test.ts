/*
 * Simulates a user adding, changing and deleting customers and suppliers while a colleague works
 * on the same records. The open helpers first note which records exist, so that later readings
 * show the new ones alone. A kind then hands simulate the user's press, a reading called held, and
 * the readings expected after the press, after a correction and after the colleague's own act.
 * What the user saw is fixed when the scenario opens and goes into the write together with what
 * was typed. At the end the change forms of both are handed over for random use.
 */
import { fetchBuyers } from '@/features/customers/partners/buyers/api';
import type { BuyerRow } from '@/features/customers/partners/buyers/records';
import {
  type BuyerValues,
  buyerFormOf,
  buyerValuesOf,
  emptyBuyerForm,
} from '@/features/customers/partners/buyers/rules';
import { buyerWrites } from '@/features/customers/partners/buyers/writes';
import { fetchVendors } from '@/features/customers/partners/vendors/api';
import type { VendorForm } from '@/features/customers/partners/vendors/records';
import { emptyVendorForm, keptVendorForm, vendorFormOf } from '@/features/customers/partners/vendors/rules';
import { vendorWrites } from '@/features/customers/partners/vendors/writes';
import { WAREHOUSES } from '../books/warehouses';
import { formGround } from './random/ground';
import { anotherNumber, simulateAtRandom } from './random/user';
import { type Kind, simulate } from './simulate';
import type { World } from './world';

/**
 * The lists of places are empty although BUYER has a cityId. The grades end at g3, so the g4 that
 * the colleague gives in the grade scenario lies outside them.
 */
const CHOICES = {
  provinces: [],
  cities: [],
  grades: [
    { value: 'g1', label: 'یک' },
    { value: 'g2', label: 'دو' },
    { value: 'g3', label: 'سه' },
  ],
};
const MOBILE = '09370000001';
const BUYER = {
  ...emptyBuyerForm(),
  mobileNumber: MOBILE,
  firstName: 'نو',
  lastName: 'آمده',
  nationalCode: '0099999999',
  cityId: '101',
  address: 'کوچه',
  shopGradeId: 'g1',
};
/**
 * Shares neither the mobile number nor the national code with BUYER, so the two remain distinct
 * customers.
 */
const OTHER_BUYER = { ...BUYER, legalType: 1, mobileNumber: '09370000009', nationalCode: '0088888888' };

/** The persons that a business gets from now on. */
async function openBuyers({ colleague }: World) {
  const read = async () => (await fetchBuyers('private', 0, 1000)).list;
  // Has to be taken before the first add: a customer whose userId is in this set never counts as
  // new.
  const old = new Set((await read()).map(({ userId }) => userId));
  const added = async () => (await read()).filter(({ userId }) => !old.has(userId));
  return {
    added,
    // The body is spread last and wins over BUYER, so a part with another mobileNumber changes
    // that number and keeps the name, address and grade.
    add: (body: object) => colleague('POST', 'shop/buyer', { legalType: 1, ...BUYER, ...body }),
    // Empty parts drop out of the text. A new customer without a nickname reads "09370000001 g1
    // true", and once isActive is false the same one reads "09370000001 g1".
    held: async () =>
      (await added()).map((row) =>
        [row.mobileNumber, row.nickName, row.shopGradeId, row.isActive].filter(Boolean).join(' '),
      ),
  };
}

async function openBuyer(world: World, part: object = {}) {
  const buyers = await openBuyers(world);
  await buyers.add(part);
  const [row] = await buyers.added();
  if (!row) throw new Error('No customer was made.');
  // Sends the whole row as it was read right after the customer was made, with the part laid over
  // it. Fields that the part leaves out go out with those first values.
  const put = (part: object) => world.colleague('PUT', 'shop/buyer', { ...row, ...part });
  return { ...buyers, row, put };
}

/**
 * In both uses typed, corrected and other set the same field, so the colleague's change collides
 * with the user's. The last text of after mixes two changes that don't collide: the colleague's
 * number 09370000002 and the typed value.
 */
type BuyerChange = {
  name: string;
  typed: Partial<BuyerValues>;
  corrected: Partial<BuyerValues>;
  other: Partial<BuyerRow>;
  /** After each of them. */
  after: [typed: string, corrected: string, other: string, both: string];
};

const changeOfBuyer = ({ name, typed, corrected, other, after }: BuyerChange): Kind => ({
  name,
  writes: ['PUT shop/buyer'],
  cases: ['corrected', 'elsewhere'],
  async open(world) {
    const { row, put, held } = await openBuyer(world);
    // Fixed here for both press and corrected. A later put by the colleague doesn't reach it,
    // which leaves a difference between what was seen and what is stored.
    const seen = buyerValuesOf(buyerFormOf(row));
    const write = (part: Partial<BuyerValues>) => (form: object) =>
      buyerWrites.change({ ...row, choices: CHOICES, seen, typed: part }, form);
    return {
      press: write(typed),
      held,
      after: [after[0]],
      corrected: { press: write(corrected), after: [after[1]] },
      opposite: { act: () => put(other), after: [after[2]], stops: true },
      elsewhere: { act: () => put({ mobileNumber: '09370000002' }), after: [after[3]] },
    };
  },
});

/** The suppliers that a business gets from now on. */
async function openVendors({ colleague }: World) {
  // Suppliers are told apart by key, where customers go by userId. As there, the old ones have to
  // be noted before the first add.
  const old = new Set((await fetchVendors()).map(({ key }) => key));
  const added = async () => (await fetchVendors()).filter(({ key }) => !old.has(key));
  return {
    added,
    // VENDOR is declared further down. That works because this body runs when add is called, after
    // the constant has been set.
    add: (part: object) =>
      colleague('POST', 'buz/ownerSource', { ownerSourceDtos: { ...VENDOR, detailCode: null, ...part } }),
    // Nothing is filtered here, so an inactive supplier would read "false" at the end, where a
    // customer's text just gets shorter.
    held: async () => (await added()).map((row) => `${row.nationalCode} ${row.nickName} ${row.isActive}`),
  };
}

const VENDOR: VendorForm = {
  ...emptyVendorForm(),
  nationalCode: '0099999999',
  ownerSourceName: 'نو',
  nickName: 'قدیم',
};
/**
 * The nickname isn't replaced, so this supplier still has the one of VENDOR, and the two differ in
 * the text by their national code.
 */
const OTHER_VENDOR = { nationalCode: '0088888888' };

async function openVendor(world: World, part: object = {}) {
  const vendors = await openVendors(world);
  await vendors.add(part);
  const [row] = await vendors.added();
  if (!row) throw new Error('No supplier was made.');
  // Sends the id and the changed fields alone, unlike the customer's put, which sends the whole
  // row.
  const put = (part: object) =>
    world.colleague('PUT', 'buz/ownerSource', {
      ownerSourceDtos: { ownerSourceId: row.ownerSourceId, ...part },
    });
  return { ...vendors, row, put };
}

const KINDS: Kind[] = [
  {
    name: 'add a customer',
    writes: ['POST shop/buyer', 'PUT shop/buyer'],
    cases: ['corrected', 'elsewhere'],
    // Uses openBuyers and not openBuyer, so that no new customer exists yet and held starts out
    // empty.
    async open(world) {
      const { add, held } = await openBuyers(world);
      const write = (part: object) => (form: object) =>
        buyerWrites.add({ form: { ...BUYER, ...part }, legalType: 1, choices: CHOICES }, form);
      const act = () => add(OTHER_BUYER);
      // The colleague's customer stands first in this list, while in the list for suppliers the
      // colleague's one stands second.
      const both = ['09370000009 g1 true', '09370000001 g1 true'];
      return {
        press: write({}),
        held,
        after: ['09370000001 g1 true'],
        // Another number, so that nobody finds the first one by it.
        corrected: { press: write({ mobileNumber: '09370000003' }), after: ['09370000003 g1 true'] },
        opposite: { act, after: both, stops: false },
        elsewhere: { act, after: both },
      };
    },
  },
  changeOfBuyer({
    name: 'change a customer',
    typed: { nickName: 'نو' },
    corrected: { nickName: 'نوتر' },
    other: { nickName: 'دیگر' },
    after: [
      `${MOBILE} نو g1 true`,
      `${MOBILE} نوتر g1 true`,
      `${MOBILE} دیگر g1 true`,
      '09370000002 نو g1 true',
    ],
  }),
  changeOfBuyer({
    name: 'give a customer another grade',
    typed: { shopGradeId: 'g2' },
    corrected: { shopGradeId: 'g3' },
    other: { shopGradeId: 'g4' },
    after: [`${MOBILE} g2 true`, `${MOBILE} g3 true`, `${MOBILE} g4 true`, '09370000002 g2 true'],
  }),
  {
    name: 'deactivate a customer',
    writes: ['PUT shop/buyer'],
    cases: ['elsewhere'],
    async open(world) {
      const { row, put, held } = await openBuyer(world);
      const seen = buyerValuesOf(buyerFormOf(row));
      // isActive is the sole typed field, so the expected text loses its "true" and keeps the
      // number and the grade.
      const input = { ...row, choices: CHOICES, seen, typed: { isActive: false } };
      return {
        press: (form) => buyerWrites.change(input, form),
        held,
        after: [`${MOBILE} g1`],
        opposite: {
          act: () => world.colleague('DELETE', `shop/buyer/${row.shopId}/${row.userId}`),
          after: [],
          stops: true,
        },
        elsewhere: { act: () => put({ nickName: 'دیگر' }), after: [`${MOBILE} دیگر g1`] },
      };
    },
  },
  {
    name: 'delete a customer',
    writes: ['DELETE shop/buyer/*/*'],
    cases: ['agreed', 'elsewhere'],
    async open(world) {
      const { row, put, held } = await openBuyer(world);
      return {
        press: (form) => buyerWrites.delete(row, form),
        held,
        after: [],
        opposite: {
          // A changed nickname stops the deletion and the customer stays. Once the user has agreed
          // to it, the list is empty, as agreed says.
          act: () => put({ nickName: 'دیگر' }),
          after: [`${MOBILE} دیگر g1 true`],
          stops: true,
          agreed: [],
        },
        // Under another number, which its card doesn't show, it is still the same customer.
        elsewhere: { act: () => put({ mobileNumber: '09370000002' }), after: [] },
      };
    },
  },
  {
    name: 'add a supplier',
    writes: ['POST buz/ownerSource', 'PUT buz/ownerSource'],
    cases: ['corrected', 'elsewhere'],
    async open(world) {
      const { add, held } = await openVendors(world);
      const act = () => add(OTHER_VENDOR);
      const both = ['0099999999 قدیم true', '0088888888 قدیم true'];
      return {
        press: (form) => vendorWrites.add(VENDOR, form),
        held,
        after: ['0099999999 قدیم true'],
        corrected: {
          press: (form) => vendorWrites.add({ ...VENDOR, nickName: 'نو' }, form),
          after: ['0099999999 نو true'],
        },
        opposite: { act, after: both, stops: false },
        elsewhere: { act, after: both },
      };
    },
  },
  {
    name: 'change the commission of a supplier',
    writes: ['PUT buz/ownerSource'],
    cases: ['corrected', 'elsewhere'],
    async open(world) {
      const { added, put } = await openVendor(world);
      // Has to come before the next reading: row and seen are built from it and must already hold
      // the 2.5 percent and isBuyerSelectable.
      await put({
        isBuyerSelectable: true,
        purchaseCommissionPercent: 2.5,
        defaultPurchaseWarehouseId: WAREHOUSES[0].warehouseId,
      });
      const [row] = await added();
      if (!row) throw new Error('No supplier was made.');
      // The commission is typed as text and read back as a number: '7.5' is expected as 7.5.
      const write = (purchaseCommissionPercent: string) => (form: object) =>
        vendorWrites.change(
          { ...row, seen: keptVendorForm(vendorFormOf(row)), typed: { purchaseCommissionPercent } },
          form,
        );
      return {
        press: write('7.5'),
        // The usual text of a supplier shows no commission, so this scenario reads its own pair.
        // In the last case the typed 7.5 and the colleague's false both survive.
        held: async () =>
          (await added()).map((one) => [one.purchaseCommissionPercent, one.isBuyerSelectable]),
        after: [[7.5, true]],
        corrected: { press: write('8'), after: [[8, true]] },
        opposite: { act: () => put({ purchaseCommissionPercent: 9 }), after: [[9, true]], stops: true },
        elsewhere: { act: () => put({ isBuyerSelectable: false }), after: [[7.5, false]] },
      };
    },
  },
  {
    name: 'delete a supplier',
    writes: ['POST buz/ownerSource/del'],
    cases: ['agreed', 'elsewhere'],
    async open(world) {
      const { row, put, held } = await openVendor(world);
      return {
        press: (form) => vendorWrites.delete(row, form),
        held,
        after: [],
        opposite: {
          // The changed nickname stops the deletion, whereas isFreightCostReimbursable, changed in
          // the last case, doesn't stand in its way.
          act: () => put({ nickName: 'دیگر', isActive: true }),
          after: ['0099999999 دیگر true'],
          stops: true,
          agreed: [],
        },
        elsewhere: { act: () => put({ isFreightCostReimbursable: true }), after: [] },
      };
    },
  },
];

simulate(KINDS);

simulateAtRandom([
  {
    name: 'a customer',
    // Takes fresh numbers instead of the constants above. The "09" in front of nine digits gives
    // eleven, the length of MOBILE.
    async open(world) {
      const { row, put, added } = await openBuyer(world, {
        mobileNumber: `09${anotherNumber(9)}`,
        nationalCode: anotherNumber(10),
      });
      return formGround({
        // Falls back to the row from the opening when the list no longer has the customer, so a
        // reading always has values.
        read: async () => buyerValuesOf(buyerFormOf((await added())[0] ?? row)),
        types: { nickName: ['نو', 'نوتر', 'دیگر'], address: ['یزد', 'قم', 'ری'] },
        // The edit is spread last and brings what was seen and typed; the row supplies the ids and
        // the fields that nobody touched.
        press: (edit, form) => buyerWrites.change({ ...row, choices: CHOICES, ...edit }, form),
        put: (part) => put(part),
      });
    },
  },
  {
    name: 'a supplier',
    async open(world) {
      const { row, put, added } = await openVendor(world, { nationalCode: anotherNumber(10) });
      return formGround({
        // Reads in the same shape that the commission scenario uses for seen, so that a reading
        // can serve as what the user saw.
        read: async () => keptVendorForm(vendorFormOf((await added())[0] ?? row)),
        types: { nickName: ['نو', 'نوتر', 'دیگر'] },
        press: (edit, form) => vendorWrites.change({ ...row, ...edit }, form),
        put,
      });
    },
  },
]);

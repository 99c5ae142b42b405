/*
 * Plays the accounting writes for branches, bank accounts, cheques and reminders against a
 * simulated service, while a colleague changes the same records. The open helpers make or find a
 * record and return ways to read it back and to write to it as the colleague. KINDS builds on them
 * to describe each write as a user's press, the contents expected after it, and what a colleague's
 * step in between leads to; simulate runs that table. The tests after it follow single sequences
 * step by step, and simulateAtRandom repeats the edits with varied values. A form object passed to
 * two presses ties them together as tries of one task.
 */
import { addDays } from '@/design/format/jalali';
import { type BankAccountForm, bankAccountFormOf } from '@/features/accounting/banks/accounts';
import { fetchAllBranches, fetchBankAccounts } from '@/features/accounting/banks/api';
import { type BranchForm, branchFormOf } from '@/features/accounting/banks/branches';
import type { OwnerBankAccount } from '@/features/accounting/banks/records';
import { bankAccountWrites, branchWrites } from '@/features/accounting/banks/writes';
import { fetchCheques } from '@/features/accounting/cheques/api';
import type { Cheque, ChequeDirection, ChequeEditForm } from '@/features/accounting/cheques/records';
import {
  BLANK_STATE,
  buildChequeEditBody,
  buildChequeListBody,
  buildOperationBody,
  CHEQUE_ACTIONS,
  type ChequeAction,
  chequeEditFormOf,
  GUARANTEE_RECEIPT_KIND,
  ISSUED_STATE,
  keptChequeForm,
  RECEIVED_STATE,
} from '@/features/accounting/cheques/rules';
import { chequeWrites } from '@/features/accounting/cheques/writes';
import { fetchReminderList } from '@/features/accounting/reminders/api';
import { EMPTY_REMINDER_FILTERS } from '@/features/accounting/reminders/rules';
import { runWrite } from '@/features/accounting/reminders/writes';
import { formGround } from './random/ground';
import { anotherNumber, simulateAtRandom } from './random/user';
import { type Kind, simulate } from './simulate';
import { createWorld, type World } from './world';

/**
 * Turns a missing fixture into an error at the place that needs it. Only undefined is refused;
 * null passes.
 */
function must<Value>(value: Value | undefined): Value {
  if (value === undefined) throw new Error('The service lacks what this needs.');
  return value;
}

/** The branches that a business gets from now on, at a bank that it has. */
async function openBranches({ colleague }: World) {
  const known = await fetchAllBranches();
  // The ids present at the start are remembered, so that added and held show just the rows made
  // during the run and the expectations need not mention the fixtures.
  const old = new Set(known.map(({ bankBranchId }) => bankBranchId));
  const form: BranchForm = {
    ...branchFormOf(must(known[0])),
    branchName: 'نو',
    branchNo: '700',
    address: 'یزد',
  };
  // Fetches anew on each call, so it shows what the service holds now, including what a colleague
  // did.
  const added = async () => (await fetchAllBranches()).filter(({ bankBranchId }) => !old.has(bankBranchId));
  return {
    form,
    added,
    // Posts to the service as the colleague, past branchWrites, so none of the user's checks apply
    // to it.
    add: (part: Partial<BranchForm>) => colleague('POST', 'fin/branch', { ...form, ...part }),
    // Flattens a row to number, name and address, such as '700 نو یزد', the form in which KINDS
    // writes its expectations.
    held: async () => (await added()).map((one) => `${one.branchNo} ${one.branchName} ${one.address}`),
  };
}

/**
 * The branch is made by the colleague before the user acts, and the first new row is taken as the
 * one under test.
 */
async function openBranch(world: World, part: Partial<BranchForm> = {}) {
  const branches = await openBranches(world);
  await branches.add(part);
  const row = must((await branches.added())[0]);
  // Sends the whole row as it was at opening with the part laid over it. A second put therefore
  // also sets back what an earlier one changed, unless it names that field again.
  const put = (part: object) => world.colleague('PUT', 'fin/branch', { ...row, ...part });
  return { ...branches, row, put };
}

/** The same of the bank accounts. */
async function openAccounts({ colleague }: World) {
  const known = await fetchBankAccounts();
  const old = new Set(known.map(({ detailId }) => detailId));
  const model = must(known[0]);
  // Starts from an existing account so that the fields not named here hold values the service
  // already knows; the number, the sheba and the amount are what set the new account apart.
  const form: BankAccountForm = {
    ...bankAccountFormOf(model),
    accountNo: '77',
    sheba: '7'.repeat(24),
    initiateAmount: '500',
  };
  const added = async () => (await fetchBankAccounts()).filter(({ detailId }) => !old.has(detailId));
  return {
    form,
    added,
    // The later spreads win: the form covers the model and the part covers both. The form keeps
    // the amount as text, so the number 500 is put in its place for the request.
    add: (part: Partial<OwnerBankAccount>) =>
      colleague('POST', 'fin/ownerbank', {
        ...model,
        ...form,
        tempBankId: form.bankNameId,
        initiateAmount: 500,
        ...part,
      }),
    held: async () =>
      (await added()).map((one) => `${one.accountNo} ${one.initiateAmount} ${one.bankAccountOwnerName}`),
  };
}

async function openAccount(world: World, part: Partial<OwnerBankAccount> = {}) {
  const accounts = await openAccounts(world);
  // The owner name differs from the names that the user and the colleague give later, so a change
  // of it shows in held; a name in part takes precedence.
  await accounts.add({ bankAccountOwnerName: 'قدیم', ...part });
  const row = must((await accounts.added())[0]);
  const put = (part: object) => world.colleague('PUT', 'fin/ownerbank', { ...row, ...part });
  return { ...accounts, row, put };
}

/**
 * Finds a cheque among the fixtures instead of making one. Guarantee receipts are passed over, and
 * the run fails at once if no other cheque is in that state.
 */
async function openCheque(world: World, direction: ChequeDirection, state: string) {
  const read = () => fetchCheques(buildChequeListBody(direction, [], [], null));
  const { chequeId } = must(
    (await read()).find((one) => one.chequeState === state && one.receiptKind !== GUARANTEE_RECEIPT_KIND),
  );
  // Looks the cheque up by id, because its state will no longer match the one it was found by once
  // it has been moved.
  const now = async () => must((await read()).find((one) => one.chequeId === chequeId));
  // Two bank accounts are needed: the user hands over to the first and the colleague to the
  // second, so the number that is held tells whose step took effect.
  const [account, otherAccount] = await fetchBankAccounts();
  return {
    now,
    account: must(account),
    otherAccount: must(otherAccount),
    // Builds the request from the cheque as it is at that moment, so the colleague acts on the
    // current state and not on the user's older view. The second account's id goes along with
    // whatever action is asked for.
    move: async (action: ChequeAction) =>
      world.colleague(
        'PUT',
        'fin/cheque/operation',
        buildOperationBody(action, await now(), must(otherAccount).detailId, new Date()),
      ),
    // Lays the part over a freshly read cheque, so the colleague's edit keeps the changes made
    // since opening, unlike the put of a branch or an account.
    async put(part: Partial<Cheque>) {
      const cheque = { ...(await now()), ...part };
      const body = buildChequeEditBody(chequeEditFormOf(cheque), cheque);
      return world.colleague('PUT', 'fin/cheque', { ...body, amount: body.amount ?? 0 });
    },
  };
}

/**
 * One row of the cheque table: what the user does, from where, and what a colleague may do
 * instead. The state in from is the one the cheque is looked up by, before the steps in past are
 * taken.
 */
type Move = {
  action: ChequeAction;
  direction: ChequeDirection;
  from: string;
  /** What was done with it before the user saw it. */
  past?: ChequeAction[];
  after: string;
  /** What a colleague does instead, and what that leads to. */
  other: [action: ChequeAction, after: string];
  /** It leads to the same. */
  isSame?: boolean;
};

/**
 * Turns a row of that table into a Kind. The 'corrected' case is added only for actions that carry
 * a date, since it is tried with another day or, for a handover, another account.
 */
const moveOfCheque = ({ action, direction, from, past = [], after, other, isSame = false }: Move): Kind => ({
  name: `${action} a cheque, and a colleague does ${other[0]}`,
  writes: ['PUT fin/cheque/operation'],
  cases: [...(CHEQUE_ACTIONS[action].date ? (['corrected'] as const) : []), 'undone', 'elsewhere'],
  async open(world) {
    const { now, account, otherAccount, move, put } = await openCheque(world, direction, from);
    // The steps run one after the other because each builds its request from the state that the
    // one before has left.
    for (const step of past) await move(step);
    // Read after the past steps, this is the cheque as the user's card shows it; later presses
    // keep using it even when a colleague has changed the record.
    const cheque = await now();
    // Fixes the bank and the day first and takes the form last, so that the same press can be
    // repeated with one form. A bank is sent along for a handover only.
    const write =
      (bank: OwnerBankAccount, day = new Date()) =>
      (form: object) =>
        chequeWrites.move(
          { cheque, direction, action, account: action === 'handover' ? bank : null, day },
          form,
        );
    // The account number is included just when the user's own action is a handover. A reject that
    // meets a colleague's handover therefore expects 'واگذار شده به بانک' with no number. Empty
    // parts are dropped before joining.
    const held = async () => {
      const { chequeStateDesc, bankAccountNo, chequeDescription } = await now();
      const bank = action === 'handover' && bankAccountNo;
      return [chequeStateDesc, bank, chequeDescription].filter(Boolean).join(' ');
    };
    // A handover is corrected by choosing the other account, the rest by dating the step a day
    // earlier.
    const correctedPress =
      action === 'handover' ? write(otherAccount) : write(account, addDays(new Date(), -1));
    // The state expected after undoing is read here, before the press, so it is the starting one.
    // A revert is undone by handing over again, other steps by a revert. The colleague's note in
    // elsewhere touches no state, so both changes are expected together.
    return {
      press: write(account),
      held,
      after,
      corrected: CHEQUE_ACTIONS[action].date && { press: correctedPress, after: 'never' },
      undone: { act: () => move(action === 'revert' ? 'handover' : 'revert'), after: await held() },
      opposite: { act: () => move(other[0]), after: other[1], stops: !isSame },
      elsewhere: { act: () => put({ chequeDescription: 'شرح' }), after: `${after} شرح` },
    };
  },
});

/**
 * Shared by two kinds that differ only in the colleague's step. The number is that of the first
 * account, the one the user's press hands over to.
 */
const HANDED_OVER = {
  action: 'handover',
  direction: 'incoming',
  from: RECEIVED_STATE,
  after: 'واگذار شده به بانک 0102030405',
} as const;

/**
 * One entry for each write. In opposite the colleague touches what the user is changing, and stops
 * tells whether that must halt the press; in elsewhere the two changes do not clash and both must
 * last. Where agreed is given, it is what remains once the user goes ahead regardless.
 */
const KINDS: Kind[] = [
  {
    name: 'define a branch',
    writes: ['POST fin/branch', 'PUT fin/branch'],
    cases: ['corrected', 'elsewhere'],
    async open(world) {
      const { form, add, held } = await openBranches(world);
      // A second new branch is no conflict with the user's own, so the same two rows are expected
      // in both colleague cases and the press is not stopped.
      const act = () => add({ branchNo: '800' });
      const both = ['800 نو یزد', '700 نو یزد'];
      return {
        press: (opening) => branchWrites.create(form, opening),
        held,
        after: ['700 نو یزد'],
        corrected: {
          // One row is expected, not 700 beside 701: a corrected retry must end in a single
          // branch. The writes of this kind include PUT as well as POST.
          press: (opening) => branchWrites.create({ ...form, branchNo: '701' }, opening),
          after: ['701 نو یزد'],
        },
        opposite: { act, after: both, stops: false },
        elsewhere: { act, after: both },
      };
    },
  },
  {
    name: 'change a branch',
    writes: ['PUT fin/branch'],
    cases: ['corrected', 'elsewhere'],
    async open(world) {
      const { row, put, held } = await openBranch(world);
      // Passes the form as the user first saw it and only the field that was typed, so that a
      // colleague's change to another field can be told from a clash.
      const write = (address: string) => (form: object) =>
        branchWrites.edit({ ...row, seen: branchFormOf(row), typed: { address } }, form);
      // The colleague's address clashes with the typed one and stops the press. A new number does
      // not: 702 from the colleague and the address 'ری' from the user end up together in '702 نو
      // ری'.
      return {
        press: write('ری'),
        held,
        after: ['700 نو ری'],
        corrected: { press: write('قم'), after: ['700 نو قم'] },
        opposite: { act: () => put({ address: 'ساری' }), after: ['700 نو ساری'], stops: true },
        elsewhere: { act: () => put({ branchNo: '702' }), after: ['702 نو ری'] },
      };
    },
  },
  {
    name: 'delete a branch',
    writes: ['POST fin/branch/del'],
    cases: ['agreed', 'elsewhere'],
    async open(world) {
      const { row, add, put, held } = await openBranch(world);
      return {
        // A branch changed since it was shown may not be deleted until the user agrees, after
        // which nothing is left. A branch that the colleague adds meanwhile has to survive the
        // deletion.
        press: (form) => branchWrites.delete(row, form),
        held,
        after: [],
        opposite: { act: () => put({ branchNo: '702' }), after: ['702 نو یزد'], stops: true, agreed: [] },
        elsewhere: { act: () => add({ branchNo: '800' }), after: ['800 نو یزد'] },
      };
    },
  },
  {
    name: 'define a bank account',
    writes: ['POST fin/ownerbank', 'PUT fin/ownerbank'],
    cases: ['corrected', 'elsewhere'],
    async open(world) {
      const opened = await openAccounts(world);
      const form = { ...opened.form, bankAccountOwnerName: 'نو' };
      // Has the same account number 77 but another sheba, so it is an account of its own; the
      // owner's name tells the two apart in held.
      const act = () => opened.add({ sheba: '8'.repeat(24), bankAccountOwnerName: 'دیگر' });
      const both = ['77 500 دیگر', '77 500 نو'];
      return {
        press: (opening) => bankAccountWrites.create(form, opening),
        held: opened.held,
        after: ['77 500 نو'],
        corrected: {
          // Changes the opening amount from 500 to 600 on the retry, and again a single account
          // must remain.
          press: (opening) => bankAccountWrites.create({ ...form, initiateAmount: '600' }, opening),
          after: ['77 600 نو'],
        },
        opposite: { act, after: both, stops: false },
        elsewhere: { act, after: both },
      };
    },
  },
  {
    name: 'change a bank account',
    writes: ['PUT fin/ownerbank'],
    cases: ['corrected', 'elsewhere'],
    async open(world) {
      const { row, put, held } = await openAccount(world);
      const write = (bankAccountOwnerName: string) => (form: object) =>
        bankAccountWrites.edit(
          { ...row, seen: bankAccountFormOf(row), typed: { bankAccountOwnerName } },
          form,
        );
      // Only the owner's name is typed, so the colleague's number 78 and amount 900 are kept
      // beside it, giving '78 900 نو', while another owner's name stops the press.
      return {
        press: write('نو'),
        held,
        after: ['77 500 نو'],
        corrected: { press: write('نوتر'), after: ['77 500 نوتر'] },
        opposite: { act: () => put({ bankAccountOwnerName: 'دیگر' }), after: ['77 500 دیگر'], stops: true },
        elsewhere: { act: () => put({ accountNo: '78', initiateAmount: 900 }), after: ['78 900 نو'] },
      };
    },
  },
  {
    name: 'delete a bank account',
    writes: ['POST fin/ownerbank/del'],
    cases: ['agreed', 'elsewhere'],
    async open(world) {
      const { row, add, put, held } = await openAccount(world);
      return {
        // Works as for a branch: a change to this account asks for consent first, while another
        // account added meanwhile is left standing.
        press: (form) => bankAccountWrites.delete(row, form),
        held,
        after: [],
        opposite: {
          act: () => put({ accountNo: '78', bankAccountOwnerName: 'دیگر' }),
          after: ['78 500 دیگر'],
          stops: true,
          agreed: [],
        },
        elsewhere: {
          act: () => add({ sheba: '8'.repeat(24), bankAccountOwnerName: 'دیگر' }),
          after: ['77 500 دیگر'],
        },
      };
    },
  },
  moveOfCheque({ ...HANDED_OVER, other: ['reject', 'مسترد شده'] }),
  // To another account.
  moveOfCheque({ ...HANDED_OVER, other: ['handover', 'واگذار شده به بانک 0908070605'] }),
  moveOfCheque({
    action: 'reject',
    direction: 'incoming',
    from: RECEIVED_STATE,
    after: 'مسترد شده',
    other: ['handover', 'واگذار شده به بانک'],
  }),
  moveOfCheque({
    action: 'accept',
    direction: 'incoming',
    from: RECEIVED_STATE,
    past: ['handover'],
    after: 'وصول شده',
    other: ['reject', 'مسترد شده'],
  }),
  moveOfCheque({
    action: 'receive',
    direction: 'incoming',
    from: RECEIVED_STATE,
    past: ['reject'],
    after: 'نزد صندوق',
    other: ['revert', 'نزد صندوق'],
    isSame: true,
  }),
  moveOfCheque({
    action: 'revert',
    direction: 'incoming',
    from: RECEIVED_STATE,
    past: ['handover'],
    after: 'نزد صندوق',
    other: ['accept', 'وصول شده'],
  }),
  moveOfCheque({
    action: 'passed',
    direction: 'outgoing',
    from: ISSUED_STATE,
    after: 'پاس شده',
    other: ['returned', 'برگشت خورده'],
  }),
  moveOfCheque({
    action: 'returned',
    direction: 'outgoing',
    from: ISSUED_STATE,
    after: 'برگشت خورده',
    other: ['passed', 'پاس شده'],
  }),
  moveOfCheque({
    action: 'recall',
    direction: 'outgoing',
    from: ISSUED_STATE,
    after: 'مسترد شده',
    other: ['passed', 'پاس شده'],
  }),
  moveOfCheque({
    action: 'removed',
    direction: 'outgoing',
    from: BLANK_STATE,
    after: 'ابطال شده',
    other: ['removed', 'ابطال شده'],
    isSame: true,
  }),
  {
    name: 'change a cheque',
    writes: ['PUT fin/cheque'],
    cases: ['corrected', 'elsewhere'],
    async open(world) {
      const { now, put } = await openCheque(world, 'outgoing', ISSUED_STATE);
      const cheque = await now();
      // The starting point for comparison goes through the same two steps as the reading in the
      // random run, so both look at the same set of fields.
      const seen = keptChequeForm(chequeEditFormOf(cheque));
      const write = (chequeDescription: string) => (form: object) =>
        chequeWrites.edit({ cheque, direction: 'outgoing', seen, typed: { chequeDescription } }, form);
      // The trailing space is typed on purpose; held trims the description, so the expected text
      // has none.
      return {
        press: write('نو '),
        async held() {
          const { chequeSerial, chequeAmount, chequeDescription } = await now();
          // Serial and amount stand beside the description so that a press which overwrote the
          // colleague's values would show: with serial 9 and amount 5 the result has to read '9 5
          // نو'.
          return `${chequeSerial} ${chequeAmount} ${chequeDescription?.trim()}`;
        },
        after: '730164 120000000 نو',
        corrected: { press: write('نوتر'), after: '730164 120000000 نوتر' },
        opposite: {
          act: () => put({ chequeDescription: 'دیگر' }),
          after: '730164 120000000 دیگر',
          stops: true,
        },
        elsewhere: { act: () => put({ chequeSerial: '9', chequeAmount: 5 }), after: '9 5 نو' },
      };
    },
  },
  {
    name: 'send the reminders that are due',
    writes: ['POST fin/receivable/reminder/run'],
    cases: ['elsewhere'],
    async open(world) {
      const count = async () => (await fetchReminderList(EMPTY_REMINDER_FILTERS)).rows.length;
      // Worked out before anything is sent: the reminders there are, plus those that a dry run
      // says it would create. With 4 present and 3 due, 7 are expected.
      const after = (await count()) + (await runWrite(true)).remindersCreated;
      // The colleague sends the same run. The expected count does not change, so two runs may not
      // create the reminders twice.
      const act = () => world.colleague('POST', 'fin/receivable/reminder/run', { dryRun: false });
      return {
        press: () => runWrite(false),
        held: count,
        after,
        opposite: { act, after, stops: false },
        elsewhere: { act, after },
      };
    },
  },
];

simulate(KINDS);

/**
 * The parts of a handover that the single tests share; each adds its own cheque and account.
 */
const HANDOVER = { direction: 'incoming', action: 'handover', day: null } as const;

/**
 * Holds letters as well as digits, because upper case would make no difference to an id of digits
 * alone.
 */
const ID = 'abcdefab-0000-4000-8000-000000000001';
/**
 * Carries the ids of all three records at once, so one object can serve as branch, account and
 * cheque in the table below.
 */
const SHOWN = { bankBranchId: ID, detailId: ID, chequeId: ID, chequeState: RECEIVED_STATE };

test.each([
  ['branch/all', 'branch/del', () => branchWrites.delete(SHOWN)],
  ['ownerbank/list', 'ownerbank/del', () => bankAccountWrites.delete(SHOWN)],
  ['cheque/list', 'cheque/operation', () => chequeWrites.move({ ...HANDOVER, cheque: SHOWN, account: null })],
])('a row of %s whose ids come in capitals is not taken for gone', async (list, write, press) => {
  const world = await createWorld();
  const row = Object.fromEntries(Object.entries(SHOWN).map(([name, id]) => [name, id.toUpperCase()]));
  // Sets the service's answers beforehand: the list gives the row with its values in capitals, and
  // the write answers with null.
  for (const [path, data] of Object.entries({ [list]: { list: [row] }, [write]: null })) {
    await world.colleague('POST', '/control/rules', { path: `*/${path}`, data });
  }
  await press();
  // The last request to arrive must be the write. Had the row been taken for gone, the press would
  // have ended after reading the list.
  expect(world.arrived.at(-1)).toMatch(`fin/${write}`);
});

/** By then the phone has looked for what it had given up. */
const untilSeen = () => new Promise((resolve) => setTimeout(resolve, 1500));

test('a cheque that falls due on another day by now is not handed on unasked', async () => {
  const { now, account, put } = await openCheque(await createWorld(), 'incoming', RECEIVED_STATE);
  // Taken before the colleague changes the due date, so the press below works from an outdated
  // view.
  const input = { ...HANDOVER, cheque: await now(), account };
  // Both presses share this object. The first is refused and names the change; the second, with
  // the same form, counts as the user's consent.
  const form = {};
  await put({ chequeDate: '2030-03-21T00:00:00' });
  // The message names the field and its new value as a Jalali date: 2030-03-21 is 1409/01/01.
  await expect(chequeWrites.move(input, form)).rejects.toThrow('«سررسید» به «۱۴۰۹/۰۱/۰۱»');
  // Shows that the refusal came before the write, as the cheque has not left its state.
  expect((await now()).chequeState).toBe(RECEIVED_STATE);
  await chequeWrites.move(input, form);
});

test('a step that arrived late, and was taken back by a colleague, is not taken again unasked', async () => {
  const world = await createWorld();
  const { now, account, move } = await openCheque(world, 'incoming', RECEIVED_STATE);
  const input = { ...HANDOVER, cheque: await now(), account };
  const form = {};
  // The user's request is held up: the press ends in a timeout, and the handover reaches the
  // service only at arriveLate.
  world.befall('late', ['PUT fin/cheque/operation']);
  await expect(chequeWrites.move(input, form)).rejects.toMatchObject({ kind: 'timeout' });
  await world.arriveLate();
  await untilSeen();
  // Must follow the late arrival, since there is nothing to take back before it. The cheque then
  // looks untouched, though the first press did take effect for a while.
  await move('revert');
  // Pressing again would repeat a step that a colleague has undone, so it is refused once; the
  // next press with the same form hands the cheque over.
  await expect(chequeWrites.move(input, form)).rejects.toThrow('اثری نیست');
  expect((await now()).chequeState).toBe(RECEIVED_STATE);
  await chequeWrites.move(input, form);
  expect((await now()).chequeStateDesc).toBe('واگذار شده به بانک');
});

test('a cheque that lies at another account by now is not cashed there unasked', async () => {
  const world = await createWorld();
  const { now, account, otherAccount, move } = await openCheque(world, 'incoming', RECEIVED_STATE);
  const form = {};
  // Needed beside move, which sends the second account; here the account is chosen by the caller.
  const handOver = async ({ detailId }: OwnerBankAccount) =>
    world.colleague(
      'PUT',
      'fin/cheque/operation',
      buildOperationBody('handover', await now(), detailId, null),
    );
  await handOver(account);
  // Captured while the cheque lies at the first account. After the revert and the second handover
  // the state is the same again and only the account differs, so comparing states alone would miss
  // the change.
  const cheque = await now();
  await move('revert');
  await handOver(otherAccount);
  const cash = () =>
    chequeWrites.move(
      { cheque, direction: 'incoming', action: 'accept', account: null, day: new Date() },
      form,
    );
  // The refusal names the account as what has changed, and the check after it confirms that
  // nothing was cashed; the same form then lets the second press through.
  await expect(cash()).rejects.toThrow('«حساب» به');
  expect((await now()).chequeState).toBe(cheque.chequeState);
  await cash();
  expect((await now()).chequeStateDesc).toBe('وصول شده');
});

simulateAtRandom([
  {
    name: 'a branch',
    async open(world) {
      const { row, put, added } = await openBranch(world, { branchNo: anotherNumber(6) });
      return formGround({
        // Falls back on the row from the opening when the list holds no new branch, so the reader
        // still gets a form.
        read: async () => branchFormOf((await added())[0] ?? row),
        types: { address: ['ری', 'قم', 'ساری'] },
        // The edit is laid over the opening row and supplies what was seen and what was typed, as
        // the fixed kinds do by hand.
        press: (edit, form) => branchWrites.edit({ ...row, ...edit }, form),
        put,
      });
    },
  },
  {
    name: 'a bank account',
    async open(world) {
      const { row, put, added } = await openAccount(world, { sheba: anotherNumber(24) });
      return formGround({
        // Varies two fields, so the user and the colleague may meet in the same one or change
        // different ones.
        read: async () => bankAccountFormOf((await added())[0] ?? row),
        types: { bankAccountOwnerName: ['نو', 'نوتر', 'دیگر'], accountNo: ['78', '79', '80'] },
        press: (edit, form) => bankAccountWrites.edit({ ...row, ...edit }, form),
        put,
      });
    },
  },
  {
    name: 'a cheque',
    async open(world) {
      const { now, put } = await openCheque(world, 'outgoing', ISSUED_STATE);
      // Stays as it was at opening and goes along with every press, while read fetches the cheque
      // afresh.
      const cheque = await now();
      return formGround<ChequeEditForm>({
        read: async () => keptChequeForm(chequeEditFormOf(await now())),
        types: { chequeDescription: ['نو', 'نوتر', 'دیگر'], chequeSerial: ['8', '9', '10'] },
        press: (edit, form) => chequeWrites.edit({ cheque, direction: 'outgoing', ...edit }, form),
        // The cast is for the compiler alone: put takes parts of a cheque, while the random run
        // deals in parts of its form.
        put: (part) => put(part as Partial<Cheque>),
      });
    },
  },
]);

// Each row gives the user's next action, the state expected at the end, and a colleague's step in
// between, if there is one. In the last row the colleague cashes the cheque first, so the user's
// revert leads back to handed over and not to the till.
test.each<[ChequeAction, string, ChequeAction | null]>([
  ['accept', 'وصول شده', null],
  ['reject', 'مسترد شده', null],
  ['revert', 'نزد صندوق', null],
  ['revert', 'واگذار شده به بانک', 'accept'],
])('a cheque that was handed over without an answer goes on by %s to %s', async (action, after, theirs) => {
  const world = await createWorld();
  const { now, account, move } = await openCheque(world, 'incoming', RECEIVED_STATE);
  const step = { direction: 'incoming', account: null, day: new Date() } as const;
  const handover = { ...step, cheque: await now(), action: 'handover', account } as const;
  // The connection is cut around the handover, so the user is told that the outcome is unknown;
  // the rows below rely on the service having carried it out.
  world.befall('cut', ['PUT fin/cheque/operation']);
  await expect(chequeWrites.move(handover)).rejects.toThrow('معلوم نیست');
  world.reconnect();
  // Not from a card that still shows it as it was.
  await expect(chequeWrites.move({ ...step, cheque: handover.cheque, action: 'reject' })).rejects.toThrow(
    'تلاش پیشین',
  );
  if (theirs) await move(theirs);
  // Uses a freshly read cheque, unlike the refused attempt above, which still carried the one from
  // before the handover. With the current state in hand the next step goes through without a form
  // to tie it to the earlier try.
  await chequeWrites.move({ ...step, cheque: await now(), action });
  expect((await now()).chequeStateDesc).toBe(after);
});

/*
 * Plays a user's form against a colleague who writes to the same service, and checks what the
 * service holds afterwards. An entry of KINDS opens a form and returns press, held and the
 * expected result, with variants for a correction or a colleague's write in between. The helpers
 * openEmployee and openRows read the starting state, which then serves as the base for the user's
 * change and for the colleague's PUT, so they run before anything is altered. Presses that belong
 * to one form share one form object. Separate tests cover refusals, failing reads and cut
 * connections, and a random run comes last.
 */
import { fetchPersonnelPage, findEmployee } from '@/features/hr/personnel/api';
import { BASIC_FIELDS, NATIONAL_CODE } from '@/features/hr/personnel/fields';
import type { Employee } from '@/features/hr/personnel/records';
import {
  MEDICAL,
  rowIdOf,
  SUB_RECORD_KINDS,
  type SubRecordKind,
} from '@/features/hr/personnel/subRecords/kinds';
import { type Body, toFormValues, toPayload } from '@/features/hr/personnel/values';
import { employeeWritesOf, subRecordWritesOf } from '@/features/hr/personnel/writes';
import { formGround } from './random/ground';
import { simulateAtRandom } from './random/user';
import { type Kind, simulate } from './simulate';
import { createWorld, type World } from './world';

const employees = employeeWritesOf();
const CODE = '0082345671';
const OTHER_CODE = '0082345672';

/**
 * Searches the first page by last name, so calls with the same argument give the same person as
 * long as that page stays as it is. openEmployee and openRows meet on one employee this way. It
 * throws when nobody matches, so that a test can't go on with undefined.
 */
async function firstEmployee(canDelete: boolean): Promise<Employee> {
  const { rows } = await fetchPersonnelPage(0, 'lastName', '');
  const employee = rows.find((row) => row.canDelete === canDelete);
  if (!employee) throw new Error('Nobody works here.');
  return employee;
}

/** A form over an employee of the business. */
async function openEmployee({ colleague }: World, canDelete = true) {
  const employee = await firstEmployee(canDelete);
  const seen = toPayload(BASIC_FIELDS, toFormValues(BASIC_FIELDS, employee));
  // The colleague sends the whole record as it was at opening, with part laid over it. A field
  // missing from part therefore goes back to its opening value, even if somebody has changed it
  // since. The id comes last, so part can't redirect the write.
  const put = (part: object) =>
    colleague('PUT', 'hr/employee', { ...seen, ...part, employeeId: employee.employeeId });
  // Reads afresh by the national code known at opening. Unset fields become null so that they
  // compare equal to the expected lists, and somebody who is gone gives null instead of a list.
  const held = async () => {
    const now = await findEmployee(employee.nationalCode ?? '');
    return now && [now.fatherName ?? null, now.address ?? null, now.jobStatusDesc];
  };
  return { employee, seen, put, held };
}

/** All that the fields ask for, without what the service refuses. */
const VALUES: Body = {
  firstName: 'شیوا',
  lastName: 'فروزان',
  fatherName: 'امید',
  nationalCode: CODE,
  birthDate: '2001-02-03',
  genderId: 'Gender-1',
  relationshipTypeId: 'r',
  institutionName: 'تهران',
  fieldOfStudy: 'حقوق',
  degreeLevelId: 'd',
  name: 'ایمنی',
  provider: 'وزارت کار',
  completionDate: '2020-02-03',
  issuingAuthority: 'شهرداری',
  licenseTypeId: 'l',
  changeTypeId: 'c',
  title: 'آسم',
};

/** Of each kind one field that its rows hold as it is typed. */
const TYPED_INTO: Readonly<Record<string, string>> = {
  dependent: 'fatherName',
  healthInsurance: 'fatherName',
  education: 'fieldOfStudy',
  cert: 'provider',
  license: 'issuingAuthority',
  jobChangeLog: 'transferDetails',
  medicalRecord: 'description',
};

/** What is kept of one kind about somebody; two of its fields show what becomes of them. */
async function openRows({ colleague }: World, kind: SubRecordKind) {
  // This is the same person whom openEmployee picks by default, so both helpers can be used in one
  // world.
  const { employeeId } = await firstEmployee(true);
  const { endpoint, idField, fields } = kind;
  const field = TYPED_INTO[endpoint] ?? '';
  // A second field, apart from the typed one, lets a test tell a clash in one field from changes
  // that can stand side by side. Select fields are passed over because free text or a date is
  // written into it.
  const other = fields.findLast(({ name, kind: how }) => name !== field && how !== 'select')?.name ?? '';
  const values = (part: object = {}): Body => toPayload(fields, toFormValues(fields, { ...VALUES, ...part }));
  const read = async () =>
    (await colleague<{ list: Body[] }>('POST', `hr/${endpoint}/list`, { id: employeeId })).data.list;
  return {
    employeeId,
    field,
    other,
    values,
    read,
    held: async () => (await read()).map((row) => row[field]),
    add: (part: object) => colleague('POST', `hr/${endpoint}`, { ...values(part), employeeId }),
    // Adds a row and takes the first one listed as its own, which needs an employee who has no
    // rows of this kind yet. The expected empty list after a deletion rests on the same condition.
    async openRow() {
      await colleague('POST', `hr/${endpoint}`, { ...values({ [field]: 'قدیم' }), employeeId });
      const [row] = await read();
      if (!row) throw new Error(`No ${endpoint} was made.`);
      const id = rowIdOf(kind, row);
      // The raw row goes to a deletion, while a change is measured against this version, which has
      // passed through the form's fields.
      const seen = toPayload(fields, toFormValues(fields, row));
      return {
        row,
        id,
        seen,
        put: (part: object) =>
          colleague('PUT', `hr/${endpoint}`, { ...seen, ...part, employeeId, [idField]: id }),
      };
    },
  };
}

/**
 * Builds the add, change and delete cases for one kind of sub-record, so a new kind needs an entry
 * in TYPED_INTO but no cases of its own.
 */
const subRecords = (kind: SubRecordKind): Kind[] => {
  const { endpoint } = kind;
  const writes = subRecordWritesOf(kind);
  return [
    {
      name: `add to ${endpoint}`,
      writes: [`POST hr/${endpoint}`, `PUT hr/${endpoint}`],
      cases: ['corrected', 'elsewhere'],
      async open(world) {
        const { employeeId, field, values, held, add } = await openRows(world, kind);
        // The text is fixed here and the form is handed in at the press. A corrected press expects
        // one row with «نوتر», not two rows, which is why PUT stands among the writes of an
        // addition. A colleague's equal row doesn't stop it: «نو» is then held twice.
        const write = (text: string) => (form: object) =>
          writes.add({ employeeId, values: values({ [field]: text }) }, form);
        return {
          press: write('نو'),
          held,
          after: ['نو'],
          corrected: { press: write('نوتر'), after: ['نوتر'] },
          opposite: { act: () => add({ [field]: 'نو' }), after: ['نو', 'نو'], stops: false },
          elsewhere: { act: () => add({ [field]: 'دیگر' }), after: ['دیگر', 'نو'] },
        };
      },
    },
    {
      name: `change ${endpoint}`,
      writes: [`PUT hr/${endpoint}`],
      cases: ['corrected', 'elsewhere'],
      async open(world) {
        const { employeeId, field, other, read, openRow } = await openRows(world, kind);
        const { id, seen, put } = await openRow();
        // Just the typed field is passed as changed, with seen as its base. A colleague's write to
        // the same field stops the press and stays, while a write to the other field survives
        // beside the user's.
        const write = (text: string) => (form: object) =>
          writes.change({ employeeId, id, seen, typed: { [field]: text } }, form);
        // A date field gets a real date, since a word would not be a valid value there.
        const changed =
          kind.fields.find(({ name }) => name === other)?.kind === 'date' ? '2019-01-01' : 'همکار';
        return {
          press: write('نو'),
          // The second item says whether the colleague's value has arrived, so the expected lists
          // needn't know what the field held before, which differs from kind to kind. After both
          // have written, the row reads «نو» and true.
          held: async () => (await read()).map((row) => [row[field], row[other] === changed]),
          after: [['نو', false]],
          corrected: { press: write('نوتر'), after: [['نوتر', false]] },
          opposite: { act: () => put({ [field]: 'دیگر' }), after: [['دیگر', false]], stops: true },
          elsewhere: { act: () => put({ [other]: changed }), after: [['نو', true]] },
        };
      },
    },
    {
      name: `delete from ${endpoint}`,
      writes: [`POST hr/${endpoint}/delete`],
      async open(world) {
        const { employeeId, field, held, add, openRow } = await openRows(world, kind);
        const { id, row } = await openRow();
        return {
          // The deletion goes by id and takes the raw row as what the user saw. A row the
          // colleague adds meanwhile neither stops it nor disappears with it.
          press: (form) => writes.delete({ employeeId, id, seen: row }, form),
          held,
          after: [],
          opposite: { act: () => add({ [field]: 'دیگر' }), after: ['دیگر'], stops: false },
        };
      },
    },
  ];
};

/**
 * Four cases concern the employee, and each sub-record kind brings three more through subRecords.
 */
const KINDS: Kind[] = [
  {
    name: 'employ somebody',
    writes: ['POST hr/employee', 'PUT hr/employee'],
    cases: ['corrected', 'elsewhere'],
    async open(world) {
      // An existing employee lends the values for the new one. The codes that belong to that
      // person are replaced below, and the unset father's name explains the null in the expected
      // results.
      const { seen } = await openEmployee(world);
      const values = { ...seen, nationalCode: CODE, personnelNumber: '99', address: 'نو', detailCode: null };
      const corrected = { ...values, address: null, fatherName: 'امید' };
      const employ = (part: object) => world.colleague('POST', 'hr/employee', { ...values, ...part });
      const heldWith = async (code: string) => {
        const employee = await findEmployee(code);
        return employee && [employee.fatherName, employee.address];
      };
      return {
        // The list sent holds what this form has tried to register so far, oldest first and with
        // the present values at its end. The corrected press below therefore passes both versions.
        press: (form) => employees.add({ values, sent: [values] }, form),
        // Both national codes are looked up each time, so a second person registered by mistake
        // would show as well as a missing one.
        held: async () => [await heldWith(CODE), await heldWith(OTHER_CODE)],
        after: [[null, 'نو'], null],
        corrected: {
          press: (form) => employees.add({ values: corrected, sent: [values, corrected] }, form),
          after: [['امید', null], null],
        },
        opposite: { act: () => employ({ address: 'دیگر' }), after: [[null, 'دیگر'], null], stops: true },
        elsewhere: {
          // A different national code makes this another person, so the two registrations don't
          // clash and both stay.
          act: () => employ({ [NATIONAL_CODE]: OTHER_CODE, personnelNumber: '100' }),
          after: [
            [null, 'نو'],
            [null, 'نو'],
          ],
        },
      };
    },
  },
  {
    name: 'change an employee',
    writes: ['PUT hr/employee'],
    cases: ['corrected', 'elsewhere'],
    async open(world) {
      const { employee, seen, put, held } = await openEmployee(world);
      const write = (fatherName: string) => (form: object) =>
        employees.change({ ...employee, seen, typed: { fatherName } }, form);
      return {
        press: write('نو'),
        held,
        after: ['نو', null, 'فعال'],
        corrected: { press: write('نوتر'), after: ['نوتر', null, 'فعال'] },
        opposite: { act: () => put({ fatherName: 'دیگر' }), after: ['دیگر', null, 'فعال'], stops: true },
        elsewhere: { act: () => put({ address: 'تهران' }), after: ['نو', 'تهران', 'فعال'] },
      };
    },
  },
  ...[true, false].map(
    (canDelete): Kind => ({
      name: canDelete ? 'delete an employee' : 'deactivate an employee',
      writes: ['POST hr/employee/delete'],
      cases: canDelete ? ['elsewhere'] : ['agreed', 'elsewhere'],
      // One request serves both cases, and the employee's canDelete decides the outcome: a
      // deletable person is gone and held gives null, another stays with the status «غیرفعال».
      async open(world) {
        const { employee, put, held } = await openEmployee(world, canDelete);
        const change = () => put({ address: 'تهران' });
        const after = canDelete ? null : [null, null, 'غیرفعال'];
        return {
          press: (form) => employees.delete(employee, form),
          held,
          after,
          // By then the question would name somebody else.
          opposite: {
            // The last name isn't among what held reads, so the proof that the press was stopped
            // is the status, still «فعال». A new address, in contrast, doesn't hold up the
            // deletion.
            act: () => put({ lastName: 'دیگر' }),
            after: [null, null, 'فعال'],
            stops: true,
            agreed: after,
          },
          elsewhere: { act: change, after: canDelete ? null : [null, 'تهران', 'غیرفعال'] },
        };
      },
    }),
  ),
  ...SUB_RECORD_KINDS.flatMap(subRecords),
];

simulate(KINDS);

test('what somebody has of a kind is deleted unasked only as its row shows it', async () => {
  const { employeeId, read, openRow } = await openRows(await createWorld(), MEDICAL);
  const { id, row, put } = await openRow();
  // No form is passed, so the second call can't lean on an answer given in the first.
  const remove = () => subRecordWritesOf(MEDICAL).delete({ employeeId, id, seen: row });
  await put({ title: 'میگرن' });
  await expect(remove()).rejects.toThrow('«عنوان بیماری» به «میگرن»');
  // This PUT also sends the title from opening again and so takes back «میگرن». The hidden
  // description is then the one difference left, and the deletion goes through.
  await put({ description: 'در ردیف دیده نمی‌شود' });
  await remove();
  expect(await read()).toEqual([]);
});

test.each([500, 403])('who is new is added though the service answers %s to who is there', async (status) => {
  const world = await createWorld();
  const { seen } = await openEmployee(world);
  const { employeeId, values } = await openRows(world, MEDICAL);
  // The rule is set after both helpers have done their reading, so it meets just the additions.
  // One POST for each of the two gives the count of 2.
  await world.colleague('POST', '/control/rules', { path: '*/list', status, times: 99 });
  await subRecordWritesOf(MEDICAL).add({ employeeId, values: values() });
  const employee = { ...seen, nationalCode: CODE, personnelNumber: '99', detailCode: null };
  await employees.add({ values: employee, sent: [employee] });
  expect(world.countOf(['POST hr/medicalRecord', 'POST hr/employee'])).toBe(2);
});

test('an employee whom a colleague has deleted is not deleted again', async () => {
  const world = await createWorld();
  const { employee } = await openEmployee(world);
  await world.colleague('POST', 'hr/employee/delete', { id: employee.employeeId });
  expect(await employees.delete(employee)).toEqual({ data: null, isKnown: true });
  // The colleague's own deletion isn't counted, so zero means that the user's side sent none.
  expect(world.countOf(['POST hr/employee/delete'])).toBe(0);
});

test('a change of job is deleted unasked though its row tells the kind only in words', async () => {
  // Should the kind ever be missing, the fallback would send its deletion elsewhere and the count
  // below would fail, so the test can't pass by accident.
  const kind = SUB_RECORD_KINDS.find(({ endpoint }) => endpoint === 'jobChangeLog') ?? MEDICAL;
  const world = await createWorld();
  const row = { jobChangeLogId: 'j', changeTypeDesc: 'ارتقاء', effectiveDate: '2026-03-21T00:00:00' };
  const answers = { list: { list: [row] }, delete: null };
  // Fixed answers replace the service for reading and deleting, so the ids «e» and «j» needn't
  // exist. The list returns the very row the user saw, which has changeTypeDesc but no
  // changeTypeId, and that gap must not count as a change.
  for (const [path, data] of Object.entries(answers)) {
    await world.colleague('POST', '/control/rules', { path: `*/jobChangeLog/${path}`, data, times: 99 });
  }
  await subRecordWritesOf(kind).delete({ employeeId: 'e', id: 'j', seen: row });
  expect(world.countOf(['POST hr/jobChangeLog/delete'])).toBe(1);
});

describe('after a cut', () => {
  /** Somebody new, of whom the user doesn't know whether they were registered. */
  async function employInCut() {
    const world = await createWorld();
    const { seen } = await openEmployee(world);
    const values = { ...seen, nationalCode: CODE, personnelNumber: '99', address: 'نو', detailCode: null };
    const form = {};
    const sent = [values];
    // Adds the new version to sent before handing over a copy, so later presses don't alter a list
    // already passed on. The shared form links these presses to the one that was cut.
    const press = (part: object = {}) => {
      sent.push({ ...values, ...part });
      return employees.add({ values: { ...values, ...part }, sent: [...sent] }, form);
    };
    // The cut is set before the press and lifted before the lookup. The press fails for the user,
    // yet the service has registered the person, whose id the colleague's put then uses.
    world.befall('cut', ['POST hr/employee']);
    await expect(press()).rejects.toThrow();
    world.reconnect();
    const found = await findEmployee(CODE);
    const put = (part: object) =>
      world.colleague('PUT', 'hr/employee', { ...values, ...part, employeeId: found?.employeeId });
    return { press, put };
  }

  test('a correction of a new employee keeps what a colleague has written meanwhile', async () => {
    const { press, put } = await employInCut();
    await put({ fatherName: 'امید', motherName: 'مینا' });
    // The user's father's name is the same as in the first press, so it isn't taken as a wish to
    // erase «امید». Just the address counts as corrected.
    await press({ address: 'نوتر' });
    expect(await findEmployee(CODE)).toMatchObject({
      address: 'نوتر',
      fatherName: 'امید',
      motherName: 'مینا',
    });
  });

  test('where both have written the same field, the user is asked once', async () => {
    const { press, put } = await employInCut();
    await put({ fatherName: 'امید' });
    // The refusal names the field and the colleague's value. Repeating the same press with the
    // same form counts as consent, and the user's value wins.
    await expect(press({ fatherName: 'علی' })).rejects.toThrow('«نام پدر» به «امید»');
    await press({ fatherName: 'علی' });
    expect(await findEmployee(CODE)).toMatchObject({ fatherName: 'علی' });
  });

  test('another person can be employed with the same form, once the user knows of the first', async () => {
    const { press } = await employInCut();
    const other = { [NATIONAL_CODE]: OTHER_CODE, personnelNumber: '100' };
    // The first press with a new national code only tells the user about the earlier person and
    // registers nobody. The second one adds the other person and leaves the first in place.
    await expect(press(other)).rejects.toThrow('کدملی پیشین');
    expect(await findEmployee(OTHER_CODE)).toBeNull();
    await press(other);
    expect([await findEmployee(CODE), await findEmployee(OTHER_CODE)]).not.toContain(null);
  });

  test.each(SUB_RECORD_KINDS.map((kind) => [kind.endpoint, kind] as const))(
    'a new %s that a colleague has completed is not added again unasked',
    async (endpoint, kind) => {
      const world = await createWorld();
      const { employeeId, field, values, read, held } = await openRows(world, kind);
      const form = {};
      const press = () => subRecordWritesOf(kind).add({ employeeId, values: values() }, form);
      world.befall('cut', [`POST hr/${endpoint}`]);
      await expect(press()).rejects.toThrow();
      world.reconnect();
      const [row] = await read();
      // The row no longer matches what the user sent, so it can't be recognised as theirs for
      // certain. The press must ask instead of adding a second row, and held still shows one.
      await world.colleague('PUT', `hr/${endpoint}`, { ...row, [field]: 'همکار' });
      await expect(press()).rejects.toThrow('شاید همان ثبت شما باشد');
      expect(await held()).toEqual(['همکار']);
    },
  );
});

simulateAtRandom([
  {
    name: 'an employee',
    async open(world) {
      const { employee, seen, put } = await openEmployee(world);
      return formGround<Body>({
        // Opening again finds the same person because the random edits touch the father's name and
        // address, not the last name by which the page is sorted.
        read: async () => (await openEmployee(world)).seen,
        types: { fatherName: ['نو', 'نوتر', 'دیگر'], address: ['یزد', 'قم', 'ری'] },
        press: (edit, form) => employees.change({ ...employee, ...edit }, form),
        put: (part) => put({ ...seen, ...part }),
      });
    },
  },
]);

import { withPersianLetters } from '@/core/text/searchText';
import { type Facts, factsOfFields } from '@/core/writes/facts';
import { skipToast } from '@/core/writes/failures';
import { change, creation, type Edit, editSince, removal, step } from '@/core/writes/kinds';
import { type Opening, stopped } from '@/core/writes/write';
import type { WriteResult } from '@/core/writes/writeTo';
import {
  deletePersonnel,
  deleteSubRecord,
  fetchSubRecordRows,
  findEmployee,
  readEmployee,
  savePersonnel,
  saveSubRecord,
  unlessGone,
} from './api';
import { BASIC_FIELDS, type FieldSpec, NATIONAL_CODE } from './fields';
import type { Employee, SubRecord } from './records';
import { factsOf, rowIdOf, type SubRecordKind } from './subRecords/kinds';
import {
  type Body,
  chosenIn,
  fullNameOf,
  holdsBody,
  type NameChoice,
  toFormValues,
  toPayload,
  wordsOf,
} from './values';

type OneEmployee = Pick<Employee, 'employeeId'>;
/** `sent` is all that this form has sent, with `values` as the last. */
type NewEmployee = { values: Body; sent: readonly Body[] };

const CODE_CHANGED =
  'پرسنل با کدملی پیشین ثبت شده است و کدملی پس از ثبت تغییر نمی‌کند. آن را در فهرست پرسنل ببینید. اگر این پرسنل دیگری است، دوباره بزنید.';

/** A record in the fields of its form, and how they are told when somebody else has changed them. */
const inFields = (fields: readonly FieldSpec[], nameChoice: NameChoice) => ({
  valuesOf: (row: Record<string, unknown>): Body => toPayload(fields, toFormValues(fields, row)),
  names: Object.fromEntries(fields.map(({ name, label }) => [name, label])),
  textOf(name: string | number, values: Body, row: Record<string, unknown>) {
    const spec = fields.find((field) => field.name === name);
    return spec && wordsOf(spec, values, row, nameChoice);
  },
});

const JOB_STATUS = BASIC_FIELDS.filter(({ namedIn }) => namedIn === 'jobStatusDesc');

/** A record may tell the status by its id alone. */
const isInactive = (employee: Employee, nameChoice: NameChoice) =>
  JOB_STATUS.some((spec) => {
    const status = chosenIn(employee, spec) ?? nameChoice(spec, String(employee[spec.name])) ?? '';
    return withPersianLetters(status).replace(/[\s\u200c]/g, '') === 'غیرفعال';
  });

/** What a write reads for itself once it is done: a failure of that must not stand for what became of the write. */
const quietly = <Result>(reading: Promise<Result>): Promise<Result | null> =>
  reading.catch((failure) => {
    skipToast(failure);
    return null;
  });

/** What became of an employee who was to be deleted: the record, where it could not be. */
export type Removal = { data: Employee | null; isKnown: boolean };

/**
 * The service deactivates whom it can't delete, and does not say so. Takes the record that the user was asked about.
 */
const deleteEmployeeOf = (nameChoice: NameChoice) =>
  step<Employee, Employee | null, Removal>({
    record: ({ employeeId }) => ['employee', employeeId],
    read: ({ employeeId }) => readEmployee(employeeId),
    isDone(now, _, lost) {
      const wasActive = !!lost?.before && !isInactive(lost.before, nameChoice);
      return !now || (wasActive && isInactive(now, nameChoice));
    },
    canStart: (now) => !!now,
    // The question names nobody whose name it doesn't know.
    seen: (employee) => ({ پرسنل: fullNameOf(employee) || undefined }),
    facts: (now) => (now ? { پرسنل: fullNameOf(now) } : {}),
    async send({ employeeId }) {
      await deletePersonnel(employeeId).catch(unlessGone);
      const left = await quietly(readEmployee(employeeId).then((data) => ({ data, isKnown: true })));
      return left ?? { data: null, isKnown: false };
    },
    found: (data) => ({ data, isKnown: true }),
  });

const changeEmployeeOf = (nameChoice: NameChoice) =>
  change<OneEmployee & Edit<Body>, Body, Employee, WriteResult<Employee>>({
    ...inFields(BASIC_FIELDS, nameChoice),
    record: ({ employeeId }) => ['employee', employeeId, 'fields'],
    read: ({ employeeId }) => readEmployee(employeeId),
    async send(values, { employeeId }) {
      const result = await savePersonnel({ ...values, employeeId });
      return result.data ? result : { ...result, data: await quietly(readEmployee(employeeId)) };
    },
    found: (data) => ({ data, hadMessage: false }),
  });

async function createEmployee(values: Body): Promise<WriteResult<Employee>> {
  const result = await savePersonnel(values);
  if (result.data) return result;
  return { ...result, data: await quietly(findEmployee(String(values[NATIONAL_CODE]))) };
}

/** Forms whose user knows that the code which they typed first has been employed. */
const toldOfCode = new WeakSet<Opening>();

const addEmployeeOf = (nameChoice: NameChoice) =>
  creation<NewEmployee, Employee, WriteResult<Employee>>({
    record: () => ['new employee'],
    async read({ sent }) {
      const codes = new Set(sent.map((values) => String(values[NATIONAL_CODE])));
      return (await Promise.all([...codes].map(findEmployee))).flatMap((employee) => employee ?? []);
    },
    idOf: ({ employeeId }) => employeeId,
    isMadeBy: ({ nationalCode }, { values }) => nationalCode === values[NATIONAL_CODE],
    // The service may add what was never typed.
    isOf: (employee, { values, sent }) =>
      holdsBody(
        BASIC_FIELDS.filter(({ name }) => sent.some((body) => body[name])),
        employee,
        values,
      ),
    send: ({ values }) => createEmployee(values),
    async updateRow({ employeeId, nationalCode }, { values }, { values: seen }, form) {
      if (values[NATIONAL_CODE] === nationalCode) {
        return changeEmployeeOf(nameChoice)({ employeeId, ...editSince(seen, values) }, form);
      }
      if (toldOfCode.has(form)) return createEmployee(values);
      toldOfCode.add(form);
      throw stopped(CODE_CHANGED);
    },
    found: (data) => ({ data, hadMessage: false }),
  });

/** `nameChoice` gives the names of what is chosen in the fields. */
export const employeeWritesOf = (nameChoice: NameChoice = () => undefined) => ({
  add: addEmployeeOf(nameChoice),
  change: changeEmployeeOf(nameChoice),
  delete: deleteEmployeeOf(nameChoice),
});

type OneSubRecord = { employeeId: string; id: string };
type NewSubRecord = { employeeId: string; values: Body };

export function subRecordWritesOf(kind: SubRecordKind, nameChoice: NameChoice = () => undefined) {
  const { endpoint, idField, fields } = kind;
  const record = ({ employeeId, id }: OneSubRecord) => ['employee', employeeId, endpoint, id];
  const read = async ({ employeeId, id }: OneSubRecord) =>
    (await fetchSubRecordRows(endpoint, employeeId)).find((row) => rowIdOf(kind, row) === id);
  const form = inFields(fields, nameChoice);
  const fieldsOf = factsOfFields<Body, SubRecord>(form);
  /** The choices that the label of a row is made of, as the service calls them. */
  const namedIn = (row: SubRecord): Facts =>
    Object.fromEntries(
      fields.filter((spec) => spec.namedIn).map((spec) => [spec.label, chosenIn(row, spec)]),
    );
  const changeRow = change<OneSubRecord & Edit<Body>, Body, SubRecord>({
    ...form,
    record,
    read,
    send: (values, { employeeId, id }) =>
      saveSubRecord(endpoint, { ...values, employeeId, [idField]: id }, true),
  });
  const add = creation<NewSubRecord, SubRecord, WriteResult>({
    record: ({ employeeId }) => ['employee', employeeId, endpoint, 'new'],
    read: ({ employeeId }) => fetchSubRecordRows(endpoint, employeeId),
    idOf: (row) => rowIdOf(kind, row),
    isOf: (row, { values }) => holdsBody(fields, row, values),
    send: ({ employeeId, values }) => saveSubRecord(endpoint, { ...values, employeeId }, false),
    updateRow: (row, { employeeId, values }, sent, opening) =>
      changeRow({ employeeId, id: rowIdOf(kind, row), ...editSince(sent.values, values) }, opening),
  });

  return {
    add,
    change: changeRow,

    /** `seen` is the row that the user was asked about. */
    delete: removal<OneSubRecord & { seen: SubRecord }, SubRecord>({
      record,
      read,
      seen: ({ seen }) => ({ ...namedIn(seen), ...Object.fromEntries(factsOf(kind, seen)) }),
      facts: (row) => ({ ...fieldsOf(row), ...namedIn(row) }),
      send: ({ id, employeeId }) => deleteSubRecord(endpoint, id, employeeId),
    }),
  };
}

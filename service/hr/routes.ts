/*
 * Serves the personnel pages: the choices of their forms, the employees, the records kept under
 * each employee, and the account behind a national code. A handler reads the body, validates it
 * against the field specs, and then works on the staff of the caller's business, which createStaff
 * holds. Refusals are thrown as replies, so the checks come before any change and a refused
 * request leaves the data as it was. The records of every kind share one set of handlers, made in
 * a loop.
 */
import { randomUUID } from 'node:crypto';
import { isValidMobile, normalizeMobile } from '../../src/core/text/digits';
import { BASIC_FIELDS, type FieldSpec, MOBILE, NATIONAL_CODE } from '../../src/features/hr/personnel/fields';
import type { DetailAccount, SubRecord } from '../../src/features/hr/personnel/records';
import { rowIdOf, SUB_RECORD_KINDS } from '../../src/features/hr/personnel/subRecords/kinds';
import { toFormValues, validateFields } from '../../src/features/hr/personnel/values';
import type { ListRequest } from '../../src/fixtures/gridRequest';
import { MENU_PATHS } from '../../src/frame/navigation/menuPaths';
import { businessOf, menuGuard } from '../access';
import type { Area } from '../context';
import { listPageOf } from '../listPages';
import { PROVINCES } from '../public/routes';
import { no, ok, refusal } from '../replies';
import { type Asked, readBody, textOf } from '../requests';
import { DOMAINS, FLAT_LISTS, nameOf, OFFICES } from './choices';
import { createStaff, named, type Person } from './staff';

/** Who has an account with the business without working there: known with all, and in part. */
const ACCOUNTS: Readonly<Record<string, DetailAccount>> = {
  '0082345671': { firstName: 'شیوا', lastName: 'فروزان', detailCode: 410_001, mobileNumber: '09351112233' },
  '0082345672': { firstName: 'مانی', detailCode: 410_002 },
};
/** The accounts don't answer for this one. */
const UNREADABLE = '0082345673';

/**
 * Only the first problem is reported, even if several fields are wrong.
 */
function refuseFor(specs: readonly FieldSpec[], body: Record<string, unknown>) {
  const [problem] = Object.values(validateFields(specs, toFormValues(specs, body)));
  if (problem) throw no(problem);
}

/**
 * Drops whatever the specs don't name and sets missing fields to null, so a stored record has
 * every field of its specs.
 */
const only = (specs: readonly FieldSpec[], body: Record<string, unknown>) =>
  Object.fromEntries(specs.map(({ name }) => [name, body[name] ?? null]));

export const hrArea: Area = (context) => {
  const { area, use, state } = context;
  const hr = area('hr');
  const staffOf = use(createStaff);
  const staff = (c: Asked) => staffOf(businessOf(c));
  // Searches only the caller's business, so an employee of another one gives 404 too. It returns
  // the stored object and not a copy, which changing and removing rely on.
  const personIn = (c: Asked, id: unknown): Person => {
    const person = staff(c).people.find(({ employeeId }) => employeeId === id);
    if (!person) throw refusal(404);
    return person;
  };

  // Placed ahead of the hr routes so that it runs before them. The city list and detailCode are
  // registered in other areas.
  hr.use('*', menuGuard(MENU_PATHS.personnel));

  hr.get('employee/domains', () => ok(DOMAINS));
  for (const [name, rows] of Object.entries(FLAT_LISTS)) hr.post(`${name}/flat`, () => ok(rows));
  hr.post('office/active', () => ok(OFFICES));
  area('public').get('cityList', () => ok(PROVINCES.flatMap(({ cities }) => cities)));

  hr.post('employee/list', async (c) => {
    const { list, totalRecords } = listPageOf(staff(c).people, await readBody<ListRequest>(c));
    return ok({ list: list.map(named), totalCount: totalRecords });
  });
  hr.post('employee/getOne', async (c) => ok(named(personIn(c, (await readBody(c)).id))));

  /** A code belongs to one employee, and a number signs in one user. */
  function refuseTaken(c: Asked, body: Record<string, unknown>, own?: Person) {
    for (const [field, label] of [
      [NATIONAL_CODE, 'کدملی'],
      ['personnelNumber', 'شماره پرسنلی'],
    ] as const) {
      // The employee being changed is left out by identity, so own must be the object from people;
      // a copy would clash with itself.
      if (staff(c).people.some((other) => other !== own && other[field] === body[field])) {
        throw no(`پرسنلی با این ${label} پیش از این ثبت شده است.`);
      }
    }
    const mobile = normalizeMobile(textOf(body[MOBILE]));
    if (!isValidMobile(mobile)) throw no('شماره موبایل معتبر نیست.');
    // Compared with the accounts only if the employee has one, since only then does the change
    // move a sign-in number.
    if (own?.userId && state.accounts.some((one) => one.userId !== own.userId && one.mobileNumber === mobile))
      throw no('کاربر دیگری با این شماره وارد می‌شود.');
  }

  hr.post('employee', async (c) => {
    const body = await readBody(c);
    refuseFor(BASIC_FIELDS, body);
    refuseTaken(c, body);
    return ok(named(staff(c).add(only(BASIC_FIELDS, body))));
  });
  // All fields are replaced, not merged: one that the body leaves out becomes null.
  hr.put('employee', async (c) => {
    const body = await readBody(c);
    const person = personIn(c, body.employeeId);
    refuseFor(BASIC_FIELDS, body);
    refuseTaken(c, body, person);
    if (body[NATIONAL_CODE] !== person[NATIONAL_CODE]) throw no('کدملی قابل تغییر نیست.');
    Object.assign(person, only(BASIC_FIELDS, body));
    // Sign-in goes by the account's number, so it has to follow the employee's. It is stored
    // normalized, the form that refuseTaken compares with.
    const account = state.accounts.find(({ userId }) => userId === person.userId);
    if (account) account.mobileNumber = normalizeMobile(textOf(body[MOBILE]));
    return ok(named(person));
  });
  hr.post('employee/delete', async (c) => {
    staff(c).remove(personIn(c, (await readBody(c)).id));
    return ok();
  });

  // Each kind gets routes to list, add, change and delete, under its own endpoint such as
  // 'medicalRecord'.
  for (const kind of SUB_RECORD_KINDS) {
    const { endpoint, idField, fields } = kind;
    // Goes through personIn, so an unknown employee gives 404 before any rows are touched. The
    // array is the stored one, and push and splice on it are what saves a change.
    const rowsOf = (c: Asked, employeeId: unknown) =>
      staff(c).rowsOf(endpoint, personIn(c, employeeId).employeeId);
    // The 404 also keeps -1 from the callers: splice(-1, 1) would delete the last row.
    const placeIn = (rows: SubRecord[], id: unknown) => {
      const place = rows.findIndex((row) => rowIdOf(kind, row) === id);
      if (place < 0) throw refusal(404);
      return place;
    };
    // The id and the employee come after the fields and so win over them. The name of a change
    // type is looked up here, once, and stored with the row.
    const rowFrom = (body: Record<string, unknown>, id: unknown): SubRecord => ({
      ...only(fields, body),
      [idField]: id,
      employeeId: body.employeeId,
      ...(body.changeTypeId ? { changeTypeDesc: nameOf(body.changeTypeId) } : {}),
    });

    hr.post(`${endpoint}/list`, async (c) => ok({ list: rowsOf(c, (await readBody(c)).id), meta: [] }));
    hr.post(endpoint, async (c) => {
      const body = await readBody(c);
      refuseFor(fields, body);
      rowsOf(c, body.employeeId).push(rowFrom(body, randomUUID()));
      return ok();
    });
    hr.put(endpoint, async (c) => {
      const body = await readBody(c);
      refuseFor(fields, body);
      const rows = rowsOf(c, body.employeeId);
      rows[placeIn(rows, body[idField])] = rowFrom(body, body[idField]);
      return ok();
    });
    hr.post(`${endpoint}/delete`, async (c) => {
      const { id, employeeId } = await readBody(c);
      const rows = rowsOf(c, employeeId);
      rows.splice(placeIn(rows, id), 1);
      return ok();
    });
  }

  // Answers for the accounts listed above and refuses the unreadable one; any other code goes on
  // to the next handler.
  area('sec').post('detailCode', async (c, next) => {
    const code = textOf((await readBody(c)).nationalCode);
    if (code === UNREADABLE) throw refusal(400, 'حساب تفصیلی این شخص خوانده نشد.');
    // The partners know others.
    return ACCOUNTS[code] ? ok(ACCOUNTS[code]) : next();
  });
};

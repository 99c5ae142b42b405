/** The employees of a business with all that is kept about them. */
import { randomUUID } from 'node:crypto';
import { toServerDate } from '../../src/design/format/dates';
import { addDays } from '../../src/design/format/jalali';
import type { Employee, SubRecord } from '../../src/features/hr/personnel/records';
import { at } from '../../src/fixtures/values';
import { type Business, idOf } from '../accounts';
import type { ServiceContext } from '../context';
import { perBusiness } from '../perBusiness';
import { PROVINCES } from '../public/routes';
import { colleaguesOf } from '../warehouse/people';
import { DOMAINS, nameOf, OFFICES } from './choices';

/**
 * Every employee here has a national code, and canDelete decides what remove does.
 */
export type Person = Employee & { nationalCode: string; canDelete: boolean };

const FIRST_NAMES = ['آرش', 'بهار', 'پدرام', 'ترانه', 'جواد', 'حدیث', 'داوود', 'رویا', 'سیاوش', 'شبنم'];
const LAST_NAMES = ['رضایی', 'موسوی', 'کاظمی', 'عباسی', 'جعفری', 'صادقی', 'قاسمی'];
const OTHERS = 38;
/**
 * Relies on the inactive status being the third of its domain in choices.ts.
 */
const INACTIVE = 'Employees.JobStatus-3';

const [TEHRAN] = PROVINCES[0]?.cities ?? [];
/**
 * Picks from one domain by a running index that can exceed the number of its values, and relies on
 * at to bring it into range.
 */
const valueIn = (domain: string, index: number) =>
  at(
    DOMAINS.filter((value) => value.domain === domain),
    index,
  ).id;

/** As a list and a record name what was chosen. */
export const named = (person: Person): Person => ({
  ...person,
  jobStatusDesc: nameOf(person.jobStatusId),
  workOfficeName: nameOf(person.workOfficeId),
});

/**
 * Derives the numbers from the index, which keeps them distinct: index 0 gets personnel number
 * 1001 and national code 0071010001. Every ninth person, from index 8 on, has the second job
 * status. What is passed as more comes last and overrides the rest.
 */
const personOf = (index: number, firstName: string, lastName: string, more: Partial<Person>): Person => ({
  employeeId: idOf(7, index + 1),
  firstName,
  lastName,
  personnelNumber: String(1001 + index),
  nationalCode: `00710${String(10_001 + index)}`,
  phoneNumber: `0935${String(1_000_001 + index)}`,
  detailCode: 300_001 + index,
  genderId: valueIn('Gender', index),
  birthPlace: TEHRAN?.id,
  workOfficeId: at(OFFICES, index).value,
  jobStatusId: valueIn('Employees.JobStatus', index % 9 === 8 ? 1 : 0),
  birthDate: `${toServerDate(addDays(new Date(), -9000 - index * 101))}T00:00:00`,
  hireDate: `${toServerDate(addDays(new Date(), -400 - index * 17))}T00:00:00`,
  baseSalary: 150_000_000 + index * 2_500_000,
  hasHealthInsurance: index % 2 === 0,
  canDelete: index % 3 !== 0,
  ...more,
});

/**
 * Builds a business's staff from its colleagues followed by invented people, whose indexes go on
 * where the colleagues' end so that no number repeats. Later changes live in these arrays and the
 * map.
 */
export function createStaff({ state }: ServiceContext) {
  return perBusiness((business: Business) => {
    const colleagues = colleaguesOf(state.accounts, business);
    const people = [
      ...colleagues.map(({ name, userId }, index) => {
        // The first word is the first name and all the others make up the last name; a name of one
        // word leaves the last name empty.
        const [firstName = '', ...rest] = name.split(' ');
        const account = state.accounts.find((one) => one.userId === userId);
        return personOf(index, firstName, rest.join(' '), {
          // Whoever signs in is known by the number of the account.
          ...(account && { userId, phoneNumber: account.mobileNumber, canDelete: false }),
        });
      }),
      ...Array.from({ length: OTHERS }, (_, index) =>
        personOf(colleagues.length + index, at(FIRST_NAMES, index), at(LAST_NAMES, index), {}),
      ),
    ];
    const subRecords = new Map<string, SubRecord[]>();
    return {
      people,
      /** Who has worked for the business can't be deleted, and is deactivated instead. */
      remove(person: Person) {
        // Needs the object from people itself: for a copy indexOf gives -1, and splice would take
        // out the last person.
        if (person.canDelete) people.splice(people.indexOf(person), 1);
        else person.jobStatusId = INACTIVE;
      },
      add(body: Partial<Person>) {
        // The id and canDelete follow the body and so can't come from it. A detail code that is
        // null or missing is filled in: with 46 people it is 300047, one past the last generated.
        const person = { ...body, employeeId: randomUUID(), canDelete: true } as Person;
        // The accounts know everybody who works here.
        person.detailCode ??= 300_001 + people.length;
        // Put first, so that a new employee heads the unsorted list.
        people.unshift(person);
        return person;
      },
      // An empty array is stored on first use, even when only reading; otherwise a row pushed by
      // the caller would be lost.
      rowsOf(endpoint: string, employeeId: string) {
        const key = `${endpoint} ${employeeId}`;
        const rows = subRecords.get(key) ?? [];
        subRecords.set(key, rows);
        return rows;
      },
    };
  });
}

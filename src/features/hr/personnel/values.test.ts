/*
 * Checks how typed text is read, validated and turned into a request body, against the real field
 * specs. Two tables take single fields, and the last test sends a whole record through the form
 * and compares it with what the service may give back.
 */
import { BASIC_FIELDS, type FieldSpec } from './fields';
import { EDUCATION, MEDICAL } from './subRecords/kinds';
import { holdsBody, readTyped, toFormValues, toPayload, validateFields } from './values';

/**
 * The cast drops `undefined`, so a misspelt name fails inside the tested function and not here.
 */
const fieldOf = (name: string) =>
  [...BASIC_FIELDS, ...EDUCATION.fields].find((spec) => spec.name === name) as FieldSpec;

// Length decides between the two prefixed phones: with 0098 there are 14 digits, too many, so the
// number is normalized; with +98 there are 12, which fit and stay as they are.
test.each([
  ['nationalCode', '۰۰۸۲-٣٤٥ 671', '0082345671'],
  ['detailCode', '1234567890', '123456789'],
  ['averageGrade', '17/5', '17.5'],
  ['averageGrade', '۱۷٫۵', '17.5'],
  ['averageGrade', '17,5', '17.5'],
  ['averageGrade', '17.', '17.'],
  ['averageGrade', '1.2.3', '1.23'],
  ['personnelNumber', 'الف-۱۲', 'الف-12'],
  ['phoneNumber', '0098 912 345 6789', '09123456789'],
  ['phoneNumber', '+98 912 345 6789', '989123456789'],
  ['address', 'پلاک ۵', 'پلاک ۵'],
])('%s makes of «%s» «%s»', (name, typed, value) => expect(readTyped(fieldOf(name), typed)).toBe(value));

// Today is passed in, so the result doesn't hang on the clock; a birth date equal to it still
// passes.
test.each([
  ['firstName', '  ', 'نام را وارد کنید'],
  ['firstName', 'م'.repeat(101), 'نام حداکثر ۱۰۰ نویسه است'],
  ['fatherName', ' ', undefined],
  ['nationalCode', '123456789', 'کدملی باید ۱۰ رقم باشد'],
  ['phoneNumber', '', 'شماره موبایل را وارد کنید'],
  ['phoneNumber', '09123456789', undefined],
  ['phoneNumber', '+989123456789', undefined],
  ['phoneNumber', '9123456789', undefined],
  ['phoneNumber', '09423456789', 'شماره موبایل معتبر نیست'],
  ['phoneNumber', '0912345678', 'شماره موبایل معتبر نیست'],
  ['companyEmail', 'a@b', 'ایمیل سازمانی معتبر نیست'],
  ['companyEmail', 'a@b.c', undefined],
  ['averageGrade', '.', 'معدل عدد معتبر نیست'],
  ['baseSalary', '1250.5', 'فقط عدد صحیح ریال پذیرفته می‌شود.'],
  ['birthDate', '2026-10-14', undefined],
  ['birthDate', '2026-10-15', 'تاریخ تولد نمی‌تواند در آینده باشد'],
])('%s «%s»: %s', (name, value, problem) =>
  expect(validateFields([fieldOf(name)], { [name]: value }, '2026-10-14')[name]).toBe(problem),
);

test('a record goes through its form unchanged, with every field named', () => {
  const record = {
    firstName: 'رضا',
    birthDate: '1990-05-01T00:00:00',
    detailCode: 100001,
    baseSalary: 125000000.5,
    hasHealthInsurance: true,
  };
  // Fields that the record lacks are still sent, as null, empty text or false, so the body names
  // all 43.
  const body = toPayload(BASIC_FIELDS, toFormValues(BASIC_FIELDS, record));
  expect(Object.keys(body)).toHaveLength(43);
  expect(body).toMatchObject({ ...record, birthDate: '1990-05-01', fatherName: null });
  expect(toPayload(MEDICAL.fields, toFormValues(MEDICAL.fields, null))).toEqual({
    title: null,
    description: '',
  });

  // The service may leave fields out.
  expect(holdsBody(BASIC_FIELDS, record, body)).toBe(true);
  expect(holdsBody(BASIC_FIELDS, { ...record, firstName: 'امید' }, body)).toBe(false);
  // Clearing a code that is still stored counts as a difference: 100001 is not null.
  expect(holdsBody(BASIC_FIELDS, record, { ...body, detailCode: null })).toBe(false);
});

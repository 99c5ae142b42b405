/*
 * Checks the form's state without drawing anything: each test starts from `formOf`, sends actions
 * through `changeForm` and looks at the values, locks, errors or bodies that come out. The first
 * group follows a new employee, whose national code starts a lookup; the second an existing one,
 * whose typed fields must survive reads and saves. Forms are never changed in place, so a test can
 * branch from an earlier one.
 */
import {
  type BasicForm,
  changeForm,
  changesSignIn,
  employeeBodyOf,
  employeeEditOf,
  formErrors,
  formOf,
  lockOf,
  unsavedIn,
  valuesIn,
} from './basicForm';

/**
 * Sends one action per field in the order of the keys, as the order can matter: a phone number
 * typed before the lookup is answered lands in `typed`, one typed after a found account lands in
 * the account.
 */
const typed = (form: BasicForm, values: Record<string, string>) =>
  Object.entries(values).reduce(
    (last, [name, value]) => changeForm(last, { type: 'typed', name, value }),
    form,
  );
const lookedUp = (form: BasicForm, account: object | null) => changeForm(form, { type: 'lookedUp', account });
const identityIn = (form: BasicForm) => {
  const { firstName, lastName, detailCode, phoneNumber } = valuesIn(form);
  return [firstName, lastName, detailCode, phoneNumber];
};

/**
 * Both have ten digits, so each counts as complete and starts a lookup of its own.
 */
const ONE = '0082345671';
const OTHER = '0082345672';

describe('a new employee', () => {
  it('is known by the national code, and forgotten with it', () => {
    let form = typed(formOf(null), { nationalCode: ONE });
    expect(lockOf(form, 'firstName')).toEqual({ locked: true, hint: 'در حال استعلام کدملی…' });
    form = lookedUp(form, { firstName: 'شیوا', detailCode: 41, mobileNumber: '09351112233' });
    expect(identityIn(form)).toEqual(['شیوا', '', '41', '09351112233']);
    expect([lockOf(form, 'detailCode').locked, lockOf(form, 'lastName').locked]).toEqual([true, false]);
    // The account has both names among its keys, the last name as an empty text, so what is typed
    // here is written into the account and goes with it at the next code.
    form = typed(form, { lastName: 'فروزان', phoneNumber: '09350000000' });
    expect(employeeBodyOf(form)).toMatchObject({ lastName: 'فروزان', phoneNumber: '09350000000' });
    form = typed(form, { nationalCode: OTHER });
    expect(identityIn(form)).toEqual(['', '', '', '']);
    expect(identityIn(lookedUp(form, null))).toEqual(['', '', '', '']);
  });

  it('leaves nothing for the next one, also of what the account has replaced', () => {
    // The typed number stays in `typed`, hidden behind the account's. It differs from what was
    // shown at the save, so comparing the two would keep it; with no employee in the form, `typed`
    // is emptied instead.
    const begun = typed(formOf(null), { phoneNumber: '09350000000', nationalCode: ONE });
    const form = lookedUp(begun, { mobileNumber: '09351112233' });
    expect(unsavedIn(changeForm(form, { type: 'saved', shown: valuesIn(form), employee: null }))).toEqual([]);
  });

  it('who is unknown is typed in, and stays while the code is corrected', () => {
    let form = lookedUp(typed(formOf(null), { nationalCode: ONE }), null);
    // Nine digits are no complete code, yet the answer "unknown" is carried over, which keeps the
    // name fields open during the correction.
    form = typed(form, { firstName: 'مانی', phoneNumber: '+98 935 1112233', nationalCode: '008234567' });
    expect(lockOf(form, 'firstName')).toEqual({ locked: false });
    form = typed(form, { nationalCode: OTHER });
    expect(identityIn(lookedUp(form, { lastName: 'راد' })).slice(0, 2)).toEqual(['مانی', 'راد']);
    expect(employeeBodyOf(form)).toMatchObject({ phoneNumber: '09351112233', nationalCode: OTHER });
  });
});

describe('an employee of the business', () => {
  const STORED = {
    employeeId: 'e1',
    userId: 'u1',
    firstName: 'رضا',
    lastName: 'کریمی',
    nationalCode: '123',
    phoneNumber: '+989120000002',
    personnelNumber: '۱۰',
    baseSalary: 10.5,
    genderId: 'g',
    birthPlace: 'c',
    workOfficeId: 'o',
  };

  // The code of three digits is locked and the salary of 10.5 untouched, so neither is checked.
  // Once 11.5 is typed, the salary differs from the stored one and is checked again.
  it('can be saved with what nobody can mend, and goes back as it came', () => {
    const form = typed(formOf(STORED), { address: 'تهران' });
    expect(formErrors(form)).toEqual({});
    expect(employeeEditOf(form).typed).toEqual({ address: 'تهران' });
    expect(formErrors(typed(form, { baseSalary: '11.5' }))).toHaveProperty('baseSalary');
  });

  // The stored +989120000002 and the typed 09120000002 are the same number once normalized; only
  // the one ending in 3 is a change.
  it.each([
    ['09120000002', false],
    ['09120000003', true],
  ])('signs in anew with %s: %s', (phoneNumber, isNew) =>
    expect(changesSignIn(typed(formOf(STORED), { phoneNumber }))).toBe(isNew),
  );

  it('changes what was typed into, though the first value stands there again', () => {
    let form = typed(formOf(STORED), { fatherName: 'علی' });
    // The father's name was typed into, so its stored value stays empty instead of becoming the
    // one just read; the untouched address follows the service.
    form = changeForm(form, { type: 'read', employee: { ...STORED, fatherName: 'حسن', address: 'تهران' } });
    form = typed(form, { fatherName: '' });
    expect(employeeEditOf(form)).toMatchObject({ seen: { fatherName: null }, typed: { fatherName: null } });
    expect(valuesIn(form)).toMatchObject({ fatherName: '', address: 'تهران' });
  });

  it('tells why it was not saved until it is saved or typed into: its buttons keep their places meanwhile', () => {
    const failed = changeForm(formOf(STORED), { type: 'failed', failure: 'تکراری' });
    const sentAgain = changeForm(failed, { type: 'sent' });
    expect(sentAgain.failure).toBe('تکراری');
    expect(typed(failed, { address: 'تهران' }).failure).toBeNull();
    const saved = { type: 'saved', shown: valuesIn(sentAgain), employee: STORED } as const;
    expect(changeForm(sentAgain, saved).failure).toBeNull();
  });

  it('calls nothing unsaved that the service is read to hold', () => {
    // The typed address now equals the one read and no longer counts, while the father's name is
    // still missing there.
    const form = typed(formOf(STORED), { address: 'تهران', fatherName: 'علی' });
    const employee = { ...STORED, address: 'تهران' };
    expect(unsavedIn(changeForm(form, { type: 'read', employee }))).toEqual(['fatherName']);
  });

  it('follows the service where nothing was typed, also after a save', () => {
    let form = typed(formOf(STORED), { address: 'تهران', fatherName: 'علی' });
    const sent = valuesIn(form);
    form = typed(form, { address: 'شیراز' });
    form = changeForm(form, { type: 'read', employee: { ...STORED, lastName: 'کریمی‌نژاد' } });
    expect(valuesIn(form)).toMatchObject({ lastName: 'کریمی‌نژاد', address: 'شیراز' });
    // The address typed after sending differs from the sent one and stays. The father's name
    // equals what was sent, so it leaves `typed` and the service's text, with its trailing space,
    // shows through.
    form = changeForm(form, {
      type: 'saved',
      shown: sent,
      employee: { ...STORED, address: 'تهران', fatherName: 'علی ' },
    });
    expect(valuesIn(form)).toMatchObject({ fatherName: 'علی ', address: 'شیراز' });
  });
});

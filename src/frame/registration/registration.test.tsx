/*
 * Covers the registration rules as plain functions, then the screen against a stubbed siteApi,
 * then sendRegistration with a failing transport. VALID is the shared starting form, and cases
 * spread their changes over it. The screen test is one long walk whose steps depend on those
 * before it: role, text fields, pickers, a refused post and a second one.
 */
import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import { FALLBACK_MESSAGES } from '@/core/http/envelope';
import { siteApi } from '@/core/http/services';
import { showInApp } from '@/testing/render';
import { router, standAt } from '@/testing/router';
import { answerClient } from '@/testing/server';
import { sendRegistration } from './api';
import { RegisterScreen } from './RegisterScreen';
import { cleanInput, EMPTY_REGISTRATION, registrationBody, validateRegistration } from './rules';

/**
 * Untidy on purpose: the first name has spaces around it, the national code is in Persian digits
 * and the mobile number lacks its leading zero. Passing takes trimming, digit conversion and the
 * optional zero.
 */
const VALID = {
  ...EMPTY_REGISTRATION,
  marketId: 'm1',
  firstName: ' سارا ',
  lastName: 'امینی',
  nationalCode: '۰۰۱۲۳۴۵۶۷۸',
  mobileNumber: '9120000005',
  provinceId: 'p1',
  cityId: 'c1',
  address: 'خیابان اول',
};

test('the rules judge trimmed values in Latin digits', () => {
  expect(validateRegistration('individual', VALID)).toEqual({});
  // Spaces alone count as empty, five digits are one below the shortest tel, and 301 letters are
  // one above the address limit.
  expect(
    validateRegistration('individual', { ...VALID, firstName: '  ', tel: '12345', address: 'آ'.repeat(301) }),
  ).toEqual({
    firstName: 'نام الزامی می‌باشد',
    tel: 'فرمت شماره تلفن صحیح نمی باشد',
    address: 'حداکثر ۳۰۰ کاراکتر',
  });
  // Key order follows REGISTRATION_FIELDS.legal. The filled nationalCode does not stand in for
  // nationalId, and the empty tel and postalCode raise nothing.
  expect(Object.keys(validateRegistration('legal', VALID))).toEqual([
    'shopName',
    'nationalId',
    'economicCode',
    'registeredNumber',
  ]);
});

// The two long numbers are shortened differently: an eleven-digit national code loses its last
// digit, while +98 912 000 0005 has twelve digits and comes back in its local form with a leading
// zero.
test.each([
  ['nationalCode', '۱۲-۳۴ab', '1234'],
  ['nationalCode', '12345678901', '1234567890'],
  ['mobileNumber', '9120000005', '9120000005'],
  ['mobileNumber', '+98 912 000 0005', '09120000005'],
  ['firstName', 'س'.repeat(51), 'س'.repeat(50)],
] as const)('%s keeps of "%s" %s', (field, typed, kept) => {
  expect(cleanInput('individual', field, typed)).toBe(kept);
});

test('the body holds the fields of its kind only', () => {
  const form = { ...VALID, shopName: 'شرکت', nationalId: '10101010101' };
  // toEqual fails on extra keys, so the filled shopName and nationalId must have been left out for
  // an individual.
  expect(registrationBody('buyer', 'individual', form)).toEqual({
    legalType: 1,
    shopType: 1,
    marketId: 'm1',
    firstName: 'سارا',
    lastName: 'امینی',
    nationalCode: '0012345678',
    mobileNumber: '9120000005',
    tel: '',
    provinceId: 'p1',
    cityId: 'c1',
    postalCode: '',
    address: 'خیابان اول',
  });
  expect(registrationBody('seller', 'legal', form)).toMatchObject({
    legalType: 2,
    shopType: 2,
    nationalId: '10101010101',
  });
});

test('a request is filled in, refused, and sent again', async () => {
  // The stub reads this on each post, so flipping it later turns the refusal into a success.
  let isRefused = true;
  const sent = answerClient(siteApi, {
    'public/markets': () => [
      { marketId: 'm0', marketName: 'بسته', isActive: false },
      { marketId: 'm1', marketName: 'ابزار' },
    ],
    'public/provinceList': () => [
      { id: 'p1', meaning: 'تهران' },
      { id: 'p2', meaning: 'فارس' },
    ],
    'public/cityList/p1': () => [{ id: 'c1', meaning: 'ری' }],
    'public/cityList/p2': () => [{ id: 'c2', meaning: 'شیراز' }],
    'user/register': () => {
      if (isRefused) throw new Error('تکراری است');
    },
  });
  const press = (testID: string) => fireEvent.press(screen.getByTestId(testID));
  const choose = async (field: string, label: string) => {
    await press(`select-register-${field}`);
    // The options arrive asynchronously, so the label has to be awaited before it is pressed.
    await waitFor(() => screen.getByText(label));
    await fireEvent.press(screen.getByText(label));
  };

  await showInApp(<RegisterScreen />);
  await press('btn-register-seller');
  const asSeller = { params: { role: 'seller' } };
  expect(router.push).toHaveBeenCalledWith({ pathname: '/register', ...asSeller });
  await standAt(asSeller);
  expect(screen.getByTestId('select-register-cityId')).toBeDisabled();
  for (const field of ['firstName', 'lastName', 'nationalCode', 'mobileNumber', 'address'] as const) {
    await fireEvent.changeText(screen.getByTestId(`input-register-${field}`), VALID[field]);
  }
  // The way back leads to the choice of a role, and takes nothing away.
  await standAt({});
  expect(screen.getByTestId('screen-register')).toBeTruthy();
  await standAt(asSeller);
  await press('select-register-marketId');
  await waitFor(() => screen.getByText('ابزار'));
  expect(screen.queryByText('بسته')).toBeNull();
  await fireEvent.press(screen.getByText('ابزار'));
  await choose('provinceId', 'تهران');
  await choose('cityId', 'ری');
  // Another province drops the chosen city: ری belongs to p1, so the submit below must stop at the
  // missing city.
  await choose('provinceId', 'فارس');
  await press('btn-register-submit');
  expect(screen.getByText('شهر الزامی می‌باشد')).toBeTruthy();

  await choose('cityId', 'شیراز');
  await press('btn-register-submit');
  await waitFor(() => screen.getByText('تکراری است'));
  isRefused = false;
  await press('btn-register-submit');
  await waitFor(() => screen.getByTestId('register-success'));
  // Index 1 is the second post; the first was refused.
  expect(sent['user/register']?.[1]).toMatchObject({ shopType: 2, provinceId: 'p2', cityId: 'c2' });
});

test.each([
  ['no answer', undefined, /معلوم نیست/],
  ['a busy service', 503, FALLBACK_MESSAGES.unavailable],
])('with %s nobody is told more than is known', async (_, status, text) => {
  siteApi.defaults.adapter = async (config) => {
    // Without a status the response is undefined, as when no answer came; with 503 there is a
    // response whose body is empty.
    const response = status && { config, status, statusText: '', headers: {}, data: {} };
    throw Object.assign(new Error(), { isAxiosError: true, config, response });
  };
  await expect(sendRegistration(registrationBody('buyer', 'individual', VALID))).rejects.toThrow(text);
});

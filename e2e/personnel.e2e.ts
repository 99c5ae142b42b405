import { test } from 'node:test';
import { appUnderTest, SELLER } from './harness';

const app = appUnderTest();

async function choose(testID: string, text: string) {
  await app.tap(testID);
  await app.page.getByTestId(`${testID}-picker`).getByText(text, { exact: true }).click();
  await app.page.getByTestId(`${testID}-picker`).waitFor({ state: 'detached' });
}

async function chooseDayOfLastMonth(testID: string) {
  await app.tap(testID);
  await app.tap(`${testID}-calendar-prev-month`);
  await app.page.locator(`[data-testid^="${testID}-calendar-day-"][data-testid$="-10"]`).click();
  await app.tap(`${testID}-confirm`);
}

test('an employee is created with family and a degree, and found again', async () => {
  await app.signIn(SELLER);
  await app.seeScreen('app-bottom-bar');
  await app.open('/personnel-management');
  await app.tap('btn-personnel-new');
  await app.type('personnel-nationalCode', '۰۰۸۲۳۴۵۶۷۱');
  await app.see('از حساب تفصیلی موجود خوانده شد');
  await app.type('personnel-personnelNumber', '۵۵۱۲');
  await choose('personnel-genderId', 'زن');
  await choose('personnel-birthPlace', 'شیراز');
  await choose('personnel-workOfficeId', 'دفتر مرکزی');
  // It is created, though the answer never comes.
  await app.control('rules', { path: '*/hr/employee', lose: true });
  await app.tap('btn-personnel-save');
  await app.see('پرسنل ثبت شد.');
  await app.see('شماره پرسنلی ۵۵۱۲');

  await app.tap('chips-personnel-tabs-family');
  await app.tap('btn-dependent-add');
  await app.type('dependent-firstName', 'نیکا');
  await app.type('dependent-lastName', 'فروزان');
  await app.type('dependent-fatherName', 'سهراب');
  await app.type('dependent-nationalCode', '۰۰۹۹۹۹۹۹۹۱');
  await chooseDayOfLastMonth('dependent-birthDate');
  await choose('dependent-genderId', 'زن');
  await choose('dependent-relationshipTypeId', 'فرزند');
  await app.tap('btn-dependent-save');
  await app.see('نیکا فروزان');

  await app.tap('chips-personnel-tabs-education');
  await app.tap('btn-education-add');
  await app.type('education-institutionName', 'دانشگاه شیراز');
  await app.type('education-fieldOfStudy', 'حسابداری');
  await choose('education-degreeLevelId', 'کارشناسی');
  await app.type('education-averageGrade', '۱۷/۵');
  await app.tap('btn-education-save');
  await app.see('حسابداری - دانشگاه شیراز');

  await app.tap('btn-back');
  await app.tap('chips-personnel-column-personnelNumber');
  await app.type('input-personnel-search', '۵۵۱۲');
  await app.closeKeyboard();
  await app.see(/^۱ نفر$/);
  await app.see('شیوا فروزان');

  // What was typed and not saved waits for whoever leaves the record.
  const openRecord = () => app.page.getByRole('button', { name: 'شیوا فروزان' }).click();
  await openRecord();
  await app.type('personnel-fatherName', 'سهراب');
  await app.tap('btn-back');
  await openRecord();
  await app.seeScreen('personnel-form-restored');
  const typed = await app.page.getByTestId('personnel-fatherName').inputValue();
  if (typed !== 'سهراب') throw new Error(`The field holds "${typed}".`);
});

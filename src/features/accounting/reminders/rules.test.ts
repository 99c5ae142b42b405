/*
 * Pins the pure reminder rules: which rows a search keeps, which sentence a run reports, and which
 * text an empty list shows. Expected texts are written out in full or by a telling fragment,
 * Persian digits included.
 */
import { EMPTY_REMINDER_FILTERS, filterReminders, reminderEmptyText, runResultMessageOf } from './rules';

/**
 * The cases lay their own counts over this result, so each names just the counts it is about.
 */
const RESULT = { ownersScanned: 1, remindersCreated: 0, alreadySent: 0, messagesCreated: 0, smsSent: 0 };

test('a search finds the text as typed, in whichever digits', () => {
  const rows = [
    { reminderId: 'a', kindDesc: 'فاکتور', amount: 64_000_000 },
    { reminderId: 'b', kindDesc: 'چک برگشتی', dueDateStr: '۱۴۰۵/۰۷/۲۸' },
  ];
  const found = (search: string) =>
    filterReminders(rows, search)
      .map(({ reminderId }) => reminderId)
      .join('');
  // '۶۴۰۰' becomes 6400, which is part of 64000000; '07/28' becomes Persian digits and meets the
  // due date. Swapped words find nothing, as the text is matched whole.
  expect(['  ', '۶۴۰۰', '07/28', 'چک برگشتی', 'برگشتی چک'].map(found)).toEqual(['ab', 'a', 'b', 'b', '']);
});

test.each([
  [
    true,
    { remindersCreated: 1250, messagesCreated: 3 },
    'پیش‌نمایش: ۱٬۲۵۰ یادآور تازه ثبت خواهد شد و ۳ پیام برای کاربران ساخته خواهد شد.',
  ],
  [false, { remindersCreated: 2, alreadySent: 4 }, '۲ یادآور تازه ثبت شد و ۰ پیام برای کاربران ساخته شد.'],
  [false, { alreadySent: 7 }, 'همه ۷ قلم سررسیددار از قبل اعلام شده‌اند؛ یادآور تکراری فرستاده نمی‌شود.'],
  [true, {}, 'پیش‌نمایش: هیچ قلمی در پنجره یادآوری نیست.'],
])('a run (dry: %s) of %j reports itself', (isDryRun, counts, text) => {
  expect(runResultMessageOf({ ...RESULT, ...counts }, isDryRun).text).toBe(text);
});

test('an empty list says what made it empty', () => {
  const ofSeverity = { ...EMPTY_REMINDER_FILTERS, severity: 4 };
  // With 12 rows loaded the search is to blame, even though a severity is set as well.
  expect(reminderEmptyText(12, ofSeverity)).toContain('جست‌وجو');
  expect(reminderEmptyText(0, ofSeverity)).toContain('بازه و شدت');
  expect(reminderEmptyText(0, EMPTY_REMINDER_FILTERS)).toContain('۳۰ روز');
});

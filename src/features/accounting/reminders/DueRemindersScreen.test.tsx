/*
 * Tests the due reminders screen against canned answers: search and filters, preview and real
 * runs, and the notice about text messages. Each test starts with `show`, which sets the answers,
 * signs in, renders the screen and waits for the four reminders of the fixtures. What `show`
 * returns reads the bodies of the list requests sent so far, so a test can tell whether an action
 * asked the server again.
 */
import '@shopify/flash-list/jestSetup';
import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import { ApiError } from '@/core/http/envelope';
import { checksFixtures } from '@/fixtures/cheques';
import { showInApp, signInBuyer } from '@/testing/render';
import { answerRequests } from '@/testing/server';
import { DueRemindersScreen } from './DueRemindersScreen';
import { RECEIVABLE_SMS_REMINDER_SETTING_ID } from './rules';

type Answers = Parameters<typeof answerRequests>[0];

async function show(answers: Answers = {}) {
  // The later spread wins, so an answer under the same 'METHOD path' key replaces the one from the
  // fixtures.
  const sent = answerRequests({
    ...Object.fromEntries(
      checksFixtures().map(({ method, path, reply }) => [
        `${method} ${path}`,
        ({ body }: { body: unknown }) => reply(body, path),
      ]),
    ),
    ...answers,
  });
  await signInBuyer();
  await showInApp(<DueRemindersScreen />);
  await screen.findByText('۴ یادآور');
  // Filters anew at each call, so requests sent after `show` has returned are counted too.
  return () => sent.filter(({ url }) => url === 'receivable/reminder/list').map(({ body }) => body);
}

const press = async (testID: string) => fireEvent.press(await screen.findByTestId(testID));

test('a search narrows what was read, filters what is asked for', async () => {
  const lists = await show();
  await fireEvent.changeText(screen.getByTestId('input-reminder-search'), '۱۸۲۰۰');
  expect(screen.getByText('۱ از ۴ یادآور')).toBeTruthy();
  await press('btn-reminder-filter');
  await press('reminder-severity-4');
  await press('btn-reminder-filters-apply');
  expect(await screen.findByText('یادآوری با این جست‌وجو پیدا نشد.')).toBeTruthy();
  // Typing in the search added no request: the two bodies come from the first load and from
  // applying severity 4.
  expect(lists()).toEqual([
    { fromDate: null, severity: null },
    { fromDate: null, severity: 4 },
  ]);
  await press('btn-reminder-clear-filters');
  expect(await screen.findByText('۴ یادآور')).toBeTruthy();
});

test('a preview changes nothing; a run reads the list again', async () => {
  let fails = false;
  const lists = await show({
    'POST receivable/reminder/run': ({ body }) => {
      // An empty answer makes both the preview and the real run end in the 'empty' outcome.
      if (!fails) return null;
      // Some are still to be sent: the run has not arrived.
      if ((body as { dryRun: boolean }).dryRun) return { remindersCreated: 2 };
      throw new ApiError('server', 'خراب');
    },
  });
  await press('btn-run-reminders');
  await press('btn-run-reminders-submit');
  expect(await screen.findByText('پیش‌نمایش: هیچ قلمی در پنجره یادآوری نیست.')).toBeTruthy();
  expect(lists()).toHaveLength(1);
  await press('check-run-reminders-dry');
  await press('btn-run-reminders-submit');
  await waitFor(() => expect(lists()).toHaveLength(2));
  // From here the real run throws. The error has to appear while the result of the run before it
  // stays on the sheet.
  fails = true;
  await press('btn-run-reminders-submit');
  expect(await screen.findByText('خراب')).toBeTruthy();
  expect(screen.getByTestId('run-result-empty')).toBeTruthy();
});

test('a run looks for nothing before it is sent, and after a lost answer for what is left', async () => {
  const runs: boolean[] = [];
  let due = 6;
  let answers = true;
  await show({
    'POST receivable/reminder/run': ({ body }) => {
      const { dryRun } = body as { dryRun: boolean };
      runs.push(dryRun);
      if (dryRun) return { remindersCreated: due, alreadySent: 6 - due };
      const remindersCreated = due;
      // Cleared before the answer is sent or lost, so a run takes effect even when the caller gets
      // a network error.
      due = 0;
      if (answers) return { remindersCreated, messagesCreated: 12 };
      throw new ApiError('network', 'قطع');
    },
  });
  await press('btn-run-reminders');
  await press('check-run-reminders-dry');
  await press('btn-run-reminders-submit');
  expect(await screen.findByText('۶ یادآور تازه ثبت شد و ۱۲ پیام برای کاربران ساخته شد.')).toBeTruthy();
  expect(runs).toEqual([false]);
  // Two more fall due and the next answer gets lost. That run still sets `due` to 0, so the dry
  // run that follows finds 0 to send and 6 - 0 = 6 already sent, which is the number in the text.
  [due, answers] = [2, false];
  await press('btn-run-reminders-submit');
  expect(await screen.findByText(/^همه ۶ قلم سررسیددار از قبل اعلام شده‌اند/)).toBeTruthy();
  expect(runs).toEqual([false, false, true]);
});

test('says that no text messages are sent only once that is known', async () => {
  // A promise that never settles keeps the setting unknown: the cards already say that messages
  // are off, but the warning must not show yet.
  await show({ 'POST ownerSystemSetting/list': () => new Promise(() => {}) });
  expect(screen.queryByTestId('reminders-sms-off')).toBeNull();
  expect(screen.getAllByText('پیامک غیرفعال')).toHaveLength(4);
  // The first screen has to go before the second is rendered with other answers.
  await screen.unmount();
  await show({
    'POST ownerSystemSetting/list': () => [
      { systemSettingId: RECEIVABLE_SMS_REMINDER_SETTING_ID, boolValue: true },
    ],
  });
  expect(await screen.findAllByText('۲ پیامک')).toHaveLength(2);
  expect(screen.queryByTestId('reminders-sms-off')).toBeNull();
});

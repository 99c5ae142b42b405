/*
 * Drives the list, the record screen and the employee writes against a server whose answers each
 * test lays down. Through show() a test sets the answers, signs in, sets the route and draws the
 * screen, then acts by testID and reads back what was sent. Many tests keep a small state in
 * variables such as stored, held or rows, which the answers read and change, so a write is seen by
 * the reads after it. Others hold an answer back as a promise and release it at a chosen moment,
 * to fix the order in which things arrive.
 */
import '@shopify/flash-list/jestSetup';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { ApiError } from '@/core/http/envelope';
import { setFailureTeller } from '@/core/writes/failures';
import { currentToast, expireToast } from '@/design/feedback/toastStore';
import { personnelFixtures } from '@/fixtures/personnel';
import { comeToRest, showInApp, signInBuyer } from '@/testing/render';
import { router, standAt } from '@/testing/router';
import { answerRequests } from '@/testing/server';
import { BASIC_FIELDS } from './fields';
import { PersonnelListScreen } from './list/PersonnelListScreen';
import { PersonnelDetailScreen } from './record/PersonnelDetailScreen';
import { employeeWritesOf } from './writes';

/**
 * The prefix `mock` is needed: Jest lifts jest.mock above the imports and lets its factories use
 * outer variables only if their names begin so.
 */
const mockDrawnFields: string[] = [];
/**
 * A function declaration, so that it already exists when the lifted jest.mock calls run. It keeps
 * the module's other exports and replaces just the named one.
 */
function mockCounted(module: string, name: string) {
  const Field = jest.requireActual(module)[name];
  return {
    ...jest.requireActual(module),
    // A plain component without memo, so it runs whenever its parent is drawn and counts that too.
    // The real field is drawn inside it, and behaves as usual.
    [name](props: { testID: string }) {
      mockDrawnFields.push(props.testID);
      return <Field {...props} />;
    },
  };
}
// Together these four modules must draw every field of the basic form; a kind drawn by another
// component would be missing from the count and needs a line of its own.
jest.mock('@/design/inputs/TextField', () => mockCounted('@/design/inputs/TextField', 'TextField'));
jest.mock('@/design/inputs/ToggleSwitch', () => mockCounted('@/design/inputs/ToggleSwitch', 'ToggleSwitch'));
jest.mock('@/design/pickers/SelectField', () => mockCounted('@/design/pickers/SelectField', 'SelectField'));
jest.mock('@/design/calendar/DateField', () => mockCounted('@/design/calendar/DateField', 'DateField'));

type Answers = Parameters<typeof answerRequests>[0];

/** The fixtures answer whatever a test does not. */
async function show(screenOf: 'list' | 'record', id: string, answers: Answers = {}) {
  // The keys have the form 'POST employee/list'. The test's answers are spread last, so they win
  // over a fixture with the same key.
  const sent = answerRequests({
    ...Object.fromEntries(
      personnelFixtures().map(({ method, path, reply }) => [
        `${method} ${path}`,
        ({ body }: { body: unknown }) => reply(body, path),
      ]),
    ),
    ...answers,
  });
  // Session and route stand before the screen is drawn, because the record screen gets no props
  // and cannot be told the id later by this helper.
  await signInBuyer();
  await standAt({ params: { id } });
  const element = screenOf === 'list' ? <PersonnelListScreen /> : <PersonnelDetailScreen />;
  const { queryClient } = await showInApp(element);
  return {
    queryClient,
    // Draws the screen anew with the same query client: component state is lost and the cache
    // stays, as when somebody leaves a record and comes back.
    async openAgain() {
      await screen.unmount();
      await showInApp(element, queryClient);
    },
    // Gives the bodies in the order they were sent; an empty list means that no such request went
    // out.
    sentTo: (line: string) =>
      sent.filter(({ method, url }) => `${method} ${url}` === line).map(({ body }) => body),
  };
}

const press = async (testID: string) => fireEvent.press(await screen.findByTestId(testID));
const type = async (testID: string, text: string) =>
  fireEvent.changeText(await screen.findByTestId(testID), text);
/**
 * Takes the last match, because the chosen text may already stand elsewhere on the screen, before
 * the opened choices.
 */
const choose = async (testID: string, text: string) => {
  await press(testID);
  await fireEvent.press((await screen.findAllByText(text)).at(-1)!);
};
/**
 * Stands for an answer that never arrived. Handlers call it after changing their state, so the
 * write has happened although the caller sees a timeout.
 */
const lost = () => {
  throw new ApiError('timeout', 'دیر شد');
};
/**
 * The office is named by workOfficeName, and that name is on the screen only once the record is.
 * Tests therefore wait for «دفتر قدیم» before they type.
 */
const STORED = {
  employeeId: 'e1',
  userId: 'u1',
  firstName: 'رضا',
  lastName: 'کریمی',
  nationalCode: '0082345671',
  phoneNumber: '09120000002',
  personnelNumber: '10',
  genderId: 'g-1',
  birthPlace: 'c-1',
  workOfficeId: 'o-gone',
  workOfficeName: 'دفتر قدیم',
};
const NEW = { nationalCode: '0082345679', lastName: 'فروزان' };

// The toast store is shared by all tests here. Without this a message left by one could satisfy
// the next.
beforeEach(() => expireToast(currentToast()?.id ?? 0));

describe('the list', () => {
  test('reads to its end, and searches one column once the typing rests', async () => {
    const { sentTo } = await show('list', '', {
      // The second page came back short; it is no reason to ask for ever.
      'POST employee/list': ({ body }) => {
        const { startRow } = body as { startRow: number };
        // One row for each request, with a total of 25. Counting the loaded rows would give 2
        // after two pages and ask for ever; going by startRow, the next page would begin at 40,
        // beyond the total.
        return { list: [{ employeeId: `at-${startRow}` }], totalCount: 25 };
      },
    });
    await screen.findByText('۲۵ نفر');
    expect(screen.getAllByText('بدون نام')).toBeTruthy();
    await screen.findByTestId('card-personnel-at-20');
    // Both pages are in by now, so reaching the end must send nothing more.
    await fireEvent(screen.getByTestId('list-personnel'), 'endReached');
    await press('chips-personnel-column-nationalCode');
    // Replaced before the pause is over, so this text must not be found among the requests.
    await type('input-personnel-search', '۱');
    // Persian digits with a blank on each side: the search must go out as '123'.
    await type('input-personnel-search', ' ۱۲۳ ');
    const searched = () =>
      sentTo('POST employee/list').map((body) => {
        const { startRow, filterModel } = body as { startRow: number; filterModel: object };
        // As texts, two requests with equal content are equal in a Set, which would compare
        // objects by identity.
        return JSON.stringify([startRow, filterModel]);
      });
    const wanted = { nationalCode: { filterType: 'text', type: 'contains', filter: '123' } };
    await waitFor(() => expect(searched()).toContain(JSON.stringify([20, wanted])));
    // Neither a page beyond the end, nor a text that was still being typed.
    expect(new Set(searched())).toEqual(
      new Set([0, 20].flatMap((row) => [{}, wanted].map((filter) => JSON.stringify([row, filter])))),
    );
  });

  test('asks again for a page that failed, and hides all from whom the right is taken', async () => {
    // Used up in turn: the first page, a failed second page, the same page asked again, then a
    // refusal. The last one is not shifted out, so it answers every request after that.
    const answers: (() => unknown)[] = [
      () => ({ list: [{ employeeId: 'a' }], totalCount: 25 }),
      () => {
        throw new ApiError('business', 'نشد');
      },
      () => ({ list: [{ employeeId: 'b' }], totalCount: 25 }),
      () => {
        throw new ApiError('forbidden', 'نه', { status: 403 });
      },
    ];
    await show('list', '', {
      'POST employee/list': () => (answers.length > 1 ? answers.shift() : answers[0])?.(),
    });
    await screen.findByTestId('btn-retry');
    // For this one event the clock runs five seconds ahead, as if time had passed since the
    // failure.
    const later = jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 5000);
    // The offset of 400 and the visible 600 add up to the content height of 1000, so this scroll
    // stands exactly at the end. It alone asks for the page again; btn-retry is not pressed.
    await fireEvent.scroll(screen.getByTestId('list-personnel'), {
      nativeEvent: {
        contentOffset: { x: 0, y: 400 },
        contentSize: { width: 390, height: 1000 },
        layoutMeasurement: { width: 390, height: 600 },
      },
    });
    later.mockRestore();
    await screen.findByTestId('card-personnel-b');
    // Refreshes through the query that the list hands to its refresh control. The call comes from
    // outside an event, so act has to wait for the redraw.
    await act(async () => screen.getByTestId('list-personnel').props.refreshControl.props.query.refetch());
    await screen.findByText('دسترسی به فهرست پرسنل ندارید.');
    // This card had been loaded before the refusal, so old data in the cache must not keep it
    // visible.
    expect(screen.queryByTestId('card-personnel-a')).toBeNull();
    expect(screen.queryByTestId('btn-retry')).toBeNull();
  });
});

describe('a new employee', () => {
  // Fills the required fields except the first name, which the answer to 'POST detailCode' has to
  // supply.
  const fill = async () => {
    await type('personnel-nationalCode', '۰۰۸۲۳۴۵۶۷۱');
    // The other fields stay locked until the lookup of the national code is answered; the name is
    // typed after that.
    await waitFor(() => expect(screen.getByTestId('personnel-lastName').props.editable).toBe(true));
    await type('personnel-lastName', 'فروزان');
    await type('personnel-personnelNumber', '۵۵');
    await type('personnel-phoneNumber', '+989351112233');
    await choose('personnel-genderId', 'زن');
    await choose('personnel-birthPlace', 'تهران');
    await choose('personnel-workOfficeId', 'دفتر مرکزی');
  };

  test('is created once, though the first answer was lost and the form corrected since', async () => {
    let stored: Record<string, unknown> | null = null;
    // While it is false, every look at the list after the creation fails too, so the form cannot
    // learn whether the employee exists.
    let isReadable = false;
    const { sentTo } = await show('record', 'new', {
      'POST detailCode': () => ({ firstName: 'شیوا' }),
      'POST employee': ({ body }) => {
        // Stored first and lost afterwards: the employee now exists as 'e9' without the form
        // knowing it.
        stored = { ...(body as object), employeeId: 'e9', detailCode: 77 };
        return lost();
      },
      'PUT employee': ({ body }) => {
        stored = { ...stored, ...(body as object) };
        return stored;
      },
      'POST employee/list': () => (stored && !isReadable ? lost() : { list: stored ? [stored] : [] }),
      'POST employee/getOne': () => stored,
    });
    await press('btn-personnel-save');
    expect(screen.getByText('کدملی را وارد کنید')).toBeTruthy();
    await fill();
    expect(screen.queryByTestId('personnel-form-errors')).toBeNull();
    await press('btn-personnel-save');
    await waitFor(() => expect(sentTo('POST employee')).toHaveLength(1));
    await waitFor(() => expect(screen.getByTestId('btn-personnel-save')).not.toBeBusy());
    // The outcome is unknown at this point, so the screen must stay on the form.
    expect(router.replace).not.toHaveBeenCalled();
    isReadable = true;
    // The correction makes the second press differ from what was sent. The employee must still be
    // recognised as the one already created, and the new name go out as a change to 'e9'.
    await type('personnel-lastName', 'فروزنده');
    await press('btn-personnel-save');
    await waitFor(() =>
      expect(router.replace).toHaveBeenCalledWith({
        pathname: '/personnel-management/[id]',
        params: { id: 'e9' },
      }),
    );
    // One creation in all, with the first name from the lookup, '۵۵' sent as '55' and '+98' turned
    // into a leading 0.
    expect(sentTo('POST employee')).toMatchObject([
      { firstName: 'شیوا', personnelNumber: '55', phoneNumber: '09351112233' },
    ]);
    expect(sentTo('PUT employee')).toMatchObject([{ employeeId: 'e9', lastName: 'فروزنده' }]);
    expect(currentToast()?.text).toBe('پرسنل ثبت شد.');
  });

  test('is not taken for the person of a code that was corrected', async () => {
    // Holds the open lookups by national code, so that they can be answered in another order than
    // they were asked.
    const answers = new Map<string, (account: object) => void>();
    await show('record', 'new', {
      'POST detailCode': ({ body }) =>
        new Promise((done) => answers.set((body as { nationalCode: string }).nationalCode, done)),
    });
    await type('personnel-nationalCode', '0082345671');
    await type('personnel-nationalCode', '0082345672');
    await waitFor(() => expect(answers.size).toBe(2));
    // The later code is answered first, and the answer for the abandoned one comes last. Whoever
    // simply took the latest arrival would show the wrong person.
    await act(async () => answers.get('0082345672')?.({ firstName: 'مانی' }));
    await act(async () => answers.get('0082345671')?.({ firstName: 'شیوا', lastName: 'فروزان' }));
    expect(screen.getByTestId('personnel-firstName').props.value).toBe('مانی');
    // The outdated answer carried a last name and the current one did not, so an empty field
    // proves that nothing of it was mixed in.
    expect(screen.getByTestId('personnel-lastName').props.value).toBe('');
  });

  test('keeps what was typed behind the other tabs, which wait for the record', async () => {
    await show('record', 'new');
    await type('personnel-fatherName', 'علی');
    await press('chips-personnel-tabs-family');
    // A relative belongs to a saved employee, so this tab has nothing to attach to before the
    // record exists.
    expect(screen.getByTestId('personnel-tab-locked')).toBeTruthy();
    await press('chips-personnel-tabs-basic');
    expect(screen.getByTestId('personnel-fatherName').props.value).toBe('علی');
  });
});

describe('an employee of the business', () => {
  test('signs in with another number only after a question; a refused save keeps the form', async () => {
    let isRefused = true;
    let held: Record<string, unknown> = STORED;
    const { sentTo } = await show('record', 'e1', {
      'POST employee/getOne': () => held,
      'PUT employee': ({ body }) =>
        isRefused
          ? { success: false, data: null, message: { description: 'نشد' } }
          : { ...STORED, ...(body as object) },
    });
    await screen.findByText('دفتر قدیم');
    await type('personnel-phoneNumber', '09120000009');
    await press('btn-personnel-save');
    // The question comes before the request: until it is confirmed nothing may have been sent.
    expect(sentTo('PUT employee')).toEqual([]);
    await press('btn-personnel-mobile-confirm');
    await waitFor(() => expect(screen.queryByTestId('sheet-personnel-mobile-confirm')).toBeNull());
    // The refusal closes the question but leaves the typed number in place, so that it can be
    // tried again.
    expect(screen.getByTestId('personnel-phoneNumber').props.value).toBe('09120000009');
    isRefused = false;
    // Whoever is told of a colleague's number goes through the same question again.
    held = { ...STORED, phoneNumber: '09120000008' };
    await press('btn-personnel-save');
    await press('btn-personnel-mobile-confirm');
    expect(await screen.findByText(/«شماره موبایل» به «۰۹۱۲۰۰۰۰۰۰۸»/)).toBeTruthy();
    await waitFor(() => expect(screen.queryByTestId('sheet-personnel-mobile-confirm')).toBeNull());
    await press('btn-personnel-save');
    await press('btn-personnel-mobile-confirm');
    await waitFor(() => expect(currentToast()?.text).toBe('اطلاعات پایه ذخیره شد.'));
    expect(sentTo('PUT employee').at(-1)).toMatchObject({ employeeId: 'e1', phoneNumber: '09120000009' });
  });

  // The words depend on what a read after the deletion finds: no record means deleted, a record
  // still there means deactivated, and a lost read leaves both possible.
  test.each([
    ['پرسنل حذف شد.', () => null],
    ['حذف ممکن نبود؛ پرسنل غیرفعال شد.', () => STORED],
    ['پرسنل حذف یا غیرفعال شد.', lost],
  ])('leaves with the words «%s»', async (words, readAfter) => {
    // Splits the reads of the record: those before the deletion give STORED, those after it give
    // the outcome of the case.
    let isDone = false;
    await show('record', 'e1', {
      'POST employee/getOne': () => (isDone ? readAfter() : STORED),
      'POST employee/delete': () => {
        isDone = true;
        return null;
      },
    });
    await press('btn-personnel-delete');
    await press('sheet-personnel-delete-confirm');
    await waitFor(() => expect(router.dismissTo).toHaveBeenCalledWith('/personnel-management'));
    expect(currentToast()?.text).toBe(words);
  });

  // An empty answer for a real id must count as a failure. Taken for an empty record it would
  // offer a form, and a save could create somebody.
  test('who cannot be found is no new one', async () => {
    await show('record', 'gone', { 'POST employee/getOne': () => null });
    expect(await screen.findByText('دریافت اطلاعات پرسنل انجام نشد.')).toBeTruthy();
    expect(screen.queryByTestId('btn-personnel-save')).toBeNull();
  });

  test('is saved with what somebody else has changed meanwhile, and asks where both did', async () => {
    let held: Record<string, unknown> = STORED;
    const { sentTo } = await show('record', 'e1', {
      'POST employee/getOne': () => held,
      'PUT employee': ({ body }) => ({ ...held, ...(body as object) }),
    });
    await screen.findByText('دفتر قدیم');
    await type('personnel-fatherName', 'علی');
    // Somebody else changes two fields after the form was read. The address was not touched here
    // and is taken over in silence; the father's name was changed on both sides and needs a
    // question.
    held = { ...STORED, address: 'تهران', fatherName: 'حسن' };
    await press('btn-personnel-save');
    expect(await screen.findByText(/«نام پدر» به «حسن»/)).toBeTruthy();
    expect(sentTo('PUT employee')).toEqual([]);
    // A second press, after the difference was told, is the consent: the typed «علی» wins over
    // «حسن», and the other person's address goes along.
    await press('btn-personnel-save');
    await waitFor(() =>
      expect(sentTo('PUT employee')).toMatchObject([{ address: 'تهران', fatherName: 'علی' }]),
    );
    await waitFor(() => expect(screen.getByTestId('personnel-address').props.value).toBe('تهران'));
  });

  // The columns are the name, whether the service takes the save, what is typed into the address
  // after the press, and whether something is still unsaved at the end.
  test.each([
    ['lands', true, '', false],
    ['lands, and more was typed after the press', true, 'تهران', true],
    ['is refused', false, '', true],
  ])('opened again before a save that %s', async (_, isTaken, address, isUnsaved) => {
    const answers: (() => void)[] = [];
    const refusal = { success: false, data: null, message: { description: 'نشد' } };
    let held: Record<string, unknown> = STORED;
    const { openAgain } = await show('record', 'e1', {
      'POST employee/getOne': () => held,
      async 'PUT employee'({ body }) {
        // The save hangs here until the test releases it, which leaves time to type on and to open
        // the screen again in between.
        await new Promise<void>((answer) => answers.push(answer));
        if (!isTaken) return refusal;
        held = { ...held, ...(body as object) };
        return held;
      },
    });
    await type('personnel-fatherName', 'علی');
    await press('btn-personnel-save');
    await waitFor(() => expect(answers).toHaveLength(1));
    if (address) await type('personnel-address', address);
    await openAgain();
    // The running save is known to the screen that was drawn anew, so it cannot be started a
    // second time.
    expect(await screen.findByTestId('btn-personnel-save')).toBeBusy();
    // While the save is under way it is not yet known whether the typed values are unsaved, so
    // they are not announced as restored.
    expect(screen.queryByTestId('personnel-form-restored')).toBeNull();

    await act(async () => answers[0]?.());
    await waitFor(() => expect(screen.getByTestId('btn-personnel-save')).not.toBeBusy());
    // Holds in all three cases: after a save the value comes from the record, after a refusal from
    // what was typed.
    expect(screen.getByTestId('personnel-fatherName').props.value).toBe('علی');
    expect(screen.getByTestId('personnel-address').props.value).toBe(address);
    // One more key must not change the verdict. The notice stands only if values from before the
    // reopening were unsaved, not because of what is typed now.
    await type('personnel-fatherName', 'حسن');
    expect(!!screen.queryByTestId('personnel-form-restored')).toBe(isUnsaved);
  });

  test('a key redraws the one field that it is typed into', async () => {
    const { queryClient } = await show('record', 'e1', { 'POST employee/getOne': () => STORED });
    await screen.findByText('دفتر قدیم');
    // What the fields choose from comes after the record.
    await comeToRest(queryClient);
    // Each field has been drawn at least once under a testID of its own. Without this check a
    // field missing from the count would make the last expectation pass for nothing.
    expect(new Set(mockDrawnFields).size).toBe(BASIC_FIELDS.length);
    // Emptied in place, because the mocked fields go on pushing into this same array.
    mockDrawnFields.length = 0;
    await type('personnel-address', 'تهران');
    expect(new Set(mockDrawnFields)).toEqual(new Set(['personnel-address']));
  });
});

// Calls the writes directly, without a screen. Both succeed on the server and then cannot read the
// result, so the outcome has no data: the creation says that there was no message, the deletion
// that its effect is not known.
test.each([
  [
    'a creation',
    () => employeeWritesOf().add({ values: NEW, sent: [NEW] }),
    { data: null, hadMessage: false },
  ],
  ['a deletion', () => employeeWritesOf().delete(STORED), { data: null, isKnown: false }],
])('%s is no failure when the record can not be read after it', async (_, write, outcome) => {
  // Before the write the reads work, since a write may look at the present state first; from then
  // on they are refused.
  let isDone = false;
  const refusal = { success: false, data: null, message: { description: 'نشد' } };
  const done = () => {
    isDone = true;
    return null;
  };
  answerRequests({
    'POST employee': done,
    'POST employee/delete': done,
    'POST employee/list': () => (isDone ? refusal : { list: [] }),
    'POST employee/getOne': () => (isDone ? refusal : STORED),
  });
  const tell = jest.fn();
  setFailureTeller(tell);
  expect(await write()).toEqual(outcome);
  // A failure could also be told a moment after the write has returned, so the test waits briefly
  // before it says that none was.
  await new Promise((resolve) => setTimeout(resolve, 5));
  expect(tell).not.toHaveBeenCalled();
});

test('a saved employee whom the service does not send back is read, and not shown empty', async () => {
  let held: Record<string, unknown> = STORED;
  await show('record', 'e1', {
    'POST employee/getOne': () => held,
    'PUT employee': ({ body }) => {
      // The change is stored but the answer is an empty object. If the form took that for the
      // record, the last name would vanish, so it has to come from a read.
      held = { ...held, ...(body as object) };
      return {};
    },
  });
  await screen.findByText('دفتر قدیم');
  await type('personnel-fatherName', 'علی');
  await press('btn-personnel-save');
  await waitFor(() => expect(currentToast()?.text).toBe('اطلاعات پایه ذخیره شد.'));
  expect(screen.getByTestId('personnel-lastName').props.value).toBe('کریمی');
});

test('a row is added once, corrected, and deleted', async () => {
  let rows: Record<string, unknown>[] = [];
  let isLost = true;
  const { sentTo } = await show('record', 'e1', {
    'POST employee/getOne': () => STORED,
    'POST medicalRecord/list': () => ({ list: rows }),
    'POST medicalRecord': ({ body }) => {
      // The row is stored before the answer is lost, so only a look at the list can show that the
      // addition succeeded.
      rows = [{ ...(body as object), medicalRecordId: 'm1' }];
      return isLost ? lost() : null;
    },
    'PUT medicalRecord': () => ({ success: false, data: null, message: { description: 'بسته است' } }),
    'POST medicalRecord/delete': () => {
      rows = [];
      return null;
    },
  });
  await press('chips-personnel-tabs-health');
  await screen.findByTestId('empty-subrecord-medicalRecord');
  await press('btn-medicalRecord-add');
  await press('btn-medicalRecord-save');
  expect(screen.getByText('عنوان بیماری را وارد کنید')).toBeTruthy();
  await type('medicalRecord-title', 'آسم');
  await press('btn-medicalRecord-save');
  await screen.findByTestId('row-medicalRecord-m1');
  expect(currentToast()?.text).toBe('سابقه پزشکی افزوده شد.');
  // One request, although its answer was lost: the row found in the list is taken as the result,
  // and the addition is not repeated. The untouched description goes out as an empty text.
  expect(sentTo('POST medicalRecord')).toEqual([{ title: 'آسم', description: '', employeeId: 'e1' }]);
  isLost = false;

  // The next form has the same testIDs, so the old sheet must be gone before the row is opened for
  // correction.
  await waitFor(() => expect(screen.queryByTestId('sheet-medicalRecord-form')).toBeNull());
  await press('btn-medicalRecord-edit-m1');
  await type('medicalRecord-description', 'خفیف');
  await press('btn-medicalRecord-save');
  expect(await screen.findByText('بسته است')).toBeTruthy();
  // The refusal is told inside the sheet, which stays open with the typed text; the next key
  // clears the message.
  expect(screen.getByTestId('medicalRecord-description').props.value).toBe('خفیف');
  expect(sentTo('PUT medicalRecord')).toMatchObject([{ medicalRecordId: 'm1', employeeId: 'e1' }]);
  await type('medicalRecord-description', 'شدید');
  expect(screen.queryByText('بسته است')).toBeNull();
  await press('sheet-medicalRecord-form-close');
  await waitFor(() => expect(screen.queryByTestId('sheet-medicalRecord-form')).toBeNull());

  await press('btn-medicalRecord-delete-m1');
  expect(screen.getByText('«آسم» حذف شود؟')).toBeTruthy();
  // The row changes on the server while the question is open. The first confirmation must then
  // delete nothing and tell the new title; the second one deletes.
  rows = rows.map((row) => ({ ...row, title: 'میگرن' }));
  await press('sheet-medicalRecord-delete-confirm');
  expect(await screen.findByText(/^در این فاصله «عنوان بیماری» به «میگرن» تغییر کرده است/)).toBeTruthy();
  await press('sheet-medicalRecord-delete-confirm');
  await screen.findByTestId('empty-subrecord-medicalRecord');
  await waitFor(() => expect(screen.queryByTestId('sheet-medicalRecord-delete')).toBeNull());
});

test('what is closed while it is saved is told all the same, and closes no other sheet', async () => {
  const answers: (() => void)[] = [];
  await show('record', 'e1', {
    'POST employee/getOne': () => STORED,
    'POST medicalRecord/list': () => ({ list: [] }),
    'POST medicalRecord': () => new Promise((done) => answers.push(() => done(null))),
  });
  await press('chips-personnel-tabs-health');
  await press('btn-medicalRecord-add');
  await type('medicalRecord-title', 'آسم');
  await press('btn-medicalRecord-save');
  await waitFor(() => expect(answers).toHaveLength(1));
  await press('sheet-medicalRecord-form-close');
  await waitFor(() => expect(screen.queryByTestId('sheet-medicalRecord-form')).toBeNull());
  // A second sheet of the same kind is open when the first answer arrives. That answer belongs to
  // the closed one and may neither close nor fill this one.
  await press('btn-medicalRecord-add');
  await act(async () => answers[0]?.());
  await waitFor(() => expect(currentToast()?.text).toBe('سابقه پزشکی افزوده شد.'));
  // The field is still there, so the sheet stayed open, and it is empty, so nothing of the first
  // row was carried over.
  expect(screen.getByTestId('medicalRecord-title').props.value).toBe('');
});

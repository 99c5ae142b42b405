/*
 * Tries out `step`, `removal` and `creation` on small services held in memory. A `send` can change
 * the stored state and then throw, as when only the answer gets lost; the tests check whether the
 * write then finds that out, asks the user or sends again. Record names come from a counter, so
 * that what one test leaves behind can't reach another. For `creation`, the object passed as
 * second argument stands for an opened form: the same object is the same form.
 */
import { ApiError } from '../http/envelope';
import type { FactRow } from './facts';
import { creation, removal, step } from './kinds';

const lost = () => new ApiError('network', 'قطع');
const refused = () => new ApiError('server', 'خطا', { status: 500 });

let records = 0;
/** A record of its own for each test. */
const nextRecord = () => ['record', ++records];

describe('a step', () => {
  /** Allocates goods, which can be done as often as one likes. */
  function createAllocation({ from = '', isOpen = true } = {}) {
    const record = nextRecord();
    const state = { held: from, isOpen, sent: 0 };
    // Awaited after the state has changed. Rejecting it once with `lost()` thus gives a step that
    // was taken, but whose answer never came.
    const answer = jest.fn(async () => {});
    const allocate = step<string, { held: string; isOpen: boolean }, void>({
      record: () => record,
      // A copy: `send` changes `state` in place, and what was read before a lost try must still
      // show the old values.
      read: async () => ({ ...state }),
      isDone: ({ held }, wanted) => held === wanted,
      canStart: (now) => now.isOpen,
      async send(wanted) {
        state.sent += 1;
        if (state.held !== 'stuck') state.held = wanted;
        await answer();
      },
    });
    return { state, answer, allocate };
  }

  test('is taken at the first press, though the record looks as if it had been', async () => {
    const { state, allocate } = createAllocation({ from: 'shop' });
    // `isDone` is true from the start, but with `canStart` true as well and no lost try behind it,
    // that proves nothing, and the step is sent.
    await allocate('shop');
    expect(state.sent).toBe(1);
  });

  test('counts as taken where it can no longer be taken, and where a lost try has led there', async () => {
    const closed = createAllocation({ from: 'shop', isOpen: false });
    await closed.allocate('shop');
    expect(closed.state.sent).toBe(0);

    const { state, answer, allocate } = createAllocation();
    answer.mockRejectedValueOnce(lost());
    // What was read before the try didn't show `shop` yet, and what is read after it does, so the
    // lost try counts as taken and isn't repeated.
    await allocate('shop');
    expect(state.sent).toBe(1);
  });

  test('whose answer was lost is not called done for what stood there before', async () => {
    const { answer, allocate } = createAllocation({ from: 'shop' });
    answer.mockRejectedValueOnce(lost());
    await expect(allocate('shop')).rejects.toThrow();
  });
});

describe('what its user was shown', () => {
  const row = (value: number | null): FactRow => ({ id: 'bolt', name: 'پیچ', value });
  test.each([
    ['is the same in another order', [5, 35], [35, 5], null],
    ['has changed on one of two lines', [5, 35], [5, 30], 'پیچ» به «۳۰'],
    ['is on one line less', [5, 5], [5], 'پیچ» به «—'],
    ['is on one line more', [5], [5, 5], 'پیچ» به «۵'],
  ])('%s', async (_, seen, now, change) => {
    const remove = removal<void, readonly number[], void>({
      record: nextRecord,
      read: async () => now,
      // With both `seen` and `facts` given, a difference makes the removal ask instead of
      // deleting. All rows share the id `bolt`, so 5 and 35 must equal 35 and 5, while a line that
      // is gone is told as «—».
      seen: () => ({ تعداد: seen.map(row) }),
      facts: (values) => ({ تعداد: values.map(row) }),
      send: async () => {},
    });
    const outcome = remove().then(
      () => null,
      ({ message }) => message,
    );
    if (change) expect(await outcome).toContain(change);
    else expect(await outcome).toBeNull();
  });
});

describe('where the service refuses to tell what it holds', () => {
  function createList() {
    const record = nextRecord();
    const rows: { id: number; name: string }[] = [];
    const state = { isTold: false, answers: true };
    const add = creation<string, (typeof rows)[number], unknown>({
      record: () => record,
      async read() {
        if (!state.isTold) throw refused();
        return [...rows];
      },
      idOf: ({ id }) => String(id),
      isOf: ({ name }, typed) => name === typed,
      async send(name) {
        rows.push({ id: rows.length, name });
        if (!state.answers) throw lost();
      },
    });
    return { rows, state, add };
  }

  test('something is added all the same', async () => {
    const { rows, add } = createList();
    await add('الف');
    expect(rows).toHaveLength(1);
  });

  test('two taps add one, and two forms two', async () => {
    const { rows, add } = createList();
    const form = {};
    await Promise.all([add('الف', form), add('الف', form)]);
    expect(rows).toHaveLength(1);
    // Each `{}` is another object, hence another form: these add two rows to the first, which
    // makes three.
    await Promise.all([add('الف', {}), add('الف', {})]);
    expect(rows).toHaveLength(3);
  });

  test('a second press of a form whose first still runs is the first, whatever was typed meanwhile', async () => {
    const { rows, add } = createList();
    const form = {};
    await Promise.all([add('الف', form), add('ب', form)]);
    expect(rows).toMatchObject([{ name: 'الف' }]);
  });

  test('its user decides what became of a lost try that the service never tells of', async () => {
    const { rows, state, add } = createList();
    state.answers = false;
    await expect(add('الف', {})).rejects.toThrow();
    state.answers = true;
    const form = {};
    await expect(add('ب', form)).rejects.toThrow('سرور نمی‌گوید');
    expect(rows).toHaveLength(1);
    await add('ب', form);
    expect(rows).toHaveLength(2);
  });

  test('a lost try must be known first, and what may be it is asked about', async () => {
    const { rows, state, add } = createList();
    state.answers = false;
    const form = {};
    await expect(add('الف', form)).rejects.toThrow();
    await expect(add('الف', form)).rejects.toThrow();
    expect(rows).toHaveLength(1);
    Object.assign(state, { isTold: true, answers: true });
    // Nothing is known of the list before the lost try, as reading was refused then. The row that
    // looks like it can therefore only be asked about; the next press counts it as told and sends.
    await expect(add('الف', form)).rejects.toThrow('شاید همان ثبت شما باشد');
    expect(rows).toHaveLength(1);
    await add('الف', form);
    expect(rows).toHaveLength(2);
  });
});

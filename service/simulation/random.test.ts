/*
 * Plays random sessions over a sale that is held in memory, so that the kinds of write can be
 * tried without the app's screens. `createSale` keeps the data in closures and joins it to a
 * change, a step, a removal, a creation and single fields, whose requests go through the given
 * network. The colleague changes the same data directly, past that network. `part` then picks from
 * all this what one test puts on its screen, and `letLive` plays it.
 */
import { api } from '@/core/http/services';
import type { FieldKind } from '@/core/writes/field';
import { fieldOf, isOwnValue } from '@/core/writes/fields';
import { change, creation, type Edit, removal, step } from '@/core/writes/kinds';
import type { Cells, Ground, Opened, Value } from './random/ground';
import { DAY_MS, letLive } from './random/user';
import type { Network } from './world';

/** A small service with a sale of two lines, and the app's own kinds of write over it. */
function createSale(network: Network) {
  // These calls get a null answer over the same line, so a mishap set for the next reading can
  // befall them too.
  jest.spyOn(api.sec, 'post').mockImplementation(() => network.read(() => ({ data: null })));
  // The colleague's `back` doings repeat these first values and the 4 below; change them together,
  // or `back` no longer leads back.
  let sale = { عنوان: 'الف', مشتری: 'احمد', مبلغ: 100, وضعیت: 'پیش‌نویس' };
  const lines = new Map([
    ['پیچ', 4],
    ['مهره', 1],
  ]);
  // Payments are added and never taken out, so the length before each push serves as a unique id:
  // '0', then '1'.
  const payments: { id: string; sum: Value }[] = [];
  const record = ['sale'];
  const lineOf = (line: string) => [...record, 'line', line];
  const countOf = (sum: Value) => payments.filter((one) => one.sum === sum).length;
  // A removed line has no key here and its cell reads as undefined, which is just what the
  // removal's `does` names as its outcome. Payments show only as counts by sum: after sums of 5, 5
  // and 6 the two cells hold 2 and 1.
  const cells = (): Cells => ({
    ...sale,
    ...Object.fromEntries(lines),
    'پرداخت 5': countOf(5),
    'پرداخت 6': countOf(6),
  });
  const read = () => network.read(() => ({ ...cells() }));
  const put = (part: Partial<typeof sale>) => {
    sale = { ...sale, ...part };
  };
  const pay = (sum: Value) => void payments.push({ id: String(payments.length), sum });

  type Header = Omit<typeof sale, 'وضعیت'>;
  const headerOf = ({ عنوان, مشتری, مبلغ }: Cells) => ({ عنوان, مشتری, مبلغ }) as Header;
  const edit = change<Edit<Header>, Header, Cells, void>({
    record: () => record,
    read,
    valuesOf: headerOf,
    names: { عنوان: 'عنوان', مشتری: 'مشتری', مبلغ: 'مبلغ' },
    // The values are merged into the sale, so fields that aren't sent keep what a colleague has
    // put there meanwhile.
    send: (values) => network.write(() => put(values)),
  });

  // What the user of the step agrees to, in one shape for both what was seen and what stands now.
  // The title is left out, as it is from `agreesTo`, so a new title alone makes no difference
  // between the two. A removed line drops out of the list.
  const shownIn = ({ مشتری, مبلغ, پیچ, مهره }: Cells) => ({
    مشتری,
    مبلغ,
    تعداد: Object.entries({ پیچ, مهره }).flatMap(([id, value]) =>
      value === undefined ? [] : [{ id, name: id, value }],
    ),
  });
  const register = step<Opened, Cells, void>({
    record: () => record,
    read,
    // Done and startable are separate states of one cell; the colleague's `takes it back` returns
    // the sale from the first to the second.
    isDone: ({ وضعیت }) => وضعیت === 'ثبت‌شده',
    canStart: ({ وضعیت }) => وضعیت === 'پیش‌نویس',
    seen: ({ seen }) => shownIn(seen),
    facts: shownIn,
    send: () => network.write(() => put({ وضعیت: 'ثبت‌شده' })),
  });
  const remove = removal<Opened, Cells, void>({
    record: () => lineOf('پیچ'),
    // Null stands for a line that is gone, though the sale itself can still be read.
    read: async () => {
      const now = await read();
      return now.پیچ === undefined ? null : now;
    },
    seen: ({ seen }) => ({ 'تعداد پیچ': seen.پیچ }),
    // A quantity that `isOwnValue` recognises is given as undefined here, so the facts then hold
    // no number that differs from the one seen.
    facts: ({ پیچ }) => ({ 'تعداد پیچ': isOwnValue(lineOf('پیچ'), پیچ) ? undefined : پیچ }),
    send: () => network.write(() => void lines.delete('پیچ')),
  });
  const addPayment = creation<Opened, { id: string; sum: Value }, unknown>({
    record: () => ['sale', 'payments'],
    read: () => network.read(() => [...payments]),
    idOf: ({ id }) => id,
    // The sum alone decides whether a payment matches what was typed; the id plays no part in it.
    isOf: ({ sum }, { typed }) => sum === typed.سهم,
    send: ({ typed }) => network.write(() => pay(typed.سهم)),
  });

  const QTY: FieldKind<string, number, Cells> = {
    record: lineOf,
    nameOf: (line) => `تعداد «${line}»`,
    read: async (line) => {
      const now = await read();
      return now[line] === undefined ? null : now;
    },
    valueOf: (row, line) => row[line] as number,
    send: (qty, line) =>
      network.write(() => {
        // A quantity that arrives after the removal must not bring the line back, so it is set
        // only where the line still exists. The reply is the quantity either way.
        if (lines.has(line)) lines.set(line, qty);
        return qty;
      }),
  };

  return {
    cells,
    record,
    header: {
      name: 'سربرگ',
      types: { عنوان: ['ب', 'پ'], مشتری: ['بهار'], مبلغ: [200, 300] },
      press: (opened: Opened, form: object) =>
        edit({ seen: headerOf(opened.seen), typed: opened.typed as Partial<Header> }, form),
    },
    register: {
      name: 'ثبت',
      does: { وضعیت: 'ثبت‌شده' },
      agreesTo: ['مشتری', 'مبلغ', 'پیچ', 'مهره'],
      onceWritten: record,
      press: register,
    },
    remove: {
      name: 'حذف پیچ',
      does: { پیچ: undefined },
      agreesTo: ['پیچ'],
      press: remove,
    },
    payment: {
      name: 'پرداخت',
      types: { سهم: [5, 6] },
      // The 5 must agree with the one that `press` fills in: an untouched form sends a payment of
      // 5, and is counted in that cell.
      adds: ({ سهم = 5 }: Cells) => `پرداخت ${سهم}`,
      press: (opened: Opened, form: object) =>
        'سهم' in opened.typed ? addPayment(opened, form) : addPayment({ ...opened, typed: { سهم: 5 } }, form),
    },
    fields: ['پیچ', 'مهره'].map((line, index) => ({
      cell: line,
      texts: ['1', '4', '40', '400', ''],
      field: () => fieldOf(QTY, line),
      pause: index ? undefined : 700,
    })),
    colleague: {
      title: () => put({ عنوان: 'ت' }),
      'title back': () => put({ عنوان: 'الف' }),
      customer: () => put({ مشتری: 'تارا' }),
      'customer back': () => put({ مشتری: 'احمد' }),
      amount: () => put({ مبلغ: 700 }),
      'takes it back': () => put({ وضعیت: 'پیش‌نویس' }),
      // Guarded like the field's own write: once the line is removed, the colleague's 50 does
      // nothing.
      پیچ: () => lines.has('پیچ') && lines.set('پیچ', 50),
      'پیچ back': () => lines.has('پیچ') && lines.set('پیچ', 4),
      // A payment of 6 lands in the same cell as one that the user adds with 6, so that count can
      // have two sources.
      pays: () => pay(6),
    },
  };
}

type Sale = ReturnType<typeof createSale>;
const part =
  (pick: (sale: Sale) => Partial<Ground>, theirs: readonly (keyof Sale['colleague'])[]) =>
  (network: Network): Ground => {
    // Made anew at each call, so no run starts from what another has left behind.
    const sale = createSale(network);
    return {
      read: () => ({ ...sale.cells() }),
      cellsOf: (cells) => cells as Cells,
      sheets: [],
      colleague: Object.fromEntries(theirs.map((name) => [name, sale.colleague[name]])),
      ...pick(sale),
    };
  };

// Each row narrows the ground to the sheets, fields and colleague's doings that it names. A row is
// played 1500 times unless the environment asks for another number.
test.each([
  ['a form', part(({ header }) => ({ sheets: [header] }), ['title', 'title back', 'customer', 'amount'])],
  [
    'a form that lies on its screen',
    part(({ header }) => ({ sheets: [{ ...header, isInline: true }] }), ['title', 'title back', 'amount']),
  ],
  ['fields', part(({ fields, record }) => ({ fields, record }), ['پیچ', 'پیچ back'])],
  [
    'a step',
    part(
      ({ register, header }) => ({ sheets: [register, header] }),
      ['takes it back', 'customer', 'customer back', 'amount'],
    ),
  ],
  [
    'a step over fields',
    part(
      ({ register, fields, record }) => ({ sheets: [register], fields, record }),
      ['takes it back', 'customer', 'پیچ', 'پیچ back'],
    ),
  ],
  [
    'a removal',
    part(({ remove, fields, record }) => ({ sheets: [remove], fields, record }), ['پیچ', 'پیچ back']),
  ],
  [
    'all of them',
    part(
      ({ header, register, remove, payment, fields, record }) => ({
        sheets: [header, register, remove, payment],
        fields,
        record,
      }),
      ['takes it back', 'customer', 'title', 'پیچ', 'پیچ back', 'pays'],
    ),
  ],
  ['a creation', part(({ payment }) => ({ sheets: [payment] }), ['pays'])],
] as const)('%s', (_, ground) => letLive(ground, 1_500), DAY_MS);

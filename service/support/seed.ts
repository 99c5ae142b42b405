/*
 * Supplies the support desk's starting data: the systems with their categories, and a set of
 * tickets for a business. `SYSTEMS` is also what the routes offer and check new tickets against.
 * `seedTickets` uses no randomness: subject, system, priority, state, date and writer follow from
 * a ticket's index, so the states and their spacing stay predictable for tests.
 */
import { addDays } from '../../src/design/format/jalali';
import type { SupportCategory, SupportSystem } from '../../src/features/support/records';
import {
  SUPPORT_APPROVAL_ID,
  SUPPORT_PRIORITY_ID,
  SUPPORT_STATUS_ID,
} from '../../src/features/support/states';
import { at } from '../../src/fixtures/values';
import { type Account, idOf } from '../accounts';

const { low, normal, high } = SUPPORT_PRIORITY_ID;
const status = SUPPORT_STATUS_ID;
const approval = SUPPORT_APPROVAL_ID;

type SeededSystem = SupportSystem & { categories: SupportCategory[] };

/**
 * The number is the only part of the id that varies between categories, so it has to be unique
 * across the systems, not just within one; it runs from 1 to 7 below. A null priority means that
 * the category suggests none.
 */
const category = (
  number: number,
  code: string,
  title: string,
  defaultPriorityId: string | null,
  children: SupportCategory[] = [],
): SupportCategory => ({ categoryId: idOf(6, number), code, title, defaultPriorityId, children });

/**
 * Order matters: `seedTickets` takes the first entry as the sales system for its draft, and picks
 * a system for the other tickets by index.
 */
export const SYSTEMS: readonly SeededSystem[] = [
  {
    systemId: idOf(5, 1),
    code: 'sal',
    name: 'فروش',
    categories: [
      category(1, 'invoice', 'فاکتور فروش', normal, [
        category(2, 'print', 'چاپ فاکتور', low),
        category(3, 'payment', 'پرداخت و دستگاه کارت‌خوان', high),
      ]),
      category(4, 'campaign', 'طرح‌های فروش', null),
    ],
  },
  {
    systemId: idOf(5, 2),
    code: 'inv',
    name: 'انبار',
    categories: [
      category(5, 'stock', 'موجودی کالا', high),
      category(6, 'transfer', 'انتقال بین انبار', normal),
    ],
  },
  {
    systemId: idOf(5, 3),
    code: 'fin',
    name: 'حسابداری',
    categories: [category(7, 'cheque', 'چک و رسید', high)],
  },
];

/**
 * `category` is undefined on the draft. `answer` and `rejectReason` are there only for the states
 * in `WAYS` that carry them.
 */
export type SeededTicket = {
  title: string;
  body: string;
  system: SeededSystem;
  category: SupportCategory | undefined;
  priorityId: string;
  statusId: string;
  approvalStateId: string;
  rejectReason?: string;
  answer?: string;
  at: Date;
  by: Account;
};

/**
 * The first three subjects line up with the first three systems: printing with sales, stock with
 * the warehouse, cheques with accounting.
 */
const SUBJECTS = [
  ['چاپ فاکتور جمع کل را نشان نمی‌دهد', 'هنگام چاپ فاکتور ردیف جمع کل خالی است.\n\nروی دو چاپگر امتحان شد.'],
  ['موجودی کالا با شمارش انبار نمی‌خواند', 'برای شش کالا موجودی سامانه بیشتر از شمارش است.'],
  ['چک دریافتی در فهرست چک‌ها دیده نمی‌شود', 'چک دیروز ثبت شد ولی در جستجو پیدا نمی‌شود.'],
  ['افزودن کاربر تازه برای بخش فروش', 'لطفاً راهنمایی کنید کاربر تازه چگونه تعریف می‌شود.'],
  ['کندی باز شدن فهرست محصولات', 'فهرست محصولات بعد از ظهرها دیر باز می‌شود.'],
] as const;

/**
 * Read from the newest ticket backwards: index 44 takes entry 0 and waits for approval, 43 takes
 * entry 1 and waits for the customer, 42 takes entry 2 and is resolved. A new entry at the front
 * therefore shifts the state of the latest tickets.
 */
const WAYS: readonly Pick<SeededTicket, 'statusId' | 'approvalStateId' | 'rejectReason' | 'answer'>[] = [
  { statusId: status.new, approvalStateId: approval.pendingApproval },
  {
    statusId: status.waitingForCustomer,
    approvalStateId: approval.approved,
    answer: 'لطفاً شمارهٔ یکی از این موارد را بفرستید تا بررسی کنیم.',
  },
  {
    statusId: status.resolved,
    approvalStateId: approval.approved,
    answer: 'این مورد برطرف شد؛ لطفاً دوباره امتحان کنید.',
  },
  { statusId: status.inReview, approvalStateId: approval.approved },
  { statusId: status.closed, approvalStateId: approval.approved, answer: 'خوشحالیم که حل شد.' },
  {
    statusId: status.new,
    approvalStateId: approval.rejected,
    rejectReason: 'این مورد را همکاران حسابداری در شرکت پاسخ می‌دهند.',
  },
  { statusId: status.inProgress, approvalStateId: approval.approved },
];

const PRIORITIES = [normal, high, low] as const;
/**
 * With the draft this makes 46 tickets, a total that the tests expect.
 */
const COUNT = 45;

/** The tickets of a business when the service starts, the oldest first. The last is a draft. */
export function seedTickets(people: readonly Account[], now = new Date()): SeededTicket[] {
  // The first person counts as the manager and writes the draft. Without people there is nobody to
  // write tickets, so the list is empty.
  const [manager] = people;
  if (!manager) return [];
  // Tickets lie three days apart: index 0 is (0 - 45) * 3 = -135 days from now and index 44 is -3.
  // The draft follows at -1, which keeps the list in order of date.
  const tickets = Array.from({ length: COUNT }, (_, index): SeededTicket => {
    const [title, body] = at(SUBJECTS, index);
    const system = at(SYSTEMS, index);
    return {
      title,
      body,
      system,
      category: system.categories[0],
      priorityId: at(PRIORITIES, index),
      ...at(WAYS, COUNT - 1 - index),
      at: addDays(now, (index - COUNT) * 3),
      by: at(people, index),
    };
  });
  // The assertion tells the compiler that a first system exists, which the literal above
  // guarantees.
  const [sales] = SYSTEMS as [SeededSystem];
  return [
    ...tickets,
    {
      title: 'پیشنهاد گزارش فروش هفتگی',
      body: 'گزارشی می‌خواهیم که فروش هر هفته را کنار هفتهٔ پیش نشان دهد.',
      system: sales,
      category: undefined,
      priorityId: low,
      statusId: status.new,
      approvalStateId: approval.draft,
      at: addDays(now, -1),
      by: manager,
    },
  ];
}

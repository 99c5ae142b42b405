/** The reminders of what customers have to pay; a run sends those that are still missing. */
import { randomUUID } from 'node:crypto';
import { toLatinDigits } from '../../src/core/text/digits';
import { formatJalaliDate, formatTime, parseServerDate, toServerDate } from '../../src/design/format/dates';
import { addDays } from '../../src/design/format/jalali';
import type { ReminderFilters, ReminderRunResult } from '../../src/features/accounting/reminders/records';
import { DUE_REMINDERS_MENU_PATH, REMINDER_SEVERITY } from '../../src/features/accounting/reminders/rules';
import {
  type DemoReminder,
  reminderListReply,
  reminderOf,
  smsSettingReply,
} from '../../src/fixtures/cheques';
import { businessOf, menuGuard } from '../access';
import type { Business } from '../accounts';
import { createBooks } from '../books';
import type { Area, ServiceContext } from '../context';
import { perBusiness } from '../perBusiness';
import { ok, refusal } from '../replies';
import { claimsOf } from '../reports/receivables';
import { readBody } from '../requests';

/**
 * Limits which debts are looked at and is also the day from which stepOf counts an upcoming one,
 * so both uses must share this number.
 */
const REMINDED_AHEAD = 7;
/**
 * The number of days late at which a debt changes from overdue to severe.
 */
const SEVERE_AFTER = 30;
const LISTED_DAYS = 30;
const RUNS_AT = 8;
/** Every so many debts one has not been reminded of when the service starts. */
const MISSED = 4;

/** Something due, with the step that it has reached and how many days ago that was. */
type Due = {
  sourceId: string;
  detailId: string;
  kind: number;
  amount: number;
  dueIn: number;
  severity: number;
  since: number;
};

/**
 * Finds the step and how long ago it was reached. Due in 5 days is upcoming since 2 days; 1 day
 * late is overdue since 0; 29 days late is overdue since 28; 30 days late is severe since 0.
 */
function stepOf(dueIn: number) {
  const { upcoming, dueToday, overdue, severe } = REMINDER_SEVERITY;
  if (dueIn > 0) return { severity: upcoming, since: REMINDED_AHEAD - dueIn };
  if (dueIn === 0) return { severity: dueToday, since: 0 };
  const late = -dueIn;
  return late < SEVERE_AFTER
    ? { severity: overdue, since: late - 1 }
    : { severity: severe, since: late - SEVERE_AFTER };
}

function createReminders({ use, state }: ServiceContext) {
  const { orders } = use(createBooks);

  // Debts due in more than 7 days are dropped at the end. They must not get further, as their
  // since is negative: due in 10 days gives -3, which would date a reminder in the future.
  const dueOf = (business: Business): Due[] =>
    orders
      .customersOf(business)
      .flatMap((customer) =>
        claimsOf(orders, customer).map(({ id, kind, amount, dueIn }) => ({
          sourceId: id,
          detailId: customer.shopNetworkId,
          kind: kind === 1 ? 2 : 1,
          amount,
          dueIn,
          ...stepOf(dueIn),
        })),
      )
      .filter(({ dueIn }) => dueIn <= REMINDED_AHEAD);

  // Counts accounts, not links: someone with several businesses counts once for this shop.
  const usersOf = ({ shopId }: Business) =>
    state.accounts.filter(({ businesses }) => businesses.some((own) => own.shopId === shopId)).length;

  // Takes since out of the record so that it does not end up in the reminder. The due date is
  // counted from today, not from sentAt, because dueIn is relative to today.
  function remind(business: Business, { since: _, dueIn, ...due }: Due, sentAt: Date): DemoReminder {
    const dueDate = addDays(new Date(), dueIn);
    // Latin digits keep sentAt sortable and comparable as text, which the list route relies on.
    const time = toLatinDigits(formatTime(sentAt));
    return reminderOf(0, {
      ...due,
      reminderId: randomUUID(),
      dueDate: `${toServerDate(dueDate)}T00:00:00`,
      dueDateStr: toLatinDigits(formatJalaliDate(dueDate)),
      sentAt: `${toServerDate(sentAt)}T${time}:00`,
      sentAtStr: `${toLatinDigits(formatJalaliDate(sentAt))} ${time}`,
      notifiedUsers: usersOf(business),
      smsSent: 0,
    });
  }

  // The reminders that were already sent when the service starts, each dated to the day its step
  // was reached. run adds to this very array, so perBusiness has to return the same one for a
  // business each time.
  const sentBy = perBusiness((business): DemoReminder[] =>
    dueOf(business).flatMap((due, index) => {
      // Leaves out the places 0, 4, 8 and so on, which gives the first run something to send.
      if (index % MISSED === 0) return [];
      const at = addDays(new Date(), -due.since);
      at.setHours(RUNS_AT, 0);
      return remind(business, due, at);
    }),
  );

  return {
    sentBy,
    run(business: Business, isDryRun: boolean): ReminderRunResult {
      const sent = sentBy(business);
      const due = dueOf(business);
      // A reminder counts per debt and step, so a debt is reminded of again when it becomes more
      // severe, but not twice at the same step.
      const missing = due.filter(
        ({ sourceId, severity }) =>
          !sent.some((one) => one.sourceId === sourceId && one.severity === severity),
      );
      // A dry run returns the same numbers and leaves the list unchanged. A second real run finds
      // nothing missing until a debt reaches a new step.
      if (!isDryRun) sent.push(...missing.map((one) => remind(business, one, new Date())));
      // With 10 due, 3 of them missing and 2 users, this reports 3 created, 7 already sent and 6
      // messages.
      return {
        ownersScanned: 1,
        remindersCreated: missing.length,
        alreadySent: due.length - missing.length,
        messagesCreated: missing.length * usersOf(business),
        smsSent: 0,
      };
    },
  };
}

export const remindersArea: Area = ({ area, use }) => {
  const reminders = use(createReminders);
  const fin = area('fin');
  const guard = menuGuard(DUE_REMINDERS_MENU_PATH);

  fin.post('receivable/reminder/list', guard, async (c) => {
    const { fromDate, severity } = await readBody<ReminderFilters>(c);
    // Without a readable date the list goes back 30 days.
    const from = parseServerDate(fromDate) ?? addDays(new Date(), -LISTED_DAYS);
    // The filter makes a new array, so sorting the newest first does not reorder the kept one.
    // Rows are numbered after sorting.
    const listed = reminders
      .sentBy(businessOf(c))
      .filter(({ sentAt }) => sentAt.slice(0, 10) >= toServerDate(from))
      .sort((a, b) => b.sentAt.localeCompare(a.sentAt))
      .map((reminder, index) => ({ ...reminder, rowNumber: index + 1 }));
    return ok(reminderListReply(listed, severity, toLatinDigits(formatJalaliDate(from))));
  });
  fin.post('receivable/reminder/run', guard, async (c) => {
    const { dryRun } = await readBody(c);
    // Anything but a real boolean is refused, because a missing dryRun would otherwise count as
    // false and send the reminders.
    if (typeof dryRun !== 'boolean') throw refusal(400);
    return ok(reminders.run(businessOf(c), dryRun));
  });
  area('buz').post('ownerSystemSetting/list', () => ok(smsSettingReply()));
};

/*
 * Holds the pure rules of the reminder list: the severities with their labels and tones, the
 * conversion between filter controls and request filters, the search, and the Persian texts for
 * runs and empty lists. Nothing here keeps state or sends requests. Filters use null for "not
 * set", while the severity control uses 0, so the two converters must stay each other's inverse.
 */
import { toLatinDigits, toPersianDigits } from '@/core/text/digits';
import { toServerDayStart } from '@/design/format/dates';
import { formatMoney } from '@/design/format/money';
import type { Tone } from '@/design/theme';
import { MENU_PATHS } from '@/frame/navigation/menuPaths';
import type { DueReminder, ReminderFilters, ReminderRunResult } from './records';

export const DUE_REMINDERS_MENU_PATH: string = MENU_PATHS.dueReminders;
/** The business's setting that sends reminders as text messages too. */
export const RECEIVABLE_SMS_REMINDER_SETTING_ID = 'd3e58f07-42b1-4c96-8e3a-7f0c95b1d264';
export const SMS_DISABLED_TEXT = 'ارسال پیامک خاموش است؛ فقط پیام داخل سامانه فرستاده می‌شود.';

export const REMINDER_SEVERITY = { upcoming: 1, dueToday: 2, overdue: 3, severe: 4 } as const;

export const SEVERITY_LABELS: Readonly<Record<number, string>> = {
  [REMINDER_SEVERITY.upcoming]: 'سررسید نزدیک',
  [REMINDER_SEVERITY.dueToday]: 'سررسید امروز',
  [REMINDER_SEVERITY.overdue]: 'سررسید گذشته',
  [REMINDER_SEVERITY.severe]: 'معوق سنگین',
};

/**
 * Stands for null in the severity control. It must not become a key of `SEVERITY_LABELS`, or
 * `severityParamOf` would send it as a real severity.
 */
const ALL_SEVERITIES = 0;

export const SEVERITY_OPTIONS = [
  { value: ALL_SEVERITIES, label: 'همه' },
  ...Object.values(REMINDER_SEVERITY).map((value) => ({ value, label: SEVERITY_LABELS[value] ?? '' })),
];

export const EMPTY_REMINDER_FILTERS: ReminderFilters = { fromDate: null, severity: null };

/**
 * A null day passes through as null, which leaves the period to the service.
 */
export const fromDateParamOf = (day: Date | null) => day && toServerDayStart(day);
/**
 * Any value without a label turns into null: 4 stays 4, while 0 gives null.
 */
export const severityParamOf = (value: number) => (value in SEVERITY_LABELS ? value : null);
export const severityOptionOf = ({ severity }: ReminderFilters) => severity ?? ALL_SEVERITIES;

export const reminderFilterCount = ({ fromDate, severity }: ReminderFilters) =>
  Number(fromDate !== null) + Number(severity !== null);

/** A strong severity is drawn filled. */
export function severityToneOf(severity: number | null | undefined): { tone: Tone; strong: boolean } {
  switch (severity) {
    case REMINDER_SEVERITY.dueToday:
      return { tone: 'warning', strong: false };
    case REMINDER_SEVERITY.overdue:
      return { tone: 'danger', strong: false };
    case REMINDER_SEVERITY.severe:
      return { tone: 'danger', strong: true };
    // Upcoming reminders land here, together with a missing or unknown severity.
    default:
      return { tone: 'info', strong: false };
  }
}

/** The reminders that hold the text as it was typed, in whichever digits. */
export function filterReminders(rows: readonly DueReminder[], search: string): readonly DueReminder[] {
  const text = search.trim();
  // A blank search returns the same array, not a copy.
  if (!text) return rows;
  // The stored texts may hold either kind of digits, so the search is tried as typed, all Latin
  // and all Persian.
  const needles = [text, toLatinDigits(text), toPersianDigits(text)];
  // The raw amount is searched beside its formatted text, so 64000000 is found without separators.
  // Nulls are skipped first; otherwise the word "null" would match them.
  return rows.filter(({ kindDesc, severityDesc, dueDateStr, sentAtStr, amountStr, amount }) =>
    [kindDesc, severityDesc, dueDateStr, sentAtStr, amountStr, amount].some(
      (value) => value != null && needles.some((needle) => String(value).includes(needle)),
    ),
  );
}

export function reminderEmptyText(loaded: number, filters: ReminderFilters): string {
  // `loaded` counts the rows before the search, so anything above 0 means the search hid them.
  // This has to be asked before the filters are blamed.
  if (loaded > 0) return 'یادآوری با این جست‌وجو پیدا نشد.';
  return reminderFilterCount(filters)
    ? 'در این بازه و شدت یادآوری فرستاده نشده است.'
    : 'در ۳۰ روز اخیر یادآوری فرستاده نشده است.';
}

export type RunResultMessage = {
  outcome: 'empty' | 'alreadySent' | 'created';
  tone: Tone;
  text: string;
};

export function runResultMessageOf(
  { remindersCreated, alreadySent, messagesCreated }: ReminderRunResult,
  isDryRun: boolean,
): RunResultMessage {
  const prefix = isDryRun ? 'پیش‌نمایش: ' : '';
  // New reminders take precedence: with 2 created and 4 already sent, only the 2 are reported. The
  // "already sent" text says "all", so it may be used only when nothing was created.
  if (remindersCreated > 0) {
    const [registered, built] = isDryRun ? ['ثبت خواهد شد', 'ساخته خواهد شد'] : ['ثبت شد', 'ساخته شد'];
    const text = `${formatMoney(remindersCreated)} یادآور تازه ${registered} و ${formatMoney(messagesCreated)} پیام برای کاربران ${built}.`;
    return { outcome: 'created', tone: 'success', text: prefix + text };
  }
  if (alreadySent > 0) {
    const text = `همه ${formatMoney(alreadySent)} قلم سررسیددار از قبل اعلام شده‌اند؛ یادآور تکراری فرستاده نمی‌شود.`;
    return { outcome: 'alreadySent', tone: 'info', text: prefix + text };
  }
  return { outcome: 'empty', tone: 'info', text: `${prefix}هیچ قلمی در پنجره یادآوری نیست.` };
}

/**
 * When text messages are off, the count is not shown, whatever it is; when on, a missing count
 * reads as zero.
 */
export const smsTextOf = ({ smsSent }: DueReminder, isSmsEnabled: boolean) =>
  isSmsEnabled ? `${toPersianDigits(smsSent ?? 0)} پیامک` : 'پیامک غیرفعال';

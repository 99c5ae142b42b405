/*
 * Turns discrepancy records into the labels, tones and messages that people read, and decides when
 * a line or a whole discrepancy may be closed. Decisions made on the screen are laid over the
 * server's rows by `withActioned`; the resulting lines feed `pendingCount`, and through it
 * `canFinalize` and `finalizeAllowed`. In the other direction, `outcomeIn` reads a status text
 * back into the wording that `DECIDED_AS` gives to a decision, so that the two can be compared as
 * plain strings. Ids of kinds and reasons are matched with `isKind`, not with `===`. Nothing here
 * keeps state.
 */
import { toPersianDigits } from '@/core/text/digits';
import { normalizeSearchText } from '@/core/text/searchText';
import { formatJalaliDateTime } from '@/design/format/dates';
import { formatCode } from '@/design/format/money';
import type { Tone } from '@/design/theme';
import { isKind } from '../requisitions/rules';
import { quantityText } from '../stock/quantityText';
import type {
  ActionedLine,
  DecisionKind,
  Discrepancy,
  DiscrepancyDecision,
  DiscrepancyLine,
  ReasonBody,
} from './records';

/** The state that whoever decides has seen. */
export const PENDING_DISCREPANCY_STATE = 'a6b7c8d9-e0f1-2345-abcd-f6a7b8c9d0e1';

export const DESCRIPTION_MAX_LENGTH = 500;

/** Needs a description. */
export const OTHER_REASON = 'e5f6a7b8-c9d0-1234-ef56-a7b8c9d0e1f2';

/**
 * The last entry shares its id with `OTHER_REASON`, so the option that is offered and the check
 * that demands a description can't drift apart.
 */
export const REASON_OPTIONS = [
  { value: 'a1b2c3d4-e5f6-7890-ab12-c3d4e5f6a7b8', label: 'مغایرت تعدادی' },
  { value: 'b2c3d4e5-f6a7-8901-bc23-d4e5f6a7b8c9', label: 'مغایرت کیفی' },
  { value: 'c3d4e5f6-a7b8-9012-cd34-e5f6a7b8c9d0', label: 'آسیب در حمل‌ونقل' },
  { value: 'd4e5f6a7-b8c9-0123-de45-f6a7b8c9d0e1', label: 'اشتباه در کالا' },
  { value: OTHER_REASON, label: 'سایر' },
] as const;

// Texts

const MAX_DECIMALS = 3;
const UNNAMED = 'مغایرت';

/**
 * Only a positive number gets a sign added, since a negative one brings its own: with `signed`, 3
 * becomes "+۳" and -2 stays "-۲". A missing quantity counts as 0 in that check and goes unsigned.
 */
export function formatQty(qty: number | null | undefined, signed = false): string {
  const text = quantityText(qty, MAX_DECIMALS);
  return signed && (qty ?? 0) > 0 ? `+${text}` : text;
}

/**
 * Zero and a missing difference are both neutral; -2 is a danger and 2 a success.
 */
export const differenceTone = (difference: number | null | undefined): Tone =>
  !difference ? 'neutral' : difference < 0 ? 'danger' : 'success';

/**
 * Takes sources in order of preference: the first with a non-empty kind name wins, and absent
 * sources are skipped.
 */
export const discrepancyLabel = (
  ...known: readonly (Pick<Discrepancy, 'discrepancyKindDesc'> | null | undefined)[]
): string => known.find((one) => one?.discrepancyKindDesc)?.discrepancyKindDesc ?? UNNAMED;

export const detailLabel = ({ partNumber, baseItemName }: DiscrepancyLine): string =>
  partNumber || baseItemName || 'این ردیف';

/**
 * Null means there is no moment at all, which lets callers leave out the words around it. A moment
 * without a time gives the date alone.
 */
export function momentText(moment: string | null | undefined): string | null {
  if (!moment) return null;
  const { date, time } = formatJalaliDateTime(moment);
  return time ? `${date}، ${time}` : date;
}

/**
 * Returning an empty array to `flatMap` drops records without a kind name, and the set keeps the
 * first of equal ones: A, none, B, A gives A, B.
 */
export const kindsOf = (discrepancies: readonly Discrepancy[]): string[] => [
  ...new Set(discrepancies.flatMap(({ discrepancyKindDesc }) => discrepancyKindDesc || [])),
];

// Decisions

const NO_WAY_BACK = 'این عملیات قابل بازگشت نیست.';

/** What the approval of a whole discrepancy brings about, by its kind. */
const EFFECTS: readonly { kindId: string; text: string }[] = [
  {
    kindId: 'a1b2c3d4-e5f6-7890-abcd-112233445566',
    text: 'پس از تایید، سند اصلاحی میان حساب تامین‌کننده و «سفارشات در راه» صادر می‌شود.',
  },
  {
    kindId: 'c7d8e9f0-a1b2-3456-789a-bcdef0123456',
    text: 'پس از تایید، سند اصلاحی حساب تامین‌کننده صادر می‌شود.',
  },
  {
    kindId: 'd8e9f0a1-b2c3-4567-89ab-cdef01234567',
    text: 'پس از تایید، سند اصلاحی حساب مشتری صادر می‌شود.',
  },
  {
    kindId: 'b1c2d3e4-f5a6-7890-bcde-a1b2c3d4e5f6',
    text: 'پس از تایید، مقدار تخصیص به مقدار ارسال‌شده اصلاح و طلب از مشتری به همان اندازه کم می‌شود.',
  },
  {
    kindId: 'b2c3d4e5-f6a7-8901-bcde-223344556677',
    text: 'پس از تایید، اختلاف پذیرفته می‌شود. سند مالی صادر نمی‌شود.',
  },
];
const OTHER_EFFECT = 'پس از تایید، اصلاحات لازم ثبت می‌شود.';

/**
 * A kind that is missing or not listed falls back to the general sentence, so the approval message
 * is never left with a gap.
 */
const approveMasterEffect = (kindId: string | null | undefined) =>
  EFFECTS.find((effect) => isKind(kindId, effect.kindId))?.text ?? OTHER_EFFECT;

type DecisionTexts = {
  title: string;
  confirm: string;
  message: (decision: Pick<DiscrepancyDecision, 'label' | 'discrepancyKind' | 'insertDate'>) => string;
  warning?: string;
  done: string;
};

/** Its kind alone doesn't tell it from the others that wait. */
const wholeNameOf = ({ label, insertDate }: Pick<DiscrepancyDecision, 'label' | 'insertDate'>) => {
  // Without a date the whole clause goes, and the sentence around it still reads well.
  const moment = momentText(insertDate);
  return `مغایرت «${label}»${moment ? ` ثبت‌شده در ${moment}` : ''}`;
};

const REJECTION_WARNING = 'این تصمیم قابل بازگشت نیست.';

/**
 * The `Record` makes the compiler ask for texts as soon as a new `DecisionKind` is added. Messages
 * about a line need only its label; those about the whole also use its date, and the approval its
 * kind.
 */
export const DECISION_TEXTS: Readonly<Record<DecisionKind, DecisionTexts>> = {
  approveDetail: {
    title: 'تایید ردیف مغایرت',
    confirm: 'تایید ردیف',
    message: ({ label }) =>
      `مغایرت ردیف «${label}» تایید می‌شود. پس از تایید، این ردیف قابل ویرایش نخواهد بود.`,
    done: 'ردیف مغایرت تایید شد.',
  },
  rejectDetail: {
    title: 'رد ردیف مغایرت',
    confirm: 'رد ردیف',
    message: ({ label }) => `مغایرت ردیف «${label}» رد می‌شود. این ردیف در سند حسابداری لحاظ نخواهد شد.`,
    warning: REJECTION_WARNING,
    done: 'ردیف مغایرت رد شد.',
  },
  approveMaster: {
    title: 'تایید نهایی مغایرت',
    confirm: 'تایید نهایی',
    message: (decision) =>
      `${wholeNameOf(decision)} به‌طور نهایی تایید می‌شود. ${approveMasterEffect(decision.discrepancyKind)} ${NO_WAY_BACK}`,
    done: 'مغایرت به‌طور نهایی تایید شد.',
  },
  rejectMaster: {
    title: 'رد نهایی مغایرت',
    confirm: 'رد نهایی',
    message: (decision) =>
      `${wholeNameOf(decision)} به‌طور نهایی رد می‌شود. هیچ تغییری در کاردکس یا حسابداری ایجاد نخواهد شد. ${NO_WAY_BACK}`,
    warning: REJECTION_WARNING,
    done: 'مغایرت به‌طور نهایی رد شد.',
  },
};

const APPROVED = 'تایید شده';
const REJECTED = 'رد شده';
/** Decided, without a word of how. */
export const RESOLVED = 'حل شده';

/**
 * These must stay the very strings that `outcomeIn` returns, because `isDone` of the decide step
 * compares them with `===`. That is why both draw on the same constants.
 */
export const DECIDED_AS: Readonly<Record<DecisionKind, string>> = {
  approveDetail: APPROVED,
  approveMaster: APPROVED,
  rejectDetail: REJECTED,
  rejectMaster: REJECTED,
};

/**
 * Each pattern is tied to the start of the text, so approval mentioned later in a status doesn't
 * count. Both spellings of the first word are accepted, and other words may stand before the
 * closing one, as in "تأیید نهایی شده".
 */
const OUTCOMES = [
  [/^ت[اأ][یئ]ید.*شده/, APPROVED],
  [/^رد\s.*شده/, REJECTED],
  [/^حل\s.*شده/, RESOLVED],
] as const;

/** The decision that a status tells of; "waits for approval" tells of none. */
export function outcomeIn(status: string | null | undefined): string | null {
  const text = normalizeSearchText(status ?? '');
  // Has to come before the patterns: the negated word contains the positive one, so "تایید نشده"
  // would otherwise pass for an approval.
  if (text.includes('نشده')) return null;
  return OUTCOMES.find(([words]) => words.test(text))?.[1] ?? null;
}

/** `decided`: the lines that were decided on this screen, which the server may not have told yet. */
export const withActioned = (
  rows: readonly DiscrepancyLine[],
  decided: ReadonlyMap<string, DecisionKind> = new Map(),
): ActionedLine[] =>
  rows.map((line) => {
    // What the server says of a line wins. A decision from this screen only fills in while the
    // server still shows the line as open.
    const decision = line.isDecided ? undefined : decided.get(line.discrepancyDetailId);
    return decision
      ? { ...line, isActioned: true, detailStatusDesc: DECIDED_AS[decision] }
      : { ...line, isActioned: !!line.isDecided };
  });

export const pendingCount = (lines: readonly ActionedLine[]): number =>
  lines.filter(({ isActioned }) => !isActioned).length;

/** A discrepancy is decided as a whole once all of its lines are. */
export function canFinalize(
  { detailCount, pendingDetailCount }: Pick<Discrepancy, 'detailCount' | 'pendingDetailCount'>,
  lines?: readonly ActionedLine[],
): boolean {
  const count = detailCount ?? 0;
  // A discrepancy with no lines, or with an unknown number of them, can't be finalized, even if
  // its pending count is 0.
  if (count <= 0) return false;
  // A pending count of 0 is enough by itself. Otherwise the lines must prove it, and only a full
  // set can: with a count of 3, two decided lines give false, while with a count of 2 they give
  // true although the server still reports 2 pending.
  return pendingDetailCount === 0 || (!!lines && lines.length >= count && !pendingCount(lines));
}

/** `summary`: as it stands in the list, if it does. */
export const finalizeAllowed = (summary: Discrepancy | undefined, lines: readonly ActionedLine[]): boolean =>
  summary ? canFinalize(summary, lines) : lines.length > 0 && !pendingCount(lines);

// The reason of a line

export type ReasonErrors = { reason?: string; description?: string };

/**
 * Reports one problem at a time: until a reason is chosen, nothing is said about the description.
 * An empty object means that the input is valid.
 */
export function reasonErrors(reason: string, text: string): ReasonErrors {
  if (!reason) return { reason: 'دلیل مغایرت را انتخاب کنید.' };
  return isKind(reason, OTHER_REASON) && !text.trim()
    ? { description: 'برای دلیل «سایر» توضیحات الزامی است.' }
    : {};
}

/**
 * A description of blanks alone is sent as null, and any other is trimmed.
 */
export const reasonBody = (reason: string, text: string): ReasonBody => ({
  reason,
  description: text.trim() || null,
});

/**
 * Runs the stored values through the same trimming as the typed ones, so a blank description comes
 * out as null on either side.
 */
export const reasonOf = ({ reason, reasonDescription }: DiscrepancyLine): ReasonBody =>
  reasonBody(reason ?? '', reasonDescription ?? '');

/** One that the app doesn't know has the name that came with it. */
export const reasonTextOf = ({ reason, reasonDesc }: DiscrepancyLine): string =>
  REASON_OPTIONS.find(({ value }) => isKind(reason, value))?.label ?? reasonDesc ?? '';

/**
 * Missing parts are dropped before joining, which leaves no stray separator; a line with neither
 * part gives an empty title.
 */
export const lineTitle = ({ partNumber, baseItemName }: DiscrepancyLine): string =>
  [partNumber && formatCode(partNumber), baseItemName && toPersianDigits(baseItemName)]
    .filter(Boolean)
    .join(' · ');

/*
 * Holds the rules by which commission lines are sorted into sections, titled and put into
 * sentences. The kind of a line decides its section and whether the pool sentences apply to it.
 * The sentence functions return undefined when none of their figures are known, and put the
 * placeholder in for a single missing one.
 */
import { ApiError } from '@/core/http/envelope';
import { toPersianDigits } from '@/core/text/digits';
import { normalizeSearchText } from '@/core/text/searchText';
import { formatMoney, MISSING } from '@/design/format/money';
import { withoutDiacritics } from '@/design/format/texts';
import { type ColumnMeta, flattenMeta } from '@/frame/tables/columns';
import { formatDecimal } from './metrics';
import { type CommissionLine, type CommissionOverview, type CommissionStep, LINE_KIND } from './records';

const NOT_FOUND = 404;
const NO_SALESPERSON = 'فروشنده فعال';
/** The amount has its own place on a pool card. */
const AMOUNT_FIELDS: readonly string[] = ['commission', 'commissionstr'];

/**
 * A line without a kind counts as the salesperson's own; an unknown number is passed on and
 * matches none of the kinds.
 */
const kindOf = ({ kind }: Pick<CommissionLine, 'kind'>) => kind ?? LINE_KIND.salesperson;
const isPoolLine = (line: CommissionLine) => kindOf(line) === LINE_KIND.pool;
export const isSupervisorLine = (line: CommissionLine) => kindOf(line) === LINE_KIND.supervisor;
export const isPurchasePlanLine = (line: CommissionLine) =>
  kindOf(line) === LINE_KIND.salesperson || isSupervisorLine(line);

/** Live pool lines stand in no section: their forecast is asked for on its own. */
export function commissionSections(overview: CommissionOverview | undefined) {
  // Only live lines are filtered by kind. Before the overview has loaded, both lists are empty and
  // so are the four sections.
  const live = (overview?.live?.lines ?? []).filter(isPurchasePlanLine);
  const locked = overview?.locked ?? [];
  return {
    sales: live.filter((line) => !isSupervisorLine(line)),
    locked: locked.filter((line) => !isSupervisorLine(line)),
    supervisorLive: live.filter(isSupervisorLine),
    supervisorLocked: locked.filter(isSupervisorLine),
  };
}

/**
 * A plan can be listed for the salesperson and for the supervisor, so the kind is part of the key:
 * plan `p7` gives `p7-1` and `p7-2`. The index steps in only when there is no plan id either.
 */
export const lineKeyOf = (line: CommissionLine, index: number) =>
  line.commissionResultId ?? `${line.customerPurchasePlanId ?? index}-${kindOf(line)}`;

/** A period whose ends the server knows only in part, or not at all. */
export const periodText = (from: string | null | undefined, to: string | null | undefined): string =>
  from || to ? `${from || MISSING} تا ${to || MISSING}` : MISSING;

export const lineTitle = ({ customerName, planName }: CommissionLine): string =>
  `${customerName || MISSING} · ${planName || MISSING}`;

/**
 * A locked line shows what is paid out, a live one the calculated commission. The caller says
 * which it is; the line itself isn't inspected.
 */
export const lineAmount = (line: CommissionLine, locked: boolean) =>
  locked ? line.payable : line.commission;

export function nextTierText({ nextTierAchievementStr, amountToNextTierStr }: CommissionLine) {
  if (!nextTierAchievementStr && !amountToNextTierStr) return undefined;
  return `${amountToNextTierStr || MISSING} ریال فروش دیگر به این مشتری تا رسیدن به پله ${nextTierAchievementStr || MISSING}`;
}

/** `own` speaks to the reader; otherwise the text tells of a member of the pool. */
export function poolShareText(line: CommissionLine, own = false) {
  // Compared with null and not by truthiness, so a share of 0 still gives a sentence. The share
  // already holds hundredths: 60 is written as ۶۰٪ without multiplying.
  const { SharePercent, PoolAmount } = line.variables;
  if (!isPoolLine(line) || (SharePercent == null && PoolAmount == null)) return undefined;
  const who = own ? 'سهم شما' : 'سهم';
  return `${who} ${formatDecimal(SharePercent)}٪ از استخر ${formatMoney(PoolAmount)} ریال`;
}

/**
 * `own` defaults to true here but to false in `poolShareText`, so pass it to both when the two
 * texts stand together.
 */
export function memberSalesText(line: CommissionLine, own = true) {
  const { MemberNetSales, MemberCollected } = line.variables;
  if (!isPoolLine(line) || (MemberNetSales == null && MemberCollected == null)) return undefined;
  const who = own ? 'شما' : 'عضو';
  return `فروش ${who} ${formatMoney(MemberNetSales)} · وصول ${who} ${formatMoney(MemberCollected)} ریال`;
}

export const stepExpression = ({ expression, expressionFa }: CommissionStep) => expressionFa || expression;

export function pooledPairs(line: CommissionLine, meta: readonly ColumnMeta[]) {
  // The columns are named by the reply's metadata and may point to fields that the type doesn't
  // declare, so the line is read as a plain record.
  const values = line as Readonly<Record<string, unknown>>;
  const textOf = (value: unknown) => {
    // Numbers get separators and at most two decimals, so 4800000 reads ۴٬۸۰۰٬۰۰۰; other values
    // such as dates only have their digits changed.
    if (typeof value === 'number') return formatDecimal(value);
    return value == null || value === '' ? MISSING : toPersianDigits(String(value));
  };
  // The fields are lowercased before the comparison, so `CommissionStr` is left out as well; the
  // order of the columns is kept.
  return flattenMeta(meta)
    .filter(({ field }) => !AMOUNT_FIELDS.includes(field.toLowerCase()))
    .map(({ field, header }) => ({ field, label: header, value: textOf(values[field]) }));
}

/** The service of this server knows no commission yet. */
export const isNotDeployed = (error: unknown) => error instanceof ApiError && error.status === NOT_FOUND;

/**
 * The error is known only by its wording, so the message is stripped of diacritics and normalized
 * before the phrase is looked for. `NO_SALESPERSON` has to be in that normalized form itself.
 */
export const isNotSalesperson = (error: unknown) =>
  error instanceof ApiError && normalizeSearchText(withoutDiacritics(error.message)).includes(NO_SALESPERSON);

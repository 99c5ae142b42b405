import { toLatinDigits, toPersianDigits } from '@/core/text/digits';

/** How amounts of kind "display" are shown in the whole app. */
export type AmountDisplayMode = 'compact' | 'exact';
/** "review" is always the full amount, whatever the mode. */
export type AmountKind = 'display' | 'review';

export type RialAmount = number | bigint | string | null | undefined;

export type RialFormatOptions = {
  mode?: 'auto' | 'full';
  maximumFractionDigits?: number;
  digits?: 'fa' | 'en';
};

export type RialFormat = {
  status: 'ok' | 'empty' | 'invalid';
  /** The number as shown, scaled or not. */
  value: string;
  /** The unit of a scaled number; empty when the number is not scaled. */
  unit: string;
  text: string;
  /** The exact amount with its unit, scaled or not. */
  fullText: string;
  /** The exact amount in Latin digits without separators. */
  raw: string;
  isApproximate: boolean;
  error?: string;
};

export type KpiFigure = { value: string; unit: string };
export type AmountView = { value: string; unit: string; full: string; compact: boolean };

export const MISSING = '—';

const THOUSANDS = '٬';
const DECIMAL = '٫';
const RIAL = 'ریال';
const APPROXIMATE = '≈ ';

const COMPACT_UNITS = [
  { size: 1e12, title: 'هزار میلیارد' },
  { size: 1e9, title: 'میلیارد' },
  { size: 1e6, title: 'میلیون' },
] as const;

const RIAL_UNITS = [
  { size: 1_000_000n, title: 'میلیون ریال' },
  { size: 1_000_000_000n, title: 'میلیارد ریال' },
  { size: 1_000_000_000_000n, title: 'هزار میلیارد ریال' },
] as const;
const SCALED_FROM = 100_000_000n;
// A table, as the browser build's transpiler turns `**` into Math.pow, which refuses big integers.
const POWERS_OF_TEN = [1n, 10n, 100n] as const;

const RIAL_ERRORS = {
  number: 'مبلغ باید عدد صحیح و در محدودهٔ امن باشد.',
  text: 'فقط عدد صحیح ریال پذیرفته می‌شود.',
  type: 'نوع مبلغ پشتیبانی نمی‌شود.',
} as const;

export function groupThousands(digits: string, separator: string): string {
  return digits.replace(/\B(?=(?:\d{3})+$)/g, separator);
}

function isAmount(n: number | null | undefined): n is number {
  return typeof n === 'number' && Number.isFinite(n);
}

export function formatMoney(n: number | null | undefined): string {
  if (!isAmount(n)) return MISSING;
  // Written through a big integer: a plain number from 10^21 up would be written with an exponent.
  const whole = BigInt(Math.round(n));
  const sign = whole < 0n ? '-' : '';
  return sign + toPersianDigits(groupThousands(String(whole < 0n ? -whole : whole), THOUSANDS));
}

export function formatMoneyCompact(n: number | null | undefined): string {
  if (!isAmount(n)) return MISSING;
  const magnitude = Math.abs(n);
  const unit = COMPACT_UNITS.find(({ size }) => magnitude >= size);
  if (!unit) return formatMoney(n);
  const figure = (magnitude / unit.size).toFixed(1).replace(/\.0$/, '').replace('.', DECIMAL);
  return `${n < 0 ? '-' : ''}${toPersianDigits(figure)} ${unit.title}`;
}

export function formatAmount(
  n: number | null | undefined,
  kind: AmountKind,
  mode: AmountDisplayMode,
): string {
  return kind === 'display' && mode === 'compact' ? formatMoneyCompact(n) : formatMoney(n);
}

/** Groups the text of an amount input while it is typed; its own result comes back unchanged. */
export function formatMoneyInput(text: string): string {
  const clean = toLatinDigits(text)
    .replace(/[٫/]/g, '.')
    .replace(/[^0-9.]/g, '');
  const point = clean.indexOf('.');
  const whole = groupThousands(point < 0 ? clean : clean.slice(0, point), THOUSANDS);
  return toPersianDigits(point < 0 ? whole : whole + DECIMAL + clean.slice(point + 1));
}

/**
 * Digits in groups of three, with any mark between the groups. After a first group of more than three digits, the
 * others must be "000": "1250.125" is a fraction.
 */
const GROUPED = /^(?!0+[.,٫/])(?:[0-9]{1,3}(?:[.,٫/][0-9]{3})+|[0-9]+(?:[.,٫/]000)+)$/;

type TypedAmount = {
  /** Keeps a minus. */
  signed?: boolean;
  /** For percentages and prices with a fraction: "٫", "/" and "." always begin one. */
  decimals?: boolean;
};

/**
 * Reads a typed amount, for every field that takes one. Gives the plain text of a number: Latin digits and, for a true
 * fraction, a point. People write whole Rial with any mark between the thousands: "25/000/000", "۲۵٫۰۰۰٫۰۰۰" and
 * "25.000.000,00" are the same amount. "1250.6" keeps its fraction. A text that is no number ("25/000/00") keeps its
 * marks, written as "/", so that the form refuses it. Not for stored numbers: their point always begins a fraction.
 */
export function readTypedAmount(
  text: string,
  { signed = false, decimals = false }: TypedAmount = {},
): string {
  const latin = toLatinDigits(text);
  const sign = signed && /^[^0-9]*[-−]|[-−][^0-9]*$/.test(latin) ? '-' : '';
  // The "٬" that the app itself writes is dropped: it stands in the wrong place as soon as another digit is typed.
  const marked = latin.replace(/،/g, ',').replace(/[^0-9.,٫/]/g, '');
  const typed = (decimals ? marked.replace(/,/g, '') : marked).replace(/[.,٫/]$/, '');
  const isGrouped = (part: string) => !decimals && GROUPED.test(part);
  if (isGrouped(typed)) return sign + digitsOnly(typed);

  const [, whole = typed, mark = '', fraction = ''] = /^(.*)([.,٫/])(.*)$/.exec(typed) ?? [];
  const isClear = /^[0-9]*$/.test(whole) || (isGrouped(whole) && !whole.includes(mark));
  if (!isClear) return sign + typed.replace(/[.,٫]/g, '/');
  const number = Number(fraction) ? `${digitsOnly(whole) || '0'}.${fraction}` : digitsOnly(whole);
  return number && sign + number;
}

/** The number that a plain text stands for; null for an empty text, and for one that is no number. */
export const amountOfText = (text: string): number | null =>
  text.trim() === '' || Number.isNaN(Number(text)) ? null : Number(text);

/** A typed number of pieces: 0 for an empty text, null for a fraction. (Without its point, 1.5 would become 15.) */
export function readTypedPieces(text: string): number | null {
  const pieces = Number(readTypedAmount(text));
  return Number.isInteger(pieces) ? pieces : null;
}

/** What is wrong with an amount that must be whole Rial; nothing with an absent one. */
export const wholeRialProblem = (text: string): string | undefined =>
  /^-?[0-9]*(?:\.0*)?$/.test(text) ? undefined : RIAL_ERRORS.text;

/** What is wrong with a number that may have a fraction: in "12.500٫5" it isn't clear where that begins. */
export const fractionProblem = (text: string): string | undefined =>
  text.trim() && amountOfText(readTypedAmount(text, { decimals: true })) === null
    ? 'این عدد خوانا نیست؛ آن را بدون جداکنندهٔ هزارگان بنویسید.'
    : undefined;

/** Codes and numbers that are shown without grouping. */
export function formatCode(value: string | number | null | undefined): string {
  return value == null || value === '' ? MISSING : toPersianDigits(value);
}

/** Puts the minus of an amount in front, wherever the text carries it. */
export function signedAmount(text: string | null | undefined): string {
  const trimmed = (text ?? '').trim();
  const bare = trimmed.replace(/^[-−]\s*/, '').replace(/[-−]$/, '');
  return bare === trimmed ? trimmed : `-${bare}`;
}

export function isNumberText(text: string | null | undefined): boolean {
  return /^[0-9۰-۹٠-٩][0-9۰-۹٠-٩,٬،.٫\s]*$/.test((text ?? '').trim());
}

export function digitsOnly(text: string): string {
  return toLatinDigits(text).replace(/[^0-9]/g, '');
}

/** For a number of so many digits. It is cut once it is cleaned: pasted ones come with blanks. */
export const digitsUpTo = (most: number, text: string): string => digitsOnly(text).slice(0, most);

type ReadAmount = { amount: bigint } | { status: 'empty' } | { status: 'invalid'; error: string };

function readRial(amount: RialAmount): ReadAmount {
  if (amount == null) return { status: 'empty' };
  if (typeof amount === 'bigint') return { amount };
  if (typeof amount === 'number') {
    return Number.isSafeInteger(amount)
      ? { amount: BigInt(amount) }
      : { status: 'invalid', error: RIAL_ERRORS.number };
  }
  if (typeof amount !== 'string') return { status: 'invalid', error: RIAL_ERRORS.type };
  const clean = toLatinDigits(amount).replace(/[,٬،\s\u200c\u200e\u200f]/g, '');
  if (!clean) return { status: 'empty' };
  return /^-?[0-9]+$/.test(clean)
    ? { amount: BigInt(clean) }
    : { status: 'invalid', error: RIAL_ERRORS.text };
}

/** Writes a whole amount of Rial exactly, or scaled to millions and up. Never loses a digit of the amount. */
export function formatRial(amount: RialAmount, options: RialFormatOptions = {}): RialFormat {
  const { mode = 'auto', maximumFractionDigits = 2, digits = 'fa' } = options;
  const precision = POWERS_OF_TEN[maximumFractionDigits];
  if (precision === undefined) {
    throw new RangeError('maximumFractionDigits must be an integer from 0 to 2.');
  }

  const read = readRial(amount);
  if (!('amount' in read)) {
    return {
      ...read,
      value: MISSING,
      unit: '',
      text: MISSING,
      fullText: MISSING,
      raw: '',
      isApproximate: false,
    };
  }

  const latin = digits === 'en';
  const sign = read.amount < 0n ? '-' : '';
  const magnitude = read.amount < 0n ? -read.amount : read.amount;
  const grouped = (whole: bigint) =>
    latin ? groupThousands(String(whole), ',') : toPersianDigits(groupThousands(String(whole), THOUSANDS));
  const full = sign + grouped(magnitude);
  const exact = { status: 'ok', fullText: `${full} ${RIAL}`, raw: sign + magnitude } as const;
  if (mode === 'full' || magnitude < SCALED_FROM) {
    return { ...exact, value: full, unit: '', text: exact.fullText, isApproximate: false };
  }

  const scaleTo = (size: bigint) => (2n * magnitude * precision + size) / (2n * size);
  // The smallest unit whose rounded figure stays below a thousand, so 999,995,000 is shown as one billion.
  const unit =
    RIAL_UNITS.find(({ size }) => scaleTo(size) < 1000n * precision) ?? RIAL_UNITS[RIAL_UNITS.length - 1]!;
  const scaled = scaleTo(unit.size);
  const isApproximate = scaled * unit.size !== magnitude * precision;
  const fraction = String(scaled % precision)
    .padStart(maximumFractionDigits, '0')
    .replace(/0+$/, '');
  const decimals = fraction && (latin ? `.${fraction}` : DECIMAL + toPersianDigits(fraction));
  const value = sign + grouped(scaled / precision) + decimals;
  return {
    ...exact,
    value,
    unit: unit.title,
    text: `${isApproximate ? APPROXIMATE : ''}${value} ${unit.title}`,
    isApproximate,
  };
}

const shownValue = ({ isApproximate, value }: RialFormat) => (isApproximate ? APPROXIMATE + value : value);

export function moneyKpi(amount: RialAmount): KpiFigure {
  // As a big integer: `formatRial` refuses plain numbers too large to be exact, but a rounded figure may use them.
  const whole =
    typeof amount === 'number' && Number.isFinite(amount)
      ? BigInt(Math.sign(amount) * Math.round(Math.abs(amount)))
      : amount;
  const format = formatRial(whole);
  return { value: shownValue(format), unit: format.unit || RIAL };
}

/** The properties of an `AmountValue` for an amount as the server gives it; null when it is no amount. */
export function amountViewOf(amount: number | string | null | undefined): AmountView | null {
  let number: unknown = amount;
  if (typeof amount === 'string') {
    const clean = toLatinDigits(amount)
      .replace(/[,٬،\s]/g, '')
      .replace(/−/g, '-');
    if (!/^-?[0-9]+(?:\.[0-9]+)?$/.test(clean)) return null;
    number = Number(clean);
  }
  if (typeof number !== 'number') return null;
  const format = formatRial(Math.round(number));
  if (format.status !== 'ok') return null;
  return {
    value: shownValue(format),
    unit: format.unit || RIAL,
    full: format.fullText,
    compact: format.unit !== '',
  };
}

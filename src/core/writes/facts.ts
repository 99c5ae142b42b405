/**
 * What a screen and its sheet show of a record: whoever presses a step agrees to it, and is asked again when it has
 * changed.
 */
import { toPersianDigits } from '../text/digits';
import { isAlike, isSame } from './same';

type Shown = string | number | null | undefined;
/** One of several, as the line of a list; `id` tells it from others of the same name. */
export type FactRow = { id: string; name: string; value: Shown };
/**
 * What a screen and its sheet show of a record, by the names and in the words in which they show it. Left out or
 * undefined is what they don't tell.
 */
export type Facts = Readonly<Record<string, Shown | readonly FactRow[]>>;

export const changeText = (name: string, value: string | number | null | undefined) =>
  `«${name}» به «${toPersianDigits(value || (value === 0 ? 0 : '—'))}»`;

/** More changes than these say no more. */
const MOST_NAMED = 4;

function rowChanges(name: string, seen: readonly FactRow[], now: readonly FactRow[]): string[] {
  const left = new Map<string, FactRow[]>();
  for (const row of seen) left.set(row.id, [...(left.get(row.id) ?? []), row]);
  /** Takes it away from what was seen. */
  const take = ({ id }: FactRow, isIt: (row: FactRow) => boolean) => {
    const rows = left.get(id) ?? [];
    const index = rows.findIndex(isIt);
    return index < 0 ? undefined : rows.splice(index, 1)[0];
  };
  // Several may have the same id: first those go that are as they were.
  const others = now.filter((row) => !take(row, ({ value }) => isAlike(value, row.value)));
  const changed = others.filter((row) => take(row, () => true) || !isAlike(row.value, null));
  const gone = [...left.values()].flat().filter(({ value }) => !isAlike(value, null));
  return [...changed, ...gone.map((row) => ({ ...row, value: null }))].map((row) =>
    changeText(`${name} ${row.name}`.trim(), row.value),
  );
}

/** What is no longer as it was seen, in words; empty where all is. */
export function changesIn(now: Facts, seen: Facts): string {
  const changes = Object.entries(seen).flatMap(([name, before]) => {
    const after = now[name];
    if (before === undefined || after === undefined) return [];
    if (Array.isArray(before) || Array.isArray(after)) {
      return rowChanges(name, (before ?? []) as FactRow[], (after ?? []) as FactRow[]);
    }
    return isAlike(before, after) ? [] : [changeText(name, after as Shown)];
  });
  const named = changes.slice(0, MOST_NAMED).join(' و ');
  const rest = changes.length - MOST_NAMED;
  return rest > 0 ? `${named} و ${toPersianDigits(rest)} مورد دیگر` : named;
}

/** What a user was told when they were asked, and what they saw then. */
export type Told = { seen: Facts; held: Facts };

/** What the user has read last: what they were told, unless the screen has shown something else since. */
export function knownFacts(seen: Facts, told: Told | undefined): Facts {
  const isLast = ([name]: [string, unknown]) => isSame(seen[name], told?.seen[name]);
  return { ...seen, ...Object.fromEntries(Object.entries(told?.held ?? {}).filter(isLast)) };
}

/** For a card that tells figures, each by its label. */
export const factsOfFigures = (figures: readonly { label: string; value: string }[]): Facts =>
  Object.fromEntries(figures.map(({ label, value }) => [label, value]));

export type InWords<Values, Row> = {
  /** What the fields are called on the screen. */
  names: Partial<Record<keyof Values, string>>;
  /** A value in words, where it isn't one by itself. */
  textOf?: (name: keyof Values, values: Values, row: Row) => string | null | undefined;
};

export const plainText = <Values>(name: keyof Values, values: Values) => String(values[name] ?? '');

/** For a step or removal of a record that is shown with the fields of its form. */
export const factsOfFields =
  <Values extends object, Row>({
    valuesOf,
    names,
    textOf = plainText,
  }: InWords<Values, Row> & { valuesOf: (row: Row) => Values }) =>
  (row: Row): Facts => {
    const values = valuesOf(row);
    const fields = Object.entries(names) as [keyof Values, string][];
    return Object.fromEntries(fields.map(([name, label]) => [label, textOf(name, values, row) ?? '']));
  };

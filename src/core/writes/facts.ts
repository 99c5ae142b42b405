/**
 * Facts: what a screen and its sheet show of a record. Whoever presses the button of a step agrees to them, and is
 * asked again if they have changed.
 */
import { toPersianDigits } from '../text/digits';
import { isAlike, isSame } from './same';

type Shown = string | number | null | undefined;
/** A fact about one of several things, such as the quantity of a line. `id` tells it from others of the same name. */
export type FactRow = { id: string; name: string; value: Shown };
/**
 * By their labels, and in the words in which they are shown. A fact that isn't known is undefined, and never counts as
 * changed.
 */
export type Facts = Readonly<Record<string, Shown | readonly FactRow[]>>;

export const changeText = (name: string, value: string | number | null | undefined) =>
  `«${name}» به «${toPersianDigits(value || (value === 0 ? 0 : '—'))}»`;

/** How many changes a message names. */
const MOST_NAMED = 4;

function rowChanges(name: string, seen: readonly FactRow[], now: readonly FactRow[]): string[] {
  /** The seen rows that no row of now has been matched with yet, by id. Several may share one. */
  const left = new Map<string, FactRow[]>();
  for (const row of seen) left.set(row.id, [...(left.get(row.id) ?? []), row]);
  /** Matches a row of now with a seen one. */
  const take = ({ id }: FactRow, isIt: (row: FactRow) => boolean) => {
    const rows = left.get(id) ?? [];
    const index = rows.findIndex(isIt);
    return index < 0 ? undefined : rows.splice(index, 1)[0];
  };
  // Rows that are as they were are matched first, so that of several with one id only the changed one is left.
  const others = now.filter((row) => !take(row, ({ value }) => isAlike(value, row.value)));
  const changed = others.filter((row) => take(row, () => true) || !isAlike(row.value, null));
  const gone = [...left.values()].flat().filter(({ value }) => !isAlike(value, null));
  return [...changed, ...gone.map((row) => ({ ...row, value: null }))].map((row) =>
    changeText(`${name} ${row.name}`.trim(), row.value),
  );
}

/** The facts that have changed since they were seen, in words; empty if none has. */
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

/** The facts as a question told them to the user (`held`), and as their screen showed them at that moment (`seen`). */
export type ToldFacts = { seen: Facts; held: Facts };

/**
 * What the user has read last of each fact: what they were told, unless their screen has shown something else since.
 */
export function knownFacts(seen: Facts, told: ToldFacts | undefined): Facts {
  const isLast = ([name]: [string, unknown]) => isSame(seen[name], told?.seen[name]);
  return { ...seen, ...Object.fromEntries(Object.entries(told?.held ?? {}).filter(isLast)) };
}

/** The facts of a card that shows labelled figures. */
export const factsOfFigures = (figures: readonly { label: string; value: string }[]): Facts =>
  Object.fromEntries(figures.map(({ label, value }) => [label, value]));

export type InWords<Values, Row> = {
  /** The labels of the fields. */
  names: Partial<Record<keyof Values, string>>;
  /** The value of a field in words. Left out, the value itself is shown. */
  textOf?: (name: keyof Values, values: Values, row: Row) => string | null | undefined;
};

export const plainText = <Values>(name: keyof Values, values: Values) => String(values[name] ?? '');

/** The facts of a record that is shown by the fields of its form. */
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

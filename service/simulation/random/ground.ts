/**
 * What the random user stands before: one screen, and the service behind it. A record is seen here as cells, each with
 * the name and value that the screen shows.
 */
import type { Field } from '@/core/writes/field';
import type { Edit } from '@/core/writes/kinds';
import type { RecordName } from '@/core/writes/late';
import type { Opening } from '@/core/writes/write';

export type Value = string | number | null | undefined;
export type Cells = Readonly<Record<string, Value>>;

/** A form or confirmation as it was opened over what its screen had read. */
export type Opened<Data = unknown> = { screen: Data; seen: Cells; typed: Cells };

export type Sheet<Data = unknown> = {
  name: string;
  /** What may be typed into it, by cell. */
  types?: Readonly<Record<string, readonly Value[]>>;
  /** It lies on its screen, and stays where one has typed on while it was saved. */
  isInline?: boolean;
  /** What a step or removal leads to. */
  does?: Cells;
  /** The cell that counts what is added. */
  adds?: (typed: Cells) => string;
  /** What its user agrees to. */
  agreesTo?: readonly string[];
  /** The record that is written before it opens. */
  onceWritten?: RecordName;
  press: (opened: Opened<Data>, form: Opening) => Promise<unknown>;
};

/** A cell that is written by itself. */
export type TypedCell = {
  cell: string;
  texts: readonly string[];
  field: () => Field<number>;
  /** Without one it is written when it is left. */
  pause?: number;
};

export type Ground<Data = unknown> = {
  /** What the screen reads, and the check itself whenever something has happened. */
  read: () => Data | Promise<Data>;
  cellsOf: (data: Data) => Cells;
  /** Cells that follow from others. */
  derived?: readonly string[];
  sheets: readonly Sheet<Data>[];
  fields?: readonly TypedCell[];
  /** Whether they can be typed into as the record stands. */
  isOpen?: (cells: Cells) => boolean;
  /** The record whose fields stand on the screen. */
  record?: RecordName;
  colleague: Readonly<Record<string, () => unknown>>;
};

/** So that its parts agree about what the screen reads. */
export const groundOf = <Data>(ground: Ground<Data>) => ground as Ground;

/** The fields of a form, each by the cell that shows it, as its write gets them. */
export function editOf<Name extends string>({ seen, typed }: Opened, cells: Readonly<Record<Name, string>>) {
  const pick = (from: Cells) =>
    Object.fromEntries(
      Object.entries<string>(cells).flatMap(([name, cell]) => (cell in from ? [[name, from[cell]]] : [])),
    );
  return { seen: pick(seen), typed: pick(typed) } as Edit<Record<Name, never>> & {
    typed: Record<Name, never>;
  };
}

type FormGround<Values> = {
  read: () => Promise<Values>;
  /** What its user types, and last what a colleague does. */
  types: { readonly [Name in keyof Values]?: readonly [...Values[Name][], Values[Name]] };
  press: (edit: Edit<Values>, form: Opening) => Promise<unknown>;
  put: (part: Partial<Values>) => unknown;
};

/** A form over one record, and a colleague who changes the same fields. */
export async function formGround<Values extends object>({ read, types, press, put }: FormGround<Values>) {
  const first = await read();
  const names = Object.keys(types) as (keyof Values & string)[];
  const valuesOf = (name: keyof Values) => (types[name] ?? []) as readonly Value[];
  const give = (name: keyof Values, value: unknown) => () => {
    const part: Partial<Values> = {};
    part[name] = value as Values[keyof Values];
    return put(part);
  };
  const theirs = names.flatMap((name): [string, () => unknown][] => [
    [name, give(name, valuesOf(name).at(-1))],
    [`${name} back`, give(name, first[name])],
  ]);
  return groundOf<Values>({
    read,
    cellsOf: (values) => values as Cells,
    sheets: [
      {
        name: 'form',
        types: Object.fromEntries(names.map((name) => [name, valuesOf(name).slice(0, -1)])),
        press: ({ screen, typed }, form) => press({ seen: screen, typed: typed as Partial<Values> }, form),
      },
    ],
    colleague: Object.fromEntries(theirs),
  });
}

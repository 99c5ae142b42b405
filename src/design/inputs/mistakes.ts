/** What is wrong with the fields of a form, in the order in which they stand. */
export type Mistakes<Field extends string = string> = Partial<Record<Field, string>>;

export const firstMistake = (found: Mistakes): string | null => Object.values(found).find(Boolean) ?? null;

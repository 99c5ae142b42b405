/** What is wrong with the fields of a form, in the order in which it is told. */
export type Mistakes = Partial<Record<string, string>>;

export const firstMistake = (found: Mistakes): string | null => Object.values(found).find(Boolean) ?? null;

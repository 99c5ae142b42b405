/** What is wrong with a form, by field. The first mistake is the one that is told first. */
export type Mistakes = Partial<Record<string, string>>;

export const firstMistake = (found: Mistakes): string | null => Object.values(found).find(Boolean) ?? null;

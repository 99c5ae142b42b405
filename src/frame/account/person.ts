import { toPersianDigits } from '@/core/text/digits';
import { splitProfileTitle } from '../signIn/rules';

/** Whoever has a name: the session's user, the user profile, or both laid over each other. */
type Person = {
  firstName?: string | null;
  lastName?: string | null;
  mobileNumber?: string | null;
};

const TEXTS = { unnamed: 'کاربر', noInitials: '؟' } as const;

const namesOf = (person: Person | null | undefined): string[] =>
  [person?.firstName, person?.lastName].map((name) => name?.trim() ?? '').filter(Boolean);

export function displayName(person: Person | null | undefined): string {
  const name = namesOf(person).join(' ');
  if (name) return name;
  return person?.mobileNumber ? toPersianDigits(person.mobileNumber) : TEXTS.unnamed;
}

/** What stands in the place of a missing picture. */
export function initials(person: Person | null | undefined): string {
  const letters = namesOf(person).map((name) => [...name][0]);
  return letters.join(' ') || TEXTS.noInitials;
}

const oneLine = (text: string) => text.replace(/\s+/g, ' ').trim();

/** The business of a title "name - market", or its market when the name is the one that already stands beside it. */
export function businessLine(title: string | null | undefined, shownName: string): string {
  const { name, market } = splitProfileTitle(title?.trim());
  if (name.trim() && oneLine(name) !== oneLine(shownName)) return name.trim();
  return market.trim();
}

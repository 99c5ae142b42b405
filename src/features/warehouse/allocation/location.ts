/*
 * Holds the rules for an address: how its text becomes slots, how slots become text again, and
 * what may be saved. The text is split by "|" into slots and by "-" into parts, so neither
 * character may stand in a typed part. Editing works on slots from parseLocation, and checkSave
 * turns them back into an address or a problem. Reading and writing must stay a matching pair,
 * since plainLocation compares addresses by running both.
 */
import type { StorageSlot, StoredItem } from './records';

export const SLOT_PARTS = [
  { part: 'row', label: 'ردیف' },
  { part: 'column', label: 'ستون' },
  { part: 'cell', label: 'قفسه' },
] as const;
export type SlotPart = (typeof SLOT_PARTS)[number]['part'];

export const LOCATION_INVALID = 'نویسه‌های «-» و «|» در آدرس مجاز نیست.';
export const LOCATION_REQUIRED = 'دست‌کم یکی از ردیف، ستون یا قفسه را وارد کنید.';
export const LOCATION_UNCHANGED = 'آدرس تغییری نکرده است.';
const PART_INVALID = 'نویسه‌های «-» و «|» مجاز نیست';

/**
 * Counts on for as long as the module lives, so no two slots share a key; parsing the same text
 * twice gives different keys.
 */
let slotCount = 0;
function newSlot(fields: Partial<StorageSlot> = {}): StorageSlot {
  slotCount += 1;
  // The key comes after the fields, so a key passed in can't replace the new one.
  return { row: '', column: '', cell: '', rest: '', ...fields, key: `slot-${slotCount}` };
}
export const emptySlot = () => newSlot();

/**
 * The rest doesn't count: a slot is filled only by a part that the user can see.
 */
export const isFilledSlot = (slot: StorageSlot): boolean =>
  SLOT_PARTS.some(({ part }) => slot[part].trim() !== '');

/**
 * Null or empty text gives one blank slot and not an empty list, so a form has something to show.
 */
export const parseLocation = (text: string | null | undefined): StorageSlot[] =>
  (text ?? '').split('|').map((piece) => {
    // "A-1-2-9-x" gives A, 1 and 2 with "-9-x" as the rest; "B" alone gives a row with an empty
    // column and cell.
    const [row = '', column = '', cell = '', ...rest] = piece.split('-');
    return newSlot({ row, column, cell, rest: rest.map((part) => `-${part}`).join('') });
  });

export const filledSlots = (text: string | null | undefined): StorageSlot[] =>
  parseLocation(text).filter(isFilledSlot);

/**
 * Blank slots are left out and parts trimmed, but empty parts keep their separators, so " A -1"
 * becomes "A-1-".
 */
export const formatLocation = (slots: readonly StorageSlot[]): string =>
  slots
    .filter(isFilledSlot)
    .map((slot) => SLOT_PARTS.map(({ part }) => slot[part].trim()).join('-') + slot.rest.trimEnd())
    .join('|');

/** An address as it would be written now: those of the same places in the same order are equal. */
export const plainLocation = (text: string | null | undefined): string => formatLocation(parseLocation(text));

/**
 * A separator in a part would shift the others: "A-1" typed as a row would be read back as row A,
 * column 1.
 */
export const partError = (text: string): string | undefined => (/[-|]/.test(text) ? PART_INVALID : undefined);

export const slotError = (slot: StorageSlot): string | undefined =>
  SLOT_PARTS.map(({ part }) => partError(slot[part])).find(Boolean);

/** The address to save, or why there is none. */
export function checkSave(
  slots: readonly StorageSlot[],
  stored: string | null | undefined,
): { address: string } | { problem: string } {
  // Must come first, because text formatted with a stray separator would no longer match the
  // slots.
  if (slots.some(slotError)) return { problem: LOCATION_INVALID };
  const address = formatLocation(slots);
  if (!address) return { problem: LOCATION_REQUIRED };
  // Both sides are brought to the same form, so " A-1-2 " and "A-1-2" count as unchanged, while
  // another order of slots is a change.
  return plainLocation(address) === plainLocation(stored) ? { problem: LOCATION_UNCHANGED } : { address };
}

/** A new slot may follow once the others are filled. */
export const canAddSlot = (slots: readonly StorageSlot[]): boolean => slots.every(isFilledSlot);

export function withoutSlot(slots: readonly StorageSlot[], key: string): StorageSlot[] {
  const left = slots.filter((slot) => slot.key !== key);
  // Removing the last slot leaves a blank one with a new key, so the list is never empty.
  return left.length ? left : [emptySlot()];
}

export const hasLocation = ({ omsbiLocation }: Pick<StoredItem, 'omsbiLocation'>): boolean =>
  !!omsbiLocation?.trim();

export const statusBadgeOf = (item: StoredItem) =>
  hasLocation(item)
    ? ({ label: 'آدرس‌دهی شده', tone: 'success' } as const)
    : ({ label: 'بدون آدرس', tone: 'warning' } as const);

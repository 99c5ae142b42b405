/** What a business has bought from its suppliers and not paid yet: the same for every business that has some. */
import { addDays } from '../../src/design/format/jalali';
import { at } from '../../src/fixtures/values';
import { SUPPLIERS, type Supplier } from './customers';

type Payable = { supplier: Supplier; invoice: string; amount: number; dueIn: number; boughtOn: Date };

const PAYABLES = 45;
/** Days until the first of them are due; the others follow every eleven days. */
const FIRST_DUE = [-95, -64, -45, -33, -18, -12, -5, -1, 0] as const;
const DAYS_BETWEEN = 11;
/** The first was bought so many days ago, the others every second day after it. */
const FIRST_BOUGHT = 100;

/** The first due first. */
export const payables = (today = new Date()): Payable[] =>
  Array.from({ length: PAYABLES }, (_, index) => ({
    supplier: at(SUPPLIERS, index),
    invoice: String(4400 + index),
    amount: (12 + ((index * 37) % 50)) * 6_250_000,
    dueIn: FIRST_DUE[index] ?? (index - FIRST_DUE.length + 1) * DAYS_BETWEEN,
    boughtOn: addDays(today, 2 * index - FIRST_BOUGHT),
  }));

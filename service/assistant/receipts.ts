/** From the picture of a receipt to a payment in the books. */
import { randomUUID } from 'node:crypto';
import { toLatinDigits } from '../../src/core/text/digits';
import { formatJalaliDate, parseJalaliInput } from '../../src/design/format/dates';
import { addDays, startOfDay } from '../../src/design/format/jalali';
import { readTypedAmount } from '../../src/design/format/money';
import type {
  ActionDecision,
  ConfirmPreview,
  ReceiptAnswers,
  ReceiptPrepareResult,
  ReceiptQuestions,
  ReceiptReading,
} from '../../src/features/assistant/protocol/records';
import { amountText, at } from '../../src/fixtures/values';
import { createBanks } from '../accounting/banks';
import { receiptNoOf } from '../accounting/receipts';
import type { Business } from '../accounts';
import { createBooks } from '../books';
import { searchFormOf } from '../books/catalog';
import type { Customer } from '../books/customers';
import type { ServiceContext } from '../context';
import { jalaliDayOf } from '../orders/rows';
import { textOf } from '../requests';
import type { Session } from '../state';
import { createActions, requestOf } from './actions';

/** A photo that was sent; its number tells what is on it. */
export type Attachment = { id: string; owner: Session; path: string; kind: string; number: number };

/**
 * Limits the customers offered as choices; accounts are offered in full.
 */
const MOST_OPTIONS = 8;
/**
 * The first five are errors that stop a receipt; the last two are questions that prepare asks once
 * there are no errors.
 */
const TEXTS = {
  number: 'شماره پیگیری یا مرجع را وارد کنید.',
  date: 'تاریخ رسید خوانده نشد؛ آن را به شمسی وارد کنید.',
  future: 'تاریخ رسید از امروز گذشته است.',
  amount: 'مبلغ رسید باید عددی بزرگ‌تر از صفر و به ریال کامل باشد.',
  known: 'رسیدی با این شماره پیش‌تر ثبت شده است.',
  counterparty: 'این مبلغ از طرف کدام مشتری دریافت شده است؟',
  account: 'مبلغ به کدام حساب واریز شده است؟',
} as const;

/**
 * Derived from the photo's number, so the same photo gives the same amount: number 4 gives (12,500
 * + 5,000) × 1000 = 17,500,000.
 */
const amountOn = ({ number }: Attachment) => (12_500 + number * 1250) * 1000;
/**
 * Number 2 gives 740118200074. Kept as a string, since tracking numbers are compared as text.
 */
const numberOn = ({ number }: Attachment) => String(740_118_200_000 + number * 37);

/** The name on a transfer is that of a customer, so that somebody can be found by it. */
const payerOf = (customers: readonly Customer[], { number }: Attachment) =>
  at(
    customers.filter(({ isActive }) => isActive),
    number,
  );

/**
 * Amount and reference number are marked for review, the other fields are not. A kind other than
 * bank_transfer is read as a card terminal's slip, with other fields and another missing one.
 */
export function readingOf(attachment: Attachment, customers: readonly Customer[]): ReceiptReading {
  const sure = (value: string | number) => ({ value, needs_review: false });
  const unsure = (value: string | number) => ({ value, needs_review: true });
  const isTransfer = attachment.kind === 'bank_transfer';
  return {
    index: 1,
    kind: isTransfer ? 'bank_transfer' : 'pos_voucher',
    attachment_id: attachment.id,
    fields: {
      amount_rial: unsure(amountText(amountOn(attachment))),
      paid_at: sure(`${jalaliDayOf(new Date())} 09:12`),
      ...(isTransfer
        ? {
            tracking_number: unsure(numberOn(attachment)),
            transfer_method: sure('پایا'),
            source_name: sure(payerOf(customers, attachment)?.shopName ?? ''),
            destination_iban: sure('IR120170000000102030405001'),
          }
        : {
            rrn: unsure(numberOn(attachment)),
            card_mask: sure('603799******1234'),
            terminal_id: sure('10203040'),
          }),
    },
    missing: isTransfer ? ['destination_bank'] : ['merchant_id'],
  };
}

/** A terminal's report of its day; nobody registers it as one receipt. */
export const SUMMARY_READING: ReceiptReading = {
  index: 1,
  kind: 'batch_summary',
  summary: {
    total_rial: { value: '48,750,000', needs_review: true },
    count: { value: 2 },
    reported_at: { value: '1405/09/30 21:05' },
    total_matches_sum: { value: 'بله' },
  },
  transactions: [
    { rrn: { value: '740118200511', needs_review: true }, amount_rial: { value: '30,000,000' } },
    { rrn: { value: '740118200548' }, amount_rial: { value: '18,750,000' } },
  ],
};

/**
 * Brings a typed number to Latin digits without spaces, so ۷۴۰ ۱۱۸ becomes 740118. Without this a
 * known receipt typed differently would pass as new.
 */
const numberOf = (text: string) => toLatinDigits(text).replace(/\s/g, '');

/**
 * Understands the words for yesterday and today, and otherwise a typed Jalali date. Null means
 * that it couldn't be read.
 */
function dayOf(text: string): Date | null {
  const today = startOfDay(new Date());
  if (text.includes('دیروز')) return addDays(today, -1);
  return text.includes('امروز') ? today : parseJalaliInput(text);
}

/**
 * Still raw text, where an empty string stands for no answer. Only the number falls back on the
 * picture; prepare turns number, date and amount into values and checks them.
 */
type ReceiptWishes = {
  attachment: Attachment;
  number: string;
  date: string;
  amount: string;
  counterparty: string;
  /**
   * The id of an account, not its label; prepare looks for an exact match.
   */
  account: string;
};

/** What a person answered in the conversation, and for the rest what the picture says. */
export const wishesOf = (attachment: Attachment, answers: ReceiptAnswers): ReceiptWishes => ({
  attachment,
  number: textOf(answers.number) || numberOn(attachment),
  date: textOf(answers.date),
  amount: textOf(answers.amount),
  counterparty: textOf(answers.counterparty),
  account: textOf(answers.account),
});

/** What is registered once the preview has been confirmed. */
type Receipt = {
  /**
   * Its kind decides the payment type and its path is saved as the image of the payment.
   */
  attachment: Attachment;
  customer: Customer;
  account: { id: string; label: string };
  number: string;
  /**
   * For the words today and yesterday this is the start of that day.
   */
  day: Date;
  amount: number;
};

/**
 * Made from the same receipt object that register later gets, so what is shown and what is saved
 * can't drift apart.
 */
const previewOf = ({ customer, account, number, day, amount }: Receipt): ConfirmPreview => ({
  kind: 'receipt',
  title: 'پیش‌نمایش رسید دریافت',
  counterparty: customer.shopName,
  account: account.label,
  number_label: 'شماره پیگیری',
  number,
  date: formatJalaliDate(day),
  amount_rial: amount,
  outcome: 'با تأیید، رسید در حسابداری ثبت می‌شود.',
});

/**
 * Takes the first eight in the order given. The id is the one that customersNamed accepts, so a
 * choice sent back finds exactly that customer.
 */
const optionsOf = (customers: readonly Customer[]) =>
  customers
    .slice(0, MOST_OPTIONS)
    .map(({ shopNetworkId, shopName }) => ({ id: shopNetworkId, label: shopName }));

/**
 * Looks through the receipts of all the customers passed in, not just the payer's. Receipts
 * without detail are passed over. The number has to be normalized first.
 */
const isKnown = (customers: readonly Customer[], number: string) =>
  customers.some(({ receipts }) => receipts.some(({ detail }) => detail?.trackingNumber === number));

/** The customers that a text may mean, by their id or by a part of their name. */
function customersNamed(customers: readonly Customer[], text: string): readonly Customer[] {
  // An exact id or name comes before partial matches. Otherwise a shop whose name is also part of
  // another's could never be chosen by its name.
  const exact = customers.filter(({ shopNetworkId, shopName }) => [shopNetworkId, shopName].includes(text));
  const wanted = searchFormOf(text);
  // The check for an empty text matters: every name includes the empty string, so no answer would
  // otherwise mean all customers.
  return exact.length || !wanted
    ? exact
    : customers.filter(({ shopName }) => searchFormOf(shopName).includes(wanted));
}

/**
 * Holds the receipt counter and the two steps: prepare checks and previews, and register, reached
 * through the confirmed action, writes.
 */
export function createReceipts({ use }: ServiceContext) {
  const { orders } = use(createBooks);
  const banks = use(createBanks);
  const actions = use(createActions);
  // Raised before use, so the first receipt registered gets 7001. It is shared by all businesses
  // that use this instance.
  let lastNumber = 7000;
  // Asks the banks anew at each call, so the question and the check of its answer both see the
  // accounts of that moment.
  const accountsOf = ({ shopId }: Business) =>
    banks.payableOf(shopId, false).map(({ detailId, bankName, accountNo }) => ({
      id: detailId,
      label: `${bankName} - ${accountNo}`,
    }));

  // Runs on confirmation, possibly long after prepare, so it looks up the customers again instead
  // of relying on the earlier check.
  function register(business: Business, receipt: Receipt): ActionDecision {
    const { attachment, customer, account, number, day, amount } = receipt;
    // Two previews of one receipt may both be confirmed.
    if (isKnown(orders.customersOf(business), number)) return { status: 'failed', message: TEXTS.known };
    // Made beforehand because the same id goes into the books and into the answer.
    const receiptId = randomUUID();
    orders.receive(customer, {
      receiptId,
      number: ++lastNumber,
      day,
      amount,
      detail: {
        paymentId: randomUUID(),
        paymentType: attachment.kind === 'bank_transfer' ? 'voucher' : 'pos',
        amount,
        trackingNumber: number,
        accountId: account.id,
        imageName: attachment.path,
      },
    });
    // The counter still holds this receipt's number, as nothing is awaited since it was raised. An
    // await in between could let another receipt change it.
    return {
      status: 'done',
      message: 'رسید دریافت ثبت شد.',
      receipt_no: receiptNoOf({ number: lastNumber }),
      receipt_id: receiptId,
      image_name: attachment.path,
    };
  }

  // Prepare takes the answers one step further; questionsFor describes the whole form at once and
  // registers no action.
  return {
    /** The next step towards a receipt: what is wrong, a question, or what would be registered. */
    prepare(owner: Session, wishes: ReceiptWishes): ReceiptPrepareResult {
      const { business } = owner;
      const customers = orders.customersOf(business);
      // Normalized once here; the check for known receipts, the preview and the saved payment all
      // use this form.
      const number = numberOf(wishes.number);
      const day = dayOf(wishes.date);
      const amount = Number(readTypedAmount(wishes.amount));
      // Collects all errors so that they can be corrected together. Today counts as its own
      // midnight and so isn't in the future. An amount of zero, a fraction or a number beyond the
      // safe integers is refused.
      const errors = [
        ...(number ? [] : [TEXTS.number]),
        ...(day ? (day > new Date() ? [TEXTS.future] : []) : [TEXTS.date]),
        ...(Number.isSafeInteger(amount) && amount > 0 ? [] : [TEXTS.amount]),
        ...(isKnown(customers, number) ? [TEXTS.known] : []),
      ];
      // A missing day has already added an error; testing it again tells the compiler that day is
      // a Date from here on.
      if (errors.length || !day) return { errors };

      const named = customersNamed(customers, wishes.counterparty);
      const [customer] = named;
      // Goes on only with exactly one customer. With three matches those three are offered; with
      // none, the first eight of all customers.
      if (!customer || named.length > 1) {
        const options = optionsOf(named.length ? named : customers);
        return { complete: false, field: 'counterparty', question: TEXTS.counterparty, options };
      }
      const accounts = accountsOf(business);
      // Asked after the customer is settled, so a person gets one question at a time. An account
      // that isn't among the business's own brings the question back with all of them.
      const account = accounts.find(({ id }) => id === wishes.account);
      if (!account) return { complete: false, field: 'account', question: TEXTS.account, options: accounts };

      const receipt = { attachment: wishes.attachment, customer, account, number, day, amount };
      // The receipt is fixed in the closure, so later answers don't change what this action
      // registers. Nothing is written to the books until it is confirmed.
      const action = actions.prepare(owner, previewOf(receipt), () => register(business, receipt));
      return { confirmation_required: true, complete: true, ...requestOf(action) };
    },

    // Fills each text field with the earlier answer or else with a reading of the picture; the
    // date falls back on today. An answer that is an empty string stays empty, because only a
    // missing one is replaced.
    questionsFor(business: Business, attachment: Attachment, answers: ReceiptAnswers = {}): ReceiptQuestions {
      const customers = orders.customersOf(business);
      // False for a terminal's slip, which carries no payer's name; the customer field then has no
      // value read from the picture.
      const payer = attachment.kind === 'bank_transfer' && payerOf(customers, attachment);
      // An earlier answer narrows the choices to the customers it may mean. If it matches nobody,
      // or there is none, the list starts from all customers.
      const named = customersNamed(customers, textOf(answers.counterparty));
      return {
        title: 'تکمیل رسید دریافت',
        hint: 'موارد را با کاغذ مقایسه و کامل کنید؛ پس از «ادامه» پیش‌نمایش برای تأیید ساخته می‌شود.',
        fields: [
          {
            field: 'counterparty',
            label: 'مشتری (طرف‌حساب)',
            input: 'choice',
            allow_text: true,
            question: TEXTS.counterparty,
            options: optionsOf(named.length ? named : customers),
            read_value: payer ? payer.shopName : undefined,
          },
          {
            field: 'number',
            label: 'شماره پیگیری',
            input: 'text',
            read_value: answers.number ?? numberOn(attachment),
          },
          {
            field: 'date',
            label: 'تاریخ',
            input: 'date',
            read_value: answers.date ?? jalaliDayOf(new Date()),
          },
          {
            field: 'amount',
            label: 'مبلغ (ریال)',
            input: 'amount',
            read_value: answers.amount ?? amountText(amountOn(attachment)),
          },
          {
            field: 'account',
            label: 'حساب مقصد',
            input: 'choice',
            allow_text: false,
            options: accountsOf(business),
          },
        ],
      };
    },
  };
}
/**
 * Follows the returned object, so a change to the methods above reaches the users of this type by
 * itself.
 */
export type Receipts = ReturnType<typeof createReceipts>;

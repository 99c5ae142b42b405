/*
 * Turns orders and returned goods into the Document values that are laid out as printed pages. A
 * proforma, an invoice and a return receipt share the same two builders, one for the parties and
 * one for the table with its sums. They differ in the quantities they price: given or ordered
 * ones, given ones only, or those that came back. Facts that do not apply are passed as null,
 * which the page leaves out.
 */
import { formatJalaliDate } from '../../src/design/format/dates';
import { type Account, type Business, placesOf } from '../accounts';
import { soldOn } from '../books/accounts';
import { amountsOf, figuresOf, priceOf } from '../books/figures';
import { givenQtyOf, type Order } from '../books/order';
import { invoiceNoOf, requestNoOf, sellerNameOf } from '../orders/rows';
import type { Requisition } from '../warehouse/requisition';
import type { Document, Fact } from './page';

type InvoiceOptions = {
  /**
   * Decides only how the sums end; the amounts in the rows are the same either way.
   */
  withVat: boolean;
  /** With the codes that the authorities ask for. */
  isOfficial: boolean;
  /**
   * Searched for the business behind the store, whose national id an official paper shows.
   */
  accounts: readonly Account[];
};

/**
 * In the order of the cells that goodsOf writes for each row; a change to one needs the same
 * change in the other.
 */
const COLUMNS = ['کد کالا', 'شرح', 'تعداد', 'قیمت واحد', 'مبلغ', 'تخفیف', 'پس از تخفیف'];

function partiesOf(order: Order, { isOfficial, accounts }: InvoiceOptions): Document['parties'] {
  const { store, externalSeller, customer, contact } = order;
  // Stays undefined if no account has this shop, and the id is then not printed.
  const seller = placesOf(accounts).find(({ business }) => business.shopId === store.sellerShopId);
  const codes: Fact[] =
    isOfficial && customer
      ? [
          ['شناسه ملی', customer.nationalId || customer.nationalCode],
          ['کد اقتصادی', customer.economicCode],
          ['شماره ثبت', customer.registeredNumber],
          ['کد پستی', customer.postalCode],
        ]
      : [];
  return [
    {
      title: 'فروشنده',
      facts: [
        ['نام', sellerNameOf(order)],
        ['شناسه ملی', isOfficial && !externalSeller ? seller?.business.nationalId : null],
      ],
    },
    {
      title: 'خریدار',
      facts: [
        ['نام', contact.fullName],
        ['تلفن', contact.tel],
        ['نشانی', [customer?.province, customer?.city, contact.address].filter(Boolean).join('، ')],
        ...codes,
      ],
    },
  ];
}

function goodsOf(
  { lines, ...figures }: ReturnType<typeof amountsOf>,
  withVat: boolean,
  totalTitle = 'مبلغ قابل پرداخت',
): Pick<Document, 'columns' | 'rows' | 'sums'> {
  // Discounts of zero become null so that their lines vanish, while gross and VAT are shown even
  // at zero. Without VAT the last sum is payable less vat: 1100 with 100 of VAT prints 1000.
  const { gross, discount, voucherDiscount, headerDiscount, vat, payable } = figures;
  return {
    columns: COLUMNS,
    rows: lines
      .filter(({ qty }) => qty)
      .map(({ item, qty, price, ...line }) => [
        item.partNumber ?? '',
        item.title,
        qty,
        price,
        line.amount,
        line.discount,
        line.netAmount,
      ]),
    sums: [
      ['جمع مبلغ (ریال)', gross],
      ['تخفیف ردیف‌ها', discount || null],
      ['تخفیف بن خرید', voucherDiscount || null],
      ['تخفیف کلی', headerDiscount || null],
      ...(withVat
        ? ([
            ['مالیات بر ارزش افزوده', vat],
            [`${totalTitle} (ریال)`, payable],
          ] as const)
        : ([['مبلغ بدون مالیات (ریال)', payable - vat]] as const)),
    ],
  };
}

/** Until the seller has given something, a proforma has what was ordered. */
export function proformaOf(order: Order, reader: Business, options: InvoiceOptions): Document {
  // Each side sees its own request number. An order without a buyer gets the number of the sale.
  const isBuyer = order.buyer?.shopId === reader.shopId;
  // A single line with a given quantity switches the whole paper to given quantities, and lines
  // that were given nothing then drop out.
  return {
    title: 'پیش‌فاکتور',
    facts: [
      ['شماره', requestNoOf(order, isBuyer ? 'purchase' : 'sale')],
      ['تاریخ', formatJalaliDate(order.insertDate)],
    ],
    parties: partiesOf(order, options),
    ...goodsOf(figuresOf(order, order.lines.some(givenQtyOf) ? 'given' : 'ordered'), options.withVat),
    note: order.description,
  };
}

/**
 * Dated by soldOn, not by the day the order was entered.
 */
export const invoiceOf = (order: Order, options: InvoiceOptions): Document => ({
  title: 'فاکتور فروش',
  facts: [
    ['شماره', invoiceNoOf(order)],
    ['تاریخ', formatJalaliDate(soldOn(order))],
  ],
  parties: partiesOf(order, options),
  ...goodsOf(figuresOf(order, 'given'), options.withVat),
  note: order.description,
});

/** What came back, at the prices that it was sold for. */
export function returnReceiptOf(
  { number, insertDate, lines }: Requisition,
  sale: Order,
  options: InvoiceOptions,
): Document {
  const entries = lines.map(({ item, qty }) => {
    // Takes the first sale line with the very same item object. If there is none, the item's own
    // price is used, or zero.
    const sold = sale.lines.find((line) => line.item === item);
    return { item, qty, price: sold ? priceOf(sold) : (item.price ?? 0) };
  });
  // The title for the amount returned appears only with VAT, as goodsOf uses it in that case
  // alone.
  return {
    title: 'رسید برگشت از فروش',
    facts: [
      ['شماره', String(number)],
      ['تاریخ', formatJalaliDate(insertDate)],
      ['فاکتور فروش', invoiceNoOf(sale)],
    ],
    parties: partiesOf(sale, options),
    ...goodsOf(amountsOf(entries, null), options.withVat, 'مبلغ برگشتی'),
  };
}

/** Answers in text: with tables and links of their own, with pictures, from documents. */
import { toPersianDigits } from '../../src/core/text/digits';
import { formatMoney } from '../../src/design/format/money';
import type { Question } from './answers';
import { event, type Reply } from './conversations';
import { numberOf, ordersTable, recentOrdersOf } from './tables';

/**
 * Built once when the module loads, so the same reply object is handed out for each request; treat
 * it as read-only.
 */
export const helpAnswer: Reply = {
  text: [
    '### ثبت سفارش در چهار قدم',
    '1. کالا را در **کاتالوگ** پیدا کنید.',
    '2. تعداد را وارد کنید؛ کالا به سبد می‌رود.',
    '3. در سبد، **انبار تحویل** را انتخاب کنید.',
    '4. سبد را برای فروشنده بفرستید.',
    '',
    '- تا پیش از ارسال، سبد را می‌توانید تغییر دهید.',
  ].join('\n'),
  events: [
    event('help_images', {
      images: [
        { name: 'سبد خرید.svg', guide: 'راهنمای خرید', heading: 'سبد', caption: 'انتخاب انبار تحویل' },
        { name: 'send-basket.svg' },
      ],
    }),
  ],
};

/**
 * Gives the orders as plain text with bars between the columns, not as a table event; rows and sum
 * both come from ordersTable.
 */
export function summaryAnswer({ books, session: { business } }: Question): Reply {
  // At most four orders. The heading counts the rows themselves, so a business with two orders
  // reads ۲, not ۴.
  const recent = recentOrdersOf(books, business).slice(0, 4);
  // The total is computed over the same slice as the rows, so the sum line belongs to the orders
  // listed and not to the whole history.
  const { rows, total } = ordersTable(recent, business);
  // Undefined when there are no orders; the closing link then becomes an empty line.
  const [latest] = recent;
  // Sellers and buyers have separate order pages; an owner type other than seller gets the
  // buyer's.
  const page =
    business.ownerTypeCode === 'seller' ? '/seller/final-seller-order-list' : '/buyer/final-order-list';
  const lines = rows.map(
    ({ number, party, amount }) => `${number} | ${party} | ${formatMoney(Number(amount))} ریال`,
  );
  return {
    text: [
      `**${toPersianDigits(rows.length)} مورد آخر** را خلاصه کردم:`,
      '',
      '📊 آخرین موارد:',
      'شماره | طرف حساب | مبلغ',
      ...lines,
      `جمع: |  | ${formatMoney(Number(total?.amount))} ریال`,
      'مبلغ‌ها با مالیات است.',
      '',
      latest ? `تازه‌ترین مورد [${numberOf(latest, business)}](${page}?id=${latest.orderHeaderId}) است.` : '',
    ].join('\n'),
  };
}

/**
 * A function, so each call builds its own reply and events. A null price stands for a row whose
 * price is absent.
 */
export const documentAnswer = (): Reply => ({
  tool: 'search_shared_documents',
  text: 'در فهرست قیمت پاییز، لنت ترمز جلو **۱۰٬۰۰۰٬۰۰۰ ریال** است.',
  events: [
    event('doc_images', {
      images: [
        {
          name: 'price-list',
          url: '/api/chat/documents/price-list.svg',
          caption: 'فهرست قیمت پاییز، صفحهٔ ۲',
        },
      ],
    }),
    event('table', {
      title: 'بخشی از سند',
      tool: 'search_shared_documents',
      columns: [
        { key: 'name', label: 'کالا', type: 'text' },
        { key: 'price', label: 'قیمت', type: 'money' },
      ],
      rows: [
        { name: 'لنت ترمز جلو', price: '10,000,000' },
        { name: 'فیلتر هوا', price: '9,100,000' },
        { name: 'روغن موتور چهار لیتری', price: null },
      ],
      truncated: true,
    }),
  ],
});

/** The gateway: a page of its own, which the buyer leaves paid or not. */
import { randomInt, randomUUID } from 'node:crypto';
import { html } from 'hono/html';
import { formatJalaliDateTime } from '../../../src/design/format/dates';
import { formatRial } from '../../../src/design/format/money';
import { businessOf } from '../../access';
import type { Business } from '../../accounts';
import { no, ok } from '../../replies';
import { type Asked, readBody } from '../../requests';
import { paidAmount, pay, rowOf } from './acceptance';

/**
 * Keeps the business that started the payment, because payOnPage books it in that name and not in
 * that of whoever posts the page.
 */
type Start = { by: Business; orderPaymentId: string; amount: number; isPaid: boolean };

/**
 * One named factory serves all the handlers here, which must reach the same map: startPayment
 * writes the entry that the page later looks up.
 */
const createStarts = () => new Map<string, Start>();
const startsOf = (c: Asked) => c.get('service').use(createStarts);

export async function startPayment(c: Asked) {
  const { orderPaymentId, amount } = await readBody(c);
  // Also refuses a row whose order can't be paid now, before any page is made.
  const { open } = rowOf(c, orderPaymentId);
  // An early check only. Nothing is reserved, so pay checks the amount again when the page is
  // posted.
  if (paidAmount(amount) > open) throw no('مبلغ از ماندهٔ پرداخت بیشتر است.');
  const id = randomUUID();
  startsOf(c).set(id, {
    by: businessOf(c),
    orderPaymentId: String(orderPaymentId),
    amount: paidAmount(amount),
    isPaid: false,
  });
  // Resolved against the request's own address, so the link leads back to the host that was
  // called.
  return ok(new URL(`/erp/gateway/${id}`, c.req.url).href);
}

/**
 * The form names no action, so it posts to the page's own address, which payOnPage answers.
 */
const pageOf = ({ amount, isPaid }: Start) => html`<!doctype html>
  <html lang="fa" dir="rtl">
    <meta charset="utf-8" />
    <title>درگاه آزمایشی</title>
    <h1>${formatRial(amount, { mode: 'full' }).text}</h1>
    ${isPaid ? html`<p>پرداخت شد.</p>` : html`<form method="post"><button>پرداخت</button></form>`}
  </html>`;

export function showPage(c: Asked) {
  const start = startsOf(c).get(c.req.param('id') ?? '');
  return start ? c.html(pageOf(start)) : c.notFound();
}

export function payOnPage(c: Asked) {
  const start = startsOf(c).get(c.req.param('id') ?? '');
  if (!start) return c.notFound();
  // Posting a paid page again only shows it, so the payment is booked once.
  if (!start.isPaid) {
    const { date, time } = formatJalaliDateTime(new Date());
    // The upper bound of randomInt is exclusive, which gives six digits, from 100000 to 999999.
    const detail = {
      paymentType: 'online',
      refId: String(randomInt(100_000, 1_000_000)),
      paymentDate: `${date} ${time}`,
    };
    pay(c, start.orderPaymentId, start.amount, detail, start.by);
    // Set only after pay returns. When pay throws, the start stays unpaid and the page can be
    // tried again.
    start.isPaid = true;
  }
  return c.html(pageOf(start));
}

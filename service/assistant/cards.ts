/** What the cards in an answer ask for. */
import type { StructuredTableData } from '../../src/features/assistant/protocol/records';
import { workbookReply } from '../accounting/workbook';
import { booksOf } from '../books';
import { type Asked, readBody, requireSession, textOf } from '../requests';
import { createActions, isExpired } from './actions';
import { dashboardOf, hasSlowFigures } from './dashboards';
import { productsFor } from './products';
import { notFound, refuse } from './refusals';

/**
 * Milliseconds that the slow figures are held back, so the app's waiting state can be seen.
 */
const SLOW_MS = 1200;

export async function showDashboard(c: Asked) {
  const { business } = requireSession(c);
  const { period, quick, section } = c.req.query();
  const wish = { period, quick: quick === 'true', section };
  // Waits only if the answer will hold slow figures. A quick request is answered at once and
  // merely marks those sections as slow.
  if (hasSlowFigures(business, wish)) await new Promise((resolve) => setTimeout(resolve, SLOW_MS));
  return Response.json(dashboardOf(booksOf(c), business, wish));
}

export async function listProducts(c: Asked) {
  const { query, page } = await readBody(c);
  const { business } = requireSession(c);
  // A page that is missing, 0 or not a number becomes 1.
  return Response.json(productsFor(booksOf(c), business, textOf(query), Number(page) || 1));
}

/** Confirms or cancels what was proposed. */
export async function decide(c: Asked) {
  const actions = c.get('service').use(createActions);
  const action = actions.find(c.req.param('id'), requireSession(c));
  if (!action) return notFound();
  // Whoever asks again is told what was decided.
  if (action.decision) return Response.json(action.decision);
  // Has no decision yet but is being carried out. Without this check a second confirm in that time
  // could order twice.
  if (action.isExecuting) return refuse(409, 'این پیشنهاد در حال ثبت است.');
  // Comes after the stored decision, so something confirmed in time still reports its result once
  // its time has run out.
  if (isExpired(action)) return refuse(410, 'مهلت این پیشنهاد تمام شده است.');
  if (c.req.param('decision') === 'confirm') return Response.json(await actions.confirm(action));
  // Storing the decision is what makes the cancellation final: a later confirm stops at the check
  // above.
  action.decision = { status: 'cancelled', message: 'پیشنهاد لغو شد.' };
  return Response.json(action.decision);
}

export async function downloadTable(c: Asked) {
  const { title, columns = [], rows = [] } = await readBody<StructuredTableData>(c);
  const name = title || 'جدول';
  // Numbers stay numbers so the sheet can calculate with them; null and undefined become empty
  // cells, and false becomes the text 'false'.
  const cellOf = (value: unknown) => (typeof value === 'number' ? value : String(value ?? ''));
  return workbookReply(`${name}.xlsx`, name, [
    columns.map(({ label }) => label),
    ...rows.map((row) => columns.map(({ key }) => cellOf(row[key]))),
  ]);
}

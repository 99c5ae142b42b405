/*
 * Keeps requested reports in memory and shows each as a printable page. A POST stores the name and
 * parameters with the session's business under a random id and answers with the page's full
 * address; opening that address looks the report up and renders it for a session of the same
 * business. The map is made when the area is set up and nothing removes its entries, so reports
 * last as long as the running service.
 */
import { randomUUID } from 'node:crypto';
import { html } from 'hono/html';
import type { Business } from '../accounts';
import type { Area } from '../context';
import { ok, refuse } from '../replies';
import { readBody, requireSession } from '../requests';

type Report = { reportName: string; reportParams: Record<string, unknown>; business: Business };

/** The second letter-and-number of a page size tells how the paper lies: a4l, a4p, a5lu ... */
function paperOf(pageSize: unknown): string {
  // Reads a5lu as a5 landscape and a4p as a4 portrait. A missing or unknown size matches nothing
  // and falls back to a4 landscape.
  const [, size, turn] = /^(a\d)([lp])/.exec(String(pageSize)) ?? [];
  return `${size ?? 'a4'} ${turn === 'p' ? 'portrait' : 'landscape'}`;
}

/**
 * The html tag escapes plain strings but inserts the results of nested html templates as they are,
 * so the table rows need the tag too.
 */
const pageOf = ({ reportName, reportParams, business }: Report) => html`<!doctype html>
<html lang="fa" dir="rtl">
  <head>
    <meta charset="utf-8" />
    <title>${reportName}</title>
    <style>
      @page { size: ${paperOf(reportParams.pageSize)}; margin: 12mm; }
      body { font-family: Vazirmatn, Tahoma, sans-serif; }
      table { width: 100%; border-collapse: collapse; }
      th, td { border: 1px solid #999; padding: 6px; text-align: start; }
    </style>
  </head>
  <body>
    <h1>${business.title}</h1>
    <p>گزارش آزمایشی: <bdi>${reportName}</bdi></p>
    <table>
      ${Object.entries(reportParams).map(
        ([name, value]) => html`<tr><th>${name}</th><td><bdi>${JSON.stringify(value)}</bdi></td></tr>`,
      )}
    </table>
  </body>
</html>`;

export const reportsArea: Area = ({ area, app }) => {
  const reports = new Map<string, Report>();

  area('user').post('report', async (c) => {
    const { reportName, reportParams = {} } = await readBody<Report>(c);
    if (!reportName) return refuse(400);
    const id = randomUUID();
    // The business comes from the session; one sent in the body is ignored.
    reports.set(id, { reportName, reportParams, business: requireSession(c).business });
    return ok(new URL(`/erp/report/${id}`, c.req.url).href);
  });

  // The page itself stands outside the API, so its refusals are no envelopes.
  app.get('/erp/report/:id', (c) => {
    const session = c.get('session');
    if (!session) return c.json({ error: 'برای دیدن گزارش دوباره وارد شوید.' }, 401);
    const report = reports.get(c.req.param('id') ?? '');
    // An unknown id and a report of another business get the same 404. The comparison is by object
    // identity, and it also assures that a report exists before it is rendered.
    if (report?.business !== session.business) return c.json({ error: 'این گزارش پیدا نشد.' }, 404);
    return c.html(pageOf(report));
  });
};

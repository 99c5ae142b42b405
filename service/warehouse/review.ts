/** The review of discrepancies and its follow-up. */
import { toServerDate } from '../../src/design/format/dates';
import { MENU_PATHS } from '../../src/frame/navigation/menuPaths';
import { businessOf, requireMenu } from '../access';
import { warehouseNameOf } from '../books/warehouses';
import type { Area } from '../context';
import { momentOf } from '../orders/rows';
import { no, ok } from '../replies';
import { type Asked, readBody, textOf } from '../requests';
import {
  countOf,
  createDiscrepancies,
  type Decision,
  DISCREPANCY_KINDS,
  DISCREPANCY_STATES,
  type Discrepancy,
  type DiscrepancyLine,
  OTHER_REASON,
  REASONS,
} from './discrepancies';

const DESCRIPTION_MAX = 500;
const PAGE_SIZE = 50;
const LINE_STATES = { approved: 'تایید شده', rejected: 'رد شده' } as const;
/**
 * Turns the last word of a decision path into the value that is stored.
 */
const DECISIONS: Readonly<Record<string, Decision>> = { approve: 'approved', reject: 'rejected' };

/**
 * Shared by the pending list and the single discrepancy, which adds its notes and lines. A line
 * counts as pending while its decision is null.
 */
const headOf = (discrepancy: Discrepancy) => ({
  discrepancyId: discrepancy.discrepancyId,
  sourceRequisitionHeaderId: discrepancy.requisitionHeaderId,
  discrepancyKind: DISCREPANCY_KINDS[discrepancy.kind].id,
  discrepancyKindDesc: DISCREPANCY_KINDS[discrepancy.kind].title,
  discrepancyStatusDesc: DISCREPANCY_STATES[discrepancy.state].title,
  insertDate: momentOf(discrepancy.insertDate),
  detailCount: discrepancy.lines.length,
  pendingDetailCount: countOf(discrepancy, null),
  documentId: null,
});

/**
 * The difference is negative when less was found than expected: 10 expected and 8 found give -2. A
 * line without a reason sends null for the reason's title as well, and one without a decision gets
 * the waiting text.
 */
const lineRowOf = ({ item, reason, decision, ...line }: DiscrepancyLine) => ({
  discrepancyDetailId: line.discrepancyDetailId,
  partNumber: item.partNumber,
  baseItemName: item.title,
  vehicles: item.vehicles,
  expectedQty: line.expectedQty,
  actualQty: line.actualQty,
  difference: line.actualQty - line.expectedQty,
  reason,
  reasonDesc: reason && REASONS.get(reason),
  reasonDescription: line.reasonDescription,
  detailStatusDesc: decision ? LINE_STATES[decision] : 'در انتظار تصمیم',
  isDecided: !!decision,
});

/**
 * `followUpReply` filters on these finished rows, so the fields listed in `SAME` must keep the
 * same names and value types here as in the request.
 */
const followUpRowOf = (discrepancy: Discrepancy) => ({
  discrepancyId: discrepancy.discrepancyId,
  discrepancyNo: discrepancy.number,
  kindId: DISCREPANCY_KINDS[discrepancy.kind].id,
  kindDesc: DISCREPANCY_KINDS[discrepancy.kind].title,
  statusId: DISCREPANCY_STATES[discrepancy.state].id,
  statusDesc: DISCREPANCY_STATES[discrepancy.state].title,
  warehouseId: discrepancy.warehouseId,
  warehouseName: warehouseNameOf(discrepancy.warehouseId),
  insertDate: momentOf(discrepancy.insertDate),
  updateDate: discrepancy.updateDate && momentOf(discrepancy.updateDate),
  requisitionNo: discrepancy.requisitionNo,
  sourceDocumentNo: discrepancy.referenceNo,
  referenceNo: discrepancy.referenceNo,
  documentNo: discrepancy.documentNo,
  reviewNotes: discrepancy.reviewNotes,
  detailCount: discrepancy.lines.length,
  pendingDetailCount: countOf(discrepancy, null),
  approvedDetailCount: countOf(discrepancy, 'approved'),
  rejectedDetailCount: countOf(discrepancy, 'rejected'),
});

/**
 * What the follow-up may be asked for; a request can leave out any of it, and what is left out
 * does not narrow the list.
 */
type FollowUp = {
  fromDate: string;
  toDate: string;
  warehouseId: string;
  statusId: string;
  kindId: string;
  discrepancyNo: number;
  requisitionNo: number;
  hasDocument: boolean;
  onlyWithPendingDetails: boolean;
  page: number;
  pageSize: number;
};
/**
 * Filters that have the same name in the request and in the row, and so need no code of their own.
 */
const SAME = ['warehouseId', 'statusId', 'kindId', 'discrepancyNo', 'requisitionNo'] as const;

/**
 * Turns the rows around, narrows them by date, builds the sent form and filters that. A missing
 * field in `SAME` falls back to the row's own value and so matches. The comparison is strict: a
 * number sent as text finds nothing. `hasDocument` has three cases: true, false, and undefined for
 * both.
 */
function followUpReply(all: readonly Discrepancy[], asked: Partial<FollowUp>) {
  const { fromDate, toDate, hasDocument, onlyWithPendingDetails, page = 1, pageSize = PAGE_SIZE } = asked;
  // `toReversed` makes a new array, so the list of the business keeps its order.
  const found = all
    .toReversed()
    .filter(({ insertDate }) => {
      // Both bounds are inclusive and compared as text, so they must come in the form that
      // `toServerDate` gives.
      const day = toServerDate(insertDate);
      return (!fromDate || day >= fromDate) && (!toDate || day <= toDate);
    })
    .map(followUpRowOf)
    .filter(
      (row) =>
        SAME.every((field) => (asked[field] ?? row[field]) === row[field]) &&
        (hasDocument === undefined || hasDocument === !!row.documentNo) &&
        (!onlyWithPendingDetails || row.pendingDetailCount > 0),
    );
  // The total and the counts by status cover everything found, not just the page, and statuses
  // without a row are dropped. With 120 found, page 3 of 50 is the slice from 100 to 150, which
  // holds the last 20.
  return {
    page,
    pageSize,
    totalCount: found.length,
    byStatus: Object.values(DISCREPANCY_STATES)
      .map(({ id, title }) => ({
        statusId: id,
        statusDesc: title,
        count: found.filter(({ statusId }) => statusId === id).length,
      }))
      .filter(({ count }) => count),
    list: found.slice((page - 1) * pageSize, page * pageSize),
  };
}

/**
 * The parameter is a plain `object` and is cast, so the compiler does not check that the values
 * have an `id` and a `title`.
 */
const choicesOf = (values: object) =>
  Object.values(values as Record<string, { id: string; title: string }>).map(({ id, title }) => ({
    referenceId: id,
    desc: title,
  }));
const DOMAINS: Readonly<Record<string, object>> = {
  'RequisitionDiscrepancies.DiscrepancyStatus': choicesOf(DISCREPANCY_STATES),
  'RequisitionDiscrepancies.DiscrepancyKind': choicesOf(DISCREPANCY_KINDS),
};

export const reviewRoutes: Area = ({ area, use }) => {
  const discrepancies = use(createDiscrepancies);
  const inv = area('inv');

  // Checks the menu before it hands out the discrepancies of the business; the routes that list or
  // decide go through it.
  const review = (c: Asked) => {
    requireMenu(c, MENU_PATHS.discrepancy);
    return discrepancies.of(businessOf(c));
  };
  // Looks through the lines of all discrepancies of the business, since the path names just the
  // line. The callers write straight to the object returned, so it has to be the stored line and
  // not a copy.
  const openLineOf = (c: Asked) => {
    const id = c.req.param('id');
    for (const { state, lines } of review(c)) {
      const line = lines.find(({ discrepancyDetailId }) => discrepancyDetailId === id);
      if (!line) continue;
      // A line is closed by its own decision, or together with its discrepancy once that is no
      // longer pending.
      if (line.decision || state !== 'pending') throw no('دربارهٔ این ردیف تصمیم گرفته شده است.');
      return line;
    }
    throw no('این ردیف پیدا نشد.');
  };
  // The client sends the status it last saw, and anything but the id of pending is refused.
  const checkState = (currentState: unknown) => {
    if (currentState !== DISCREPANCY_STATES.pending.id) throw no('وضعیت این مغایرت تغییر کرده است.');
  };

  // Registered before `discrepancy/:id`, which would otherwise take `pending` for an id.
  inv.get('discrepancy/pending', (c) =>
    ok(
      review(c)
        .filter(({ state }) => state === 'pending')
        .toReversed()
        .map(headOf),
    ),
  );
  // The follow-up shows the lines too.
  inv.get('discrepancy/:id', (c) => {
    // Does not use `review`, because that names just one of the two menus. An unknown id is
    // answered with null, not refused.
    requireMenu(c, MENU_PATHS.discrepancy, MENU_PATHS.discrepancyFollowUp);
    const id = c.req.param('id');
    const found = discrepancies.of(businessOf(c)).find(({ discrepancyId }) => discrepancyId === id);
    return ok(
      found ? { ...headOf(found), reviewNotes: found.reviewNotes, rows: found.lines.map(lineRowOf) } : null,
    );
  });
  inv.put('discrepancy/detail/:id/reason', async (c) => {
    const line = openLineOf(c);
    const { reason, description } = await readBody(c);
    const text = textOf(description);
    if (typeof reason !== 'string' || !REASONS.has(reason)) throw no('دلیل مغایرت را انتخاب کنید.');
    if (reason === OTHER_REASON && !text) throw no('برای دلیل «سایر» توضیحات الزامی است.');
    if (text.length > DESCRIPTION_MAX) throw no('توضیحات بلند است.');
    // Overwrites an earlier reason and its description together, so the text of an old reason
    // cannot stay behind; an empty text is stored as null. A text of exactly 500 characters still
    // passes the check above.
    Object.assign(line, { reason, reasonDescription: text || null });
    return ok();
  });
  inv.put('discrepancy/detail/:id/:decision{approve|reject}', (c) => {
    const line = openLineOf(c);
    checkState(c.req.query('currentState'));
    // The reason has to be stored by the route above before the line can be decided.
    if (!line.reason) throw no('دلیل مغایرت این ردیف ثبت نشده است.');
    // Once this is set, `openLineOf` refuses the line, so neither its reason nor its decision can
    // be changed through these routes. The state of the discrepancy itself is not touched here.
    line.decision = DECISIONS[c.req.param('decision')] ?? null;
    return ok();
  });
  inv.put('discrepancy/:id/:decision{approve|reject}', async (c) => {
    const id = c.req.param('id');
    const found = review(c).find(({ discrepancyId }) => discrepancyId === id);
    // An id that is not found gives undefined here and gets the same refusal as a discrepancy that
    // is already decided.
    if (found?.state !== 'pending') throw no('این مغایرت دیگر در انتظار بررسی نیست.');
    // The status seen by the client comes in the body here, while the route for a single line
    // reads it from the query.
    checkState((await readBody(c)).currentState);
    discrepancies.decide(businessOf(c), found, DECISIONS[c.req.param('decision')] ?? 'rejected');
    return ok();
  });

  inv.post('report/discrepancyFollowUp', async (c) => {
    requireMenu(c, MENU_PATHS.discrepancyFollowUp);
    return ok(followUpReply(discrepancies.of(businessOf(c)), await readBody<FollowUp>(c)));
  });
  // Answers for the two domains of this module and passes other names on to the next handler of
  // the path.
  area('cor').get('domain', (c, next) => {
    const values = DOMAINS[c.req.query('domain') ?? ''];
    return values ? ok(values) : next();
  });
};

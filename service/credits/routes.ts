/*
 * Lets a seller list, add, edit, delete and end the credits of their customers, and shows each
 * customer's standing. A request first passes the role check, then finds its customer or credit
 * among those of the caller's own business, and only then has its content checked. Changes are
 * made directly in the lists that `credits.linesOf` gives, which the books also read, so the next
 * standing reflects them without a further step.
 */
import { randomUUID } from 'node:crypto';
import type { CreditCustomerRow } from '@/core/lookups/customerCredit';
import { parseServerDate, toServerDate } from '../../src/design/format/dates';
import type { CreditLine, UpdateCreditBody } from '../../src/features/customers/credit/records';
import {
  CREDIT_ROLES,
  CREDIT_TYPE_DOMAIN,
  creditRowActions,
  GUARANTEE_CHEQUE_CREDIT_TYPE,
  lineAmountDigits,
} from '../../src/features/customers/credit/rules';
import { CREDIT_TYPES } from '../../src/fixtures/credits';
import { amountText } from '../../src/fixtures/values';
import { businessOf, requireRole } from '../access';
import { createBooks } from '../books';
import type { Customer } from '../books/customers';
import type { Area } from '../context';
import { no, ok, refusal } from '../replies';
import { type Asked, readBody, textOf } from '../requests';

/** What a body says of a credit; throws when it makes none. */
function contentOf(body: Partial<UpdateCreditBody>): Partial<CreditLine> {
  const type = CREDIT_TYPES.find(({ id }) => id === body.creditType);
  const [from, to] = [textOf(body.fromDate), textOf(body.toDate)];
  if (!type) throw no('نوع اعتبار درست نیست.');
  // Whole digits without a leading zero: '0', '007', '-5' and '1.5' are all refused.
  if (!/^[1-9]\d*$/.test(textOf(body.amount))) throw no('مقدار اعتبار درست نیست.');
  // Compared as text, which follows the calendar because the dates are written year first with
  // fixed widths. A credit of a single day, with both dates equal, passes.
  if (!parseServerDate(from) || !parseServerDate(to) || to < from) throw no('بازهٔ تاریخ اعتبار درست نیست.');
  return {
    creditType: type.id,
    creditTypeDesc: type.meaning,
    amount: Number(body.amount),
    fromDate: `${from}T00:00:00`,
    toDate: `${to}T00:00:00`,
    creditDesc: textOf(body.creditDesc),
    isActive: body.isActive === true,
  };
}

export const creditsArea: Area = ({ area, use }) => {
  const { orders, credits } = use(createBooks);
  const fin = area('fin');

  // The starting point of the lookups below: searching only the customers of the caller's business
  // keeps those of others out of reach.
  const customersOf = (c: Asked) => orders.customersOf(businessOf(c));
  const customerOf = (c: Asked, ownerNetworkId: unknown): Customer => {
    const customer = customersOf(c).find(({ shopNetworkId }) => shopNetworkId === ownerNetworkId);
    if (!customer) throw refusal(404);
    return customer;
  };
  /** A credit of the seller's, with the list that it stands in. */
  const lineOf = (c: Asked, creditId: unknown) => {
    // A request names a credit without its customer, so the customers' lists are searched in turn.
    // The list is returned as well because deleting has to take the line out of it.
    for (const customer of customersOf(c)) {
      const lines = credits.linesOf(customer);
      const line = lines.find((one) => one.creditId === creditId);
      if (line) return { line, lines };
    }
    throw refusal(404);
  };
  /** Whoever may not add credit sees and changes none. */
  const requireRoles = (c: Asked, ...roles: string[]) => {
    // The right to add comes first, so holding only the edit, delete or end role isn't enough.
    for (const role of [CREDIT_ROLES.addCredit, ...roles]) requireRole(c, role);
  };

  function rowOf(customer: Customer): CreditCustomerRow {
    const { active, remaining, balance, used, reserved, cheques } = credits.standingOf(customer);
    return {
      ownerNetworkId: customer.shopNetworkId,
      detailOwnerBusinessName: customer.shopName,
      detailOwnerFullDesc: `${customer.firstName} ${customer.lastName}`,
      detailCode: customer.detailCode,
      isActive: customer.isActive,
      remainingActiveCredit: remaining,
      remainingActiveCreditStr: amountText(remaining),
      activeCredit: active,
      activeCreditStr: amountText(active),
      creditorBalance: balance,
      creditorBalanceStr: amountText(balance),
      usedCredit: used,
      usedCreditStr: amountText(used),
      reservedCredit: reserved,
      reservedCreditStr: amountText(reserved),
      debtWithUnclearedCheque: cheques,
      debtWithUnclearedChequeStr: amountText(cheques),
    };
  }

  area('buz').get('ownerNetworkCredit', (c) => {
    const { ownerNetworkId } = c.req.query();
    // Without an id all customers are listed; an unknown id gives an empty list, not a 404.
    const wanted = customersOf(c).filter((one) => !ownerNetworkId || one.shopNetworkId === ownerNetworkId);
    return ok({ list: wanted.map(rowOf) });
  });
  // Other areas answer this path too.
  area('public').post('listByDomain', async (c, next) =>
    (await readBody(c)).domain === CREDIT_TYPE_DOMAIN ? ok(CREDIT_TYPES) : next(),
  );

  fin.post('credit/list', async (c) => {
    requireRoles(c);
    return ok({ list: credits.linesOf(customerOf(c, (await readBody(c)).ownerNetworkId)) });
  });
  fin.post('credit', async (c) => {
    requireRoles(c);
    const body = await readBody<UpdateCreditBody>(c);
    const customer = customerOf(c, body.ownerNetworkId);
    const content = contentOf(body);
    // `contentOf` accepts this type because an existing credit may have it when edited; a new one
    // would need cheque details, which this body doesn't carry.
    if (content.creditType === GUARANTEE_CHEQUE_CREDIT_TYPE) throw no('اطلاعات چک تضمین فرستاده نشده است.');
    const line = { creditId: randomUUID(), ownerNetworkId: customer.shopNetworkId, ...content };
    // The newest credit stands first, and callers may rely on that order.
    credits.linesOf(customer).unshift(line);
    return ok();
  });
  fin.put('credit', async (c) => {
    requireRoles(c, CREDIT_ROLES.editCredit);
    const body = await readBody<UpdateCreditBody>(c);
    const { line } = lineOf(c, body.creditId);
    const content = contentOf(body);
    // With a receipt, type and amount are fixed, while dates, description and the active flag may
    // still change. The amount is compared in the form the body sends it, as digits.
    const isOther = content.creditType !== line.creditType || body.amount !== lineAmountDigits(line);
    if (line.receiptId && isOther) throw no('نوع و مقدار اعتباری که رسید تضمین دارد تغییر نمی‌کند.');
    // Overwrites the line in place, so its id, its receipt and its place in the list stay. The
    // customer stays too: an `ownerNetworkId` in the body is not looked at.
    Object.assign(line, content);
    return ok();
  });
  fin.post('credit/del', async (c) => {
    requireRoles(c, CREDIT_ROLES.deleteCredit);
    const { creditIds } = await readBody<{ creditIds: string[] }>(c);
    if (!Array.isArray(creditIds)) throw refusal(400);
    // Finds and checks all the credits before the first is removed, so one unknown id or one
    // credit that can't be deleted leaves the lists as they were. An empty array succeeds and
    // changes nothing.
    const found = creditIds.map((creditId) => lineOf(c, creditId));
    if (found.some(({ line }) => !creditRowActions(line).canDelete)) {
      throw no('اعتباری که رسید تضمین آن تأیید شده است حذف نمی‌شود.');
    }
    for (const { line, lines } of found) lines.splice(lines.indexOf(line), 1);
    return ok();
  });
  fin.post('credit/end', async (c) => {
    requireRoles(c, CREDIT_ROLES.endCredit);
    const { line } = lineOf(c, (await readBody(c)).creditId);
    if (!creditRowActions(line).canEnd) throw no('این اعتبار را نمی‌توان پایان داد.');
    // An ended credit stays in the list as a record; it becomes inactive and its last day is
    // today, in the same midnight form that `contentOf` writes.
    Object.assign(line, { isActive: false, toDate: `${toServerDate(new Date())}T00:00:00` });
    return ok();
  });
};

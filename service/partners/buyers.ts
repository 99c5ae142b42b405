/** The customers of a seller: those whom its sales know, here with all that is kept of them. */
import { normalizeMobile } from '../../src/core/text/digits';
import type { BuyerRow } from '../../src/features/customers/partners/buyers/records';
import type { ListRequest } from '../../src/fixtures/gridRequest';
import { businessOf, requireRole } from '../access';
import { createBooks } from '../books';
import { type Customer, FIRST_NEW_NUMBER, newCustomer } from '../books/customers';
import type { Area } from '../context';
import { listPageOf } from '../listPages';
import { PROVINCES } from '../public/routes';
import { no, ok, refusal } from '../replies';
import { codeOf, readBody, textOf } from '../requests';
import { gradeOf, setGrade } from '../sales/rows';

const LEGAL = 2;
/**
 * The row that is listed and the lookup on deletion both use this, so the shopId a client received
 * leads back to the same customer.
 */
const shopIdOf = ({ business, shopNetworkId }: Customer) => business?.shopId ?? shopNetworkId;

/** A customer with a business here goes on trading: the app offers no deletion. */
function buyerRowOf(customer: Customer): BuyerRow {
  // The names before the rest are taken out so that they stay out of the reply. A field added to
  // Customer is sent to the client unless it is named here too.
  const { store, business, warehouseId, creditBalance, openingCredit, receipts, ...row } = customer;
  // A customer keeps the names of province and city, not their ids, so the ids are looked up by
  // name and stay undefined where none matches.
  const province = PROVINCES.find(({ meaning }) => meaning === row.province);
  const grade = gradeOf(customer);
  return {
    ...row,
    shopId: shopIdOf(customer),
    userId: row.shopNetworkId,
    fullName: `${row.firstName} ${row.lastName}`.trim(),
    provinceId: province?.id,
    cityId: province?.cities.find(({ meaning }) => meaning === row.city)?.id,
    shopGradeId: grade.shopGradeId,
    shopGrade: grade.name,
    canDelete: !business,
  };
}

/** What may be changed of a customer, once it is checked. */
function contactFrom(body: Record<string, unknown>, others: readonly Customer[]) {
  // Normalized first, so that the pattern, the search for duplicates and the stored value all work
  // on the same form.
  const mobileNumber = normalizeMobile(textOf(body.mobileNumber));
  if (!/^09\d{9}$/.test(mobileNumber)) throw no('شماره موبایل درست نیست.');
  // When a customer is edited, others must leave that customer out, or saving an unchanged number
  // would be refused.
  if (others.some((one) => one.mobileNumber === mobileNumber)) {
    throw no('مشتری دیگری با این شماره موبایل ثبت شده است.');
  }
  // The province is derived from the city id and is not read from the body. An id that no province
  // has is refused for companies too; only a company that sends no city passes, with both names
  // left blank.
  const province = PROVINCES.find(({ cities }) => cities.some(({ id }) => id === body.cityId));
  const city = province?.cities.find(({ id }) => id === body.cityId);
  // A company may do without.
  if (!city && (body.cityId || body.legalType !== LEGAL)) throw no('شهر مشتری الزامی است.');
  // Leaving isActive out counts as active; only an explicit false turns it off.
  return {
    mobileNumber,
    province: province?.meaning ?? '',
    city: city?.meaning ?? '',
    nickName: textOf(body.nickName),
    tell: codeOf(body.tell),
    address: textOf(body.address),
    postalCode: codeOf(body.postalCode),
    registeredNumber: codeOf(body.registeredNumber),
    economicCode: codeOf(body.economicCode),
    isActive: body.isActive !== false,
  };
}

export const buyerRoutes: Area = ({ area, use }) => {
  const { goods, orders } = use(createBooks);
  // One counter for all businesses, raised before use, so the first customer gets FIRST_NEW_NUMBER
  // + 1.
  let lastNumber = FIRST_NEW_NUMBER;
  const shop = area('shop');

  shop.post('buyer/aggrid', async (c) => {
    const { model, ...request } = await readBody<ListRequest & { model: { legalType: number } }>(c);
    // Filtered by legal type before paging, so totalCount does not include customers of the other
    // type.
    const rows = orders.customersOf(businessOf(c)).filter(({ legalType }) => legalType === model?.legalType);
    const { list, totalRecords } = listPageOf(rows.map(buyerRowOf), request);
    return ok({ list, totalCount: totalRecords });
  });
  shop.post('buyer', async (c) => {
    const body = await readBody(c);
    // Who defines a customer in passing, during a sale, needs a right of their own.
    if (body.isFaceToFace) requireRole(c, 'CustomerDefinition');
    const store = goods.storeOf(businessOf(c));
    if (!store) throw refusal(404);
    const contact = contactFrom(body, orders.customersOf(businessOf(c)));
    const [firstName, lastName] = [textOf(body.firstName), textOf(body.lastName)];
    const shopName = textOf(body.shopName) || `${firstName} ${lastName}`.trim();
    if (!shopName) throw no('نام مشتری الزامی است.');
    // Built only after the checks have passed, so a refused request uses up no number.
    const customer = newCustomer(store, ++lastNumber, {
      ...contact,
      firstName,
      lastName,
      shopName,
      legalType: body.legalType === LEGAL ? LEGAL : 1,
      nationalCode: codeOf(body.nationalCode),
      nationalId: codeOf(body.nationalId),
    });
    setGrade(customer, body.shopGradeId);
    orders.customers.push(customer);
    return ok({ shopNetworkId: customer.shopNetworkId, warehouseId: customer.warehouseId });
  });
  shop.put('buyer', async (c) => {
    const body = await readBody(c);
    // The search stays within the customers of the caller's business; an id from elsewhere ends in
    // 404.
    const own = orders.customersOf(businessOf(c));
    const customer = own.find(({ shopNetworkId }) => shopNetworkId === body.userId);
    if (!customer) throw refusal(404);
    // The arguments are worked out before anything is assigned, so a failed check leaves the
    // customer as it was. Names, legal type and national codes are not in contactFrom and do not
    // change here.
    Object.assign(
      customer,
      contactFrom(
        body,
        own.filter((one) => one !== customer),
      ),
    );
    setGrade(customer, body.shopGradeId);
    return ok();
  });
  shop.delete('buyer/:shopId/:userId', (c) => {
    const { shopId, userId } = c.req.param();
    const customer = orders
      .customersOf(businessOf(c))
      .find((one) => one.shopNetworkId === userId && shopIdOf(one) === shopId);
    if (!customer) throw refusal(404);
    if (customer.business || orders.ofCustomer(customer).length) {
      throw no('این مشتری سفارش دارد و حذف نمی‌شود.');
    }
    // Removed by identity from the shared list, so customersOf must hand out the kept objects
    // themselves. With a copy, indexOf would give -1 and splice would take out the last customer.
    orders.customers.splice(orders.customers.indexOf(customer), 1);
    return ok();
  });
};

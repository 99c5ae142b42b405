/** The customers of a seller: those whom its sales know, here with all that is kept of them. */
import { normalizeMobile } from '../../src/core/digits';
import type { BuyerRow } from '../../src/features/customers/partners/buyers/records';
import { type ListRequest, listPageOf } from '../../src/fixtures/gridRequest';
import { at } from '../../src/fixtures/values';
import { businessOf, requireRole } from '../access';
import type { Area, ServiceContext } from '../context';
import { STORES, storeOf } from '../orders/catalog';
import { type Customer, newCustomer } from '../orders/customers';
import { createOrders } from '../orders/state';
import { PROVINCES } from '../public/routes';
import { no, ok, refusal } from '../replies';
import { readBody, textOf } from '../requests';
import { GRADE } from '../sales/rows';

/** So many persons and companies besides those that trade here. */
const OTHERS = 34;
/** Apart from the numbers that the other customers have. */
const FIRST_OTHER = 1000;
const FIRST_NAMES = ['مهدی', 'زهرا', 'امیر', 'نسرین', 'یاسر', 'الهام', 'جواد', 'پروین'];
const LAST_NAMES = ['رضایی', 'حیدری', 'نیک‌پور', 'شجاعی', 'امینی', 'باقری', 'ملکی'];
const TRADES = ['لوازم یدکی', 'ابزار', 'پخش قطعات', 'تعمیرگاه', 'بازرگانی'];

const digits = (length: number, number: number) => String(10 ** (length - 1) + number * 37);

const codesOf = (legalType: number, number: number) =>
  legalType === 2
    ? {
        nationalId: digits(11, number),
        registeredNumber: digits(10, number),
        economicCode: digits(15, number),
      }
    : { nationalCode: digits(10, number) };

function otherCustomer(store: Customer['store'], index: number): Customer {
  const isCompany = index % 2 === 1;
  const [firstName, lastName] = [at(FIRST_NAMES, index), at(LAST_NAMES, index >> 1)];
  const province = at(PROVINCES, index);
  const shop = `${at(TRADES, index)} ${lastName}`;
  return newCustomer(store, FIRST_OTHER + index, {
    legalType: isCompany ? 2 : 1,
    firstName,
    lastName,
    shopName: isCompany ? `شرکت ${shop}` : index % 4 === 0 ? shop : `${firstName} ${lastName}`,
    nickName: index % 3 === 0 ? `${lastName} ${at(province.cities, index).meaning}` : '',
    // One has none, and cannot be called.
    mobileNumber: index === 2 ? '' : `0936${digits(7, index)}`,
    tell: index % 5 === 0 ? '' : `021${digits(8, index)}`,
    ...codesOf(isCompany ? 2 : 1, index),
    postalCode: digits(10, index),
    province: province.meaning,
    city: at(province.cities, index).meaning,
    isActive: index % 6 !== 5,
  });
}

/** The number of the next new customer; one that is deleted leaves its number unused. */
function createBuyers({ use }: Pick<ServiceContext, 'use'>) {
  const { customers } = use(createOrders);
  for (const [index, customer] of customers.entries()) {
    Object.assign(customer, codesOf(customer.legalType, FIRST_OTHER + index));
  }
  for (const store of STORES) {
    if (!store.sellerShopId) continue;
    for (let index = 0; index < 2 * OTHERS; index++) customers.push(otherCustomer(store, index));
  }
  return { lastNumber: FIRST_OTHER + 2 * OTHERS };
}

const shopIdOf = ({ business, shopNetworkId }: Customer) => business?.shopId ?? shopNetworkId;

/** A customer with a business here goes on trading: the app offers no deletion. */
function buyerRowOf(customer: Customer): BuyerRow {
  const { store, business, warehouseId, creditBalance, ...row } = customer;
  const province = PROVINCES.find(({ meaning }) => meaning === row.province);
  return {
    ...row,
    shopId: shopIdOf(customer),
    userId: row.shopNetworkId,
    fullName: `${row.firstName} ${row.lastName}`.trim(),
    provinceId: province?.id,
    cityId: province?.cities.find(({ meaning }) => meaning === row.city)?.id,
    shopGrade: GRADE.name,
    shopGradeId: GRADE.shopGradeId,
    canDelete: !business,
  };
}

/** What may be changed of a customer, once it is checked. */
function contactFrom(body: Record<string, unknown>, others: readonly Customer[]) {
  const mobileNumber = normalizeMobile(textOf(body.mobileNumber));
  if (!/^09\d{9}$/.test(mobileNumber)) throw no('شماره موبایل درست نیست.');
  if (others.some((one) => one.mobileNumber === mobileNumber)) {
    throw no('مشتری دیگری با این شماره موبایل ثبت شده است.');
  }
  const province = PROVINCES.find(({ cities }) => cities.some(({ id }) => id === body.cityId));
  const city = province?.cities.find(({ id }) => id === body.cityId);
  if (!province || !city) throw no('شهر مشتری الزامی است.');
  return {
    mobileNumber,
    province: province.meaning,
    city: city.meaning,
    nickName: textOf(body.nickName),
    tell: textOf(body.tell),
    address: textOf(body.address),
    postalCode: textOf(body.postalCode),
    registeredNumber: textOf(body.registeredNumber),
    economicCode: textOf(body.economicCode),
    isActive: body.isActive !== false,
  };
}

export const buyerRoutes: Area = ({ area, use }) => {
  const orders = use(createOrders);
  const numbers = use(createBuyers);
  const shop = area('shop');

  shop.post('buyer/aggrid', async (c) => {
    const { model, ...request } = await readBody<ListRequest & { model: { legalType: number } }>(c);
    const rows = orders.customersOf(businessOf(c)).filter(({ legalType }) => legalType === model?.legalType);
    const { list, totalRecords } = listPageOf(rows.map(buyerRowOf), request);
    return ok({ list, totalCount: totalRecords });
  });
  shop.post('buyer', async (c) => {
    const body = await readBody(c);
    // Who defines a customer in passing, during a sale, needs a right of their own.
    if (body.isFaceToFace) requireRole(c, 'CustomerDefinition');
    const store = storeOf(businessOf(c));
    if (!store) throw refusal(404);
    const contact = contactFrom(body, orders.customersOf(businessOf(c)));
    const [firstName, lastName] = [textOf(body.firstName), textOf(body.lastName)];
    const shopName = textOf(body.shopName) || `${firstName} ${lastName}`.trim();
    if (!shopName) throw no('نام مشتری الزامی است.');
    const customer = newCustomer(store, ++numbers.lastNumber, {
      ...contact,
      firstName,
      lastName,
      shopName,
      legalType: body.legalType === 2 ? 2 : 1,
      nationalCode: textOf(body.nationalCode),
      nationalId: textOf(body.nationalId),
    });
    orders.customers.push(customer);
    return ok({ shopNetworkId: customer.shopNetworkId, warehouseId: customer.warehouseId });
  });
  shop.put('buyer', async (c) => {
    const body = await readBody(c);
    const own = orders.customersOf(businessOf(c));
    const customer = own.find(({ shopNetworkId }) => shopNetworkId === body.userId);
    if (!customer) throw refusal(404);
    Object.assign(
      customer,
      contactFrom(
        body,
        own.filter((one) => one !== customer),
      ),
    );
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
    orders.customers.splice(orders.customers.indexOf(customer), 1);
    return ok();
  });
};

/** The suppliers of a business, and what the service knows of people and companies by their codes. */
import { randomUUID } from 'node:crypto';
import { setTimeout as pause } from 'node:timers/promises';
import type { OwnerSource } from '../../src/features/customers/partners/vendors/records';
import { businessOf } from '../access';
import { SUPPLIERS } from '../books/customers';
import { isWarehouse, WAREHOUSES } from '../books/warehouses';
import type { Area } from '../context';
import { perBusiness } from '../perBusiness';
import { no, ok, refusal } from '../replies';
import { codeOf, readBody, textOf } from '../requests';

/**
 * The id may be null, as it is for the network supplier; change and deletion never find such an
 * entry.
 */
type Vendor = OwnerSource & { ownerSourceId: string | null; ownerSourceName: string };

/** One that is known with all, by name only, and one that takes its time. Nobody else is known. */
const IDENTITIES = {
  full: { nationalId: '14001234567', shopName: 'تولیدی البرز', detailCode: 611 },
  nameOnly: { nationalCode: '0045678901', firstName: 'کاوه', lastName: 'رادمنش' },
  slow: { nationalCode: '0078901234', shopName: 'بازرگانی دیرپا', detailCode: 612 },
} as const;
const SLOW_MS = 2500;

/**
 * The given values are spread last and win over the defaults, which is how the starting list sets
 * a null id or forbids deletion.
 */
const vendor = (more: Pick<Vendor, 'ownerSourceName'> & Partial<Vendor>): Vendor => ({
  ownerSourceId: randomUUID(),
  isActive: true,
  isBuyerSelectable: false,
  isFreightCostReimbursable: false,
  isNetworkSupplier: false,
  vendorCanDelete: true,
  ...more,
});

/**
 * Both the change to Latin digits and the search for duplicates run over these fields.
 */
const CODES = ['nationalCode', 'nationalId', 'detailCode'] as const;
/**
 * Position matters: the second name reimburses freight, the third is inactive, and the detail
 * codes run from 520 to 524.
 */
const OTHERS = ['صنایع فولاد کویر', 'پخش مهرگان', 'لاستیک پارسیان', 'روانکار سپهر', 'قطعه‌سازان توس'];

/** The first two are those that purchases come from, so they stay. */
const createVendors = (): Vendor[] => [
  ...SUPPLIERS.map((supplier, index) =>
    vendor({
      ...supplier,
      nationalId: `1010123456${index}`,
      isBuyerSelectable: true,
      purchaseCommissionPercent: 2.5 + index,
      defaultPurchaseWarehouseId: WAREHOUSES[0].warehouseId,
      vendorCanDelete: false,
    }),
  ),
  vendor({ ownerSourceId: null, ownerSourceName: 'شبکه پخش البرز', isNetworkSupplier: true }),
  ...OTHERS.map((ownerSourceName, index) =>
    vendor({
      ownerSourceName,
      detailCode: 520 + index,
      nationalCode: `004567890${index + 2}`,
      isActive: index !== 2,
      isFreightCostReimbursable: index === 1,
    }),
  ),
];

/** The same with its codes in Latin digits; what was not sent stays out. */
function withCodes(body: Partial<OwnerSource>): Partial<OwnerSource> {
  // Fields that are not strings give no pair at all. A pair with undefined would wipe the stored
  // code when a change is assigned.
  const codes = CODES.flatMap((field) =>
    typeof body[field] === 'string' ? [[field, codeOf(body[field])] as const] : [],
  );
  return { ...body, ...Object.fromEntries(codes) };
}

/**
 * Throws at the first rule that is broken. For a change, others must leave out the supplier
 * itself, or its own codes would count as duplicates.
 */
function checkVendor(body: Partial<OwnerSource>, others: readonly Vendor[]): void {
  for (const field of CODES) {
    // Blank codes are passed over, so several suppliers may lack the same one.
    if (body[field] && others.some((one) => one[field] === body[field])) {
      throw no('تامین‌کننده‌ای با این کد پیش از این ثبت شده است.');
    }
  }
  // The terms are looked for in the body, not in what is stored, so a request that sends
  // isBuyerSelectable as true must bring the percent and the warehouse along.
  if (!body.isBuyerSelectable) return;
  const { purchaseCommissionPercent: percent, defaultPurchaseWarehouseId: warehouse } = body;
  // Written as a negated range so that NaN fails as well; 0 and 100 both pass.
  if (typeof percent !== 'number' || !(percent >= 0 && percent <= 100)) throw no('درصد کمیسیون درست نیست.');
  if (!isWarehouse(warehouse)) throw no('این انبار پیدا نشد.');
}

export const vendorRoutes: Area = ({ area }) => {
  const buz = area('buz');
  // The same array comes back for a business each time, so the handlers change it in place; a new
  // array would be lost to the next request.
  const vendorsOf = perBusiness(createVendors);

  buz.post('ownerSource/list', (c) => ok({ list: vendorsOf(businessOf(c)) }));
  buz.post('ownerSource', async (c) => {
    const { ownerSourceDtos = {} } = await readBody<{ ownerSourceDtos: Partial<OwnerSource> }>(c);
    const body = withCodes(ownerSourceDtos);
    const vendors = vendorsOf(businessOf(c));
    const ownerSourceName = textOf(body.ownerSourceName);
    // A detail code alone is not enough: one of the two national codes has to be there.
    if (!ownerSourceName || !(body.nationalCode || body.nationalId))
      throw no('نام و کد تامین‌کننده الزامی است.');
    checkVendor(body, vendors);
    vendors.unshift(vendor({ ...body, ownerSourceName }));
    return ok();
  });
  buz.put('ownerSource', async (c) => {
    const { ownerSourceDtos = {} } = await readBody<{ ownerSourceDtos: Partial<OwnerSource> }>(c);
    const body = withCodes(ownerSourceDtos);
    const vendors = vendorsOf(businessOf(c));
    // The id is first tested for being set, otherwise a null in the body would match the network
    // supplier.
    const own = vendors.find(({ ownerSourceId }) => ownerSourceId && ownerSourceId === body.ownerSourceId);
    if (!own) throw refusal(404);
    checkVendor(
      body,
      vendors.filter((one) => one !== own),
    );
    // Only the fields that were sent are overwritten; the rest keep their stored values.
    Object.assign(own, body);
    return ok();
  });
  buz.post('ownerSource/del', async (c) => {
    const { ownerSourceId: id } = await readBody(c);
    const vendors = vendorsOf(businessOf(c));
    const place = vendors.findIndex(({ ownerSourceId }) => ownerSourceId && ownerSourceId === id);
    if (place < 0) throw refusal(404);
    if (!vendors[place]?.vendorCanDelete) throw no('از این تامین‌کننده خرید شده است و حذف نمی‌شود.');
    vendors.splice(place, 1);
    return ok();
  });

  area('sec').post('detailCode', async (c) => {
    const { nationalCode, nationalId } = await readBody(c);
    // An entry that has a nationalId is matched by that alone, the others by nationalCode.
    const found = Object.values(IDENTITIES).find((one) =>
      'nationalId' in one ? one.nationalId === nationalId : one.nationalCode === nationalCode,
    );
    // Only this one is held back before the reply. Unknown codes are answered at once, with ok and
    // no data instead of a 404.
    if (found === IDENTITIES.slow) await pause(SLOW_MS);
    return ok(found);
  });
};

/** Who works in which warehouse, and what they find there. */

import { randomUUID } from 'node:crypto';
import { addDays } from '../../src/design/format/jalali';
import { MENU_PATHS } from '../../src/frame/navigation/menuPaths';
import { businessOf, requireMenu } from '../access';
import { type Account, type Business, menusOf, personNameOf } from '../accounts';
import { isWarehouse, WAREHOUSES, warehouseNameOf } from '../books/warehouses';
import type { Area, ServiceContext } from '../context';
import { momentOf } from '../orders/rows';
import { perBusiness } from '../perBusiness';
import { no, ok, refusal } from '../replies';
import { type Asked, readBody, requireSession } from '../requests';
import { type Colleague, colleaguesOf } from './people';
import type { Person } from './requisition';

/**
 * One colleague's place in one warehouse. Somebody who works in several has a member for each, and
 * changes and removals go by `warehouseOwnerUserId`, not by the person.
 */
type Member = {
  warehouseOwnerUserId: string;
  warehouseId: string;
  colleague: Colleague;
  isSupervisor: boolean;
  insertDate: Date;
};

/**
 * Taken by position, so the order of `WAREHOUSES` decides where the keepers and the warehouseman
 * are placed.
 */
const [CENTRAL, SHOP] = WAREHOUSES;
/** How many of the other colleagues work in the central warehouse. */
const KEEPERS = 5;

/**
 * Builds the starting staff of a business. The routes below change `members` in place, so later
 * calls for the same business have to get this same array for a change to last.
 */
export function createMembers({ state: { accounts } }: Pick<ServiceContext, 'state'>) {
  return perBusiness((business: Business) => {
    const colleagues = colleaguesOf(accounts, business);
    // `days` says how long ago the person joined.
    const member = (warehouseId: string, colleague: Colleague, isSupervisor: boolean, days = 90): Member => ({
      warehouseOwnerUserId: randomUUID(),
      warehouseId,
      colleague,
      isSupervisor,
      insertDate: addDays(new Date(), -days),
    });
    // The first colleague is taken as the manager and supervises each warehouse.
    const [manager] = colleagues;
    // Being a warehouseman is noted on the account and not on the colleague, so the two are
    // matched by user id. Only the account's first business is looked at.
    const warehouseman = colleagues.find(({ userId }) =>
      accounts.some((one) => one.userId === userId && one.businesses[0]?.isWarehouseman),
    );
    // Colleagues with an account are left out, so the warehouseman found above isn't also entered
    // as a keeper.
    const others = colleagues.filter(({ userId }) => !accounts.some((one) => one.userId === userId));
    // Only the first keeper supervises, as `!index` is true for 0 alone. They joined 40 days
    // apart: the first 300 days ago, the fifth 300 - 4 * 40 = 140. A missing manager or
    // warehouseman simply adds no member.
    return {
      colleagues,
      members: [
        ...(manager ? WAREHOUSES.map(({ warehouseId }) => member(warehouseId, manager, true, 400)) : []),
        ...(warehouseman ? [member(SHOP.warehouseId, warehouseman, false)] : []),
        ...others
          .slice(0, KEEPERS)
          .map((colleague, index) => member(CENTRAL.warehouseId, colleague, !index, 300 - index * 40)),
      ],
    };
  });
}

export const personOf = (c: Asked): Person => {
  const { account } = requireSession(c);
  return { userId: account.userId, name: personNameOf(account) };
};

/**
 * Gives the ids of the warehouses where the user is a member, supervisor or not. Someone who works
 * in none gets an empty set.
 */
export const warehousesOf = (
  membersOf: ReturnType<typeof createMembers>,
  business: Business,
  { userId }: Pick<Account, 'userId'>,
): ReadonlySet<string> =>
  new Set(
    membersOf(business)
      .members.filter(({ colleague }) => colleague.userId === userId)
      .map(({ warehouseId }) => warehouseId),
  );

/** Refuses those who have no menu of the warehouses at all. */
export function requireWarehouseWork(c: Asked): Business {
  const business = businessOf(c);
  if (!menusOf(business).some(({ path }) => path.startsWith('/warehouse/'))) throw refusal(403);
  return business;
}

/**
 * The nested colleague is taken out and replaced by two flat fields, so the rest of that record
 * stays out of the reply.
 */
const memberRowOf = ({ colleague, insertDate, ...member }: Member) => ({
  ...member,
  warehouseName: warehouseNameOf(member.warehouseId),
  ownerUserInfoId: colleague.ownerUserInfoId,
  ownerUserName: colleague.name,
  insertDate: momentOf(insertDate),
});

export const memberRoutes: Area = ({ area, use }) => {
  const membersOf = use(createMembers);
  const inv = area('inv');
  const shop = area('shop');
  // The routes below all come through here, directly or by `find`, so the menu check and the limit
  // to the caller's own business hold for each of them.
  const own = (c: Asked) => {
    requireMenu(c, MENU_PATHS.warehouseAccess);
    return membersOf(businessOf(c));
  };
  const find = async (c: Asked) => {
    const { warehouseOwnerUserId, isSupervisor } = await readBody<Member>(c);
    const { members } = own(c);
    // The search covers only the caller's business, so an id from another one isn't found.
    // `findIndex` then gives -1, `members[-1]` is undefined and the request is refused before
    // `place` is used.
    const place = members.findIndex((one) => one.warehouseOwnerUserId === warehouseOwnerUserId);
    const member = members[place];
    if (!member) throw no('این عضو دیگر در انبار نیست.');
    // Only a real `true` makes a supervisor. A change that leaves the field out therefore takes
    // the role away.
    return { members, place, member, isSupervisor: isSupervisor === true };
  };

  shop.get('warehouse/list', (c) => {
    // Called for its menu check alone; the list of warehouses is the same for each business.
    own(c);
    return ok({ list: WAREHOUSES });
  });
  shop.get('warehouseman/list', (c) =>
    ok(own(c).colleagues.map(({ ownerUserInfoId, name }) => ({ ownerUserInfoId, ownerUserName: name }))),
  );
  inv.post('wrehouseOwnerUser/list', async (c) => {
    const { warehouseId } = await readBody(c);
    const { members } = own(c);
    // An unknown warehouse gives an empty list, not an error.
    return ok({ list: members.filter((member) => member.warehouseId === warehouseId).map(memberRowOf) });
  });
  inv.post('wrehouseOwnerUser', async (c) => {
    const { warehouseId, ownerUserInfoId, isSupervisor } = await readBody(c);
    const { colleagues, members } = own(c);
    const colleague = colleagues.find((one) => one.ownerUserInfoId === ownerUserInfoId);
    if (!isWarehouse(warehouseId) || !colleague) throw refusal(404);
    // An inactive account bars only new entries; the members already listed aren't checked again.
    if (!colleague.isActive) throw no(`حساب «${colleague.name}» غیرفعال است.`);
    // The same person may join another warehouse, but not this one twice. Comparing by identity
    // works because members hold the very objects from `colleagues`.
    if (members.some((one) => one.warehouseId === warehouseId && one.colleague === colleague)) {
      throw no(`«${colleague.name}» عضو این انبار است.`);
    }
    members.push({
      warehouseOwnerUserId: randomUUID(),
      warehouseId,
      colleague,
      isSupervisor: isSupervisor === true,
      insertDate: new Date(),
    });
    return ok();
  });
  inv.put('wrehouseOwnerUser', async (c) => {
    const { member, isSupervisor } = await find(c);
    // `member` is the object in the stored list, so setting the field is the whole update.
    member.isSupervisor = isSupervisor;
    return ok();
  });
  inv.post('wrehouseOwnerUser/del', async (c) => {
    const { members, place } = await find(c);
    members.splice(place, 1);
    return ok();
  });
};

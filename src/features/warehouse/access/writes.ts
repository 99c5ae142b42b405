/*
 * Defines how members are added, given another role and removed, on top of the shared kinds of
 * write. Each definition says how to read the present state from the service, how to describe it
 * to the user and what to send. The member list is the sole source for that state, so a lookup
 * fetches the list of the warehouse and searches it.
 */
import { change, type Edit, removal, step } from '@/core/writes/kinds';
import type { Write } from '@/core/writes/write';
import { addMember, fetchMembers, removeMember, updateMemberRole } from './api';
import type { WarehouseAssignment, WarehouseMember } from './records';
import { roleOf } from './rules';

type OneMember = Pick<WarehouseMember, 'warehouseId' | 'warehouseOwnerUserId'>;
type Role = { isSupervisor: boolean };
const ROLE = 'نقش';
const shownOf = (member: Pick<WarehouseMember, 'isSupervisor'>) => ({ [ROLE]: roleOf(member).label });

const record = ({ warehouseOwnerUserId }: OneMember) => ['warehouse member', warehouseOwnerUserId];
/**
 * Gives `undefined` when the membership is no longer in the list.
 */
const read = async ({ warehouseId, warehouseOwnerUserId }: OneMember) =>
  (await fetchMembers(warehouseId)).find((member) => member.warehouseOwnerUserId === warehouseOwnerUserId);

/** A user works in a warehouse once: in another role they are left as they are. */
const add = step<WarehouseAssignment, WarehouseMember | undefined>({
  // A new member has no membership id yet, so the warehouse and the user identify the record.
  record: ({ warehouseId, ownerUserInfoId }) => ['warehouse member', warehouseId, ownerUserInfoId],
  read: async ({ warehouseId, ownerUserInfoId }) =>
    (await fetchMembers(warehouseId)).find((member) => member.ownerUserInfoId === ownerUserInfoId),
  // A member found with the wanted role counts as added, which covers an earlier attempt whose
  // answer was lost. If u1 is wanted as warehouseman and found as supervisor, this is false,
  // `canStart` is false too, and `moved` words the message.
  isDone: (member, { isSupervisor }) => !!member && !!member.isSupervisor === isSupervisor,
  canStart: (member) => !member,
  moved: (member) =>
    `«${member?.ownerUserName ?? ''}» هم‌اکنون «${roleOf(member ?? {}).label}» این انبار است؛ نقش او را در فهرست اعضا ویرایش کنید.`,
  send: addMember,
});

/** One after another, up to the first that fails. */
const addAll: Write<readonly WarehouseAssignment[], void> = async (assignments, form) => {
  // Each addition is awaited before the next starts, and a failure leaves the rest unsent. Running
  // the same list again is possible, since those already stored satisfy `isDone`.
  for (const assignment of assignments) await add(assignment, form);
};

export const memberWrites = {
  addAll,

  changeRole: change<OneMember & Edit<Role>, Role, WarehouseMember>({
    record,
    read,
    // Null and missing become false, so they do not differ from an unticked box.
    valuesOf: ({ isSupervisor }) => ({ isSupervisor: !!isSupervisor }),
    names: { isSupervisor: ROLE },
    textOf: (_, role) => roleOf(role).label,
    // The edit carries just the ids and the role. The body is built from the `member` handed over
    // here, which has the remaining fields.
    send: ({ isSupervisor }, _, member) => updateMemberRole(member, isSupervisor),
  }),

  remove: removal<OneMember & Pick<WarehouseMember, 'isSupervisor'>, WarehouseMember>({
    record,
    read,
    seen: shownOf,
    facts: shownOf,
    send: ({ warehouseOwnerUserId }) => removeMember(warehouseOwnerUserId),
  }),
};

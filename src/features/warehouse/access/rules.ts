/*
 * Holds the pure rules for warehouse roles: choosing them, turning a choice into assignments,
 * leaving out those who are members already, and ordering and labelling members. A choice is a map
 * from user to role, which gives a user at most one role and remembers the order of choosing. The
 * functions return new maps and arrays and leave their arguments unchanged.
 */
import type {
  RoleSelection,
  WarehouseAssignment,
  WarehouseCandidate,
  WarehouseMember,
  WarehouseRole,
} from './records';

export const ROLES = {
  warehouseman: { label: 'انباردار', tone: 'info' },
  supervisor: { label: 'سرپرست انبار', tone: 'warning' },
} as const;

/**
 * A missing or null `isSupervisor` counts as a warehouseman.
 */
export const roleOf = ({ isSupervisor }: Pick<WarehouseMember, 'isSupervisor'>) =>
  ROLES[isSupervisor ? 'supervisor' : 'warehouseman'];

/** Gives a user the role in place of the other one, or takes it away again. */
export function toggleRole(selection: RoleSelection, userId: string, role: WarehouseRole): RoleSelection {
  // Works on a copy, so a holder that compares by identity notices the change.
  const next = new Map(selection);
  // The same role again removes the user, and another role replaces the first without moving the
  // key. A user who is removed and chosen again goes to the end.
  if (next.get(userId) === role) next.delete(userId);
  else next.set(userId, role);
  return next;
}

export const countRole = (selection: RoleSelection, role: WarehouseRole): number =>
  [...selection.values()].filter((chosen) => chosen === role).length;

/** Supervisors first. */
export function assignmentsOf(warehouseId: string, selection: RoleSelection): WarehouseAssignment[] {
  // Keeps the order of the choice within a role. For b and c as warehousemen and a as supervisor
  // the result is a, b, c.
  const withRole = (role: WarehouseRole) =>
    [...selection]
      .filter(([, chosen]) => chosen === role)
      .map(([ownerUserInfoId]) => ({ warehouseId, ownerUserInfoId, isSupervisor: role === 'supervisor' }));
  return [...withRole('supervisor'), ...withRole('warehouseman')];
}

type Person = Pick<WarehouseMember, 'ownerUserInfoId'>;

export function availableCandidates(
  candidates: readonly WarehouseCandidate[],
  members: readonly Person[],
): WarehouseCandidate[] {
  // A member without a user id adds `undefined` or null here, which matches no candidate.
  const taken = new Set(members.map(({ ownerUserInfoId }) => ownerUserInfoId));
  return candidates.filter(({ ownerUserInfoId }) => !taken.has(ownerUserInfoId));
}

/** What is left to add of a selection. */
export function withoutMembers(selection: RoleSelection, members: readonly Person[]): RoleSelection {
  const taken = new Set(members.map(({ ownerUserInfoId }) => ownerUserInfoId));
  return new Map([...selection].filter(([userId]) => !taken.has(userId)));
}

/**
 * `compare` can be taken off the collator, because its getter returns a function already bound to
 * it. The one collator serves every comparison of a sort.
 */
const { compare } = new Intl.Collator('fa');

/** Supervisors first, each group by name. */
export const sortMembers = (members: readonly WarehouseMember[]): WarehouseMember[] =>
  [...members].sort(
    (one, other) =>
      Number(!!other.isSupervisor) - Number(!!one.isSupervisor) ||
      compare(one.ownerUserName ?? '', other.ownerUserName ?? ''),
  );

/** The service takes the whole member back. */
export const roleBodyOf = (member: WarehouseMember, isSupervisor: boolean) => ({
  ...member,
  parentDataId: member.warehouseId,
  isSupervisor,
});

/** A user of the business who works in a warehouse. */
export type WarehouseMember = {
  warehouseOwnerUserId: string;
  warehouseId: string;
  warehouseName?: string | null;
  ownerUserInfoId?: string | null;
  ownerUserName?: string | null;
  /** Otherwise a warehouseman. */
  isSupervisor?: boolean | null;
  insertDate?: string | null;
};

/** A user who may be made a member. */
export type WarehouseCandidate = { ownerUserInfoId: string; ownerUserName?: string | null };

export type WarehouseRole = 'warehouseman' | 'supervisor';

/** The roles chosen for new members, by user, in the order of the choice. */
export type RoleSelection = ReadonlyMap<string, WarehouseRole>;

/** A member that is to be. */
export type WarehouseAssignment = { warehouseId: string; ownerUserInfoId: string; isSupervisor: boolean };

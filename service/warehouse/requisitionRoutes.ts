/*
 * Binds the paths for requisitions and collection batches to handlers from two modules, one for
 * collecting and one for bills of lading. The handlers do the work and the checks; nothing is kept
 * here. The one answer written in place gives the carriers when the body names no level, and
 * otherwise hands the request on with `next`.
 */
import type { Area } from '../context';
import { ok } from '../replies';
import { readBody } from '../requests';
import * as billOfLading from './billOfLading';
import { CARRIERS } from './carriers';
import * as collecting from './collecting';

export const requisitionRoutes: Area = ({ area }) => {
  const inv = area('inv');

  inv.get('sellerRequisition', collecting.listRequisitions);
  inv.get('requisitionDetail/:id', collecting.listLines);
  inv.put('requisitionDetail', collecting.countLine);
  inv.put('requisition/stateChange', collecting.changeState);
  inv.post('requisition/del', collecting.callOff);
  inv.post('collectionBatch', collecting.formBatch);
  inv.put('collectionBatch/stateChange', collecting.confirmBatch);
  inv.put('collectionBatch/dissolve', collecting.dissolveBatch);

  inv.get('requisition/:id', billOfLading.showBill);
  inv.put('requisition', billOfLading.writeBill);
  // Other screens ask for accounts of a level.
  area('fin').post('detail/list', async (c, next) =>
    (await readBody(c)).level ? next() : ok({ list: CARRIERS }),
  );
};

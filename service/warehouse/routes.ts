import type { Area } from '../context';
import { memberRoutes } from './access';
import { warehouseControl } from './control';
import { locationRoutes } from './locations';
import { receiptRoutes } from './receipts';
import { requisitionRoutes } from './requisitionRoutes';
import { reviewRoutes } from './review';
import { stockRoutes } from './stock';
import { transferRoutes } from './transfers';

/** The warehouses: what leaves them, reaches them, lies in them, and who works there. */
export const warehouseArea: Area = (context) => {
  memberRoutes(context);
  // Before what answers to any requisition's id.
  transferRoutes(context);
  receiptRoutes(context);
  requisitionRoutes(context);
  stockRoutes(context);
  locationRoutes(context);
  reviewRoutes(context);
  warehouseControl(context);
};

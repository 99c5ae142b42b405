/*
 * Maps the state of the open sheet to the component that draws it. Each name in the union carries
 * just the data its sheet needs, so a sheet cannot be opened without it.
 */
import type { CreditCustomerRow } from '@/core/lookups/customerCredit';
import { CreditConfirmSheet } from './CreditConfirmSheet';
import { CreditFilterSheet } from './CreditFilterSheet';
import { CreditFormSheet } from './CreditFormSheet';
import type { StatusFilter } from './customers';
import type { CreditLine } from './records';

export type OpenCreditSheet =
  | { name: 'filter' }
  | { name: 'add'; customer: CreditCustomerRow }
  | { name: 'edit'; customer: CreditCustomerRow; line: CreditLine }
  | { name: 'delete' | 'end'; line: CreditLine };

type CreditSheetProps = {
  sheet: OpenCreditSheet;
  status: StatusFilter;
  onStatus: (status: StatusFilter) => void;
  onClose: () => void;
};

/** The sheet that is open over the customers. */
export function CreditSheet({ sheet, status, onStatus, onClose }: CreditSheetProps) {
  switch (sheet.name) {
    case 'filter':
      return <CreditFilterSheet status={status} onApply={onStatus} onClose={onClose} />;
    case 'add':
      return <CreditFormSheet customer={sheet.customer} onClose={onClose} />;
    case 'edit':
      // Passing `line` is what turns the form from adding to editing.
      return <CreditFormSheet customer={sheet.customer} line={sheet.line} onClose={onClose} />;
    // Only 'delete' and 'end' are left here, which fits `kind`. A new name needs a case of its own
    // above.
    default:
      return <CreditConfirmSheet kind={sheet.name} line={sheet.line} onClose={onClose} />;
  }
}

/*
 * Picks the sheet to draw over the cheque list from one value, so two sheets cannot be open
 * together. The sheets do not know each other: the detail sheet reports a choice, and this
 * component turns it into the next value for show. Passing null to show closes whatever is open.
 */
import { ChequeActionSheet } from './ChequeActionSheet';
import { ChequeDetailSheet } from './ChequeDetailSheet';
import { ChequeEditSheet } from './ChequeEditSheet';
import { ChequeFilterSheet } from './ChequeFilterSheet';
import { ChequeHistorySheet } from './ChequeHistorySheet';
import type { Cheque, ChequeDirection } from './records';
import type { ChequeAction } from './rules';

/**
 * The name decides which other fields exist: a filter carries no cheque, and an action needs both
 * the cheque and the chosen action. A new name also needs its own case in the switch below.
 */
export type OpenChequeSheet =
  | { name: 'filter' }
  | { name: 'detail' | 'edit' | 'history'; cheque: Cheque }
  | { name: 'action'; cheque: Cheque; action: ChequeAction };

type ChequeSheetProps = {
  sheet: OpenChequeSheet;
  direction: ChequeDirection;
  show: (sheet: OpenChequeSheet | null) => void;
  /** The states that the list is narrowed to. */
  stateIds: readonly string[];
  onFilter: (stateIds: string[]) => void;
};

/** The sheet that is open over the cheques. */
export function ChequeSheet({ sheet, direction, show, stateIds, onFilter }: ChequeSheetProps) {
  const close = () => show(null);
  switch (sheet.name) {
    case 'filter':
      return (
        <ChequeFilterSheet
          value={stateIds}
          onApply={(chosen) => {
            // Applying is followed by closing here, since the filter sheet does neither step
            // itself. Clearing arrives the same way, as an empty array.
            onFilter(chosen);
            close();
          }}
          onClose={close}
        />
      );
    // Edit, history and action replace the detail sheet and carry the same cheque along. Closing
    // one of them goes back to the list, not to the details.
    case 'detail': {
      const { cheque } = sheet;
      return (
        <ChequeDetailSheet
          cheque={cheque}
          direction={direction}
          onEdit={() => show({ name: 'edit', cheque })}
          onHistory={() => show({ name: 'history', cheque })}
          onAction={(action) => show({ name: 'action', cheque, action })}
          onClose={close}
        />
      );
    }
    case 'edit':
      return <ChequeEditSheet cheque={sheet.cheque} direction={direction} onClose={close} />;
    case 'history':
      return <ChequeHistorySheet cheque={sheet.cheque} onClose={close} />;
    case 'action':
      return (
        <ChequeActionSheet
          cheque={sheet.cheque}
          direction={direction}
          action={sheet.action}
          onClose={close}
        />
      );
  }
}

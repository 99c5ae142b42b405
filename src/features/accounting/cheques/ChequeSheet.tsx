import { ChequeActionSheet } from './ChequeActionSheet';
import { ChequeDetailSheet } from './ChequeDetailSheet';
import { ChequeEditSheet } from './ChequeEditSheet';
import { ChequeHistorySheet } from './ChequeHistorySheet';
import type { Cheque, ChequeDirection } from './records';
import type { ChequeAction } from './rules';

export type OpenChequeSheet =
  | { name: 'detail' | 'edit' | 'history'; cheque: Cheque }
  | { name: 'action'; cheque: Cheque; action: ChequeAction };

type ChequeSheetProps = {
  sheet: OpenChequeSheet;
  direction: ChequeDirection;
  show: (sheet: OpenChequeSheet | null) => void;
};

/** The sheet that is open for a cheque. */
export function ChequeSheet({ sheet, direction, show }: ChequeSheetProps) {
  const { cheque } = sheet;
  const close = () => show(null);
  switch (sheet.name) {
    case 'detail':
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
    case 'edit':
      return <ChequeEditSheet cheque={cheque} onClose={close} />;
    case 'history':
      return <ChequeHistorySheet cheque={cheque} onClose={close} />;
    case 'action':
      return <ChequeActionSheet cheque={cheque} action={sheet.action} onClose={close} />;
  }
}

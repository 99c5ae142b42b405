/*
 * Draws the one sheet that the given value names, and turns what is done in it into the next value
 * for show. Sheets follow each other this way: choosing a kind leads to the form, and the detail
 * sheet leads to the form or to the deletion. Closing is show(null) throughout, and nothing about
 * the open sheet is stored here.
 */
import { AppButton } from '@/design/feedback/AppButton';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { DeletePartnerSheet } from '../DeletePartnerSheet';
import { BuyerDetailSheet } from './BuyerDetailSheet';
import { BuyerFilterSheet } from './BuyerFilterSheet';
import { BuyerFormSheet } from './BuyerFormSheet';
import { useDeleteBuyer } from './queries';
import type { BuyerFilters, BuyerKind, BuyerRow, BuyerTab } from './records';
import { buyerKindOf, buyerShopOrName } from './rules';

const TEXTS = {
  add: 'مشتری تازه',
  private: 'مشتری حقیقی',
  legal: 'مشتری حقوقی',
  remove: 'حذف مشتری',
  question: (name: string) => `مشتری «${name}» حذف شود؟`,
} as const;

/**
 * The name tells which other fields there are, so a deletion without a row does not compile. A
 * form carries its kind even with a row, because a new customer has no row to read it from.
 */
export type OpenBuyerSheet =
  /** A new customer, of the kind that is listed. */
  | { name: 'add' | 'filters' }
  /** Without a row the customer is a new one. */
  | { name: 'form'; kind: BuyerKind; row?: BuyerRow }
  | { name: 'detail' | 'delete'; row: BuyerRow };

type BuyerSheetProps = {
  sheet: OpenBuyerSheet;
  tab: BuyerTab;
  filters: BuyerFilters;
  onFilters: (filters: BuyerFilters) => void;
  show: (sheet: OpenBuyerSheet | null) => void;
};

/** The sheet that is open over the list of customers. */
export function BuyerSheet({ sheet, tab, filters, onFilters, show }: BuyerSheetProps) {
  const close = () => show(null);
  // Each name of the union has its case and there is no default. A new name needs a case here, or
  // nothing would be drawn for it.
  switch (sheet.name) {
    case 'filters':
      return <BuyerFilterSheet value={filters} onApply={onFilters} onClose={close} />;
    case 'add':
      // The form needs one kind, and the tab 'all' names none, so it is asked for first. On the
      // tab 'legal' the form for a company opens at once.
      return tab === 'all' ? (
        <PickKindSheet onPick={(kind) => show({ name: 'form', kind })} onClose={close} />
      ) : (
        <BuyerFormSheet kind={tab} onClose={close} />
      );
    case 'form':
      return <BuyerFormSheet kind={sheet.kind} row={sheet.row} onClose={close} />;
    // The row is the one that was pressed, handed on to the next sheet without being read again.
    // Its kind comes from the row and not from the tab, which may be 'all'.
    case 'detail': {
      const { row } = sheet;
      return (
        <BuyerDetailSheet
          row={row}
          onEdit={() => show({ name: 'form', kind: buyerKindOf(row), row })}
          onDelete={() => show({ name: 'delete', row })}
          onClose={close}
        />
      );
    }
    case 'delete':
      return <DeleteSheet row={sheet.row} onClose={close} />;
  }
}

type PickKindSheetProps = { onPick: (kind: BuyerKind) => void; onClose: () => void };

function PickKindSheet({ onPick, onClose }: PickKindSheetProps) {
  return (
    <BottomSheet visible testID="sheet-buyer-kind" title={TEXTS.add} onClose={onClose}>
      <AppButton testID="btn-buyer-kind-private" title={TEXTS.private} onPress={() => onPick('private')} />
      <AppButton
        testID="btn-buyer-kind-legal"
        variant="secondary"
        title={TEXTS.legal}
        onPress={() => onPick('legal')}
      />
    </BottomSheet>
  );
}

/**
 * A component of its own, so that the hook for deleting is in use only while this sheet is open.
 * The promise of the deletion is handed on, which lets the sheet stay open and show the reason
 * when it is refused.
 */
function DeleteSheet({ row, onClose }: { row: BuyerRow; onClose: () => void }) {
  const removal = useDeleteBuyer();
  return (
    <DeletePartnerSheet
      partner="buyer"
      title={TEXTS.remove}
      question={TEXTS.question(buyerShopOrName(row))}
      remove={() => removal.mutateAsync(row)}
      onClose={onClose}
    />
  );
}

import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useTheme } from '@/design/theme';
import { canAddRow } from '../rules';
import { SavedPayments, type SavedPaymentsProps } from './SavedPayments';
import { AddRowButton, DraftActions } from './sectionParts';
import type { usePaymentDraft } from './sectionWrites';

type PaymentSectionProps = SavedPaymentsProps & {
  /** How the test identifiers of the form begin, where several stand on one screen. */
  prefix?: string;
  form: Pick<ReturnType<typeof usePaymentDraft>, 'open' | 'close' | 'isSaving'>;
  /** The fields of a further payment; null while the form is closed. */
  children: ReactNode;
  canSave: boolean;
  onSave: () => void;
  addLabel: string;
  /** Each payment waits for the picture of the last one, and says so. */
  imageFirst?: string;
};

/** One way to pay: what was registered, and the form of a further payment. */
export function PaymentSection({
  prefix,
  form,
  children,
  canSave,
  onSave,
  addLabel,
  imageFirst,
  ...saved
}: PaymentSectionProps) {
  const theme = useTheme();
  const { kind, payments } = saved;
  const name = prefix ?? kind;
  const isOpen = children !== null;
  return (
    <View style={{ gap: theme.space[3] }}>
      <SavedPayments {...saved} />
      {children}
      {isOpen && (
        <DraftActions
          testID={`${name}-draft`}
          canSave={canSave}
          saving={form.isSaving}
          onSave={onSave}
          onDiscard={payments.length ? form.close : undefined}
        />
      )}
      <AddRowButton
        testID={`btn-${name}-add`}
        label={addLabel}
        disabled={!canAddRow(isOpen, payments, !!imageFirst)}
        hint={isOpen ? undefined : imageFirst}
        onPress={form.open}
      />
    </View>
  );
}

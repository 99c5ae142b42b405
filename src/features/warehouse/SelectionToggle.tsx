/*
 * Draws one pill whose label, icon and active look follow isSelecting; the caller holds that state
 * and changes it in onToggle.
 */
import { PillButton } from '@/design/feedback/PillButton';

type SelectionToggleProps = { isSelecting: boolean; onToggle: () => void; testID: string };

/** Begins and ends the choice of several rows. */
export const SelectionToggle = ({ isSelecting, onToggle, testID }: SelectionToggleProps) => (
  <PillButton
    testID={testID}
    label={isSelecting ? 'پایان انتخاب' : 'انتخاب'}
    icon={isSelecting ? 'close' : 'checkbox-multiple-marked-outline'}
    active={isSelecting}
    onPress={onToggle}
  />
);

/*
 * Lets the user tick cheque states and hands the chosen ids to onApply. Ticks are kept in a local
 * draft, so closing the sheet discards them and the list stays as it was. Clearing does not go
 * through the draft: it applies an empty list straight away.
 */
import { useState } from 'react';
import { QueryView } from '@/design/lists/QueryView';
import { CheckRow } from '@/design/sheets/CheckRow';
import { FilterSheet } from '@/design/sheets/FilterSheet';
import { FormSection } from '@/design/sheets/FormSection';
import { useChequeStates } from './queries';

const TEXTS = {
  title: 'فیلتر چک‌ها',
  states: 'وضعیت چک',
  failed: 'دریافت وضعیت‌های چک انجام نشد.',
  clear: 'پاک کردن',
  apply: 'اعمال فیلترها',
} as const;

type ChequeFilterSheetProps = {
  /** The chosen states. */
  value: readonly string[];
  onApply: (stateIds: string[]) => void;
  onClose: () => void;
};

export function ChequeFilterSheet({ value, onApply, onClose }: ChequeFilterSheetProps) {
  // Copied because the prop is read-only, and read on mount alone: a later change of value does
  // not reach an open sheet.
  const [chosen, setChosen] = useState([...value]);
  const states = useChequeStates();
  return (
    <FilterSheet
      testID="sheet-cheque-filters"
      title={TEXTS.title}
      onClose={onClose}
      reset={{ testID: 'btn-cheque-filters-clear', title: TEXTS.clear, onPress: () => onApply([]) }}
      apply={{ testID: 'btn-cheque-filters-apply', title: TEXTS.apply, onPress: () => onApply(chosen) }}
    >
      <FormSection title={TEXTS.states}>
        <QueryView query={states} failed={TEXTS.failed} skeletons={[120]}>
          {(rows) =>
            rows.map(({ id, meaning }) => (
              <CheckRow
                key={id}
                testID={`check-cheque-state-${id}`}
                label={meaning}
                checked={chosen.includes(id)}
                onChange={(checked) => {
                  // The id is removed first in both cases, so ticking cannot store it twice. From
                  // ['a', 'b'], ticking 'a' gives ['b', 'a'] and unticking it gives ['b'].
                  const others = chosen.filter((one) => one !== id);
                  setChosen(checked ? [...others, id] : others);
                }}
              />
            ))
          }
        </QueryView>
      </FormSection>
    </FilterSheet>
  );
}

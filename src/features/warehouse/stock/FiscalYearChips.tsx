/*
 * Loads the fiscal years and shows them as chips, of which one can be chosen. The choice belongs
 * to the caller: `value` comes in, and a tap goes out through `onChange`. `QueryView` stands
 * between the query and the chips.
 */
import { defaultFiscalYearOf, type FiscalYear, useFiscalYears } from '@/core/lookups/fiscalYears';
import { toPersianDigits } from '@/core/text/digits';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { QueryView } from '@/design/lists/QueryView';
import { FormSection } from '@/design/sheets/FormSection';

const TEXTS = { title: 'سال مالی', failed: 'فهرست سال‌های مالی دریافت نشد.' } as const;
const SKELETONS = [44] as const;

export type FiscalYearId = FiscalYear['fiscalYearId'];

type FiscalYearChipsProps = {
  /** Null: the default year. */
  value: FiscalYearId | null;
  /**
   * Nothing here calls it for the default year. While `value` is null that year is only shown as
   * chosen, so the caller has to work out the default itself when it needs the id.
   */
  onChange: (fiscalYearId: FiscalYearId) => void;
  testID: string;
};

export function FiscalYearChips({ value, onChange, testID }: FiscalYearChipsProps) {
  const query = useFiscalYears();
  return (
    <FormSection title={TEXTS.title}>
      <QueryView query={query} failed={TEXTS.failed} skeletons={SKELETONS}>
        {(years) => (
          <ChipGroup
            testID={testID}
            accessibilityLabel={TEXTS.title}
            options={years.map(({ fiscalYearId, fiscalYear }) => ({
              value: fiscalYearId,
              label: toPersianDigits(fiscalYear ?? ''),
            }))}
            value={value ?? defaultFiscalYearOf(years)?.fiscalYearId}
            onChange={onChange}
          />
        )}
      </QueryView>
    </FormSection>
  );
}

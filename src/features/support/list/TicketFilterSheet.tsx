/*
 * Lets the user narrow the ticket list by date range, status and priority. The choices gather in a
 * draft that starts from the filters in force, and the list learns of them only when apply hands
 * the whole draft to onApply. The status and priority sections come from one table, which ties a
 * field of the filters to the constants that fill it.
 */
import { useState } from 'react';
import { DateRangeField } from '@/design/calendar/DateRangeField';
import { parseServerDate, toServerDate } from '@/design/format/dates';
import { QueryView } from '@/design/lists/QueryView';
import { CheckRow } from '@/design/sheets/CheckRow';
import { FilterSheet } from '@/design/sheets/FilterSheet';
import { FormSection } from '@/design/sheets/FormSection';
import { useSupportConstants } from '../queries';
import { EMPTY_FILTERS, type TicketFilters } from './request';

const TEXTS = {
  title: 'فیلتر درخواست‌ها',
  clear: 'پاک کردن',
  apply: 'اعمال',
  range: 'تاریخ ثبت',
  failed: 'دریافت این فهرست انجام نشد.',
} as const;

/**
 * The literal types of "as const" let draft[field] and rows[domain] type-check. A further entry
 * also needs its query in rows.
 */
const CHOICES = [
  { field: 'statuses', domain: 'status', title: 'وضعیت' },
  { field: 'priorities', domain: 'priority', title: 'اولویت' },
] as const;

/**
 * Null passes through, so an open end of the range stays open.
 */
const dayOf = (date: Date | null) => date && toServerDate(date);

type TicketFilterSheetProps = {
  value: TicketFilters;
  onApply: (filters: TicketFilters) => void;
  onClose: () => void;
};

export function TicketFilterSheet({ value, onApply, onClose }: TicketFilterSheetProps) {
  // Takes value at the first render only; a later change of the prop does not reach the draft.
  const [draft, setDraft] = useState(value);
  // The hooks are called here by name, not inside the map below, which keeps their order fixed
  // between renders.
  const rows = { status: useSupportConstants('status'), priority: useSupportConstants('priority') };
  return (
    <FilterSheet
      testID="sheet-support-filter"
      title={TEXTS.title}
      onClose={onClose}
      reset={{
        testID: 'btn-support-filter-clear',
        title: TEXTS.clear,
        // Empties the draft alone; the list keeps its filters until apply is pressed.
        onPress: () => setDraft(EMPTY_FILTERS),
      }}
      apply={{
        testID: 'btn-support-filter-apply',
        title: TEXTS.apply,
        onPress: () => onApply(draft),
      }}
    >
      <FormSection title={TEXTS.range}>
        <DateRangeField
          testID="input-support-range"
          value={{ from: parseServerDate(draft.fromDate), to: parseServerDate(draft.toDate) }}
          onChange={({ from, to }) => setDraft({ ...draft, fromDate: dayOf(from), toDate: dayOf(to) })}
        />
      </FormSection>
      {CHOICES.map(({ field, domain, title }) => (
        <FormSection key={field} title={title}>
          <QueryView query={rows[domain]} failed={TEXTS.failed} skeletons={[36]}>
            {(constants) =>
              constants.map(({ id, title: name }) => (
                <CheckRow
                  key={id}
                  testID={`check-support-${field}-${id}`}
                  label={name}
                  checked={draft[field].includes(id)}
                  onChange={(checked) => {
                    // Taking the id out first means it cannot be held twice: with ["1", "2"],
                    // checking "1" gives ["2", "1"].
                    const others = draft[field].filter((other) => other !== id);
                    setDraft({ ...draft, [field]: checked ? [...others, id] : others });
                  }}
                />
              ))
            }
          </QueryView>
        </FormSection>
      ))}
    </FilterSheet>
  );
}

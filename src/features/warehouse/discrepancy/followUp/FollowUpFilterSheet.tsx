/*
 * Lets the user edit a draft of the follow-up filters and hands it over in one piece on apply. The
 * draft starts from the applied filters, each field writes its part through change, and closing
 * the sheet passes nothing on. A mistake in the dates blocks applying, but is shown only after the
 * first try. The choices for warehouse, status and kind come in as queries, so those fields can
 * show their own loading and failure.
 */
import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { DateField } from '@/design/calendar/DateField';
import { parseServerDate, toServerDate } from '@/design/format/dates';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { FieldError, showMistake } from '@/design/inputs/FieldError';
import { TextField } from '@/design/inputs/TextField';
import { FieldArea } from '@/design/layout/typedField';
import { SelectField } from '@/design/pickers/SelectField';
import { CheckRow } from '@/design/sheets/CheckRow';
import { FilterSheet } from '@/design/sheets/FilterSheet';
import { FormSection } from '@/design/sheets/FormSection';
import { useTheme } from '@/design/theme';
import type { useFollowUpChoices } from './queries';
import type { FollowUpFilters } from './records';
import { EMPTY_FOLLOW_UP_FILTERS, followUpDateError } from './rules';

const TEXTS = {
  title: 'فیلتر مغایرت‌ها',
  from: 'از تاریخ ثبت',
  to: 'تا تاریخ ثبت',
  warehouse: 'انبار',
  allWarehouses: 'همه انبارها',
  status: 'وضعیت',
  allStatuses: 'همه وضعیت‌ها',
  kind: 'نوع مغایرت',
  allKinds: 'همه انواع',
  number: 'شماره مغایرت',
  requisition: 'شماره رسید یا حواله',
  document: 'سند حسابداری',
  onlyPending: 'فقط مغایرت‌های دارای ردیف در انتظار تصمیم',
  apply: 'اعمال فیلتر',
  clear: 'پاک کردن',
} as const;

const DOCUMENT_OPTIONS = [
  { value: 'all', label: 'همه' },
  { value: 'with', label: 'دارای سند' },
  { value: 'without', label: 'بدون سند' },
] as const;

type FollowUpFilterSheetProps = {
  /**
   * Read once, as the start of the draft. A later change of this prop does not reach a sheet that
   * is already open.
   */
  value: FollowUpFilters;
  choices: ReturnType<typeof useFollowUpChoices>;
  /** Closes the sheet too. */
  onApply: (filters: FollowUpFilters) => void;
  onClose: () => void;
};

export function FollowUpFilterSheet({ value, choices, onApply, onClose }: FollowUpFilterSheetProps) {
  const { space } = useTheme();
  // The draft. It differs from the applied filters until onApply is called, so half-finished input
  // causes no request.
  const [filters, setFilters] = useState(value);
  // Holds the date error back until the first press on apply, so a user who is still picking the
  // second day is not told off early.
  const [wasTried, setTried] = useState(false);
  // Warehouses are turned into options below: those without an id are dropped, as they could not
  // be told from no choice, and a missing name falls back to the id. The status and kind fields
  // take their options from the query itself.
  const { warehouses, statuses, kinds } = choices;
  // Worked out anew on each render and not stored, so after a failed try the message goes away as
  // soon as the dates are right.
  const dateError = followUpDateError(filters);
  // Merges into the latest draft rather than the one of this render, so two changes made before
  // the next render are both kept.
  const change = (part: Partial<FollowUpFilters>) => setFilters((before) => ({ ...before, ...part }));

  // The draft holds days as server date strings while the field works with dates, so the value is
  // converted both ways. A cleared day skips the conversion and is stored as the empty value it
  // is.
  const dayField = (field: 'fromDay' | 'toDay', testID: string, label: string) => (
    <DateField
      testID={testID}
      label={label}
      value={parseServerDate(filters[field])}
      onChange={(day) => change({ [field]: day && toServerDate(day) })}
    />
  );
  // The number is kept as the text that was typed. The number pad is no more than a hint to the
  // keyboard, so pasted text can still hold other characters.
  const numberField = (field: 'discrepancyNo' | 'requisitionNo', testID: string, label: string) => (
    <TextField
      testID={testID}
      label={label}
      ltr
      keyboardType="number-pad"
      value={filters[field]}
      onChangeText={(text) => change({ [field]: text })}
    />
  );

  return (
    <FilterSheet
      testID="sheet-discrepancy-followup-filter"
      title={TEXTS.title}
      onClose={onClose}
      reset={{
        testID: 'btn-followup-filter-clear',
        title: TEXTS.clear,
        // Empties the draft alone. The list keeps its filters until apply is pressed, so clearing
        // and then closing changes nothing.
        onPress: () => setFilters(EMPTY_FOLLOW_UP_FILTERS),
      }}
      apply={{
        testID: 'btn-followup-filter-apply',
        title: TEXTS.apply,
        // The error is the one of the current render, so the decision does not wait for setTried
        // to take effect. With an error the sheet stays open and the message appears; without one
        // onApply gets the draft and also closes the sheet, so onClose is not called here.
        onPress: () => {
          setTried(true);
          if (dateError) showMistake();
          else onApply(filters);
        },
      }}
    >
      <FieldArea style={{ gap: space[1] }}>
        <Pair>
          {dayField('fromDay', 'input-followup-from', TEXTS.from)}
          {dayField('toDay', 'input-followup-to', TEXTS.to)}
        </Pair>
        {wasTried && dateError && (
          <View testID="followup-date-error">
            <FieldError text={dateError} />
          </View>
        )}
      </FieldArea>
      <SelectField
        testID="select-followup-warehouse"
        label={TEXTS.warehouse}
        placeholder={TEXTS.allWarehouses}
        query={warehouses}
        options={(warehouses.data ?? [])
          .filter(({ warehouseId }) => warehouseId)
          .map(({ warehouseId, warehouseName }) => ({
            value: warehouseId,
            label: warehouseName || warehouseId,
          }))}
        value={filters.warehouseId}
        clearable
        onChange={(warehouseId) => change({ warehouseId })}
      />
      <SelectField
        testID="select-followup-status"
        label={TEXTS.status}
        placeholder={TEXTS.allStatuses}
        query={statuses}
        value={filters.statusId}
        clearable
        onChange={(statusId) => change({ statusId })}
      />
      <SelectField
        testID="select-followup-kind"
        label={TEXTS.kind}
        placeholder={TEXTS.allKinds}
        query={kinds}
        value={filters.kindId}
        clearable
        onChange={(kindId) => change({ kindId })}
      />
      <Pair>
        {numberField('discrepancyNo', 'input-followup-number', TEXTS.number)}
        {numberField('requisitionNo', 'input-followup-requisition', TEXTS.requisition)}
      </Pair>
      <FormSection title={TEXTS.document}>
        <ChipGroup
          testID="followup-document"
          accessibilityLabel={TEXTS.document}
          options={DOCUMENT_OPTIONS}
          value={filters.document}
          onChange={(document) => change({ document })}
        />
      </FormSection>
      <CheckRow
        testID="check-followup-pending"
        label={TEXTS.onlyPending}
        checked={filters.onlyWithPendingDetails}
        onChange={(onlyWithPendingDetails) => change({ onlyWithPendingDetails })}
      />
    </FilterSheet>
  );
}

/**
 * Puts two fields side by side. The type asks for exactly two children, and as their places don't
 * change the index is good enough as a key.
 */
function Pair({ children }: { children: [ReactNode, ReactNode] }) {
  const { space } = useTheme();
  return (
    <View style={[styles.pair, { gap: space[2] }]}>
      {children.map((field, index) => (
        <View key={index} style={styles.half}>
          {field}
        </View>
      ))}
    </View>
  );
}

/**
 * Equal flex with no minimum width keeps the two halves the same size, even if one field's content
 * is wider than its half.
 */
const styles = StyleSheet.create({ pair: { flexDirection: 'row' }, half: { flex: 1, minWidth: 0 } });

/*
 * Edits the report parameters in a draft of its own and hands them over only when the user applies
 * them. The draft keeps dates as parsed values and document numbers as typed text. The numbers are
 * parsed anew at each render, so a wrong range shows while typing and also blocks applying.
 * Resetting skips the draft and applies the empty filters at once.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { DateRangeField } from '@/design/calendar/DateRangeField';
import { parseServerDate, toServerDate } from '@/design/format/dates';
import { showMistake } from '@/design/inputs/FieldError';
import { TextField } from '@/design/inputs/TextField';
import { CheckRow } from '@/design/sheets/CheckRow';
import { FilterSheet } from '@/design/sheets/FilterSheet';
import { useTheme } from '@/design/theme';
import {
  EMPTY_FILTERS,
  isNumberRangeInvalid,
  parseDocumentNumber,
  RANGE_ERROR,
  type ReviewFilters,
} from './filters';

const TEXTS = {
  title: 'پارامترهای گزارش',
  fromDate: 'از تاریخ',
  toDate: 'تا تاریخ',
  fromCode: 'از شماره',
  toCode: 'تا شماره',
  unbalanced: 'مشاهده همراه با اسناد ناتراز',
} as const;

/**
 * Turns the filters into what the fields can edit. A missing number becomes an empty text, and a
 * present one is shown in Persian digits, so parseDocumentNumber must be able to read those back.
 */
const draftOf = ({ fromDate, toDate, fromCode, toCode, withUnBalanced }: ReviewFilters) => ({
  dates: { from: parseServerDate(fromDate), to: parseServerDate(toDate) },
  fromCode: toPersianDigits(fromCode ?? ''),
  toCode: toPersianDigits(toCode ?? ''),
  withUnBalanced,
});

type ReviewFilterSheetProps = {
  value: ReviewFilters;
  onApply: (filters: ReviewFilters) => void;
  onClose: () => void;
};

export function ReviewFilterSheet({ value, onApply, onClose }: ReviewFilterSheetProps) {
  const { space } = useTheme();
  // The filters are read once, when the sheet mounts. A later change of value doesn't touch a
  // draft in progress.
  const [draft, setDraft] = useState(() => draftOf(value));
  // Builds on the draft of the current render, so parts that change together belong in one call;
  // of two calls in a row the second would undo the first.
  const change = (part: Partial<typeof draft>) => setDraft({ ...draft, ...part });
  const { from, to } = draft.dates;
  const fromCode = parseDocumentNumber(draft.fromCode);
  const toCode = parseDocumentNumber(draft.toCode);
  const isReversed = isNumberRangeInvalid(fromCode, toCode);

  // Hands over a complete set of filters, not just what has changed. A date that isn't set goes
  // out as undefined.
  const apply = () => {
    // Nothing is applied while the range is wrong. The message itself already stands under the
    // second number field.
    if (isReversed) return showMistake();
    onApply({
      fromDate: from ? toServerDate(from) : undefined,
      toDate: to ? toServerDate(to) : undefined,
      fromCode,
      toCode,
      withUnBalanced: draft.withUnBalanced,
    });
  };

  // Closing by onClose applies nothing, so the edits are lost with the draft.
  return (
    <FilterSheet
      testID="sheet-account-review-filters"
      title={TEXTS.title}
      onClose={onClose}
      reset={{ testID: 'btn-account-review-reset', onPress: () => onApply(EMPTY_FILTERS) }}
      apply={{ testID: 'btn-account-review-apply', onPress: apply }}
    >
      <DateRangeField
        testID="account-review-dates"
        fromLabel={TEXTS.fromDate}
        toLabel={TEXTS.toDate}
        value={draft.dates}
        onChange={(dates) => change({ dates })}
      />
      <View style={[styles.codes, { gap: space[3] }]}>
        <View style={styles.fill}>
          <TextField
            testID="input-account-review-from-code"
            label={TEXTS.fromCode}
            ltr
            keyboardType="number-pad"
            value={draft.fromCode}
            onChangeText={(text) => change({ fromCode: text })}
          />
        </View>
        <View style={styles.fill}>
          <TextField
            testID="input-account-review-to-code"
            label={TEXTS.toCode}
            ltr
            keyboardType="number-pad"
            value={draft.toCode}
            onChangeText={(text) => change({ toCode: text })}
            error={isReversed ? RANGE_ERROR : undefined}
          />
        </View>
      </View>
      <CheckRow
        testID="check-account-review-unbalanced"
        label={TEXTS.unbalanced}
        checked={draft.withUnBalanced}
        onChange={(withUnBalanced) => change({ withUnBalanced })}
      />
    </FilterSheet>
  );
}

/**
 * A minWidth of 0 lets both number fields shrink to equal halves. They align at the top because
 * the error under the second makes it taller than the first.
 */
const styles = StyleSheet.create({
  fill: { flex: 1, minWidth: 0 },
  codes: { flexDirection: 'row', alignItems: 'flex-start' },
});

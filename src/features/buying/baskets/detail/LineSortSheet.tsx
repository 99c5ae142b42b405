/*
 * Offers the orders in which a basket's lines can be listed, and names the one in force. Picking
 * an option applies it at once: its field and direction are copied into the query, and the filters
 * stay as they are. The selected radio and the label rest on the same comparison, so they cannot
 * disagree.
 */
import { View } from 'react-native';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { RadioRow } from '@/design/sheets/RadioRow';
import type { LineQuery } from '../lineQuery';

const TITLE = 'چیدمان اقلام';

type LineSort = Pick<LineQuery, 'sortField' | 'sortDir'>;

/**
 * Labels must be unique, as they serve as React keys; so must the pairs of field and direction,
 * which make up the test ids.
 */
export const LINE_SORT_OPTIONS = [
  { sortField: null, sortDir: 'asc', label: 'پیش‌فرض (ترتیب ردیف)' },
  { sortField: 'price', sortDir: 'asc', label: 'قیمت: کم به زیاد' },
  { sortField: 'price', sortDir: 'desc', label: 'قیمت: زیاد به کم' },
  { sortField: 'discount', sortDir: 'desc', label: 'درصد تخفیف: بیشترین' },
  { sortField: 'discount', sortDir: 'asc', label: 'درصد تخفیف: کمترین' },
  { sortField: 'netAmount', sortDir: 'desc', label: 'ارزش خالص: زیاد به کم' },
  { sortField: 'netAmount', sortDir: 'asc', label: 'ارزش خالص: کم به زیاد' },
  { sortField: 'qty', sortDir: 'desc', label: 'تعداد: بیشترین' },
  { sortField: 'qty', sortDir: 'asc', label: 'تعداد: کمترین' },
] as const satisfies (LineSort & { label: string })[];

/**
 * Without a field the direction does not count: null with 'desc' still selects the default option.
 * With a field both must match, so price descending does not select price ascending.
 */
const isChosen = (option: LineSort, { sortField, sortDir }: LineSort) =>
  option.sortField === sortField && (sortField === null || option.sortDir === sortDir);

/** Names the order of the lines; undefined for the server's own. */
export const lineSortLabel = (query: LineSort): string | undefined =>
  query.sortField === null ? undefined : LINE_SORT_OPTIONS.find((option) => isChosen(option, query))?.label;

type LineSortSheetProps = { value: LineQuery; onApply: (query: LineQuery) => void; onClose: () => void };

export function LineSortSheet({ value, onApply, onClose }: LineSortSheetProps) {
  return (
    <BottomSheet visible testID="sheet-basket-line-sort" title={TITLE} onClose={onClose}>
      <View accessibilityRole="radiogroup" accessibilityLabel={TITLE}>
        {LINE_SORT_OPTIONS.map((option) => {
          const { sortField, sortDir, label } = option;
          // The default option writes 'asc' along with the null field, so no direction is left
          // over from an earlier choice.
          return (
            <RadioRow
              key={label}
              testID={`line-sort-${sortField ?? 'default'}-${sortDir}`}
              label={label}
              selected={isChosen(option, value)}
              onPress={() => onApply({ ...value, sortField, sortDir })}
            />
          );
        })}
      </View>
    </BottomSheet>
  );
}

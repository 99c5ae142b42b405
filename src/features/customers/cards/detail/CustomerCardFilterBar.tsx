/*
 * Puts the two filters of the statement in a row: a button that opens the date range sheet, and
 * chips for the role. The only state held here is whether the sheet is open; the range and the
 * role belong to the parent and change through its callbacks. A picked role is handed on at once,
 * a range only when the sheet applies it.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ChipGroup, type ChipOption } from '@/design/inputs/ChipGroup';
import { FilterButton } from '@/design/sheets/FilterButton';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { CustomerCardRangeSheet } from './CustomerCardRangeSheet';
import type { ChosenRange } from './range';

type CustomerCardFilterBarProps = {
  range: ChosenRange;
  onApplyRange: (range: ChosenRange) => void;
  roleOptions: readonly ChipOption<number>[];
  role: number;
  onRoleChange: (role: number) => void;
};

/** Which part of the account the statement shows. */
export function CustomerCardFilterBar({
  range,
  onApplyRange,
  roleOptions,
  role,
  onRoleChange,
}: CustomerCardFilterBarProps) {
  const { space } = useTheme();
  const [isChoosing, setIsChoosing] = useState(false);
  // The two dates count as one filter: the button shows 1 with either or both set, and 0 with
  // neither.
  const { fromDate, toDate } = range.dates;
  return (
    <View style={[styles.bar, { gap: space[2] }]}>
      <FilterButton
        testID="btn-customer-card-filters"
        count={fromDate || toDate ? 1 : 0}
        onPress={() => setIsChoosing(true)}
      />
      <View style={styles.roles}>
        <ChipGroup
          testID="customer-card-role"
          accessibilityLabel="نقش گردش حساب"
          options={roleOptions}
          value={role}
          onChange={onRoleChange}
        />
      </View>
      <SheetHolder sheet={isChoosing}>
        {() => (
          <CustomerCardRangeSheet
            range={range}
            onApply={(next) => {
              // Only this path hands a range to the parent. `onClose` skips it, so leaving the
              // sheet keeps the range as it was.
              onApplyRange(next);
              setIsChoosing(false);
            }}
            onClose={() => setIsChoosing(false)}
          />
        )}
      </SheetHolder>
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', alignItems: 'center' },
  roles: { flex: 1, minWidth: 0 },
});

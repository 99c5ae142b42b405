import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { SearchField } from '@/design/inputs/SearchField';
import { StepsAside } from '@/design/layout/StepsAside';
import { ListCaption } from '@/design/lists/ListCaption';
import { FilterButton } from '@/design/sheets/FilterButton';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';

type ListSearchProps = {
  search: {
    text: string;
    type: (text: string) => void;
    filterCount: number;
    /** Takes the text and the filters back. */
    clear: () => void;
  };
  placeholder: string;
  label: string;
  /** The list is read for the first time. */
  busy: boolean;
  /** What was found. */
  caption: string;
  /** The test ids of the parts contain this name. */
  name: string;
  /** Draws the sheet of the filters. */
  children: (close: () => void) => ReactNode;
};

/** Narrows a list by a text and by filters, and says what it holds then. */
export function ListSearch({ search, placeholder, label, busy, caption, name, children }: ListSearchProps) {
  const { space } = useTheme();
  const [isFiltering, setFiltering] = useState(false);
  return (
    <>
      <SearchField
        testID={`input-${name}-search`}
        placeholder={placeholder}
        accessibilityLabel={label}
        value={search.text}
        onChangeText={search.type}
        busy={busy}
      />
      <View style={[styles.row, { gap: space[2] }]}>
        <View style={styles.fill}>
          <ListCaption
            testID={`${name}-count`}
            text={caption}
            clearTestID={`btn-${name}-clear-filters`}
            onClear={search.filterCount > 0 || search.text.trim() ? search.clear : undefined}
          />
        </View>
        <StepsAside>
          <FilterButton
            testID={`btn-${name}-filter`}
            count={search.filterCount}
            onPress={() => setFiltering(true)}
          />
        </StepsAside>
      </View>
      <SheetHolder sheet={isFiltering}>{() => children(() => setFiltering(false))}</SheetHolder>
    </>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1, minWidth: 0 },
});

/*
 * Holds the choice between a grid and a list for the catalog and draws the two radio buttons that
 * change it. A press goes through the setter of the hook into one stored choice, and the value
 * read back from there decides which button looks chosen. The toggle keeps no state of its own.
 */
import { Pressable, StyleSheet, View } from 'react-native';
import { MdiIcon } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import { createStoredChoice } from '@/frame/start/storedChoice';

export type CatalogLayout = 'grid' | 'list';

const layoutChoice = createStoredChoice<CatalogLayout>({
  key: 'catalogLayout',
  // Text other than 'grid' is read as 'list', so an unknown stored value falls back to the list.
  parse: (text) => (text === 'grid' ? 'grid' : 'list'),
  format: (layout) => layout,
});

/** One choice for the whole app. */
export function useCatalogLayout(): { layout: CatalogLayout; setLayout: (layout: CatalogLayout) => void } {
  return { layout: layoutChoice.useChoice().value, setLayout: layoutChoice.choose };
}

/**
 * The order here is the order of the buttons. `as const` keeps the values literal, which lets
 * `setLayout` take them as a `CatalogLayout`.
 */
const LAYOUTS = [
  { value: 'grid', label: 'نمای کارتی', icon: 'view-grid-outline' },
  { value: 'list', label: 'نمای فهرستی', icon: 'view-list-outline' },
] as const;

export function LayoutToggle() {
  const { layout: shown, setLayout } = useCatalogLayout();
  const { color, radius, space } = useTheme();
  return (
    <View testID="catalog-layout" accessibilityRole="radiogroup" style={[styles.row, { gap: space[1] }]}>
      {LAYOUTS.map(({ value: layout, label, icon }) => {
        // Drives both the colours and the checked state that a screen reader announces.
        const isChosen = layout === shown;
        return (
          <Pressable
            key={layout}
            testID={`catalog-layout-${layout}`}
            accessibilityRole="radio"
            accessibilityLabel={label}
            accessibilityState={{ checked: isChosen }}
            hitSlop={4}
            onPress={() => setLayout(layout)}
            style={[
              styles.button,
              { borderRadius: radius.md, backgroundColor: isChosen ? color.accentDefault : color.bgSurface },
            ]}
          >
            <MdiIcon name={icon} size={20} color={isChosen ? color.textOnAccent : color.textSecondary} />
          </Pressable>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  button: { width: 36, height: 36, alignItems: 'center', justifyContent: 'center' },
});

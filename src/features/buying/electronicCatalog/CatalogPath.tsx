/*
 * Shows where the buyer stands in the catalog and offers the moves from there. The position is a
 * Walk that the caller owns: nothing here changes it, each press builds a new one and passes it to
 * `go`. The crumbs lead back up through categories and brand, while the chips lead on to all items
 * of a category or out to the gallery route. Crumb and ActionChip only draw and report presses.
 */
import { router } from 'expo-router';
import { Pressable, StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { MISSING } from '@/design/format/money';
import { MdiIcon, type MdiName } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import { canGoUp, levelOf, oneUp, START, type Walk } from './walk';

const TEXTS = {
  path: 'مسیر دسته‌بندی',
  up: 'بازگشت',
  allBrands: 'همه برندها',
  allCategories: 'همه دسته‌ها',
  gallery: 'مشاهده در گالری',
} as const;

/**
 * hasBrands tells whether the store's catalog begins with brands; it decides which root crumb
 * comes first and how its current state is found.
 */
type CatalogPathProps = { walk: Walk; hasBrands: boolean; go: (walk: Walk) => void };

/** The way into the catalog, with a way back to each of its steps. */
export function CatalogPath({ walk, hasBrands, go }: CatalogPathProps) {
  const { space } = useTheme();
  const { brand, path, showsAllItems } = walk;
  // Spreading START first resets everything but the brand, so the categories are left and the
  // brand is kept. It serves the brand crumb, and also the root crumb of a store without brands.
  const toBrand = () => go({ ...START, brand });
  // A category crumb cuts the path after itself: in engine › oil, pressing index 0 gives a path of
  // engine alone. The last crumb counts as current only while all items are not shown; once they
  // are, it becomes pressable and leads back to the sub-categories.
  return (
    <View
      testID="ecatalog-path"
      accessibilityLabel={TEXTS.path}
      style={[styles.wrap, { columnGap: space[1], rowGap: space[1] }]}
    >
      {canGoUp(walk) && (
        <Crumb testID="ecatalog-up" icon="arrow-right" label={TEXTS.up} onPress={() => go(oneUp(walk))} />
      )}
      {hasBrands ? (
        <Crumb
          testID="ecatalog-all-brands"
          label={TEXTS.allBrands}
          isCurrent={levelOf(walk, hasBrands) === 'brands'}
          onPress={() => go(START)}
        />
      ) : (
        <Crumb
          testID="ecatalog-all-categories"
          label={TEXTS.allCategories}
          isCurrent={!path.length}
          onPress={toBrand}
        />
      )}
      {brand && (
        <Crumb
          testID="ecatalog-brand"
          icon="chevron-left"
          label={brand.title || MISSING}
          isCurrent={!path.length}
          onPress={toBrand}
        />
      )}
      {path.map((node, index) => (
        <Crumb
          key={node.id}
          testID={`ecatalog-crumb-${index}`}
          icon="chevron-left"
          label={node.title}
          isCurrent={node === path.at(-1) && !showsAllItems}
          onPress={() => go({ ...START, brand, path: path.slice(0, index + 1) })}
        />
      ))}
    </View>
  );
}

type WaysToItemsProps = { storeId: string; walk: Walk; go: (walk: Walk) => void };

/** Past the sub-categories, and over to the gallery. */
export function WaysToItems({ storeId, walk, go }: WaysToItemsProps) {
  const { space } = useTheme();
  // The category chip is offered only where it changes something: the current category has
  // children and their items aren't shown yet. A category without children has no level to skip.
  const { brand, path, showsAllItems } = walk;
  // The deepest category of the path, or undefined at the top, where only the gallery chip
  // remains.
  const category = path.at(-1);
  // Showing all items keeps brand and path and switches one flag, so going back still knows the
  // category. The gallery receives the store and, if there is one, the brand's key; the category
  // is not passed on. Leaving out the brand parameter altogether avoids sending an undefined
  // value.
  return (
    <View style={[styles.wrap, { gap: space[2] }]}>
      {!!category?.children.length && !showsAllItems && (
        <ActionChip
          testID="btn-ecatalog-all-items"
          icon="view-grid-outline"
          label={`همه کالاهای ${category.title}`}
          onPress={() => go({ ...walk, showsAllItems: true })}
        />
      )}
      <ActionChip
        testID="btn-ecatalog-gallery"
        icon="shopping-search-outline"
        label={TEXTS.gallery}
        onPress={() =>
          router.push({
            pathname: '/seller-catalog',
            params: { seller: storeId, ...(brand ? { brand: brand.key } : {}) },
          })
        }
      />
    </View>
  );
}

type CrumbProps = {
  label: string;
  icon?: MdiName;
  /** The place that the screen shows. */
  isCurrent?: boolean;
  /**
   * Not called for the current crumb, since that one is disabled.
   */
  onPress: () => void;
  testID: string;
};

/**
 * The current crumb is announced as selected and disabled, and its background takes precedence
 * over the pressed one. A long label shrinks to one line, so a single crumb can't be wider than
 * the row.
 */
function Crumb({ label, icon, isCurrent = false, onPress, testID }: CrumbProps) {
  const { color, radius, space } = useTheme();
  return (
    <Pressable
      testID={testID}
      accessibilityRole="button"
      accessibilityState={{ selected: isCurrent, disabled: isCurrent }}
      disabled={isCurrent}
      hitSlop={4}
      onPress={onPress}
      style={({ pressed }) => [
        styles.crumb,
        {
          gap: space[1],
          paddingHorizontal: space[2],
          borderRadius: radius.md,
          backgroundColor: isCurrent ? color.accentSubtle : pressed ? color.bgSurfaceSunken : 'transparent',
        },
      ]}
    >
      {icon && <MdiIcon name={icon} size={16} color={color.textMuted} />}
      <AppText
        variant="label"
        tone={isCurrent ? 'accent' : 'secondary'}
        numberOfLines={1}
        style={styles.label}
      >
        {label}
      </AppText>
    </Pressable>
  );
}

type ActionChipProps = { label: string; icon: MdiName; onPress: () => void; testID: string };

/**
 * Unlike a crumb it has a border and no current state: it stands for an action and not for a
 * place.
 */
function ActionChip({ label, icon, onPress, testID }: ActionChipProps) {
  const { color, radius, space } = useTheme();
  return (
    <Pressable
      testID={testID}
      accessibilityRole="button"
      onPress={onPress}
      style={({ pressed }) => [
        styles.chip,
        {
          gap: space[1],
          paddingHorizontal: space[2],
          borderRadius: radius.full,
          borderColor: color.borderDefault,
          backgroundColor: pressed ? color.bgSurfaceSunken : color.bgSurface,
        },
      ]}
    >
      <MdiIcon name={icon} size={18} color={color.accentDefault} />
      <AppText variant="label" numberOfLines={1} style={styles.label}>
        {label}
      </AppText>
    </Pressable>
  );
}

/**
 * The wrapping row lets a deep path run over several lines. flexShrink on the label, together with
 * the maxWidth of its parent, is what makes a long title shorten instead of pushing past the edge.
 */
const styles = StyleSheet.create({
  wrap: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center' },
  crumb: { maxWidth: '100%', minHeight: 32, flexDirection: 'row', alignItems: 'center' },
  chip: { maxWidth: '100%', minHeight: 36, flexDirection: 'row', alignItems: 'center', borderWidth: 1 },
  label: { flexShrink: 1 },
});

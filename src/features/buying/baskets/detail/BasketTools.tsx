/*
 * Renders the controls over a basket's lines: the campaign card for a basket of goods, the filter
 * and sort buttons, and two ways to add items. Apart from the gallery, each control reports the
 * name of a sheet through `onOpen`, and the parent decides what to open. The gallery leaves the
 * screen and carries the basket along in the route parameters. The query is read here but not
 * changed.
 */
import { useRouter } from 'expo-router';
import { Pressable, StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { MdiIcon, type MdiName } from '@/design/MdiIcon';
import { FilterButton } from '@/design/sheets/FilterButton';
import { useTheme } from '@/design/theme';
import { type LineQuery, lineQueryCount } from '../lineQuery';
import type { ShownBasket } from '../shownBasket';
import { BasketCampaignCard } from './BasketCampaignCard';
import { lineSortLabel } from './LineSortSheet';

const TEXTS = { sort: 'چیدمان', fromList: 'از لیست', fromGallery: 'از گالری' } as const;

type BasketToolsProps = {
  basket: ShownBasket;
  /**
   * Read twice: for the count on the filter button, and for the label and highlight of the sort
   * button.
   */
  query: LineQuery;
  /** Other items may be added. */
  takesItems: boolean;
  /**
   * The gallery has no name here because it is a route and not a sheet. 'campaign' can come from a
   * basket of kind 'goods' alone.
   */
  onOpen: (sheet: 'filter' | 'sort' | 'list' | 'campaign') => void;
};

/** Stands above the lines of a basket: how they are shown, and the ways to add others. */
export function BasketTools({ basket, query, takesItems, onOpen }: BasketToolsProps) {
  const { color, space } = useTheme();
  const router = useRouter();
  // These fields are also what the gallery receives as parameters: the seller to show, and the id,
  // title and kind of the basket that is being filled.
  const { id, kind, storeId, storeName, title } = basket;
  // An empty label means that no sorting is worth naming: the button then carries its bare caption
  // and is not highlighted. With a label, the caption, a colon and the label are joined, and the
  // button counts as selected.
  const sortLabel = lineSortLabel(query);

  // The gallery is one of the tabs under this screen; pushed, it would bring a second set of them.
  const toGallery = () =>
    router.dismissTo({
      pathname: '/seller-catalog',
      params: { seller: storeId, basket: id, basketTitle: title, basketKind: kind, storeName },
    });

  // The pieces are returned as siblings, so the spacing between them is up to the parent. The
  // divider's negative margins carry it space[4] past the content on both sides, which has to
  // match the parent's horizontal padding if the line is to run from edge to edge.
  return (
    <>
      {kind === 'goods' && (
        <BasketCampaignCard orderHeaderId={id} storeId={storeId} onOpen={() => onOpen('campaign')} />
      )}
      <View style={[styles.tools, { gap: space[2] }]}>
        <FilterButton
          testID="btn-basket-line-filter"
          count={lineQueryCount(query)}
          onPress={() => onOpen('filter')}
        />
        <SmallButton
          testID="btn-basket-sort"
          icon="sort"
          label={sortLabel ? `${TEXTS.sort}: ${sortLabel}` : TEXTS.sort}
          active={!!sortLabel}
          onPress={() => onOpen('sort')}
        />
        {takesItems && (
          <>
            <SmallButton
              testID="btn-basket-from-list"
              icon="playlist-plus"
              label={TEXTS.fromList}
              onPress={() => onOpen('list')}
            />
            <SmallButton
              testID="btn-basket-from-gallery"
              icon="shopping-search-outline"
              label={TEXTS.fromGallery}
              onPress={toGallery}
            />
          </>
        )}
      </View>
      <View
        testID="basket-tools-divider"
        style={{ height: 2, marginHorizontal: -space[4], backgroundColor: color.accentDefault }}
      />
    </>
  );
}

type SmallButtonProps = {
  label: string;
  icon: MdiName;
  onPress: () => void;
  testID: string;
  /** For a button that shows whether something is set. */
  active?: boolean;
};

/**
 * Leaving `active` out differs from passing false. The sort button passes a boolean and is
 * announced as selected or not; the two adding buttons pass nothing, so no selected state is
 * announced for them. Both cases look the same on screen as long as `active` is not true.
 */
function SmallButton({ label, icon, onPress, testID, active }: SmallButtonProps) {
  const { color, controlHeight, radius, space } = useTheme();
  return (
    <Pressable
      testID={testID}
      accessibilityRole="button"
      accessibilityLabel={label}
      accessibilityState={active === undefined ? undefined : { selected: active }}
      onPress={onPress}
      style={({ pressed }) => [
        styles.small,
        {
          gap: space[1],
          minHeight: controlHeight.md,
          paddingHorizontal: space[3],
          borderRadius: radius.full,
          borderColor: color.accentDefault,
          backgroundColor: active ? color.primary100 : color.bgSurface,
          opacity: pressed ? 0.7 : 1,
        },
      ]}
    >
      <MdiIcon name={icon} size={16} color={color.accentDefault} />
      <AppText variant="caption" tone="accent">
        {label}
      </AppText>
    </Pressable>
  );
}

/**
 * Wrapping lets the buttons run on to a second row on a narrow screen, where up to four of them
 * stand side by side.
 */
const styles = StyleSheet.create({
  tools: { flexDirection: 'row', flexWrap: 'wrap' },
  small: { flexDirection: 'row', alignItems: 'center', borderWidth: 1 },
});

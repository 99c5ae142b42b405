/*
 * Lists the warehouses whose access can be managed and opens the members of the one that is
 * pressed. The outer component supplies the menu frame and the screen, while the inner one loads
 * the warehouses and holds the search text. Filtering happens on the device over the loaded list,
 * so typing changes the rows and the caption but not the arguments of the query. The caption, the
 * empty state and the cards all draw on the same filtered list.
 */
import { router } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { Warehouse } from '@/core/lookups/warehouses';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { EmptyState } from '@/design/feedback/EmptyState';
import { MISSING } from '@/design/format/money';
import { SearchField } from '@/design/inputs/SearchField';
import { PressableCard } from '@/design/layout/PressableCard';
import { Screen } from '@/design/layout/Screen';
import { CardList } from '@/design/lists/CardList';
import { ListCaption } from '@/design/lists/ListCaption';
import { QueryView } from '@/design/lists/QueryView';
import { MdiIcon } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import { MenuScreen } from '@/frame/navigation/MenuScreen';
import { matchesText } from '../matchesText';
import { ToneIcon } from '../stock/QuantityCell';
import { warehouseIconOf } from '../stock/warehouseIcon';
import { membersRoute } from './paths';
import { useAccessWarehouses } from './queries';

const TEXTS = {
  title: 'دسترسی‌های انبار',
  subtitle: 'سرپرست انبار و انباردار هر انبار',
  search: 'نام انبار',
  searchLabel: 'جستجوی انبار',
  all: (count: number) => `${toPersianDigits(count)} انبار`,
  // Says, for instance, that 3 of 12 warehouses are shown.
  some: (shown: number, all: number) => `${toPersianDigits(shown)} از ${toPersianDigits(all)} انبار`,
  failed: 'دریافت فهرست انبارها انجام نشد.',
  notFound: 'انباری با این جست‌وجو پیدا نشد.',
  none: 'انباری برای نمایش وجود ندارد.',
  spoken: (name: string) => `اعضای ${name}`,
  manage: 'مدیریت اعضا و نقش‌ها',
} as const;

const SCREEN = 'screen-warehouse-access';
const SKELETONS = [64, 64, 64] as const;
/**
 * One shared array, so the fallback is the same reference on every render while nothing is loaded.
 * It must not be changed in place.
 */
const NO_WAREHOUSES: Warehouse[] = [];

/** The warehouses of the business, each of which leads to those who work there. */
export const WarehouseAccessScreen = () => (
  <MenuScreen
    title={TEXTS.title}
    subtitle={TEXTS.subtitle}
    headerTestID="access-header"
    screenTestID={SCREEN}
  >
    <Screen testID={SCREEN} scroll={false} insetTop={false}>
      <Warehouses />
    </Screen>
  </MenuScreen>
);

/**
 * Kept apart from the screen so that typing renders the field and the list again, but not the menu
 * frame around them.
 */
function Warehouses() {
  const query = useAccessWarehouses();
  const [search, setSearch] = useState('');
  const warehouses = query.data ?? NO_WAREHOUSES;
  // The result is a subset of the warehouses, so equal lengths below mean that nothing was
  // filtered out.
  const shown = warehouses.filter(({ warehouseName }) => matchesText([warehouseName], search));
  // The caption stays empty until there is data, so a list still loading is not announced as zero
  // warehouses. With 12 loaded it gives the plain total, also when a search matches all of them,
  // and the "of 12" form once fewer match. The empty state follows the unfiltered list: with
  // warehouses loaded, the search is what found nothing; without any, there is nothing to show.
  return (
    <>
      <SearchField
        testID="input-access-search"
        placeholder={TEXTS.search}
        accessibilityLabel={TEXTS.searchLabel}
        value={search}
        onChangeText={setSearch}
        busy={query.isLoading}
      />
      <ListCaption
        text={
          !query.data
            ? ''
            : shown.length === warehouses.length
              ? TEXTS.all(warehouses.length)
              : TEXTS.some(shown.length, warehouses.length)
        }
      />
      <QueryView testID="access-error" query={query} failed={TEXTS.failed} skeletons={SKELETONS}>
        {() => (
          <View style={styles.fill}>
            <CardList
              testID="access-list"
              rows={shown}
              keyOf={({ warehouseId }) => warehouseId}
              question={search}
              query={query}
              empty={
                <EmptyState testID="access-empty" title={warehouses.length ? TEXTS.notFound : TEXTS.none} />
              }
              renderCard={(warehouse) => <WarehouseRow warehouse={warehouse} />}
            />
          </View>
        )}
      </QueryView>
    </>
  );
}

/**
 * The accessibility label stands for the whole card, so a screen reader hears one sentence instead
 * of the separate texts. A missing name is left blank there, while the visible heading shows
 * MISSING. The chevron points left, which is forward when reading Persian.
 */
function WarehouseRow({ warehouse: { warehouseId, warehouseName } }: { warehouse: Warehouse }) {
  const { color, space } = useTheme();
  return (
    <PressableCard
      testID={`access-${warehouseId}`}
      accessibilityRole="button"
      accessibilityLabel={TEXTS.spoken(warehouseName ?? '')}
      onPress={() => router.push(membersRoute(warehouseId))}
      style={[styles.row, { gap: space[3] }]}
    >
      <ToneIcon icon={warehouseIconOf(warehouseName)} tone="accent" size={40} />
      <View style={styles.fill}>
        <AppText variant="heading5" numberOfLines={1}>
          {warehouseName || MISSING}
        </AppText>
        <AppText variant="caption" tone="muted">
          {TEXTS.manage}
        </AppText>
      </View>
      <MdiIcon name="chevron-left" size={22} color={color.textMuted} />
    </PressableCard>
  );
}

/**
 * A minWidth of 0 lets the texts shrink beside the icons, so that a long name is cut to its single
 * line instead of pushing the chevron out.
 */
const styles = StyleSheet.create({
  fill: { flex: 1, minWidth: 0 },
  row: { flexDirection: 'row', alignItems: 'center' },
});

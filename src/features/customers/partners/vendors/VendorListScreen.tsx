/*
 * Lists the vendors of the shop under four counts, a search field and an add button. One query
 * feeds both the counts and the cards; the search text only filters rows that were already
 * fetched, so it is no part of that query. A single `sheet` state says what is open over the list.
 * The add button and the cards set it, and the open sheet gets the same setter, so it can move on
 * to another sheet or close itself.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useRouteParams } from '@/core/routeParams';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { EmptyState } from '@/design/feedback/EmptyState';
import { MISSING } from '@/design/format/money';
import { SearchField } from '@/design/inputs/SearchField';
import { Screen } from '@/design/layout/Screen';
import { StepsAside } from '@/design/layout/StepsAside';
import { CardList } from '@/design/lists/CardList';
import { QueryView } from '@/design/lists/QueryView';
import { MdiIcon } from '@/design/MdiIcon';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { MenuScreen } from '@/frame/navigation/MenuScreen';
import { menuBackOf } from '@/frame/navigation/menuRoutes';
import { useVendors } from './queries';
import { searchVendors, VENDOR_MENU_PATH, vendorCounts } from './rules';
import { VendorCard } from './VendorCard';
import { type OpenVendorSheet, VendorSheet } from './VendorSheet';

/**
 * `title` also labels the first count, the total.
 */
const TEXTS = {
  title: 'تامین‌کنندگان',
  menu: 'تعریف تامین‌کننده',
  active: 'فعال',
  inactive: 'غیرفعال',
  selectable: 'قابل انتخاب توسط مشتری',
  search: 'جستجوی نام، نام مستعار یا کد ملی',
  searchLabel: 'جستجوی تامین‌کننده',
  add: 'افزودن',
  failed: 'دریافت فهرست تامین‌کنندگان انجام نشد.',
  notFound: 'تامین‌کننده‌ای با این مشخصات پیدا نشد.',
  empty: 'تامین‌کننده‌ای ثبت نشده است.',
} as const;

const SCREEN = 'screen-vendors';

/** The suppliers of the business. */
export function VendorListScreen() {
  const { from } = useRouteParams<{ from?: string }>();
  return (
    <MenuScreen
      title={TEXTS.title}
      menu={TEXTS.menu}
      menuPaths={[VENDOR_MENU_PATH]}
      headerTestID="header-vendors"
      screenTestID={SCREEN}
      onBack={menuBackOf(from)}
    >
      <Vendors />
    </MenuScreen>
  );
}

/**
 * The query and the state live here and not in VendorListScreen, so they start only when
 * MenuScreen renders its children.
 */
function Vendors() {
  const { space } = useTheme();
  const [search, setSearch] = useState('');
  // Null means that no sheet is open. The state holds the pressed row itself and not its id, so a
  // refetch of the list doesn't change the vendor that an open sheet was given.
  const [sheet, show] = useState<OpenVendorSheet | null>(null);
  const query = useVendors();
  // Counted over all fetched rows and not over the found ones, so the numbers stand still while
  // somebody searches. Undefined until there is data.
  const counts = query.data && vendorCounts(query.data);
  return (
    <Screen testID={SCREEN} scroll={false} insetTop={false}>
      <StepsAside style={[styles.counts, { gap: space[2] }]}>
        <Count label={TEXTS.title} count={counts?.all} />
        <Count label={TEXTS.active} count={counts?.active} />
        <Count label={TEXTS.inactive} count={counts?.inactive} />
        <Count label={TEXTS.selectable} count={counts?.selectable} />
      </StepsAside>
      <View style={[styles.row, { gap: space[2] }]}>
        <View style={styles.search}>
          <SearchField
            testID="input-vendor-search"
            placeholder={TEXTS.search}
            accessibilityLabel={TEXTS.searchLabel}
            value={search}
            onChangeText={setSearch}
          />
        </View>
        <AppButton
          testID="btn-vendor-add"
          title={TEXTS.add}
          icon={(color) => <MdiIcon name="plus" size={18} color={color} />}
          onPress={() => show({ name: 'form' })}
        />
      </View>
      <QueryView query={query} failed={TEXTS.failed} skeletons={[100, 100]} hidesOldData>
        {(vendors) => {
          // Text that is blank after normalizing gives all the rows back.
          const found = searchVendors(vendors, search);
          return (
            <CardList
              testID="vendor-list"
              rows={found}
              keyOf={({ key }) => key}
              renderCard={(vendor) => (
                <VendorCard vendor={vendor} onOpen={() => show({ name: 'detail', vendor })} />
              )}
              question={search}
              query={query}
              empty={<EmptyState title={search ? TEXTS.notFound : TEXTS.empty} />}
            />
          );
        }}
      </QueryView>
      <SheetHolder sheet={sheet}>{(open) => <VendorSheet sheet={open} show={show} />}</SheetHolder>
    </Screen>
  );
}

/**
 * The outer View is one accessible element, so a screen reader gets the label and the number
 * together instead of two loose texts.
 */
function Count({ label, count }: { label: string; count: number | undefined }) {
  const { color, radius, space } = useTheme();
  // Compared with undefined and not tested for being falsy: a count of 0 is a real answer and
  // shows as ۰, while the placeholder is for data that isn't there.
  const shown = count === undefined ? MISSING : toPersianDigits(count);
  return (
    <View
      accessible
      accessibilityLabel={`${label}: ${shown}`}
      style={[
        styles.count,
        {
          paddingHorizontal: space[3],
          paddingVertical: space[2],
          borderRadius: radius.md,
          borderColor: color.borderSubtle,
          backgroundColor: color.bgSurface,
        },
      ]}
    >
      <AppText variant="caption" tone="muted">
        {label}
      </AppText>
      <AppText variant="heading5">{shown}</AppText>
    </View>
  );
}

/**
 * With a basis of 45% two counts fit on a row, since a third would need 135% and wraps; `flexGrow`
 * then fills the rest of the row.
 */
const styles = StyleSheet.create({
  counts: { flexDirection: 'row', flexWrap: 'wrap' },
  count: { flexGrow: 1, flexBasis: '45%', borderWidth: 1 },
  row: { flexDirection: 'row', alignItems: 'center' },
  search: { flex: 1, minWidth: 0 },
});

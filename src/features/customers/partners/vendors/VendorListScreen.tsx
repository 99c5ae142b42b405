import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAccess } from '@/core/access';
import { toPersianDigits } from '@/core/digits';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { EmptyState } from '@/design/feedback/EmptyState';
import { SearchField } from '@/design/inputs/SearchField';
import { Screen } from '@/design/layout/Screen';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { useKeyboardHeight } from '@/design/layout/useKeyboardHeight';
import { FlashList } from '@/design/lists/FlashList';
import { PullToRefresh } from '@/design/lists/PullToRefresh';
import { QueryView } from '@/design/lists/QueryView';
import { MdiIcon } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import { menuBackOf } from '@/frame/navigation/menuRoutes';
import { NoAccess } from '@/frame/navigation/NoAccess';
import { useVendors } from './queries';
import type { OwnerSource } from './records';
import { searchVendors, VENDOR_MENU_PATH, vendorCounts } from './rules';
import { VendorCard } from './VendorCard';
import { type OpenVendorSheet, VendorSheet } from './VendorSheet';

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

const NO_VENDORS: OwnerSource[] = [];

/** The suppliers of the business. */
export function VendorListScreen() {
  const { from } = useLocalSearchParams<{ from?: string }>();
  const { ready, can } = useAccess();
  return (
    <>
      <ScreenHeader testID="header-vendors" title={TEXTS.title} belowAppHeader onBack={menuBackOf(from)} />
      <Screen testID="screen-vendors" scroll={false} insetTop={false}>
        {!ready || can({ anyMenuPath: [VENDOR_MENU_PATH] }) ? <Vendors /> : <NoAccess menu={TEXTS.menu} />}
      </Screen>
    </>
  );
}

function Vendors() {
  const { space } = useTheme();
  const [search, setSearch] = useState('');
  const [sheet, show] = useState<OpenVendorSheet | null>(null);
  // On a small phone the keyboard would leave no room for what the search finds.
  const isTyping = useKeyboardHeight() > 0 && !sheet;
  const query = useVendors();
  const counts = vendorCounts(query.data ?? NO_VENDORS);
  return (
    <>
      {!isTyping && (
        <View style={[styles.counts, { gap: space[2] }]}>
          <Count label={TEXTS.title} count={counts.all} />
          <Count label={TEXTS.active} count={counts.active} />
          <Count label={TEXTS.inactive} count={counts.inactive} />
          <Count label={TEXTS.selectable} count={counts.selectable} />
        </View>
      )}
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
          const found = searchVendors(vendors, search);
          if (!found.length) return <EmptyState title={search ? TEXTS.notFound : TEXTS.empty} />;
          return (
            <FlashList
              testID="vendor-list"
              data={found}
              keyExtractor={({ key }) => key}
              renderItem={({ item }) => (
                <View style={{ paddingBottom: space[2] }}>
                  <VendorCard vendor={item} onOpen={() => show({ name: 'detail', vendor: item })} />
                </View>
              )}
              // Holding on to a row of the last search would open the next one in its middle.
              maintainVisibleContentPosition={{ disabled: true }}
              keyboardShouldPersistTaps="handled"
              showsVerticalScrollIndicator={false}
              refreshControl={<PullToRefresh query={query} />}
            />
          );
        }}
      </QueryView>
      {sheet && <VendorSheet sheet={sheet} show={show} />}
    </>
  );
}

function Count({ label, count }: { label: string; count: number }) {
  const { color, radius, space } = useTheme();
  return (
    <View
      accessible
      accessibilityLabel={`${label}: ${toPersianDigits(count)}`}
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
      <AppText variant="caption" tone="muted" numberOfLines={1}>
        {label}
      </AppText>
      <AppText variant="heading5">{toPersianDigits(count)}</AppText>
    </View>
  );
}

const styles = StyleSheet.create({
  counts: { flexDirection: 'row', flexWrap: 'wrap' },
  count: { flexGrow: 1, flexBasis: '45%', borderWidth: 1 },
  row: { flexDirection: 'row', alignItems: 'center' },
  search: { flex: 1, minWidth: 0 },
});

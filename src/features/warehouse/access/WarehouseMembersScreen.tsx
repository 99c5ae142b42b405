/*
 * Shows the members of the warehouse named in the route, with their counts, a search and the
 * sheets for adding, changing and removing. The outer component only reads the route and the shop
 * and uses them as a key; the inner one loads the data and holds the search text and the open
 * sheet. The members are sorted first and filtered second, so the counts describe the whole
 * warehouse while the cards follow the search. Buttons and cards open a sheet by storing its
 * description, which the holder at the end passes to MembersSheet.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { useShopId } from '@/core/queries';
import { useRouteParams } from '@/core/routeParams';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { EmptyState } from '@/design/feedback/EmptyState';
import { MISSING } from '@/design/format/money';
import { SearchField } from '@/design/inputs/SearchField';
import { Screen } from '@/design/layout/Screen';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { ListState } from '@/design/lists/ListState';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { backOr } from '@/frame/navigation/menuRoutes';
import { matchesText } from '../matchesText';
import { MemberCard } from './MemberCard';
import { MembersSheet, type OpenMembersSheet } from './MembersSheet';
import { ACCESS_ROUTE } from './paths';
import { useAccessWarehouses, useWarehouseMembers } from './queries';
import { sortMembers } from './rules';

const TEXTS = {
  title: (warehouse: string) => `اعضای ${warehouse || 'انبار'}`,
  // Whoever is not a supervisor counts as a warehouseman: 7 members with 2 supervisors leave 5.
  counts: (all: number, supervisors: number) =>
    `${toPersianDigits(all)} عضو، ${toPersianDigits(supervisors)} سرپرست و ${toPersianDigits(all - supervisors)} انباردار`,
  add: 'افزودن عضو',
  search: 'نام عضو',
  searchLabel: 'جستجوی عضو',
  failed: 'دریافت اعضای انبار با خطا مواجه شد.',
  notFound: 'عضوی با این جست‌وجو پیدا نشد.',
  none: 'این انبار هنوز عضوی ندارد.',
} as const;

const SKELETONS = [72, 72, 72] as const;
/** How many are easily found without a search. */
const EASILY_SEEN = 5;

/** Who works in a warehouse, and as what. */
export function WarehouseMembersScreen() {
  // A route without an id gives an empty string, which disables the add button below.
  const { id = '' } = useRouteParams<{ id: string }>();
  const shop = useShopId();
  // A change of shop or warehouse gives a new key, so React mounts the inner component afresh.
  // Without it the search text and an open sheet, with its member, would carry over to the other
  // warehouse.
  return <WarehouseMembers key={`${shop} ${id}`} warehouseId={id} />;
}

function WarehouseMembers({ warehouseId }: { warehouseId: string }) {
  const { color, component, space } = useTheme();
  const warehouses = useAccessWarehouses();
  const query = useWarehouseMembers(warehouseId);
  const [search, setSearch] = useState('');
  // Null means that no sheet is open. The setter goes to MembersSheet as show, which is how one
  // sheet opens the next.
  const [sheet, show] = useState<OpenMembersSheet | null>(null);

  // The name comes from the list of warehouses, not from the members. It is empty until that list
  // arrives or when the id is not in it; the header then uses a general word and the panel shows
  // MISSING.
  const warehouseName =
    warehouses.data?.find((warehouse) => warehouse.warehouseId === warehouseId)?.warehouseName ?? '';
  const members = sortMembers(query.data ?? []);
  const shown = members.filter(({ ownerUserName }) => matchesText([ownerUserName], search));
  // The search field appears from the sixth member on, and stays while it holds text, so it cannot
  // vanish with a filter still in force if a refresh brings the number down to five. Below it,
  // matching members give cards, and members without a match give the not-found text. Only with no
  // members at all does ListState take over, since that may mean loading, a failure or a warehouse
  // that is really empty.
  return (
    <>
      <ScreenHeader
        testID="members-header"
        title={TEXTS.title(warehouseName)}
        belowAppHeader
        onBack={() => backOr(ACCESS_ROUTE)}
      />
      <Screen
        testID="screen-warehouse-members"
        insetTop={false}
        onRefresh={() => void query.refetch()}
        refreshing={query.isRefetching}
      >
        <View
          style={{
            gap: space[1],
            padding: space[4],
            borderRadius: component.cardRadius,
            backgroundColor: color.accentSubtle,
          }}
        >
          <AppText variant="heading4">{warehouseName || MISSING}</AppText>
          <AppText variant="caption" tone="secondary">
            {query.data
              ? TEXTS.counts(members.length, members.filter(({ isSupervisor }) => isSupervisor).length)
              : ' '}
          </AppText>
        </View>
        <AppButton
          testID="btn-members-add"
          title={TEXTS.add}
          disabled={!warehouseId}
          onPress={() => show({ name: 'add' })}
        />
        {(members.length > EASILY_SEEN || !!search) && (
          <SearchField
            testID="input-members-search"
            placeholder={TEXTS.search}
            accessibilityLabel={TEXTS.searchLabel}
            value={search}
            onChangeText={setSearch}
          />
        )}
        {shown.length ? (
          shown.map((member) => (
            <MemberCard
              key={member.warehouseOwnerUserId}
              testID={`member-${member.warehouseOwnerUserId}`}
              member={member}
              onMore={() => show({ name: 'actions', member })}
            />
          ))
        ) : members.length ? (
          <EmptyState testID="members-empty" title={TEXTS.notFound} />
        ) : (
          <ListState
            testID="members-error"
            query={query}
            failed={TEXTS.failed}
            skeletons={SKELETONS}
            empty={<EmptyState testID="members-empty" title={TEXTS.none} />}
          />
        )}
      </Screen>
      <SheetHolder sheet={sheet}>
        {(open) => (
          <MembersSheet sheet={open} show={show} warehouseId={warehouseId} warehouseName={warehouseName} />
        )}
      </SheetHolder>
    </>
  );
}

/*
 * Lists the parties of the fourth review level, with a search, a role filter, a sort order and
 * totals above them. The state held here is turned into a filter model and a sort model, which go
 * to useDetailLevel together with the filters and the selection of the parent. Rows are gathered
 * from all loaded pages, while columns, totals and count come from the first page. Each row
 * becomes a PartyCard, and pressing one reports the choice through onSelect, since the selection
 * itself lives in the parent. Both exports work from the same filters as the list.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { useRestingValue } from '@/core/debounced';
import { uniqueRows } from '@/core/http/replies';
import { useAccess } from '@/core/session/access';
import { toPersianDigits } from '@/core/text/digits';
import { AppButton } from '@/design/feedback/AppButton';
import { EmptyState } from '@/design/feedback/EmptyState';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { SearchField } from '@/design/inputs/SearchField';
import { StepsAside } from '@/design/layout/StepsAside';
import { LongList } from '@/design/lists/LongList';
import { SortDropdown } from '@/design/sheets/SortDropdown';
import { useTheme } from '@/design/theme';
import { type FlatColumn, flattenMeta } from '@/frame/tables/columns';
import { cardColumnsOf, detailTitleOf, RECORD_TYPE_OPTIONS, totalsOf } from './cells';
import { shareDetails, useExport, useTurnoverExport } from './exports';
import type { ReviewFilters } from './filters';
import { LevelCaption } from './LevelCaption';
import {
  ACCOUNT_REVIEW_EXCEL_ROLE,
  type DetailSelection,
  detailSelectionOf,
  isSelectedRow,
  type ReviewSelection,
} from './levels';
import { useDetailLevel } from './queries';
import { RowCard, TotalsCard } from './RowCard';
import type { DetailListRow } from './records';
import { detailFilterModel, type SortModel } from './requests';
import { TextButton } from './TextButton';

const TEXTS = {
  search: 'عنوان یا کد تفصیلی',
  searchLabel: 'جستجو در تفصیلی‌ها',
  role: 'نقش',
  allRoles: 'همه نقش‌ها',
  // The number is written in Persian digits, so count(12) gives «۱۲ تفصیلی».
  count: (count: number) => `${toPersianDigits(count)} تفصیلی`,
  download: 'دانلود کامل اطلاعات',
  downloadLabel: 'دانلود کامل اطلاعات تفصیلی‌ها',
  turnover: 'عملکرد مالی مشتری',
  failed: 'دریافت حساب‌های تفصیلی انجام نشد.',
  empty: 'تفصیلی با این پارامترها پیدا نشد؛ بازه تاریخ، معین یا فیلترها را تغییر دهید.',
  // The card is a toggle, so its spoken label names what a press will do next, not the state it is
  // in.
  select: (name: string) => `انتخاب تفصیلی ${name}`,
  unselect: (name: string) => `برداشتن انتخاب تفصیلی ${name}`,
} as const;

/**
 * Handed to useRestingValue with the search text, in milliseconds, so that a request need not
 * follow each key.
 */
const SEARCH_PAUSE_MS = 500;
/**
 * Stands for no role in the chips, which need a value for each option. It must not reach the
 * service: the component turns it into null before the filter model is built.
 */
const ALL_ROLES = '__all__';
/**
 * The literal types are kept, so the role state accepts just this marker and the values of
 * RECORD_TYPE_OPTIONS.
 */
const ROLES = [{ value: ALL_ROLES, label: TEXTS.allRoles }, ...RECORD_TYPE_OPTIONS] as const;
/**
 * Both fields are already in the head of the card, the code as its subtitle, so they are left out
 * of the columns below it.
 */
const SHOWN_APART = ['detailName', 'detailCode'] as const;

/**
 * The rows are not sorted on the device: the model of the chosen entry goes with the request. Code
 * and title ascend, while the two remainders descend so that the largest come first. With
 * satisfies each model is checked, yet the literal values survive for DetailSort.
 */
const DETAIL_SORTS = [
  { value: 'code', label: 'کد تفصیلی', model: [{ colId: 'detailCode', sort: 'asc' }] },
  { value: 'name', label: 'عنوان تفصیلی', model: [{ colId: 'detailName', sort: 'asc' }] },
  { value: 'remDebit', label: 'مانده بدهکار', model: [{ colId: 'remDebitStr', sort: 'desc' }] },
  { value: 'remCredit', label: 'مانده بستانکار', model: [{ colId: 'remCreditStr', sort: 'desc' }] },
] as const satisfies readonly { value: string; label: string; model: SortModel }[];
/**
 * Derived from the list, so a new entry in DETAIL_SORTS is a valid state without a change here.
 */
type DetailSort = (typeof DETAIL_SORTS)[number]['value'];

type DetailLevelTabProps = {
  filters: ReviewFilters;
  selection: ReviewSelection;
  /**
   * Gets null when the chosen party is pressed again, which clears the choice.
   */
  onSelect: (party: DetailSelection | null) => void;
  isFull: boolean;
};

/** The parties: whom the business sells to, buys from and employs. */
export function DetailLevelTab({ filters, selection, onSelect, isFull }: DetailLevelTabProps) {
  const { space } = useTheme();
  // One role governs both files: the download beside the caption and the turnover button on each
  // card.
  const canExport = useAccess().can({ anyRole: [ACCOUNT_REVIEW_EXCEL_ROLE] });
  const [search, setSearch] = useState('');
  const [role, setRole] = useState<(typeof ROLES)[number]['value']>(ALL_ROLES);
  const [sort, setSort] = useState<DetailSort>('code');

  // The text is trimmed before it rests, so a space typed at its end leaves the value as it was.
  // The role doesn't pass through the pause and takes effect at once.
  const filterModel = detailFilterModel(
    useRestingValue(search.trim(), SEARCH_PAUSE_MS),
    role === ALL_ROLES ? null : role,
  );
  // The values are distinct, so one entry passes the filter and its model is copied into a new
  // array. For 'remDebit' the result is [{ colId: 'remDebitStr', sort: 'desc' }].
  const sortModel: SortModel = DETAIL_SORTS.filter(({ value }) => value === sort).flatMap(({ model }) => [
    ...model,
  ]);
  const query = useDetailLevel(filters, selection, sortModel, filterModel);
  const pages = query.data?.pages ?? [];
  // Until the first page is there, meta is empty and total is 0, which also keeps the download
  // disabled. Later pages add nothing but rows.
  const { meta = [], header, total = 0 } = pages[0] ?? {};
  const columns = cardColumnsOf(meta, isFull, SHOWN_APART);

  // Takes the same models as the query, with the rested search and not the text still being typed,
  // so the file is asked for with what the list was asked for.
  const workbook = useExport(() => shareDetails(filters, selection, sortModel, filterModel, total));
  // One mutation serves all cards. Its variables tell a card whether the file being made is its
  // own.
  const turnover = useTurnoverExport(filters);

  // A row without a detailId is keyed by its place over all loaded pages, as in row-12, so that
  // two such rows don't count as one. The question holds just selection[3] of the selection, so
  // choosing a party on this tab isn't by itself a new question. The cards also draw from the
  // selection and the pending state, which the rows don't carry, hence extraData.
  return (
    <LongList
      testID="account-review-level-4"
      retryTestID="btn-account-review-detail-retry"
      saysEnd={false}
      query={query}
      question={JSON.stringify([filters, selection[3], sort, filterModel])}
      rows={uniqueRows(
        pages.flatMap(({ rows }) => rows).map((row, place) => ({ row, key: row.detailId || `row-${place}` })),
        ({ key }) => key,
      )}
      keyOf={({ key }) => key}
      failed={TEXTS.failed}
      failedTestID="account-review-details-error"
      skeletonHeight={140}
      empty={<EmptyState testID="account-review-details-empty" title={TEXTS.empty} />}
      extraData={[selection, turnover.isPending]}
      ListHeaderComponent={
        <View style={{ gap: space[3], paddingBottom: space[3] }}>
          <SearchField
            testID="input-account-review-detail-search"
            placeholder={TEXTS.search}
            accessibilityLabel={TEXTS.searchLabel}
            value={search}
            onChangeText={setSearch}
            busy={query.isLoading}
          />
          <StepsAside style={{ gap: space[3] }}>
            <ChipGroup
              testID="account-review-record-type"
              accessibilityLabel={TEXTS.role}
              options={ROLES}
              value={role}
              onChange={setRole}
            />
            <LevelCaption
              text={query.data ? TEXTS.count(total) : ''}
              before={
                <SortDropdown
                  testID="account-review-detail-sort"
                  options={DETAIL_SORTS}
                  value={sort}
                  onChange={setSort}
                />
              }
              after={
                canExport && (
                  <TextButton
                    testID="btn-account-review-detail-download"
                    title={TEXTS.download}
                    accessibilityLabel={TEXTS.downloadLabel}
                    disabled={total === 0}
                    loading={workbook.isPending}
                    onPress={() => workbook.mutate()}
                  />
                )
              }
            />
            <TotalsCard testID="account-review-detail-totals" totals={totalsOf(header, flattenMeta(meta))} />
          </StepsAside>
        </View>
      }
      renderRow={({ row }, place) => (
        <PartyCard
          row={row}
          place={place}
          columns={columns}
          selected={isSelectedRow(4, row, selection)}
          onSelect={onSelect}
          turnover={canExport && turnover}
        />
      )}
    />
  );
}

type PartyCardProps = {
  row: DetailListRow;
  /**
   * The position in the list, used for the test IDs alone.
   */
  place: number;
  columns: readonly FlatColumn[];
  selected: boolean;
  onSelect: (party: DetailSelection | null) => void;
  /** The file of a party's turnover, for those who may have it. One is made at a time. */
  turnover: ReturnType<typeof useTurnoverExport> | false;
};

/**
 * Pressing a selected card sends null, and any other card sends its own selection. While the
 * turnover of one party is being made, the button with the same detailId shows progress and those
 * of other parties are disabled, so a second file can't be started from them.
 */
function PartyCard({ row, place, columns, selected, onSelect, turnover }: PartyCardProps) {
  // Used in the spoken label alone; the visible title comes from detailTitleOf.
  const name = row.detailName ?? '';
  return (
    <RowCard
      testID={`account-review-detail-${place}`}
      title={detailTitleOf(row)}
      subtitle={toPersianDigits(row.detailCode ?? '')}
      columns={columns}
      row={row}
      selected={selected}
      accessibilityLabel={selected ? TEXTS.unselect(name) : TEXTS.select(name)}
      onPress={() => onSelect(selected ? null : detailSelectionOf(row))}
      footer={
        turnover && (
          <AppButton
            testID={`btn-account-review-turnover-${place}`}
            variant="secondary"
            title={TEXTS.turnover}
            loading={turnover.isPending && turnover.variables.detailId === row.detailId}
            disabled={turnover.isPending && turnover.variables.detailId !== row.detailId}
            onPress={() => turnover.mutate(row)}
          />
        )
      }
    />
  );
}

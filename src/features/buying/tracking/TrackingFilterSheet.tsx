/*
 * Edits a private copy of the tracking filters and hands it to the parent when the user applies
 * it. Each field writes its part into one draft through `change`; clearing skips the draft and
 * applies the empty filters at once. The goods picker takes the place of the filter sheet while it
 * is open, and since the draft is held above both, it survives the swap. States, sellers and
 * origins share one rule for what is offered, which also keeps vanished choices available for
 * removal.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { DateRangeField } from '@/design/calendar/DateRangeField';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { SearchableChoiceList } from '@/design/pickers/SearchableChoiceList';
import { SearchPicker } from '@/design/pickers/SearchPicker';
import { CheckRow } from '@/design/sheets/CheckRow';
import { FilterSheet } from '@/design/sheets/FilterSheet';
import { FormSection } from '@/design/sheets/FormSection';
import { useTheme } from '@/design/theme';
import { ALL_FILTER, type TrackingFilters } from './filters';
import { usePurchasedItemOptions } from './queries';
import { TRACKING_PERIOD_OPTIONS, TRACKING_SOURCE_LABEL, type TrackingChoice } from './rows';
import { ToneChip } from './ToneChip';

const TEXTS = {
  title: 'فیلتر درخواست‌ها',
  period: 'بازهٔ تاریخ درخواست',
  from: 'از تاریخ',
  to: 'تا تاریخ',
  state: 'وضعیت',
  stateSearch: 'جستجوی وضعیت',
  states: 'وضعیت‌ها',
  noState: 'وضعیتی پیدا نشد.',
  // The party is named by the caller's label, so the placeholder matches the title of the section.
  partySearch: (party: string) => `جستجوی ${party}`,
  noParty: 'نامی پیدا نشد.',
  source: 'منبع',
  allSources: 'همه منابع',
  origin: 'منشأ ایجاد',
  campaign: 'طرح فروش',
  allCampaigns: 'همه طرح‌ها',
  item: 'کالا',
  removeItem: (label: string) => `حذف فیلتر ${label}`,
  addItem: '+ افزودن کالا',
  addItemLabel: 'افزودن کالا به فیلتر',
  rejectedOnly: 'فقط برگشتی‌ها',
  apply: 'اعمال فیلترها',
  itemPicker: 'فیلتر کالا',
  itemSearch: 'کد، نام یا برند',
  noItem: 'کالایی پیدا نشد',
} as const;

/**
 * ALL_FILTER sits among the real sources so that the chip group has a selected value even when
 * nothing is narrowed down. It must differ from each real source value.
 */
const SOURCES = [
  { value: ALL_FILTER, label: TEXTS.allSources },
  { value: 'tejor', label: TRACKING_SOURCE_LABEL.tejor },
  { value: 'external', label: TRACKING_SOURCE_LABEL.external },
] as const;

type TrackingFilterSheetProps = {
  /**
   * Seeds the draft on mount; a later change of this prop does not reach a sheet that is already
   * open.
   */
  value: TrackingFilters;
  /**
   * What clearing applies. The parent decides it, since its period depends on which list is shown.
   */
  empty: TrackingFilters;
  /** The server must be given a period: there is no choice of all time. */
  purchaseRange: boolean;
  showSource: boolean;
  /**
   * Used as the section title, as the title of its list and inside the search placeholder.
   */
  partyLabel: string;
  choices: Record<'campaigns' | 'states' | 'sellers' | 'origins', TrackingChoice[]>;
  /**
   * Gets a complete set of filters, either the draft or `empty`, and never a partial one. Closing
   * the sheet is left to the parent.
   */
  onApply: (filters: TrackingFilters) => void;
  onClose: () => void;
};

/**
 * Filter sheet and item picker are both rendered and take turns through `isPicking`, so one of
 * them is visible at a time. Closing the filter sheet calls `onClose` without `onApply`, which
 * drops the draft.
 */
export function TrackingFilterSheet({
  value,
  empty,
  purchaseRange,
  showSource,
  partyLabel,
  choices,
  onApply,
  onClose,
}: TrackingFilterSheetProps) {
  const [draft, setDraft] = useState(value);
  const [isPicking, setIsPicking] = useState(false);

  // Merges into the draft as it was at this render. Two calls in one handler would both start from
  // the same draft and the second would undo the first, so changes that belong together must go in
  // one call.
  const change = (part: Partial<TrackingFilters>) => setDraft({ ...draft, ...part });
  // Worked out here, ahead of the markup, because an empty result has to hide the section title as
  // well as the rows.
  const origins = offeredChoices(choices.origins, draft.origins);

  return (
    <>
      <FilterSheet
        visible={!isPicking}
        testID="sheet-tracking-filters"
        title={TEXTS.title}
        onClose={onClose}
        reset={{
          testID: 'btn-tracking-filters-clear',
          // Unsaved edits in the draft are passed over, not reset first.
          onPress: () => onApply(empty),
        }}
        apply={{
          testID: 'btn-tracking-filters-apply',
          title: TEXTS.apply,
          onPress: () => onApply(draft),
        }}
      >
        <FormSection title={TEXTS.period}>
          <ChipGroup
            testID="tracking-period"
            accessibilityLabel={TEXTS.period}
            options={TRACKING_PERIOD_OPTIONS.filter((option) => !purchaseRange || option.value !== 'all')}
            value={draft.period}
            onChange={(period) => change({ period })}
          />
          {draft.period === 'custom' && (
            <DateRangeField
              testID="tracking-custom-range"
              fromLabel={TEXTS.from}
              toLabel={TEXTS.to}
              value={draft.custom}
              onChange={(custom) => change({ custom })}
            />
          )}
        </FormSection>
        <ChoiceSection
          testID="tracking-state-filter"
          title={TEXTS.state}
          choices={choices.states}
          chosen={draft.states}
          onChange={(states) => change({ states })}
          searchPlaceholder={TEXTS.stateSearch}
          listTitle={TEXTS.states}
          emptyText={TEXTS.noState}
        />
        <ChoiceSection
          testID="tracking-seller-filter"
          title={partyLabel}
          choices={choices.sellers}
          chosen={draft.sellers}
          onChange={(sellers) => change({ sellers })}
          searchPlaceholder={TEXTS.partySearch(partyLabel)}
          listTitle={partyLabel}
          emptyText={TEXTS.noParty}
        />
        {showSource && (
          <FormSection title={TEXTS.source}>
            <ChipGroup
              testID="tracking-source-filter"
              accessibilityLabel={TEXTS.source}
              options={SOURCES}
              value={draft.source}
              onChange={(source) => change({ source })}
            />
          </FormSection>
        )}
        {origins.length > 0 && (
          <FormSection title={TEXTS.origin}>
            {origins.map((origin) => (
              <CheckRow
                key={origin.value}
                testID={`tracking-origin-${origin.value}`}
                label={origin.label}
                checked={draft.origins.includes(origin.value)}
                onChange={(checked) => {
                  // Taking the origin out before adding it back means that ticking it twice cannot
                  // list it twice. A newly ticked origin goes to the end.
                  const others = draft.origins.filter((chosen) => chosen !== origin.value);
                  change({ origins: checked ? [...others, origin.value] : others });
                }}
              />
            ))}
          </FormSection>
        )}
        {choices.campaigns.length > 0 && (
          <FormSection title={TEXTS.campaign}>
            <ChipGroup
              testID="tracking-campaign-filter"
              accessibilityLabel={TEXTS.campaign}
              options={[{ value: ALL_FILTER, label: TEXTS.allCampaigns }, ...choices.campaigns]}
              value={draft.campaign}
              onChange={(campaign) => change({ campaign })}
            />
          </FormSection>
        )}
        <FormSection title={TEXTS.item}>
          <ItemChips
            items={draft.items}
            onAdd={() => setIsPicking(true)}
            onRemove={(id) =>
              change({ items: new Map([...draft.items].filter(([itemId]) => itemId !== id)) })
            }
          />
        </FormSection>
        <CheckRow
          testID="tracking-rejected-only"
          label={TEXTS.rejectedOnly}
          checked={draft.rejectedOnly}
          onChange={(rejectedOnly) => change({ rejectedOnly })}
        />
      </FilterSheet>
      <ItemPicker
        visible={isPicking}
        chosen={draft.items}
        onPick={(id, label) => {
          // A new Map is built so that React sees a changed value; writing into the old one would
          // also alter the filters in force, as the draft starts out sharing their Map. The picker
          // closes after one pick, so several goods take several rounds.
          change({ items: new Map([...draft.items, [id, label]]) });
          setIsPicking(false);
        }}
        onClose={() => setIsPicking(false)}
      />
    </>
  );
}

/**
 * What a section offers: nothing while a single choice could narrow nothing down. What is chosen stays on offer
 * though no request has it any more, so that it can be taken back.
 */
function offeredChoices(choices: TrackingChoice[], chosen: string[]): { value: string; label: string }[] {
  // A single choice is hidden just while nothing is chosen. If that one choice is already chosen,
  // the section stays, as it is the way to undo it.
  if (choices.length <= 1 && !chosen.length) return [];
  const values = new Set(choices.map(({ value }) => value));
  // A vanished value has no label to look up, so the value itself is shown with a count of 0. With
  // A counted 3 on offer and B chosen, the result is A (۳) followed by B (۰).
  const gone = chosen
    .filter((value) => !values.has(value))
    .map((value) => ({ value, label: value, count: 0 }));
  // The count is worked into the label, and a choice that comes without one is shown as 0.
  return [...choices, ...gone].map(({ value, label, count }) => ({
    value,
    label: `${label} (${toPersianDigits(count ?? 0)})`,
  }));
}

/**
 * Everything besides `title`, `choices` and `chosen` is passed on to the choice list unchanged, so
 * these names must match the props of that list.
 */
type ChoiceSectionProps = {
  title: string;
  choices: TrackingChoice[];
  chosen: string[];
  onChange: (chosen: string[]) => void;
  searchPlaceholder: string;
  listTitle: string;
  emptyText: string;
  testID: string;
};

/**
 * Options are worked out before the section is drawn, so a section with nothing to offer leaves no
 * heading behind.
 */
function ChoiceSection({ title, choices, chosen, ...list }: ChoiceSectionProps) {
  const options = offeredChoices(choices, chosen);
  if (!options.length) return null;
  return (
    <FormSection title={title}>
      <SearchableChoiceList mode="multi" options={options} selected={chosen} {...list} />
    </FormSection>
  );
}

/**
 * A Map from item id to label; the label is stored along with the id so that the chips can be
 * drawn without loading the goods.
 */
type ItemChipsProps = {
  items: TrackingFilters['items'];
  onAdd: () => void;
  onRemove: (id: string) => void;
};

/**
 * A Map keeps insertion order, so chips stand in the order in which the goods were picked, with
 * the add chip last. The spoken label replaces the × sign, which says nothing useful when read
 * aloud.
 */
function ItemChips({ items, onAdd, onRemove }: ItemChipsProps) {
  const { space } = useTheme();
  return (
    <View style={[styles.chips, { gap: space[2] }]}>
      {[...items].map(([id, label]) => (
        <ToneChip
          key={id}
          testID={`tracking-item-${id}`}
          active
          label={`${label} ×`}
          accessibilityLabel={TEXTS.removeItem(label)}
          onPress={() => onRemove(id)}
        />
      ))}
      <ToneChip
        testID="tracking-item-filter"
        label={TEXTS.addItem}
        accessibilityLabel={TEXTS.addItemLabel}
        onPress={onAdd}
      />
    </View>
  );
}

type ItemPickerProps = {
  visible: boolean;
  /**
   * Goods that are already in the draft, left out of the options.
   */
  chosen: TrackingFilters['items'];
  onPick: (id: string, label: string) => void;
  onClose: () => void;
};

/**
 * Stays mounted while hidden, so its hooks run then too, and the hook for the goods is told
 * through `visible` whether the picker is open.
 */
function ItemPicker({ visible, chosen, onPick, onClose }: ItemPickerProps) {
  const [query, setQuery] = useState('');
  const { data, isError, isFetching, refetch } = usePurchasedItemOptions(visible);
  // Until data arrives the list is empty. The label serves as both the title and the text to
  // search in, and the title comes back as the label when an option is picked. `loading` is
  // limited to a fetch without data, so a refresh in the background leaves the options on screen.
  const options = (data ?? [])
    .filter(({ value }) => !chosen.has(value))
    .map(({ value, label }) => ({ value, title: label, searchText: label }));
  return (
    <SearchPicker
      testID="tracking-item-picker"
      visible={visible}
      title={TEXTS.itemPicker}
      placeholder={TEXTS.itemSearch}
      emptyTitle={TEXTS.noItem}
      options={options}
      query={query}
      onQueryChange={setQuery}
      loading={!data && isFetching}
      error={isError}
      onRetry={() => refetch()}
      onSelect={({ value, title }) => onPick(value, title)}
      onClose={onClose}
    />
  );
}

const styles = StyleSheet.create({ chips: { flexDirection: 'row', flexWrap: 'wrap' } });

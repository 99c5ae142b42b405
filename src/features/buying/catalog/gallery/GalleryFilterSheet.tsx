/*
 * Collects kind, vehicles, categories, brands and attribute values in one sheet. The current
 * filter is copied into a pending record on mount; each section reads its share from there and
 * reports only the part it changed, which is merged back. Applying hands over the whole record and
 * clearing hands over an emptied one at once, while closing passes nothing on. The sheet does not
 * close itself after either, so the caller has to unmount it.
 */
import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { type ChoiceOption, SearchableChoiceList } from '@/design/pickers/SearchableChoiceList';
import { type TreeNode, TreeSelect } from '@/design/pickers/TreeSelect';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { RadioRow } from '@/design/sheets/RadioRow';
import { useTheme } from '@/design/theme';
import type { FacetCategory } from '../../../orders/items/uses';
import { type BuyingKind, kindLabel } from '../../../orders/kinds';
import type { FacetAttribute, FacetValue } from '../records';

const TEXTS = {
  title: 'فیلترها',
  clear: 'حذف فیلترها',
  apply: 'اعمال',
  kind: 'دسته‌بندی',
  vehicles: 'خودروهای سازگار',
  vehicleSearch: 'جستجوی خودرو',
  vehicleList: 'خودروها',
  noVehicle: 'خودرویی نیست.',
  vehicleNote: 'با دسته‌بندی انتخاب‌شده، کالاهای آن دسته‌ها و کالاهای این خودروها هر دو نمایش داده می‌شوند.',
  categorySearch: 'جستجوی دسته‌بندی',
  noCategory: 'دسته‌بندی‌ای نیست.',
  brandSearch: 'جستجوی برند',
  brandList: 'برندها',
  noBrand: 'برندی نیست.',
  noValue: 'مقداری نیست.',
} as const;
/**
 * Sets the order of the radio rows. The type check refuses an unknown kind but does not notice a
 * missing one, so a new kind has to be added here by hand.
 */
const KINDS = ['goods', 'service'] as const satisfies BuyingKind[];

/**
 * Always the full choice and not a difference from the former filter, so a receiver can replace
 * what it holds. The lists carry ids.
 */
export type GalleryFilterChoice = {
  groups: string[];
  sources: string[];
  attributes: string[];
  vehicles: string[];
  /** Absent when the sheet offered no kind. */
  kind?: BuyingKind;
};

type GalleryFilterSheetProps = {
  testIDPrefix: string;
  categoryTree: readonly FacetCategory[];
  brands: readonly FacetValue[];
  attributeGroups: readonly FacetAttribute[];
  groupIds: readonly string[];
  sourceIds: readonly string[];
  attributes: readonly string[];
  /**
   * Leaving it out hides the vehicle section; an empty array would still show the section, with
   * its text for no vehicles.
   */
  vehicleOptions?: readonly ChoiceOption[];
  vehicles?: readonly string[];
  kind?: BuyingKind;
  /**
   * Called by both the apply and the clear button.
   */
  onApply: (choice: GalleryFilterChoice) => void;
  onClose: () => void;
};

const optionOf = ({ id, title }: FacetValue): ChoiceOption => ({ value: id, label: title });
/**
 * Converts the tree to its full depth. A category without children keeps undefined and does not
 * get an empty list.
 */
const nodeOf = ({ id, title, children }: FacetCategory): TreeNode => ({
  id,
  title,
  children: children?.map(nodeOf),
});

/** Chooses the filters of the gallery. It shows while it is mounted and changes nothing before it is applied. */
export function GalleryFilterSheet(props: GalleryFilterSheetProps) {
  const { testIDPrefix: prefix, categoryTree, brands, attributeGroups, vehicleOptions, onApply } = props;
  // The initializer runs once, so props that change while the sheet is open do not overwrite what
  // the user has picked; a fresh mount is needed to take them in. The lists are copied because the
  // props are read-only, and absent vehicles become an empty list.
  const [pending, setPending] = useState<GalleryFilterChoice>(() => ({
    groups: [...props.groupIds],
    sources: [...props.sourceIds],
    attributes: [...props.attributes],
    vehicles: [...(props.vehicles ?? [])],
    kind: props.kind,
  }));
  // Merges into the latest state, so two changes before the next render both survive. A part
  // replaces its list as a whole: a change of groups alone leaves sources, attributes, vehicles
  // and kind as they were.
  const change = (part: Partial<GalleryFilterChoice>) => setPending((before) => ({ ...before, ...part }));

  const clear = () => {
    // The kind is no filter to clear, and the pending one is kept: opened on goods and switched to
    // service, clearing applies service with empty lists.
    const cleared = { groups: [], sources: [], attributes: [], vehicles: [], kind: pending.kind };
    // The state shows the cleared record only from the next render on, so the same object goes to
    // onApply directly; pending would still hold the old choice here.
    setPending(cleared);
    onApply(cleared);
  };

  // Switching to service hides the vehicles but leaves them in the pending record, so switching
  // back to goods shows them chosen again. Without any kind the vehicle section stays, provided
  // there are options.
  return (
    <BottomSheet
      visible
      testID={`sheet-${prefix}-filter`}
      title={TEXTS.title}
      onClose={props.onClose}
      footer={
        <>
          <AppButton
            testID={`btn-${prefix}-filter-apply`}
            title={TEXTS.apply}
            onPress={() => onApply(pending)}
          />
          <View style={{ flex: 1.6 }}>
            <AppButton
              testID={`btn-${prefix}-filter-clear`}
              title={TEXTS.clear}
              variant="secondary"
              onPress={clear}
            />
          </View>
        </>
      }
    >
      {pending.kind && <KindFilter testID={`${prefix}-filter-kind`} kind={pending.kind} onChange={change} />}
      {vehicleOptions && pending.kind !== 'service' && (
        <VehicleFilter
          testID={`${prefix}-filter-vehicles`}
          options={vehicleOptions}
          pending={pending}
          onChange={change}
        />
      )}
      <TreeSelect
        testID={`${prefix}-filter-category`}
        mode="multi"
        nodes={categoryTree.map(nodeOf)}
        selected={pending.groups}
        onChange={(groups) => change({ groups })}
        searchPlaceholder={TEXTS.categorySearch}
        emptyText={TEXTS.noCategory}
      />
      <SearchableChoiceList
        testID={`${prefix}-filter-brand`}
        mode="multi"
        options={brands.map(optionOf)}
        selected={pending.sources}
        onChange={(sources) => change({ sources })}
        searchPlaceholder={TEXTS.brandSearch}
        listTitle={TEXTS.brandList}
        emptyText={TEXTS.noBrand}
      />
      {attributeGroups.map((group) => (
        <AttributeFilter
          key={group.id}
          testID={`${prefix}-filter-attribute-${group.id}`}
          group={group}
          chosen={pending.attributes}
          onChange={change}
        />
      ))}
    </BottomSheet>
  );
}

type PartProps = { onChange: (part: Partial<GalleryFilterChoice>) => void; testID: string };

function KindFilter({ kind: chosen, onChange, testID }: PartProps & { kind: BuyingKind }) {
  return (
    <Group label={TEXTS.kind}>
      <View testID={testID} accessibilityRole="radiogroup">
        {KINDS.map((kind) => (
          <RadioRow
            key={kind}
            testID={`${testID}-${kind}`}
            label={kindLabel(kind)}
            selected={kind === chosen}
            onPress={() => onChange({ kind })}
          />
        ))}
      </View>
    </Group>
  );
}

type VehicleFilterProps = PartProps & { options: readonly ChoiceOption[]; pending: GalleryFilterChoice };

/**
 * The note reads the pending groups, so it appears as soon as both a vehicle and a category are
 * picked, before anything is applied.
 */
function VehicleFilter({ options, pending: { vehicles, groups }, onChange, testID }: VehicleFilterProps) {
  return (
    <Group label={TEXTS.vehicles}>
      <SearchableChoiceList
        testID={testID}
        mode="multi"
        options={options}
        selected={vehicles}
        onChange={(chosen) => onChange({ vehicles: chosen })}
        searchPlaceholder={TEXTS.vehicleSearch}
        listTitle={TEXTS.vehicleList}
        emptyText={TEXTS.noVehicle}
      />
      {vehicles.length > 0 && groups.length > 0 && (
        <AppText testID={`${testID}-note`} variant="caption" tone="muted">
          {TEXTS.vehicleNote}
        </AppText>
      )}
    </Group>
  );
}

type AttributeFilterProps = PartProps & {
  group: FacetAttribute;
  /** The values chosen in all groups. */
  chosen: readonly string[];
};

/**
 * The values of all groups share one flat list, while each picker may know only its own. The set
 * of own ids splits that list in both directions: it narrows what is shown as selected and
 * protects the rest when the picker reports back.
 */
function AttributeFilter({ group: { title, values }, chosen, onChange, testID }: AttributeFilterProps) {
  const own = new Set(values.map(({ id }) => id));
  // Take a group with values a1 and a2 and a chosen list of a1, b1. The picker shows a1 as
  // selected; adding a2 reports a1, a2, and the new list is b1, a1, a2. Without keeping the
  // foreign ids, b1 would be lost. The group's ids move to the end, so the order carries no
  // meaning here.
  return (
    <SearchableChoiceList
      testID={testID}
      mode="multi"
      options={values.map(optionOf)}
      selected={chosen.filter((id) => own.has(id))}
      onChange={(ids) => onChange({ attributes: [...chosen.filter((id) => !own.has(id)), ...ids] })}
      searchPlaceholder={`جستجوی ${title}`}
      listTitle={title}
      emptyText={TEXTS.noValue}
    />
  );
}

function Group({ label, children }: { label: string; children: ReactNode }) {
  const { space } = useTheme();
  return (
    <View style={{ gap: space[2] }}>
      <AppText variant="label">{label}</AppText>
      {children}
    </View>
  );
}

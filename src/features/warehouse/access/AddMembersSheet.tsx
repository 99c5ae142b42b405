/*
 * Lets the user give roles to people who can be added to a warehouse and sends the choices in one
 * write. The candidates and the current members are loaded side by side, and the list appears once
 * both are there. The sheet holds the chosen roles, while the search text lives in the list below
 * it, so narrowing the list leaves the choices alone. A toggle passes up from a chip to the sheet,
 * which stores a new selection and hands it down again. Submitting turns the selection into
 * assignments and closes the sheet only if the write succeeds.
 */
import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { together } from '@/core/together';
import { AppText } from '@/design/AppText';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { MISSING } from '@/design/format/money';
import { SearchField } from '@/design/inputs/SearchField';
import { QueryView } from '@/design/lists/QueryView';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { SheetActions } from '@/design/sheets/SheetActions';
import { toneColors, useTheme } from '@/design/theme';
import { matchesText } from '../matchesText';
import { useAddMembers, useWarehouseCandidates, useWarehouseMembers } from './queries';
import type { RoleSelection, WarehouseCandidate, WarehouseRole } from './records';
import { assignmentsOf, availableCandidates, countRole, ROLES, toggleRole, withoutMembers } from './rules';

const TEXTS = {
  title: 'افزودن کاربر انبار',
  failed: 'دریافت فهرست کاربران با خطا مواجه شد.',
  nobodyLeft: 'کاربرِ دیگری برای افزودن به این انبار نیست.',
  search: 'نام کاربر',
  searchLabel: 'جستجوی کاربر',
  // The supervisors come first and the warehousemen second; both are plain numbers, so a swapped
  // call would still compile.
  chosen: (supervisors: number, warehousemen: number) =>
    `${toPersianDigits(supervisors)} سرپرست و ${toPersianDigits(warehousemen)} انباردار انتخاب شده است.`,
  choose: 'برای هر کاربر نقش او را انتخاب کنید.',
  notFound: 'کاربری با این نام پیدا نشد.',
  noneChosen: 'دست‌کم یک سرپرست یا انباردار انتخاب کنید.',
  add: 'افزودن',
  addSome: (count: number) => `افزودن (${toPersianDigits(count)})`,
  cancel: 'انصراف',
} as const;

const SKELETONS = [52, 52, 52] as const;
/**
 * The order of the chips in each row. Every entry must be a key of ROLES, where the chip finds its
 * label and tone.
 */
const ROLE_ORDER = ['warehouseman', 'supervisor'] as const;

type AddMembersSheetProps = {
  warehouseId: string;
  warehouseName: string;
  onClose: () => void;
};

export function AddMembersSheet({ warehouseId, warehouseName, onClose }: AddMembersSheetProps) {
  const addition = useAddMembers(warehouseId);
  const candidates = useWarehouseCandidates();
  const members = useWarehouseMembers(warehouseId);
  // The raw choice as last stored. Rendering and submitting use the selection derived from it
  // below, not this map.
  const [chosen, setChosen] = useState<RoleSelection>(new Map());
  // Set by a submit with nothing chosen, not while the user is still choosing, and cleared by the
  // next toggle.
  const [isMissingChoice, setMissingChoice] = useState(false);
  const busy = addition.isPending;

  // Derived on each render, so when the members are fetched again the selection follows without an
  // effect to keep the two in step. Until they are loaded an empty list stands in.
  const selection = withoutMembers(chosen, members.data ?? []);
  // Stays undefined until both lists have arrived. An empty array is truthy, so a warehouse
  // without members still gets its candidates.
  const available = candidates.data && members.data && availableCandidates(candidates.data, members.data);

  async function add() {
    const assignments = assignmentsOf(warehouseId, selection);
    // Runs before the early return so that it both raises the message for an empty choice and
    // takes it away for a valid one.
    setMissingChoice(!assignments.length);
    if (!assignments.length) return;
    try {
      // Awaited so that a rejection jumps to the catch and skips onClose.
      await addition.mutateAsync(assignments);
      onClose();
    } catch {
      // A toast tells why, and whoever is left stays chosen.
    }
  }

  return (
    <BottomSheet
      visible
      testID="sheet-add-members"
      title={TEXTS.title}
      busy={busy}
      onClose={onClose}
      footer={
        <SheetActions
          primary={{
            testID: 'btn-add-members-submit',
            title: selection.size ? TEXTS.addSome(selection.size) : TEXTS.add,
            loading: busy,
            // The press handler expects no promise; add catches a failed write itself, so none is
            // left unhandled.
            onPress: () => void add(),
          }}
          secondary={{
            testID: 'btn-add-members-cancel',
            title: TEXTS.cancel,
            disabled: busy,
            onPress: onClose,
          }}
        />
      }
    >
      <AppText variant="label">{warehouseName}</AppText>
      {isMissingChoice && <InlineMessage tone="danger" text={TEXTS.noneChosen} />}
      <QueryView
        query={together([candidates, members], available)}
        failed={TEXTS.failed}
        tellsReason={false}
        skeletons={SKELETONS}
      >
        {(people) =>
          people.length ? (
            <Candidates
              people={people}
              selection={selection}
              disabled={busy}
              onToggle={(userId, role) => {
                // Starts from the derived selection rather than the stored map, so entries that
                // withoutMembers took out are not written back into the state.
                setChosen(toggleRole(selection, userId, role));
                setMissingChoice(false);
              }}
            />
          ) : (
            <AppText tone="muted">{TEXTS.nobodyLeft}</AppText>
          )
        }
      </QueryView>
    </BottomSheet>
  );
}

type CandidatesProps = {
  people: readonly WarehouseCandidate[];
  selection: RoleSelection;
  disabled: boolean;
  onToggle: (userId: string, role: WarehouseRole) => void;
};

/**
 * The search narrows only the rows that are drawn. The counts in the caption come from the whole
 * selection, so somebody chosen and then hidden by the search is still counted and still
 * submitted.
 */
function Candidates({ people, selection, disabled, onToggle }: CandidatesProps) {
  const { color, space } = useTheme();
  const [search, setSearch] = useState('');
  // A user without a name takes part with that empty value, and the row shows MISSING in place of
  // the name.
  const shown = people.filter(({ ownerUserName }) => matchesText([ownerUserName], search));
  return (
    <>
      <SearchField
        testID="input-add-members-search"
        placeholder={TEXTS.search}
        accessibilityLabel={TEXTS.searchLabel}
        value={search}
        onChangeText={setSearch}
      />
      <AppText variant="caption" tone="muted">
        {selection.size
          ? TEXTS.chosen(countRole(selection, 'supervisor'), countRole(selection, 'warehouseman'))
          : TEXTS.choose}
      </AppText>
      {!shown.length && <AppText tone="muted">{TEXTS.notFound}</AppText>}
      <View>
        {shown.map(({ ownerUserInfoId, ownerUserName }) => (
          <View
            key={ownerUserInfoId}
            style={[
              styles.row,
              { gap: space[2], paddingVertical: space[2], borderBottomColor: color.borderSubtle },
            ]}
          >
            <AppText numberOfLines={1} style={styles.name}>
              {ownerUserName || MISSING}
            </AppText>
            {ROLE_ORDER.map((role) => (
              <RoleChip
                key={role}
                testID={`chip-${role}-${ownerUserInfoId}`}
                role={role}
                checked={selection.get(ownerUserInfoId) === role}
                disabled={disabled}
                onPress={() => onToggle(ownerUserInfoId, role)}
              />
            ))}
          </View>
        ))}
      </View>
    </>
  );
}

/**
 * The chip does not know the user; its owner binds the id and the role into onPress.
 */
type RoleChipProps = {
  role: WarehouseRole;
  checked: boolean;
  disabled: boolean;
  onPress: () => void;
  testID: string;
};

/**
 * Announced as a checkbox, yet the chips of one user exclude each other: the selection maps a user
 * id to a single role, so at most one of them can equal it.
 */
function RoleChip({ role, checked, disabled, onPress, testID }: RoleChipProps) {
  const theme = useTheme();
  const { color, controlHeight, radius, space } = theme;
  const { label, tone } = ROLES[role];
  // Null while unchecked, which makes the border and background fall back to the default colours
  // and leaves the text in its secondary tone.
  const tint = checked ? toneColors(theme, tone) : null;
  return (
    <Pressable
      testID={testID}
      accessibilityRole="checkbox"
      accessibilityLabel={label}
      accessibilityState={{ checked, disabled }}
      disabled={disabled}
      onPress={onPress}
      style={[
        styles.chip,
        {
          minHeight: controlHeight.md,
          paddingHorizontal: space[3],
          borderRadius: radius.full,
          borderColor: tint?.border ?? color.borderDefault,
          backgroundColor: tint?.bg ?? color.bgSurface,
        },
      ]}
    >
      <AppText variant="caption" tone="secondary" style={tint && { color: tint.fg }}>
        {label}
      </AppText>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', borderBottomWidth: 1 },
  name: { flex: 1, minWidth: 0 },
  chip: { justifyContent: 'center', borderWidth: 1 },
});

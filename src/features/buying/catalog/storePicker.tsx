/*
 * Finds out which store the catalog shows and lets the buyer change it from a button in the
 * header. `useShownStore` holds the choice and works out the id and name from the list of stores;
 * the picker draws that name and opens a sheet with the same list. A pick travels from the sheet
 * through the picker to the caller. The picker itself does not store it, so the caller has to pass
 * it on to `choose`.
 */
import { useState } from 'react';
import { Pressable, StyleSheet } from 'react-native';
import { AppText } from '@/design/AppText';
import { Skeleton } from '@/design/feedback/Skeleton';
import { MISSING } from '@/design/format/money';
import { MdiIcon } from '@/design/MdiIcon';
import { SearchableChoiceList } from '@/design/pickers/SearchableChoiceList';
import { onlyOr, type SelectOption } from '@/design/pickers/SelectField';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { useStores } from '../baskets/queries';

const TEXTS = {
  choose: 'انتخاب فروشنده',
  search: 'جستجوی فروشنده',
  list: 'فروشنده‌ها',
  none: 'فروشنده‌ای پیدا نشد.',
} as const;

/** The stores that the buyer may choose from. */
function useStoreChoices() {
  // Used by both the header and the sheet, so the two name a store in the same way.
  const stores = useStores(true);
  const choices = (stores.data ?? []).map(
    ({ ownerNetworkId, masterOwnerBusinessName }): SelectOption => ({
      value: ownerNetworkId,
      label: masterOwnerBusinessName?.trim() || MISSING,
    }),
  );
  // A failed read looks like an empty list here: no choices, and not loading.
  return { choices, isLoading: stores.isLoading };
}

/** The store whose goods are shown: the one that was chosen, or the only one that there is. */
export function useShownStore(initialStoreId: string | undefined) {
  // An empty id counts as no choice, like undefined.
  const [chosen, choose] = useState(initialStoreId || null);
  const { choices, isLoading } = useStoreChoices();
  // Worked out on each render, not stored, so a store that is the only one is taken up as soon as
  // the list arrives.
  const id = onlyOr(chosen, choices);
  // The name is empty while the list is unread or lacks the id; the button then shows its prompt
  // instead.
  return { id, name: choices.find(({ value }) => value === id)?.label ?? '', isLoading, choose };
}

export type ShownStore = ReturnType<typeof useShownStore>;

/**
 * The prefix keeps test ids apart between screens: 'x' gives 'btn-x-seller', 'sheet-x-seller' and
 * 'x-seller-list'.
 */
type StorePickerProps = {
  store: ShownStore;
  onChoose: (storeId: string) => void;
  testIDPrefix: string;
};

/** Names the store in the header and changes it. */
export function StorePicker({ store, onChoose, testIDPrefix: prefix }: StorePickerProps) {
  // Whether the sheet is open belongs to the picker; the caller hears of a pick, not of opening or
  // closing.
  const [isOpen, setIsOpen] = useState(false);
  const close = () => setIsOpen(false);
  return (
    <>
      <StoreButton testID={`btn-${prefix}-seller`} name={store.name} onPress={() => setIsOpen(true)} />
      <SheetHolder sheet={isOpen}>
        {() => (
          <StoreSheet
            testID={`sheet-${prefix}-seller`}
            listTestID={`${prefix}-seller-list`}
            storeId={store.id}
            onClose={close}
            onChoose={(storeId) => {
              // Closes first, so the sheet goes away whatever the caller does with the choice.
              close();
              onChoose(storeId);
            }}
          />
        )}
      </SheetHolder>
    </>
  );
}

type StoreButtonProps = { name: string; onPress: () => void; testID: string };

/**
 * An empty name switches both the visible text and the spoken label to the prompt. With a name,
 * the spoken label also says that a press changes the store.
 */
function StoreButton({ name, onPress, testID }: StoreButtonProps) {
  const { color, radius, space } = useTheme();
  return (
    <Pressable
      testID={testID}
      accessibilityRole="button"
      accessibilityLabel={name ? `فروشنده: ${name}، برای تغییر ضربه بزنید` : TEXTS.choose}
      onPress={onPress}
      style={({ pressed }) => [
        styles.button,
        {
          gap: space[1],
          paddingHorizontal: space[3],
          borderRadius: radius.full,
          borderColor: color.borderDefault,
          backgroundColor: pressed ? color.bgSurfaceSunken : color.bgSurface,
        },
      ]}
    >
      <MdiIcon name="storefront-outline" size={18} color={color.accentDefault} />
      <AppText variant="label" numberOfLines={1} style={styles.name}>
        {name || TEXTS.choose}
      </AppText>
      <MdiIcon name="chevron-down" size={18} color={color.textSecondary} />
    </Pressable>
  );
}

/**
 * `onChoose` does not imply `onClose`: the sheet calls one or the other, so the owner must close
 * it after a choice too.
 */
type StoreSheetProps = {
  storeId: string | null;
  onChoose: (storeId: string) => void;
  onClose: () => void;
  testID: string;
  listTestID: string;
};

/** It shows while it is mounted; each opening reads the stores again when they could not be read. */
function StoreSheet({ storeId, onChoose, onClose, testID, listTestID }: StoreSheetProps) {
  // Asks for the stores itself instead of taking them from the picker, since mounting this hook is
  // what gives a failed read another try.
  const { choices, isLoading } = useStoreChoices();
  return (
    <BottomSheet visible testID={testID} title={TEXTS.choose} onClose={onClose}>
      {isLoading ? (
        <Skeleton height={44} />
      ) : (
        <SearchableChoiceList
          testID={listTestID}
          mode="single"
          options={choices}
          selected={storeId ? [storeId] : []}
          // A press on the chosen store leaves the list without a choice; the store stays.
          onChange={([chosen]) => (chosen ? onChoose(chosen) : onClose())}
          searchPlaceholder={TEXTS.search}
          listTitle={TEXTS.list}
          emptyText={TEXTS.none}
        />
      )}
    </BottomSheet>
  );
}

/**
 * The button has a greatest width and the name may shrink, so a long name is cut to one line and
 * both icons keep their place.
 */
const styles = StyleSheet.create({
  button: { maxWidth: 170, minHeight: 36, flexDirection: 'row', alignItems: 'center', borderWidth: 1 },
  name: { flexShrink: 1 },
});

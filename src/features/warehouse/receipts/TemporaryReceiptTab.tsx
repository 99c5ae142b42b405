/*
 * Looks up the goods of one bill number and receives them provisionally. Typed text becomes a
 * searchable number through searchedBillOf, and a search stores that number with its time. That
 * pair feeds useBill and decides whether the found document or the bill summaries are shown.
 * Pressing receive copies the row and its number into separate state, which opens a sheet that
 * sends the write. A successful write resets the whole tab, while a failed one leaves the sheet
 * open.
 */
import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { useSettledSearch } from '@/core/debounced';
import { toLatinDigits, toPersianDigits } from '@/core/text/digits';
import { sayDone } from '@/design/feedback/sayDone';
import { SearchField } from '@/design/inputs/SearchField';
import { TextField } from '@/design/inputs/TextField';
import { closeKeyboard } from '@/design/inputs/typing';
import { StepsAside } from '@/design/layout/StepsAside';
import { MdiIcon } from '@/design/MdiIcon';
import { ReasonSheet } from '@/design/sheets/ReasonSheet';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { DESCRIPTION_MAX, temporaryConfirmText } from '../requisitions/documents';
import { useBill, useSeenRound } from '../requisitions/queries';
import type { RequisitionHeader } from '../requisitions/records';
import { BillDocument } from './BillDocument';
import { BillSummaries } from './BillSummaries';
import { useReceive, useSeenLines } from './queries';
import { SEARCH_PAUSE_MS, searchedBillOf } from './rules';

const TEXTS = {
  bill: 'شماره بارنامه',
  billHint: 'شماره + جستجو',
  searchBill: 'جستجوی بارنامه',
  items: 'بخشی از کد یا نام کالا',
  searchItems: 'جستجوی کد یا نام کالا',
  receive: 'رسید موقت',
  description: 'توضیحات',
  done: 'رسید موقت ثبت شد.',
} as const;

/** Finds arrived goods by their bill number, and receives them for the time being. */
export function TemporaryReceiptTab() {
  // Kept in Latin digits. BillField turns it into Persian digits for display, so '۱۲' on screen is
  // '12' here.
  const [typed, setTyped] = useState('');
  /** Each search begins anew, also one for the same number. */
  const [searched, setSearched] = useState<{ bill: string; time: number } | null>(null);
  // Gives two texts: input follows the keys and fills the field, while text is what the query and
  // the document work with.
  const itemSearch = useSettledSearch(SEARCH_PAUSE_MS);
  // Asks for the number last searched, not the one being typed, so editing the field alone does
  // not change the document on screen.
  const query = useBill(searched?.bill, itemSearch.text);
  // The row that was asked about: another answer to the search must not take its place.
  const [received, setReceived] = useState<Received | null>(null);
  // Null when the text is no usable number, such as a blank or '0'. That disables the button and
  // makes search() do nothing.
  const bill = searchedBillOf(typed);

  // Runs from the button and from the keyboard's search key. The key is not blocked by canSearch,
  // so the check for null has to stand here as well.
  function search() {
    if (!bill) return;
    closeKeyboard();
    setSearched({ bill, time: Date.now() });
    // The same number leaves the arguments of useBill as they were, so a new reading must be asked
    // for. The new time still remounts BillDocument through its key.
    if (bill === searched?.bill) void query.refetch();
  }

  // Puts the tab back to its start after a receipt: sheet closed, document gone, both fields
  // empty, and the summaries shown again.
  function finish() {
    setReceived(null);
    setSearched(null);
    setTyped('');
    itemSearch.clear();
  }

  return (
    <>
      <BillField
        value={typed}
        onChange={(text) => {
          // An emptied field also drops the search and brings the summaries back. Any other edit
          // keeps the found document until the next search.
          setTyped(toLatinDigits(text));
          if (!text) setSearched(null);
        }}
        canSearch={bill !== null}
        onSearch={search}
      />
      {searched ? (
        <>
          <SearchField
            testID="input-receipt-item-search"
            placeholder={TEXTS.items}
            accessibilityLabel={TEXTS.searchItems}
            value={itemSearch.input}
            onChangeText={itemSearch.type}
            busy={query.isFetching}
          />
          <BillDocument
            key={searched.time}
            query={query}
            itemSearch={itemSearch.text}
            onReceive={(row) => setReceived({ row, bill: searched.bill })}
          />
        </>
      ) : (
        <BillSummaries />
      )}
      <SheetHolder sheet={received}>
        {(found) => <ReceiveSheet {...found} onDone={finish} onClose={() => setReceived(null)} />}
      </SheetHolder>
    </>
  );
}

/** A document, and the bill number that it was found by. */
type Received = { row: RequisitionHeader; bill: string };
type ReceiveSheetProps = Received & { onDone: () => void; onClose: () => void };

/**
 * Mounted when a row is asked about, so its state belongs to that one question. The description
 * starts with the row's own and may be left empty.
 */
function ReceiveSheet({ row, bill, onDone, onClose }: ReceiveSheetProps) {
  const round = useSeenRound(row);
  // Gives a function, not the lines. useState takes it as an initializer and runs it on the first
  // render alone, so later readings of the cache do not change what is sent.
  const seenLines = useSeenLines(row.requisitionHeaderId, 'all');
  // The question is about the goods that were shown when it was asked.
  const [lines] = useState(seenLines);
  const receiving = useReceive();

  async function receive(description: string) {
    // The reason is told by a toast, and the sheet stays for another try.
    const result = await receiving.mutateAsync({ row, round, bill, lines, description }).catch(() => null);
    // Null stands for a failed write. Returning here skips onDone, which would otherwise clear the
    // search and close the sheet.
    if (!result) return;
    sayDone(result, TEXTS.done);
    onDone();
  }

  return (
    <ReasonSheet
      testID="sheet-receipt-temporary"
      title={TEXTS.receive}
      message={temporaryConfirmText(row)}
      confirmLabel={TEXTS.receive}
      description={{
        label: TEXTS.description,
        max: DESCRIPTION_MAX,
        required: false,
        initial: row.description ?? '',
      }}
      busy={receiving.isPending}
      onConfirm={(description) => void receive(description)}
      onClose={onClose}
    />
  );
}

type BillFieldProps = {
  value: string;
  onChange: (text: string) => void;
  canSearch: boolean;
  onSearch: () => void;
};

/**
 * A controlled field with its search button. It holds no state: the text goes up as typed, and the
 * parent decides what can be searched.
 */
function BillField({ value, onChange, canSearch, onSearch }: BillFieldProps) {
  const { component, controlHeight, space } = useTheme();
  return (
    <StepsAside style={[styles.row, { gap: space[2] }]}>
      <View style={styles.fill}>
        <TextField
          testID="input-receipt-bill"
          label={TEXTS.bill}
          placeholder={TEXTS.billHint}
          returnKeyType="search"
          ltr
          value={toPersianDigits(value)}
          onChangeText={onChange}
          onSubmitEditing={onSearch}
        />
      </View>
      <Pressable
        testID="btn-receipt-bill-search"
        accessibilityRole="button"
        accessibilityLabel={TEXTS.searchBill}
        disabled={!canSearch}
        onPress={onSearch}
        style={({ pressed }) => [
          styles.button,
          {
            width: controlHeight.lg,
            height: controlHeight.lg,
            borderRadius: component.buttonRadius,
            backgroundColor: pressed ? component.buttonPrimaryHoverBg : component.buttonPrimaryBg,
            opacity: canSearch ? 1 : 0.5,
          },
        ]}
      >
        <MdiIcon name="magnify" size={22} color={component.buttonPrimaryFg} />
      </Pressable>
    </StepsAside>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'flex-end' },
  fill: { flex: 1 },
  button: { alignItems: 'center', justifyContent: 'center' },
});

/*
 * Shows the account statement in a collapsible card: the figures of the period, then its rows with
 * a search field and a button for more. The rows pass the search filter first and are cut to
 * `shownCount` after it, so a search covers all the rows of the statement and not just those on
 * screen. The range and the role aren't chosen here; another choice reaches this card as a new
 * `statement`.
 */
import { useDeferredValue, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { SearchField } from '@/design/inputs/SearchField';
import { CollapsibleCard } from '@/design/text/CollapsibleCard';
import { FactRow } from '@/design/text/FactRow';
import type { Tone } from '@/design/theme';
import { BalanceRow } from './BalanceRow';
import { Block } from './Block';
import type { Amounts, CardStatement, CustomerCardLedgerRow } from './records';
import {
  accountTextOf,
  amountIn,
  countOf,
  documentTextOf,
  filterLedgerRows,
  isBlank,
  isZeroAmount,
  LEDGER_PAGE_SIZE,
  prepareLedgerSearch,
  rialIn,
  showsAccountOf,
  textOf,
} from './rules';
import { ShowMoreButton } from './ShowMoreButton';

const TEXTS = {
  title: 'گردش حساب',
  range: (from: string, to: string) => `از ${from} تا ${to}`,
  rows: (count: string) => `${count} ردیف`,
  opening: 'مانده اول دوره',
  closing: 'مانده پایان دوره',
  sumDebit: 'جمع بدهکار',
  sumCredit: 'جمع بستانکار',
  empty: 'در این بازه گردشی ثبت نشده است؛ بازهٔ گردش حساب را تغییر دهید.',
  search: 'جست‌وجو در گردش حساب',
  notFound: 'ردیفی با این جست‌وجو پیدا نشد.',
  more: (count: string) => `نمایش بیشتر (${count} ردیف دیگر)`,
  found: (count: string, total: string) => `${count} از ${total} ردیف`,
  row: (number: string) => `ردیف ${number}`,
  debit: 'بدهکار',
  credit: 'بستانکار',
  balance: 'مانده',
} as const;

/**
 * One shared array instead of a new `[]` on each render, so a statement without rows hands on the
 * same reference every time.
 */
const NO_ROWS: readonly CustomerCardLedgerRow[] = [];

/** The account statement of the chosen range and role. */
export function CustomerCardLedgerCard({ statement }: { statement: CardStatement }) {
  const [search, setSearch] = useState('');
  // Grows by one page with each tap. If a page were 50 rows, 120 found rows would show as 50, 100
  // and then all 120; the button would offer 70, then 20, and then disappear.
  const [shownCount, setShownCount] = useState(LEDGER_PAGE_SIZE);
  // `prepareLedgerSearch` gets these same rows when the search field takes focus, ahead of the
  // first key. Nothing waits for its result, so typing isn't held up by it.
  const rows = statement.rows ?? NO_ROWS;
  // The field answers a key before the rows follow it.
  const found = filterLedgerRows(rows, useDeferredValue(search));
  // Decided once from the whole statement, so either every row shows its account or none does.
  const showAccount = showsAccountOf(statement);
  // Stays in the subtitle even without rows, so that the user can see which range the notice about
  // an empty period speaks of.
  const range = TEXTS.range(textOf(statement.fromDateStr), textOf(statement.toDateStr));
  // An empty statement and a search without a match are told apart. The first drops the search
  // field and asks for another range; the second keeps the field, so that the text can be changed.
  return (
    <CollapsibleCard
      testID="customer-card-ledger"
      title={TEXTS.title}
      subtitle={rows.length ? `${range} · ${TEXTS.rows(countOf(rows.length))}` : range}
    >
      <PeriodFigures statement={statement} />
      {rows.length ? (
        <>
          <SearchField
            testID="customer-card-ledger-search"
            placeholder={TEXTS.search}
            accessibilityLabel={TEXTS.search}
            value={search}
            onFocus={() => void prepareLedgerSearch(rows)}
            onChangeText={(text) => {
              // The count goes back to one page along with the new text. Otherwise the rows opened
              // by earlier taps would carry over, and the new result would be drawn at that
              // greater length.
              setSearch(text);
              setShownCount(LEDGER_PAGE_SIZE);
            }}
          />
          {found.length === 0 && (
            <AppText testID="customer-card-ledger-empty" variant="caption" tone="muted">
              {TEXTS.notFound}
            </AppText>
          )}
          {found.slice(0, shownCount).map((row, index) => (
            // By place: a search then changes the texts of the rows on screen, rather than draw all of them anew.
            <LedgerRow key={index} row={row} showAccount={showAccount} />
          ))}
          {found.length > shownCount && (
            <ShowMoreButton
              testID="customer-card-ledger-more"
              label={TEXTS.more(countOf(found.length - shownCount))}
              onPress={() => setShownCount(shownCount + LEDGER_PAGE_SIZE)}
            />
          )}
          {search.trim() !== '' && (
            <AppText variant="caption" tone="muted">
              {TEXTS.found(countOf(found.length), countOf(rows.length))}
            </AppText>
          )}
        </>
      ) : (
        <AppText variant="caption" tone="muted">
          {TEXTS.empty}
        </AppText>
      )}
      {!isBlank(statement.note) && (
        <AppText variant="caption" tone="muted">
          {textOf(statement.note)}
        </AppText>
      )}
    </CollapsibleCard>
  );
}

function PeriodFigures({ statement }: { statement: CardStatement }) {
  // The side of the opening balance is plain text after the amount, added only when it isn't
  // blank, while the closing balance passes its type and side to `BalanceRow`. The role is named
  // beside the closing label only if it is known.
  const { openingBalanceTypeDesc: side, roleDesc } = statement;
  return (
    <View>
      <FactRow
        label={TEXTS.opening}
        value={rialIn(statement, 'openingBalance') + (isBlank(side) ? '' : ` ${textOf(side)}`)}
      />
      <BalanceRow
        label={isBlank(roleDesc) ? TEXTS.closing : `${TEXTS.closing} (${textOf(roleDesc)})`}
        value={rialIn(statement, 'closingBalance')}
        type={statement.closingBalanceType}
        side={statement.closingBalanceTypeDesc}
      />
      <ToneRow label={TEXTS.sumDebit} record={statement} name="sumDebit" tone="danger" />
      <ToneRow label={TEXTS.sumCredit} record={statement} name="sumCredit" tone="success" />
    </View>
  );
}

type LedgerRowProps = { row: CustomerCardLedgerRow; showAccount: boolean };

function LedgerRow({ row, showAccount }: LedgerRowProps) {
  // The test id carries the row's own number, although the list is keyed by position, so a row
  // keeps its test id wherever a search moves it.
  return (
    <Block testID={`ledger-row-${row.rowNumber}`}>
      <View style={styles.line}>
        <AppText variant="caption" tone="secondary">
          {textOf(row.regDateStr)}
        </AppText>
        <AppText variant="caption" tone="muted">
          {TEXTS.row(textOf(row.rowNumber))}
        </AppText>
      </View>
      <AppText variant="label">{documentTextOf(row)}</AppText>
      {!isBlank(row.description) && <AppText variant="caption">{textOf(row.description)}</AppText>}
      {showAccount && (
        <AppText variant="caption" tone="muted">
          {accountTextOf(row)}
        </AppText>
      )}
      <View>
        <ToneRow label={TEXTS.debit} record={row} name="debit" tone="danger" />
        <ToneRow label={TEXTS.credit} record={row} name="credit" tone="success" />
        <BalanceRow
          label={TEXTS.balance}
          value={rialIn(row, 'balance')}
          type={row.balanceType}
          side={row.balanceTypeDesc}
        />
      </View>
    </Block>
  );
}

/**
 * `Name` ties the two props together: `name` has to be one of the amounts that `record` carries,
 * so a wrong name fails to compile. That lets one component serve both the sums of the statement
 * and the amounts of a row.
 */
type ToneRowProps<Name extends string> = { label: string; record: Amounts<Name>; name: Name; tone: Tone };

/** An amount in the colour of its side, unless it is zero. */
function ToneRow<Name extends string>({ label, record, name, tone }: ToneRowProps<Name>) {
  // With a debit of 500 and a credit of 0, the debit takes its `danger` tone while the credit gets
  // undefined, which leaves the colour to `FactRow`.
  const isZero = isZeroAmount(...amountIn(record, name));
  return <FactRow label={label} value={rialIn(record, name)} tone={isZero ? undefined : tone} />;
}

const styles = StyleSheet.create({ line: { flexDirection: 'row', justifyContent: 'space-between' } });

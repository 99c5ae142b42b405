/*
 * Shows who the sale is for and lets the seller change it. The chosen customer lives in the form;
 * only whether the search sheet is open is kept here. Opening the select field opens that sheet, a
 * pick goes to the form, and the summary card then appears from the form's new value. Those with
 * the right role also get a button that turns the form to a new customer.
 */
import { useState } from 'react';
import { useAccess } from '@/core/session/access';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { formatCode, MISSING } from '@/design/format/money';
import { Card } from '@/design/layout/Card';
import { SelectField } from '@/design/pickers/SelectField';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { BuyerSearchSheet } from './BuyerSearchSheet';
import type { BuyerLovRow, CustomerKind } from './records';
import { buyerBalance, buyerLocation, buyerName, buyerTitle } from './rules';
import type { SaleFormProps } from './saleForm';

const TEXTS = {
  private: 'مشتری حقیقی',
  juridical: 'شرکت',
  choose: 'انتخاب مشتری',
  newCustomer: 'مشتری جدید',
} as const;

/** Whoever may define customers may do so in passing. */
const NEW_CUSTOMER_RULE = { anyRole: ['CustomerDefinition'] } as const;

export function ExistingBuyer({ form, busy }: SaleFormProps) {
  const { can } = useAccess();
  const [searching, setSearching] = useState(false);
  const { customerKind, buyer, errors } = form;
  // The select field serves as a button here: it has no options, its `onChange` does nothing and
  // `onOpen` shows the sheet. With no options to find a label in, the name of the chosen customer
  // has to come through `valueLabel`.
  return (
    <>
      <SelectField
        testID="select-new-sale-buyer"
        label={TEXTS[customerKind]}
        required
        placeholder={TEXTS.choose}
        options={[]}
        value={buyer?.shopNetworkId}
        valueLabel={buyer ? buyerTitle(customerKind, buyer) : undefined}
        onChange={() => {}}
        onOpen={() => setSearching(true)}
        error={errors.buyer}
        disabled={busy}
      />
      {buyer && <BuyerSummary kind={customerKind} buyer={buyer} />}
      {can(NEW_CUSTOMER_RULE) && (
        <AppButton
          testID="btn-new-customer"
          variant="secondary"
          title={TEXTS.newCustomer}
          disabled={busy}
          onPress={() => form.startOver({ buyerMode: 'new' })}
        />
      )}
      <SheetHolder sheet={searching}>
        {() => (
          <BuyerSearchSheet
            kind={customerKind}
            search={form.buyerSearch}
            selectedId={buyer?.shopNetworkId}
            onSelect={(chosen) => {
              // The form takes the whole row, not just its id, because the title and the summary
              // are drawn from it.
              form.chooseBuyer(chosen);
              setSearching(false);
            }}
            onClose={() => setSearching(false)}
          />
        )}
      </SheetHolder>
    </>
  );
}

function BuyerSummary({ kind, buyer }: { kind: CustomerKind; buyer: BuyerLovRow }) {
  // `||` makes an empty text count as missing, just like an absent one. The labels double as React
  // keys, so no two may be the same. In the city line the bar between the two parts of the
  // location becomes a Persian comma.
  const facts = [
    ['نام', buyerName(kind, buyer) || MISSING],
    ['کد تفصیلی', formatCode(buyer.detailCode)],
    ['موبایل', formatCode(buyer.mobileNumber)],
    ['شهر', buyerLocation(buyer).replace(' | ', '، ') || MISSING],
    ['آدرس', toPersianDigits(buyer.address || MISSING)],
    ['مانده', buyerBalance(buyer)],
  ] as const;
  return (
    <Card testID="new-sale-buyer-summary">
      {facts.map(([label, value]) => (
        <AppText key={label} variant="caption" tone="secondary">
          {`${label}: ${value}`}
        </AppText>
      ))}
    </Card>
  );
}

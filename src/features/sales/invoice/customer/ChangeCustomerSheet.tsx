/*
 * Shows a form that moves an order to another buyer, with a warehouse where goods are to be
 * delivered. The state holds just what the user picked; the effective buyer and warehouse are
 * derived from it and the loaded lists at each render, so a lone option can count as chosen
 * without a tap. Submitting builds the body from these derived values and sends it along with the
 * customer seen when the sheet opened. Success shows a toast and closes the sheet, while a failure
 * leaves it open with its choices.
 */
import { useState } from 'react';
import { useWarehouses } from '@/core/lookups/warehouses';
import { AppText } from '@/design/AppText';
import { showToast } from '@/design/feedback/toast';
import { onlyOr, SelectField } from '@/design/pickers/SelectField';
import { CheckRow } from '@/design/sheets/CheckRow';
import { useSaleKind } from '../../kinds';
import { InvoiceFormSheet } from '../InvoiceFormSheet';
import { useAllBuyers, useChangeBuyer } from '../queries';
import type { OrderHeader } from '../records';
import { changeBuyerBody, warehouseOptionsOf } from '../rules';
import { buyerOf } from '../writes';
import { changeCustomerLabel } from './texts';

const TEXTS = {
  title: 'تغییر مشتری',
  customer: 'مشتری جدید',
  chooseCustomer: 'انتخاب کنید…',
  noOther: 'گزینه دیگری برای انتخاب وجود ندارد.',
  inPerson: 'تحویل حضوری (سفارش بدون انبار ثبت می‌شود)',
  warehouse: 'انبار مشتری',
  chooseWarehouse: 'انتخاب انبار',
  customerFirst: 'ابتدا مشتری را انتخاب کنید',
  submit: 'ثبت',
  changed: 'مشتری تغییر کرد.',
} as const;

/**
 * Holds explicit picks: null means that the user has not chosen, though a lone option may still
 * apply.
 */
type Choice = { buyerId: string | null; inPerson: boolean; warehouseId: string | null };
const NOTHING_CHOSEN: Choice = { buyerId: null, inPerson: false, warehouseId: null };

type ChangeCustomerSheetProps = {
  orderHeaderId: string;
  /** Without an `ownerNetworkId` for a walk-in customer. */
  header: Pick<OrderHeader, 'ownerNetworkId' | 'warehouseId'> | undefined;
  onClose: () => void;
};

/** Gives an order to another customer. */
export function ChangeCustomerSheet({ orderHeaderId, header, onClose }: ChangeCustomerSheetProps) {
  const { service } = useSaleKind();
  // The initializer runs on the first render alone, so a later change of `header` leaves this
  // starting point as it was. It goes out with the write as `seen`.
  const [seen] = useState(() => buyerOf(header?.ownerNetworkId, header?.warehouseId));
  const [choice, setChoice] = useState(NOTHING_CHOSEN);
  const { isPending, error, mutateAsync } = useChangeBuyer(orderHeaderId);
  // Clears the warehouse unless `part` brings one, since the options depend on the buyer: `{
  // buyerId: 'b' }` resets it to null, while `{ warehouseId: 'w' }` keeps 'w' because `part` is
  // spread last.
  const change = (part: Partial<Choice>) => setChoice({ ...choice, warehouseId: null, ...part });

  const buyers = useAllBuyers();
  // Leaves out the present owner. The list is empty until the buyers have loaded.
  const candidates = (buyers.data ?? []).filter(
    ({ shopNetworkId }) => shopNetworkId !== header?.ownerNetworkId,
  );
  // An explicit choice wins as long as it is among the candidates; otherwise a single candidate is
  // taken. With two or more and no choice, there is no buyer and the form cannot be submitted.
  const buyer =
    candidates.find(({ shopNetworkId }) => shopNetworkId === choice.buyerId) ??
    (candidates.length === 1 ? candidates[0] : undefined);

  const needsWarehouse = !service && !choice.inPerson;
  // The filter follows the derived buyer, so a lone candidate gets its warehouses without being
  // tapped. The second argument stays false for services and while there is no buyer.
  const warehouses = useWarehouses({ OwnerNetworkId: buyer?.shopNetworkId }, !service && !!buyer);
  const warehouseOptions = warehouseOptionsOf(warehouses.data);
  const warehouseId = onlyOr(choice.warehouseId, warehouseOptions);

  const submit = async () => {
    // Narrows the type for the code below; the submit button is disabled in this case too.
    if (!buyer) return;
    // Stays on show while the order is read again, which by then is this customer's.
    setChoice({ ...choice, buyerId: buyer.shopNetworkId, warehouseId });
    // The body uses the buyer and warehouse of this render, so the state update just above does
    // not alter what is sent. In person or for a service the warehouse goes out as null, even if
    // one is preselected. Toast and closing come after the await, so neither happens when the
    // write is rejected.
    try {
      const body = changeBuyerBody(orderHeaderId, buyer, needsWarehouse ? warehouseId : null);
      await mutateAsync({ body, seen, typed: buyerOf(body.ownerNetworkId, body.warehouseId) });
      showToast(TEXTS.changed);
      onClose();
    } catch {
      // The sheet shows it, and keeps what was chosen.
    }
  };

  // The text about no other customer needs a finished, successful load with no candidates; while
  // loading or after an error the select field stays, as it carries the query. The check row has
  // no disabled state here, so its handler ignores taps during a write.
  return (
    <InvoiceFormSheet
      testID="sheet-change-customer"
      title={TEXTS.title}
      busy={isPending}
      form={choice}
      error={error}
      onClose={onClose}
      cancelTestID="btn-change-customer-cancel"
      submit={{
        testID: 'btn-change-customer-submit',
        title: TEXTS.submit,
        disabled: !buyer || (needsWarehouse && !warehouseId),
        onPress: submit,
      }}
    >
      {buyers.isPending || buyers.isError || candidates.length ? (
        <SelectField
          testID="select-change-customer"
          label={TEXTS.customer}
          required
          placeholder={TEXTS.chooseCustomer}
          options={candidates.map((row) => ({ value: row.shopNetworkId, label: changeCustomerLabel(row) }))}
          value={buyer?.shopNetworkId}
          valueLabel={buyer && changeCustomerLabel(buyer)}
          onChange={(buyerId) => change({ buyerId })}
          disabled={isPending}
          query={buyers}
        />
      ) : (
        <AppText tone="muted">{TEXTS.noOther}</AppText>
      )}
      {!service && (
        <CheckRow
          testID="check-change-customer-in-person"
          label={TEXTS.inPerson}
          checked={choice.inPerson}
          onChange={(inPerson) => !isPending && change({ inPerson })}
        />
      )}
      {needsWarehouse && (
        <SelectField
          testID="select-change-customer-warehouse"
          label={TEXTS.warehouse}
          required
          placeholder={buyer ? TEXTS.chooseWarehouse : TEXTS.customerFirst}
          options={warehouseOptions}
          value={warehouseId}
          onChange={(chosen) => change({ warehouseId: chosen })}
          disabled={isPending || !buyer}
          query={warehouses}
        />
      )}
    </InvoiceFormSheet>
  );
}

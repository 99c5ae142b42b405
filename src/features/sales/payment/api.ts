/*
 * Carries an order's payment to the services and back: the plan and its terms, the single
 * payments, the lists to choose from, and the payer's credit. Reads take `data` out of the answer
 * and turn a missing one into null, an empty text or an empty list, so screens need not know the
 * raw answers. Adding or deleting a payment gives nothing back, so a caller that needs the new
 * plan has to read it again. The channel, face to face unless told otherwise, picks the path
 * through the helpers in the rules. No state is kept and no failure is caught: a failed request
 * rejects to the caller.
 */
import { listOf } from '@/core/http/replies';
import { api } from '@/core/http/services';
import { postForm } from '@/core/http/upload';
import { type CreditCustomerRow, fetchCreditCustomers } from '@/core/lookups/customerCredit';
import type { SelectOption } from '@/design/pickers/SelectField';
import { fetchMyCampaigns } from '../../orders/campaigns/api';
import { ORDER_STATE } from '../../orders/orderState';
import type { PaymentPlan } from '../../orders/payments';
import type { ConfirmedOrderRow } from '../records';
import type { chequeBody } from './cheque';
import { orderReceiptLockOf, type ReceiptLock } from './receiptLock';
import type {
  BankAccountOption,
  CustomerCreditOffset,
  DirectInvoiceGate,
  MaxCreditDays,
  OrderReceipt,
  PaidStanding,
  RemainCredit,
} from './records';
import {
  attachmentFields,
  buyerConfirmBody,
  type cashBoxBody,
  cashRemainOf,
  deletionPathOf,
  type GatewayStart,
  gatewayBody,
  orderPaymentPath,
  type PaymentChannel,
  paymentHeaderBody,
  paymentTermsBody,
  uploadFileName,
  uploadUrlOf,
} from './rules';

/**
 * The receipt lock is worked out from one page of at most this many receipts.
 */
const RECEIPTS_READ = 50;

type Optional = string | null | undefined;

// The plan

/** Builds the plan under a term; without one it gives the plan that the order has. */
export async function createPaymentHeader(
  orderHeaderId: string,
  paymentTermId: Optional,
  shopGradeId: Optional,
  channel: PaymentChannel = 'faceToFace',
): Promise<PaymentPlan | null> {
  // This POST also serves as the read of the plan: `fetchPaidStanding` calls it with a null term.
  // It is therefore not a call for adding a second plan beside the first.
  const { data } = await api.root.post<PaymentPlan | null>(
    orderPaymentPath(channel, 'createHeader'),
    paymentHeaderBody(orderHeaderId, paymentTermId, shopGradeId),
  );
  // An undefined answer becomes null, so callers have a single empty value to test for.
  return data ?? null;
}

export async function fetchPaymentTerms(
  orderHeaderId: string,
  shopGradeId: Optional,
  channel: PaymentChannel = 'faceToFace',
): Promise<SelectOption[]> {
  // The path is the same for both channels here; the channel goes into the body instead.
  const { data } = await api.root.post(
    'orderPayment/list',
    paymentTermsBody(orderHeaderId, shopGradeId, channel),
  );
  // Both parts of the label may be missing. A grade "A" with the description "30 days" reads "A -
  // 30 days"; without the grade it is "30 days" with no stray dash, and with neither it is an
  // empty text.
  type Term = { paymentTermId: string; shopGradeName?: string | null; description?: string | null };
  return listOf<Term>(data).map(({ paymentTermId, shopGradeName, description }) => ({
    value: paymentTermId,
    label: [shopGradeName, description].filter(Boolean).join(' - '),
  }));
}

export async function deleteAllPayments(
  orderHeaderId: string,
  channel: PaymentChannel = 'faceToFace',
): Promise<void> {
  // There is no body: the order is named by the path alone.
  await api.root.delete(deletionPathOf(channel, orderHeaderId));
}

export async function fetchOrderReceiptLock(
  orderHeaderId: string,
  signal?: AbortSignal,
): Promise<ReceiptLock> {
  // Only page 1 is asked for. The signal lets a screen that goes away cancel the read.
  const { data } = await api.fin.post(
    'receipt/list',
    { isReceipt: true, orderHeaderId, pageNumber: 1, pageSize: RECEIPTS_READ },
    { signal, silentError: true },
  );
  // The receipts themselves do not leave this function. An order without any passes an empty list
  // on, so the lock is decided in one place for that case too.
  return orderReceiptLockOf(listOf<OrderReceipt>(data));
}

export async function fetchDirectInvoiceGate(
  orderHeaderId: string,
  signal?: AbortSignal,
): Promise<DirectInvoiceGate | null> {
  // The id is encoded to stay one segment of the path: "a/b" goes out as "a%2Fb" and cannot turn
  // into two segments.
  const { data } = await api.sal.get<DirectInvoiceGate | null>(
    `order/directInvoiceGate/${encodeURIComponent(orderHeaderId)}`,
    { signal },
  );
  return data ?? null;
}

// What is paid; typed amounts go out as texts of digits

export type PosPayment = {
  orderPaymentTermId: string;
  trackingNumber: string;
  /**
   * A text, not a number, unlike the `dueAmount` of a nesieh.
   */
  amount: string;
  /** The terminal. */
  detailId: string;
};

export async function addPos(body: PosPayment): Promise<void> {
  await api.fin.post('posPayment', body);
}

export async function deletePos(posPaymentId: string): Promise<void> {
  // The payment's own id is enough here, while a voucher or a cheque is deleted with the id of its
  // order as well.
  await api.fin.post('posPayment/del', { posPaymentId });
}

export type Voucher = {
  orderPaymentTermId: string;
  amount: string;
  /** The tracking number of the transfer. */
  voucherDesc: string;
  ownerBankDetailId: string;
  /** The buyer names the seller's account too. */
  payeeOwnerBankDetailId?: string;
};

export async function addVoucher(body: Voucher): Promise<void> {
  await api.fin.post('voucher', body);
}

export async function deleteVoucher(voucherId: string, orderHeaderId: string): Promise<void> {
  await api.fin.post('voucher/del', { voucherId, orderHeaderId });
}

export async function addCheque(body: ReturnType<typeof chequeBody>): Promise<void> {
  // The type follows `chequeBody`, so a field that is changed there changes what is sent here
  // without a second definition to keep in step.
  await api.fin.post('cheque', body);
}

export async function deleteCheque(chequeId: string, orderHeaderId: string): Promise<void> {
  await api.fin.post('cheque/del', { chequeId, orderHeaderId });
}

export async function saveCashBox(body: ReturnType<typeof cashBoxBody>): Promise<void> {
  // A PUT, where the other payments are added by POST: an order has one cash amount, which is set
  // and not added to.
  await api.fin.put('receipt', body);
}

export type Nesieh = {
  orderHeaderId: string;
  /**
   * The section fills this with its `orderPaymentId`; the two names carry the same id.
   */
  orderPaymentTermId: string;
  /** Both null to take it back. */
  dueDate: string | null;
  /**
   * A number, unlike the typed amounts, because it is the open remainder and nobody types it. It
   * has to be null together with `dueDate`.
   */
  dueAmount: number | null;
};

export async function saveNesieh(body: Nesieh, channel: PaymentChannel = 'faceToFace'): Promise<void> {
  // The channel only picks the path and is not part of the body.
  await api.root.post(orderPaymentPath(channel, 'nesieh'), body);
}

export type PaymentImageUpload = {
  orderHeaderId: string;
  paymentId: string;
  /** Of a cheque, 1 its front and 2 its back. */
  slot?: number;
  image: { uri: string; mimeType: string };
  channel?: PaymentChannel;
};

/** Gives the name under which the server keeps the picture, if it says so. */
export async function uploadPaymentImage(upload: PaymentImageUpload): Promise<string | null> {
  // `slot` stays undefined for a picture without sides and is handed on as such. The channel is
  // only needed for the address.
  const { orderHeaderId, paymentId, slot, image, channel = 'faceToFace' } = upload;
  const { uri, mimeType } = image;
  // The form is a list of name and value pairs. The file's name is made from its MIME type, since
  // the upload brings a uri and a type but no name.
  const { data } = await postForm(api.root, uploadUrlOf(channel), [
    ['file', { uri, mimeType, name: uploadFileName(mimeType) }],
    ...attachmentFields(orderHeaderId, paymentId, slot),
  ]);
  // Only a text with something in it counts as a name: "a.jpg" is given back, while an empty text
  // or an object becomes null. The upload has still succeeded then.
  return typeof data === 'string' && data ? data : null;
}

/** Gives the address of the gateway's payment page, empty when there is none. */
export async function startGatewayPayment(start: GatewayStart): Promise<string> {
  // Read as unknown, so that the answer must be tested before it is used as an address.
  const { data } = await api.root.post<unknown>('gateway', gatewayBody(start));
  // Anything but a text becomes the empty one, so the caller tests for emptiness before it opens
  // the page.
  return typeof data === 'string' ? data : '';
}

export async function confirmBuyerPayment(orderHeaderId: string, currentState: Optional): Promise<void> {
  // The state the caller knows goes into the body with the id; it may be null or undefined, which
  // `buyerConfirmBody` has to cope with.
  await api.sal.put('order/orderStateChange', buyerConfirmBody(orderHeaderId, currentState));
}

// What is chosen from

type Detail = { detailId: string; detailName?: string | null };

export async function fetchPosList(signal?: AbortSignal): Promise<SelectOption[]> {
  // The list is read by a POST with an empty body, so no filter is sent and the choice is made
  // below.
  const { data } = await api.fin.post('pos/list', {}, { signal });
  type Terminal = Detail & { terminalNo?: string | number | null; isActive?: boolean | null };
  // Only an explicit true keeps a terminal; null or a missing flag drops it. In the label a
  // missing number shows as "-", but a number 0 would stay, as `??` replaces null and undefined
  // only.
  return listOf<Terminal>(data)
    .filter(({ isActive }) => isActive === true)
    .map(({ detailId, detailName, terminalNo }) => ({
      value: detailId,
      label: `${detailName ?? ''} | شماره ترمینال: ${terminalNo ?? '-'}`,
    }));
}

type BankAccount = Pick<BankAccountOption, 'sheba' | 'cardNo' | 'accountNo'> & {
  ownerBankDetailId: string;
  bankName?: string | null;
  branchName?: string | null;
  branchNo?: string | number | null;
  bankAccountOwnerName?: string | null;
};

/**
 * The label has seven parts in a fixed order, with "-" for what is missing, so accounts can be
 * compared part by part. `||` also replaces an empty text and the number 0, unlike `??` in the
 * terminal's label.
 */
const accountLabel = (account: BankAccount) =>
  [
    account.bankName || '-',
    `شعبه ${account.branchName || '-'}`,
    `کد شعبه ${account.branchNo || '-'}`,
    account.bankAccountOwnerName || '-',
    `شبا: ${account.sheba || '-'}`,
    `کارت: ${account.cardNo || '-'}`,
    `حساب: ${account.accountNo || '-'}`,
  ].join(' | ');

/** The accounts that a business pays from and is paid to; its own without a network id. */
export async function fetchBankAccounts(
  signal?: AbortSignal,
  ownerNetworkId: string | null = null,
): Promise<BankAccountOption[]> {
  // The null for the business's own accounts is sent as a value, not left out of the body.
  const { data } = await api.fin.post('ownerbank/payable/list', { ownerNetworkId }, { signal });
  // The three numbers stay beside the label, so a screen can use one of them without cutting it
  // out of the text. The other fields live on in the label alone.
  return listOf<BankAccount>(data).map((account) => ({
    value: account.ownerBankDetailId,
    label: accountLabel(account),
    sheba: account.sheba,
    cardNo: account.cardNo,
    accountNo: account.accountNo,
  }));
}

export async function fetchGateways(signal?: AbortSignal): Promise<SelectOption[]> {
  const { data } = await api.root.get('gateway/list', { signal });
  type Gateway = { gatewayId: string; title?: string | null };
  // A gateway without a title stays selectable, with an empty label.
  return listOf<Gateway>(data).map(({ gatewayId, title }) => ({ value: gatewayId, label: title ?? '' }));
}

// Who pays

export async function fetchCustomerCredit(
  ownerNetworkId: string,
  signal?: AbortSignal,
): Promise<CreditCustomerRow | null> {
  // The id is sent as a filter and then compared again. Should the list hold other customers too,
  // none of them is taken for this one; without a match the result is null.
  const customers = await fetchCreditCustomers(signal, { ownerNetworkId });
  return customers.find((row) => row.ownerNetworkId === ownerNetworkId) ?? null;
}

export async function fetchCustomerCreditOffset(
  orderHeaderId: string,
  signal?: AbortSignal,
): Promise<CustomerCreditOffset | null> {
  const { data } = await api.sal.get<CustomerCreditOffset | null>(
    `order/customerCreditOffset/${encodeURIComponent(orderHeaderId)}`,
    { signal },
  );
  // A credit that takes nothing off counts as none: an `appliedCredit` of 0 gives null, one of 500
  // gives the whole answer.
  return data && data.appliedCredit > 0 ? data : null;
}

/** How an order is paid, with what the customer's credit takes off where something is open. */
export async function fetchPaidStanding(
  orderHeaderId: string,
  shopGradeId: Optional,
  channel: PaymentChannel = 'faceToFace',
): Promise<PaidStanding> {
  // The null term asks for the plan as it stands. This has to come first, because its cash share
  // decides whether the second request is made.
  const plan = await createPaymentHeader(orderHeaderId, null, shopGradeId, channel);
  const isOpen = cashRemainOf(plan?.cash, null) > 0;
  // A remainder of 0 or less saves the second request and gives a null offset. If either request
  // fails, the whole standing rejects and no half answer reaches the caller.
  return { plan, offset: isOpen ? await fetchCustomerCreditOffset(orderHeaderId) : null };
}

export async function fetchMaxCreditDays(
  ownerNetworkId: string,
  signal?: AbortSignal,
): Promise<MaxCreditDays | null> {
  const { data } = await api.buz.get<MaxCreditDays | null>('ownerNetwork/maxCreditDays', {
    params: { ownerNetworkId },
    signal,
  });
  // The test is for a number and not for truth, because 0 days is a real limit: `NesiehSection`
  // refuses any nesieh at 0, but offers the day picker at null.
  return typeof data?.maxCreditDays === 'number' ? data : null;
}

export async function fetchRemainCredit(
  ownerNetworkId: string,
  signal?: AbortSignal,
): Promise<RemainCredit | null> {
  const { data } = await api.fin.post<RemainCredit | null>(
    'credit/remain/params',
    { ownerNetworkId },
    { signal },
  );
  // Null here means that the service gave no answer about the credit, which is not the same as a
  // credit of zero.
  return data ?? null;
}

// The buyer's order

export async function fetchBuyerProformaOrder(
  orderHeaderId: string,
  signal?: AbortSignal,
): Promise<ConfirmedOrderRow | null> {
  // The state is part of the path, so the order is looked for among the proformas only.
  const { data } = await api.sal.get(`order/orderConfirmdList/${ORDER_STATE.proforma}`, {
    params: { orderHeaderId },
    signal,
  });
  // The first row is taken without comparing its id, so this relies on the `orderHeaderId` filter.
  // An empty list gives null.
  return listOf<ConfirmedOrderRow>(data)[0] ?? null;
}

/** The payment condition of a campaign, as its seller worded it. */
export async function fetchBuyerCampaignPaymentSummary(
  salesCampaignId: string,
  signal?: AbortSignal,
): Promise<string | null> {
  // The campaigns come grouped by seller, so all of them are read and flattened to find one.
  const sellers = await fetchMyCampaigns(signal);
  const campaigns = sellers.flatMap((seller) => seller.campaigns);
  // A campaign that is not in the list and one without a summary both give null; the caller cannot
  // tell them apart.
  return campaigns.find((campaign) => campaign.salesCampaignId === salesCampaignId)?.paymentSummary ?? null;
}

/*
 * Asks for two warehouses and creates a transfer between them. The stored choices are not used as
 * they are: each render derives the sender first and then the receiver, whose options depend on
 * the sender. Submitting checks both, waits for the creation and then goes to the new draft, or to
 * the list of drafts if the reply holds no id.
 */
import { router } from 'expo-router';
import { useState } from 'react';
import { useWarehouses } from '@/core/lookups/warehouses';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { sayDone } from '@/design/feedback/sayDone';
import { showMistake } from '@/design/inputs/FieldError';
import { Screen } from '@/design/layout/Screen';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { onlyOr, SelectField } from '@/design/pickers/SelectField';
import { SheetActions } from '@/design/sheets/SheetActions';
import { useIsStillInFront } from '@/frame/navigation/inFront';
import { backOr } from '@/frame/navigation/menuRoutes';
import { TRANSFERS_ROUTE, transferRoute, transfersRoute } from './paths';
import { useCreateTransfer } from './queries';
import { receiverOptionsOf, warehouseOptionsOf } from './rules';

const TEXTS = {
  title: 'ثبت درخواست حواله',
  sender: 'انبار مبدا',
  receiver: 'انبار مقصد',
  noSender: 'انبار مبدا را انتخاب کنید.',
  noReceiver: 'انبار مقصد را انتخاب کنید.',
  senderFirst: 'ابتدا انبار مبدا را انتخاب کنید.',
  noPermission: 'شما مجوز ثبت درخواست انتقال از هیچ انباری را ندارید.',
  submit: 'ثبت درخواست',
  cancel: 'انصراف',
  done: 'درخواست حواله ثبت شد؛ کالاها را بیفزایید.',
} as const;

const goBack = () => backOr(TRANSFERS_ROUTE);

/** Begins a transfer, which is then filled as a draft. */
export function NewTransferScreen() {
  // Only the sender is limited to what the user may request transfers from; the receiver is picked
  // out of the unfiltered list below. An empty reply here brings up the message about the missing
  // permission.
  const senders = useWarehouses({ CheckUser: true, ForTransferRequest: true });
  const warehouses = useWarehouses({});
  const creation = useCreateTransfer();
  const isStillInFront = useIsStillInFront();
  const [chosenSender, setSender] = useState<string | null>(null);
  const [chosenReceiver, setReceiver] = useState<string | null>(null);
  const [hasSubmitted, setSubmitted] = useState(false);

  const senderOptions = warehouseOptionsOf(senders.data ?? []);
  // The fields and the request use this derived value, which may differ from chosenSender. Code
  // added below should read it too.
  const sender = onlyOr(chosenSender, senderOptions);
  const receiverOptions = receiverOptionsOf(warehouses.data ?? [], sender);
  // A warehouse can't send to itself. With B chosen as receiver and the sender then changed to B,
  // this gives null; the state still holds B, so it returns once the sender is another one.
  const otherReceiver = chosenReceiver === sender ? null : chosenReceiver;
  // Without a sender, just the user's own choice counts for the receiver.
  const receiver = sender ? onlyOr(otherReceiver, receiverOptions) : otherReceiver;

  async function submit() {
    // Set before the check, so that an empty field shows its error, which goes away by itself once
    // the field has a value.
    setSubmitted(true);
    if (!sender || !receiver) return showMistake();
    // The name of the receiver goes to the mutation only: createTransfer sends nothing but the two
    // ids.
    const result = await creation
      .mutateAsync({
        senderWarehouseId: sender,
        receiverWarehouseId: receiver,
        receiverWarehouseName: warehouses.data?.find(({ warehouseId }) => warehouseId === receiver)
          ?.warehouseName,
      })
      // The reason is told by a toast, and the form stays for another try.
      .catch(() => null);
    if (!result) return;
    sayDone(result, TEXTS.done);
    // Success is told in any case, but the navigation below would move the user away from another
    // screen if this one has been left meanwhile.
    if (!isStillInFront()) return;
    // The draft replaces the form, so that going back from it doesn't lead to a form already sent.
    const id = result.data?.transferBetweenWarehouseId;
    // Created all the same: it stands among the drafts.
    if (id) router.replace(transferRoute(id));
    else router.dismissTo(transfersRoute('draft'));
  }

  return (
    <>
      <ScreenHeader testID="transfer-new-header" title={TEXTS.title} belowAppHeader onBack={goBack} />
      <Screen testID="screen-transfer-new" insetTop={false}>
        {senders.data?.length === 0 && (
          <InlineMessage testID="transfer-new-no-permission" tone="danger" text={TEXTS.noPermission} />
        )}
        <SelectField
          testID="select-transfer-sender"
          label={TEXTS.sender}
          required
          query={senders}
          options={senderOptions}
          value={sender}
          onChange={setSender}
          disabled={creation.isPending}
          error={hasSubmitted && !sender ? TEXTS.noSender : undefined}
        />
        <SelectField
          testID="select-transfer-receiver"
          label={TEXTS.receiver}
          required
          query={warehouses}
          options={receiverOptions}
          value={receiver}
          onChange={setReceiver}
          disabled={creation.isPending}
          error={hasSubmitted && !receiver ? TEXTS.noReceiver : undefined}
          hint={sender ? undefined : TEXTS.senderFirst}
        />
        <SheetActions
          primary={{
            testID: 'btn-transfer-new-submit',
            title: TEXTS.submit,
            loading: creation.isPending,
            onPress: () => void submit(),
          }}
          secondary={{
            testID: 'btn-transfer-new-cancel',
            title: TEXTS.cancel,
            disabled: creation.isPending,
            onPress: goBack,
          }}
        />
      </Screen>
    </>
  );
}

/*
 * Gathers who buys and on what terms, creates the order and moves on to its invoice. `useSaleForm`
 * holds all that is entered and `useStartSale` does the sending, while the sections only draw the
 * form and report changes to it. A valid submit ends in one of two ways: an order id, which leads
 * to the invoice, or a list of known customers who match a walk-in. Taking one of those refills
 * the form and waits for another submit.
 */
import { useFocusEffect, useRouter } from 'expo-router';
import { useCallback } from 'react';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { showMistake } from '@/design/inputs/FieldError';
import { SegmentedControl } from '@/design/inputs/SegmentedControl';
import { Screen } from '@/design/layout/Screen';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { FormSection } from '@/design/sheets/FormSection';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useSaleKind } from '../kinds';
import { CustomerFields } from './CustomerFields';
import { ExistingBuyer } from './ExistingBuyer';
import { NewCustomerForm } from './NewCustomerForm';
import type { CustomerKind } from './records';
import { customerKindOf, type SaleType } from './rules';
import { CampaignSection, DeliverySection } from './SaleTerms';
import { useSaleForm } from './saleForm';
import { useStartSale } from './startSale';
import { WalkInMatchesSheet } from './WalkInMatchesSheet';

const TEXTS = {
  subtitle: 'مشتری را انتخاب یا ثبت کنید؛ اقلام در صفحهٔ بعد افزوده می‌شوند.',
  saleType: 'نوع فروش',
  customerKind: 'نوع مشتری',
  incomplete: 'خانه‌های مشخص‌شده را کامل کنید.',
  submit: 'ثبت و افزودن اقلام',
  toExisting: 'بازگشت به انتخاب مشتری',
} as const;

const SALE_TYPES = [
  { value: 'walkIn', label: 'گذری' },
  { value: 'fixed', label: 'ثابت' },
] as const satisfies { value: SaleType; label: string }[];

const CUSTOMER_KINDS = [
  { value: 'private', label: 'حقیقی' },
  { value: 'juridical', label: 'حقوقی' },
] as const satisfies { value: CustomerKind; label: string }[];

/** Decides for whom a sale is and creates its order; the lines follow on the invoice. */
export function NewSaleScreen() {
  const router = useRouter();
  const { noun, service, basePath } = useSaleKind();
  const form = useSaleForm();
  // The province is passed on only while a new customer is being entered; one left in the form
  // from before must not count otherwise.
  const sale = useStartSale(form.buyerMode === 'new' ? form.values.provinceId : null);

  // Waits until the screen is in front: who has opened another one meanwhile finds the invoice on coming back.
  const orderHeaderId = sale.data?.orderHeaderId;
  // Runs on focus and also when the id arrives while the screen is in front. The callback is
  // memoised because a new one on each render would run the effect again.
  useFocusEffect(
    useCallback(() => {
      // `replace` takes this form out of the history, so going back from the invoice does not
      // return to a sale that is already created.
      if (orderHeaderId) {
        router.replace({ pathname: `${basePath}/[id]`, params: { id: orderHeaderId } });
      }
    }, [orderHeaderId, basePath, router]),
  );

  // Stays true once there is an order, not just while sending. Otherwise the button would work
  // again between the answer and the move to the invoice, or behind another screen, and a second
  // order could be sent.
  const busy = sale.isPending || !!orderHeaderId;
  const isFixed = form.saleType === 'fixed';
  const isNew = form.buyerMode === 'new';
  const sections = { form, busy };

  const submit = () => {
    // Comes before the check, so that an invalid form shows its errors at the fields instead of
    // merely refusing.
    form.showErrors();
    if (!form.isValid) return showMistake();
    // No campaign is sent as null. The whole form goes along, because the order depends on the
    // sale type, the customer and the delivery.
    sale.mutate({ form, campaignId: form.campaign?.value ?? null });
  };

  // The segmented controls are not given a disabled state, so their handlers check `busy`
  // themselves; a change during sending would no longer fit the order on its way. The back button
  // falls back to the list of this sale kind when there is no history.
  return (
    <>
      <ScreenHeader
        testID="header-new-sale"
        title={`فروش جدید ${noun}`}
        subtitle={TEXTS.subtitle}
        onBack={() => (router.canGoBack() ? router.back() : router.dismissTo(basePath))}
      />
      <Screen testID="screen-new-sale" insetTop={false}>
        <FormSection title={TEXTS.saleType}>
          <SegmentedControl
            testID="seg-sale-type"
            accessibilityLabel={TEXTS.saleType}
            options={SALE_TYPES}
            value={form.saleType}
            onChange={(type) => !busy && form.chooseType(type)}
          />
        </FormSection>
        {isFixed ? (
          <>
            <FormSection title={TEXTS.customerKind}>
              <SegmentedControl
                testID="seg-customer-kind"
                accessibilityLabel={TEXTS.customerKind}
                options={CUSTOMER_KINDS}
                value={form.customerKind}
                onChange={(kind) => !busy && form.chooseKind(kind)}
              />
            </FormSection>
            {isNew ? <NewCustomerForm {...sections} /> : <ExistingBuyer {...sections} />}
            {!service && <DeliverySection {...sections} />}
            <CampaignSection {...sections} applying={sale.isApplyingCampaign} />
          </>
        ) : (
          <CustomerFields {...sections} names={['walkInName', 'mobileNumber', 'address']} />
        )}
        {Object.keys(form.errors).length > 0 && <InlineMessage tone="danger" text={TEXTS.incomplete} />}
        <AppButton
          testID="btn-new-sale-submit"
          title={TEXTS.submit}
          loading={busy}
          disabled={busy}
          onPress={submit}
        />
        {isNew && (
          <AppButton
            testID="btn-new-sale-back"
            variant="secondary"
            title={TEXTS.toExisting}
            disabled={busy}
            onPress={() => form.startOver({ buyerMode: 'existing' })}
          />
        )}
      </Screen>
      <SheetHolder sheet={sale.data?.matches.length ? sale.data.matches : null}>
        {(matches) => (
          <WalkInMatchesSheet
            matches={matches}
            onTake={(buyer) => {
              // Empties the result, and with it the list of matches that keeps the sheet open. The
              // form then starts over as a fixed sale to the chosen customer, whose kind is read
              // from the row.
              sale.reset();
              form.startOver({
                saleType: 'fixed',
                customerKind: customerKindOf(buyer),
                buyerMode: 'existing',
                buyer,
              });
            }}
            onClose={() => sale.reset()}
          />
        )}
      </SheetHolder>
    </>
  );
}

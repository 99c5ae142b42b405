/*
 * Draws the terms of a sale to a fixed customer: how goods are delivered and which campaign
 * applies. Both sections read their choices from the form and write back through `form.deliver`
 * and `form.chooseCampaign`. The fields build on each other: a warehouse needs a customer, a
 * source needs a warehouse, and a campaign needs a customer. A field whose turn has not come is
 * disabled, and its placeholder or hint says what to choose first.
 */
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { SelectField } from '@/design/pickers/SelectField';
import { CheckRow } from '@/design/sheets/CheckRow';
import { FormSection } from '@/design/sheets/FormSection';
import { APPLYING_CAMPAIGN, CAMPAIGN_HINT, NO_CAMPAIGN } from '../campaigns/texts';
import type { SaleFormProps } from './saleForm';

const TEXTS = {
  delivery: 'تحویل',
  inPerson: 'تحویل حضوری',
  warehouse: 'انبار مشتری',
  firstWarehouse: 'انبار پیش‌فرض مشتری جدید',
  chooseWarehouse: 'انتخاب انبار',
  buyerFirst: 'ابتدا مشتری را انتخاب کنید',
  source: 'تأمین از منبع',
  stock: 'از موجودی انبار',
  sourceHint: 'خالی یعنی از موجودی انبار',
  warehouseFirst: 'ابتدا انبار را انتخاب کنید',
  campaign: 'طرح فروش',
  buyerCampaign: 'طرح مشمول مشتری',
} as const;

/** How the goods leave, and where they come from. */
export function DeliverySection({ form, busy }: SaleFormProps) {
  const { buyer, buyerMode, delivery, warehouses, warehouseOptions, sourceOptions } = form;
  // A new customer has no warehouse to choose from yet, so the field is not required and its
  // placeholder names the default one. For an existing sale it asks for the customer first and
  // then for the warehouse.
  const isNew = buyerMode === 'new';
  // Switching the handover sets the warehouse to null in the same call. The warehouse field is
  // hidden for a handover in person, so a warehouse chosen earlier would otherwise stay in the
  // form unseen, and keep the source field enabled. That field shows up only if there are sources,
  // and leaving it empty means the warehouse stock.
  return (
    <FormSection title={TEXTS.delivery}>
      <CheckRow
        testID="check-face-to-face"
        label={TEXTS.inPerson}
        checked={delivery.isFaceToFace}
        onChange={(isFaceToFace) => !busy && form.deliver({ isFaceToFace, warehouseId: null })}
      />
      {!delivery.isFaceToFace && (
        <SelectField
          testID="select-new-sale-warehouse"
          label={TEXTS.warehouse}
          required={!isNew}
          placeholder={isNew ? TEXTS.firstWarehouse : buyer ? TEXTS.chooseWarehouse : TEXTS.buyerFirst}
          options={warehouseOptions}
          value={delivery.warehouseId}
          onChange={(warehouseId) => form.deliver({ warehouseId })}
          error={form.errors.warehouseId}
          disabled={busy || !buyer}
          query={warehouses}
        />
      )}
      {sourceOptions.length > 0 && (
        <SelectField
          testID="select-new-sale-pull-source"
          label={TEXTS.source}
          placeholder={TEXTS.stock}
          hint={delivery.warehouseId ? TEXTS.sourceHint : TEXTS.warehouseFirst}
          options={sourceOptions}
          value={delivery.requestedOwnerSourceId}
          onChange={(requestedOwnerSourceId) => form.deliver({ requestedOwnerSourceId })}
          clearable
          disabled={busy || !delivery.warehouseId}
        />
      )}
    </FormSection>
  );
}

/**
 * `applying` is apart from `busy`, which also covers creating the order; it shows the message only
 * while the campaign is being applied.
 */
type CampaignSectionProps = SaleFormProps & { applying: boolean };

export function CampaignSection({ form, busy, applying }: CampaignSectionProps) {
  // The hint gives the details of the chosen campaign and falls back to the general one when there
  // is no campaign or it has no details.
  const { buyer, campaign, campaigns } = form;
  return (
    <FormSection title={TEXTS.campaign}>
      <SelectField
        testID="select-new-sale-campaign"
        label={TEXTS.buyerCampaign}
        placeholder={buyer ? NO_CAMPAIGN : TEXTS.buyerFirst}
        hint={campaign?.detail ?? CAMPAIGN_HINT}
        query={campaigns}
        value={campaign?.value}
        onChange={form.chooseCampaign}
        clearable
        disabled={busy || !buyer}
      />
      {applying && <InlineMessage text={APPLYING_CAMPAIGN} />}
    </FormSection>
  );
}

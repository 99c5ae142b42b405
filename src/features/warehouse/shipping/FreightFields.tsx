/*
 * Asks about the freight step by step, each answer deciding which question comes next. It holds no
 * answers itself: what is shown follows from `values`, and each choice hands a whole new set to
 * the owner, who must pass it back. The carriers are the one thing it reads, and they matter for a
 * single kind of settlement.
 */
import type { ReactNode } from 'react';
import { AppText } from '@/design/AppText';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { FieldError } from '@/design/inputs/FieldError';
import { FieldArea } from '@/design/layout/typedField';
import { SelectField } from '@/design/pickers/SelectField';
import { useTheme } from '@/design/theme';
import {
  type FreightErrors,
  type FreightSettlement,
  type FreightValues,
  MODE_OPTIONS,
  needsSettlement,
  PARTY_OPTIONS,
  SETTLEMENT_OPTIONS,
} from '../requisitions/freight';
import { useCarrierDetails } from '../requisitions/queries';

const TEXTS = {
  party: 'هزینه حمل با کیست؟',
  mode: 'نوع کرایه',
  settlement: 'از کجا پرداخت شد؟',
  carrier: 'تفصیلی باربری',
  chooseCarrier: 'انتخاب تفصیلی باربری',
} as const;

/**
 * The one settlement that brings up the carrier field. Typed as FreightSettlement, so it must stay
 * one of the values allowed there.
 */
const OWED_TO_CARRIER: FreightSettlement = 3;

type FreightFieldsProps = {
  values: FreightValues;
  errors: FreightErrors;
  /** The transport costs something. */
  required: boolean;
  disabled: boolean;
  onChange: (values: FreightValues) => void;
  testID: string;
};

/** Who pays the freight, and from where. */
export function FreightFields({ values, errors, required, disabled, onChange, testID }: FreightFieldsProps) {
  // The chips work with strings, the values with numbers: a settlement of 3 goes in as '3', and
  // `Number('3')` makes it 3 again. Null is passed as null, since `String(null)` would give the
  // text 'null', which is no option.
  const { party, mode, settlement } = values;
  const hasSettlement = needsSettlement(values);
  // Both conditions are needed: a settlement of 3 may still stand in the values when the question
  // itself no longer applies.
  const hasCarrier = hasSettlement && settlement === OWED_TO_CARRIER;
  // A hook must run on each render, so the condition goes in as an argument instead of standing
  // around the call.
  const carriers = useCarrierDetails(hasCarrier);
  // Lays the changes over the current values, so choosing a mode leaves party and settlement as
  // they were. The party question also sends a mode: it keeps the current one for 'customer' and
  // sets null for another party, whose mode question is hidden. The check of `disabled` stands
  // here because the chip groups are not told of it.
  const choose = (changes: Partial<FreightValues>) => {
    if (!disabled) onChange({ ...values, ...changes });
  };
  return (
    <>
      <Question label={TEXTS.party} required={required} error={errors.party}>
        <ChipGroup
          testID={`${testID}-party`}
          accessibilityLabel={TEXTS.party}
          options={PARTY_OPTIONS}
          value={party}
          onChange={(chosen) => choose({ party: chosen, mode: chosen === 'customer' ? mode : null })}
        />
      </Question>
      {party === 'customer' && (
        <Question label={TEXTS.mode} required={required} error={errors.mode}>
          <ChipGroup
            testID={`${testID}-mode`}
            accessibilityLabel={TEXTS.mode}
            options={MODE_OPTIONS}
            value={mode}
            onChange={(chosen) => choose({ mode: chosen })}
          />
        </Question>
      )}
      {hasSettlement && (
        <Question label={TEXTS.settlement} required={required} error={errors.settlement}>
          <ChipGroup
            testID={`${testID}-settlement`}
            accessibilityLabel={TEXTS.settlement}
            options={SETTLEMENT_OPTIONS}
            value={settlement === null ? null : (String(settlement) as `${FreightSettlement}`)}
            onChange={(chosen) => choose({ settlement: Number(chosen) as FreightSettlement })}
          />
        </Question>
      )}
      {hasCarrier && (
        <SelectField
          testID={`${testID}-carrier`}
          label={TEXTS.carrier}
          placeholder={TEXTS.chooseCarrier}
          clearable
          disabled={disabled}
          query={carriers}
          value={values.carrierDetailId}
          onChange={(carrierDetailId) => choose({ carrierDetailId })}
        />
      )}
    </>
  );
}

type QuestionProps = { label: string; required: boolean; error?: string; children: ReactNode };

/**
 * Gives each chip question the same frame: a label, with a star when an answer is required, then
 * the choices, then the error of that question.
 */
function Question({ label, required, error, children }: QuestionProps) {
  const { space } = useTheme();
  return (
    <FieldArea style={{ gap: space[1] }}>
      <AppText variant="label">{required ? `${label} *` : label}</AppText>
      {children}
      <FieldError text={error} />
    </FieldArea>
  );
}

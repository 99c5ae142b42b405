import { useState } from 'react';
import type { Edit } from '@/core/writes/kinds';
import { useEdit } from '@/core/writes/useEdit';
import { amountOfText, formatRial, wholeRialProblem } from '@/design/format/money';
import { showMistake } from '@/design/inputs/FieldError';
import type { TransportValues } from '../requisitions/documents';
import {
  type FreightErrors,
  freightErrorsOf,
  hasFreightErrors,
  NO_FREIGHT_VALUES,
} from '../requisitions/freight';
import { hasBillNumber } from '../requisitions/rules';

export type TransportRules = {
  /** Asks for carrier, bill number and cost, and not for the description alone. */
  showShipping: boolean;
  /** Asks who pays the freight. */
  saleFreight?: boolean;
  billRequired: boolean;
  /** The bill number stands, and is only shown. */
  billLocked?: boolean;
  billRequiredMessage?: string;
};

/** `edit`: what its user has changed of them. */
export type SendTransport = (values: TransportValues, edit: Edit<TransportValues>) => void;

type Errors = { bill?: string; cost?: string; freight: FreightErrors };
const NO_ERRORS: Errors = { freight: {} };

const BILL_REQUIRED = 'شماره بارنامه را وارد کنید';

/** What is typed about the way of a requisition. It begins with `initial`; later changes of that do not touch it. */
export function useTransportForm(
  initial: TransportValues,
  {
    showShipping,
    saleFreight = false,
    billRequired,
    billLocked = false,
    billRequiredMessage = BILL_REQUIRED,
  }: TransportRules,
) {
  const [values, setValues] = useState(initial);
  const [storedCost] = useState(() => (initial.transportationCost ? String(initial.transportationCost) : ''));
  const [costText, setCostText] = useState(storedCost);
  const [errors, setErrors] = useState(NO_ERRORS);
  const typedCost = amountOfText(costText) ?? 0;
  const cost = typedCost > 0 ? typedCost : null;
  const freight = values.freight ?? NO_FREIGHT_VALUES;
  const hasFreight = showShipping && saleFreight;
  const mustHaveBill = billRequired && !billLocked;
  const shown: TransportValues = {
    ...values,
    billOfLanding: values.billOfLanding.trim(),
    transporterCompanyName: values.transporterCompanyName.trim(),
    transportationCost: cost,
  };
  const edit = useEdit(initial, shown);

  /** What is wrong with a field is no longer said once it changes. */
  function change(changes: Partial<TransportValues>, mended: Partial<Errors> = {}) {
    setValues({ ...values, ...changes });
    setErrors({ ...errors, ...mended });
  }

  return {
    values,
    change,
    costText,
    typeCost(text: string) {
      setCostText(text);
      setErrors({ ...errors, cost: undefined });
    },
    hasCost: cost !== null,
    freight,
    hasFreight,
    mustHaveBill,
    billLocked,
    errors,
    /** Sends what stands there, unless something is wrong with it. */
    submit(send: SendTransport) {
      const found: Errors = {
        bill:
          showShipping && mustHaveBill && !hasBillNumber(shown.billOfLanding)
            ? billRequiredMessage
            : undefined,
        cost:
          showShipping && costText !== storedCost
            ? // A longer number would lose its last digits on the way.
              (wholeRialProblem(costText) ?? formatRial(typedCost).error)
            : undefined,
        freight: hasFreight ? freightErrorsOf(cost, freight) : {},
      };
      setErrors(found);
      if (found.bill || found.cost || hasFreightErrors(found.freight)) return showMistake();
      send(shown, edit);
    },
  };
}

export type TransportForm = ReturnType<typeof useTransportForm>;

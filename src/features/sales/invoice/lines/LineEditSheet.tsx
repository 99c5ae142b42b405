import { useMutation } from '@tanstack/react-query';
import { useState } from 'react';
import { Pressable, View } from 'react-native';
import { toPersianDigits } from '@/core/digits';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { formatMoney, formatMoneyInput } from '@/design/format/money';
import { withRial } from '@/design/format/texts';
import { TextField } from '@/design/inputs/TextField';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { useTheme } from '@/design/theme';
import { lineWritesOf } from '../../../buying/quantity/lineWrites';
import { CAMPAIGN_PRICE_LOCKED } from '../../campaigns/texts';
import { useSaleKind } from '../../kinds';
import { useUpdateLine } from '../queries';
import type { InvoiceLine, LinePatch } from '../records';
import { canResetToBasePrice, discountCaption, numberTextOf, parseNumberText } from '../rules';
import { allocatedValueAt, type LineField, patchOf, typedDiscountOf, warnOfRevert } from './lineEdits';

const TEXTS = {
  title: 'ویرایش ردیف',
  qty: 'تعداد درخواست',
  price: 'قیمت (ریال)',
  discount: 'تخفیف',
  notAllocated: 'پیش از تخصیص، تخفیف قابل ثبت نیست.',
  backToBase: 'بازگشت به قیمت پایه',
  save: 'ثبت تغییرات',
  allocate: 'تخصیص از انبار',
  history: 'تاریخچه فروش',
} as const;

/** Fields that nobody has typed in are absent: they show what is stored. */
type Typed = Partial<Record<LineField, string>>;

function changesOf(line: InvoiceLine, typed: Typed, hasFixedPrice: boolean) {
  const price = (hasFixedPrice ? null : parseNumberText(typed.price ?? '')) ?? line.price ?? 0;
  // A price and a percentage that are changed together belong together.
  const discountBase = allocatedValueAt(line, price);
  const values = {
    qty: parseNumberText(typed.qty ?? ''),
    price,
    discount: hasFixedPrice ? null : typedDiscountOf(typed.discount ?? '', line, discountBase),
  };
  const patches = (['qty', 'price', 'discount'] as const).flatMap((field) => {
    const value = values[field];
    return value === null || value === (line[field] ?? 0) ? [] : patchOf(field, value);
  });
  return { patches, discountBase };
}

type LineEditSheetProps = {
  /** The sheet is open while there is one. */
  line: InvoiceLine | null | undefined;
  orderHeaderId: string;
  basePrice?: number;
  canAllocate: boolean;
  onClose: () => void;
  onAllocate: (line: InvoiceLine) => void;
  onHistory: (line: InvoiceLine) => void;
};

/** Changes the quantity, price and discount of a line together. */
export function LineEditSheet({
  line,
  orderHeaderId,
  basePrice,
  canAllocate,
  onClose,
  onAllocate,
  onHistory,
}: LineEditSheetProps) {
  const { service } = useSaleKind();
  const { mutateAsync: updateLine } = useUpdateLine(orderHeaderId);
  const [typed, setTyped] = useState<Typed>({});
  const [openedFor, setOpenedFor] = useState<string>();
  // Every opening starts from the stored values.
  if (openedFor !== line?.orderDetailId) {
    setOpenedFor(line?.orderDetailId);
    setTyped({});
  }

  const save = useMutation({
    mutationFn: async ({ orderDetailId, patches }: { orderDetailId: string; patches: LinePatch[] }) => {
      for (const patch of patches) {
        await lineWritesOf(orderHeaderId).write(orderDetailId, () => updateLine({ orderDetailId, ...patch }));
      }
    },
  });
  const isBusy = save.isPending;

  const hasFixedPrice = !service && !!line?.inCampaign;
  const { patches, discountBase } = line
    ? changesOf(line, typed, hasFixedPrice)
    : { patches: [], discountBase: 0 };

  const submit = (opened: InvoiceLine) => {
    save.mutate({ orderDetailId: opened.orderDetailId, patches }, { onSuccess: onClose });
  };
  const resetPrice = ({ orderDetailId, price }: InvoiceLine, base: number) => {
    save.mutate(
      { orderDetailId, patches: [patchOf('price', base)] },
      {
        onSuccess: () => setTyped((current) => ({ ...current, price: String(base) })),
        onError: () => warnOfRevert('price', price),
      },
    );
  };

  return (
    <BottomSheet
      visible={!!line}
      testID="sheet-line-edit"
      title={TEXTS.title}
      busy={isBusy}
      onClose={onClose}
      footer={
        line && (
          <>
            <AppButton
              testID="btn-line-edit-save"
              title={TEXTS.save}
              loading={isBusy}
              disabled={isBusy || !patches.length}
              onPress={() => submit(line)}
            />
            {!service && canAllocate && (
              <AppButton
                testID="btn-line-edit-allocate"
                variant="secondary"
                title={TEXTS.allocate}
                disabled={isBusy}
                onPress={() => onAllocate(line)}
              />
            )}
            <AppButton
              testID="btn-line-edit-history"
              variant="secondary"
              title={TEXTS.history}
              disabled={isBusy}
              onPress={() => onHistory(line)}
            />
          </>
        )
      }
    >
      {line && (
        <Fields
          line={line}
          typed={typed}
          onType={(field, text) => setTyped({ ...typed, [field]: numberTextOf(text) })}
          hasFixedPrice={hasFixedPrice}
          discountBase={discountBase}
          basePrice={basePrice}
          isBusy={isBusy}
          onResetPrice={(base) => resetPrice(line, base)}
        />
      )}
    </BottomSheet>
  );
}

type FieldsProps = {
  line: InvoiceLine;
  typed: Typed;
  onType: (field: LineField, text: string) => void;
  hasFixedPrice: boolean;
  discountBase: number;
  basePrice: number | undefined;
  isBusy: boolean;
  onResetPrice: (basePrice: number) => void;
};

function Fields({
  line,
  typed,
  onType,
  hasFixedPrice,
  discountBase,
  basePrice,
  isBusy,
  onResetPrice,
}: FieldsProps) {
  const { service } = useSaleKind();
  const { space } = useTheme();
  const { partNumber, itemDesc, qty, price, discount, assignmentQty } = line;
  const allocatedValue = line.assignmentAmt ?? 0;
  const isAllocated = allocatedValue > 0;
  const typedDiscount = parseNumberText(typed.discount ?? '');
  const textOf = (field: LineField) => typed[field] ?? String(line[field] ?? 0);
  return (
    <>
      <View style={{ gap: space[1] }}>
        <AppText variant="label">{toPersianDigits(partNumber ?? '')}</AppText>
        <AppText>{itemDesc}</AppText>
        {!service && (
          <AppText variant="caption" tone="muted">
            {`تخصیص: ${toPersianDigits(assignmentQty ?? 0)} از ${toPersianDigits(qty ?? 0)} · ارزش تخصیص: ${withRial(formatMoney(allocatedValue))}`}
          </AppText>
        )}
      </View>
      <TextField
        testID="input-line-edit-qty"
        label={TEXTS.qty}
        keyboardType="number-pad"
        ltr
        editable={!isBusy}
        value={toPersianDigits(textOf('qty'))}
        onChangeText={(text) => onType('qty', text)}
      />
      <View style={{ gap: space[2] }}>
        <TextField
          testID="input-line-edit-price"
          label={TEXTS.price}
          keyboardType="number-pad"
          ltr
          editable={!hasFixedPrice && !isBusy}
          error={hasFixedPrice ? CAMPAIGN_PRICE_LOCKED : undefined}
          value={formatMoneyInput(textOf('price'))}
          onChangeText={(text) => onType('price', text)}
        />
        {!hasFixedPrice && !!basePrice && canResetToBasePrice(basePrice, price ?? 0) && (
          <BasePriceButton basePrice={basePrice} disabled={isBusy} onPress={() => onResetPrice(basePrice)} />
        )}
      </View>
      <View style={{ gap: space[1] }}>
        <TextField
          testID="input-line-edit-discount"
          label={TEXTS.discount}
          keyboardType="decimal-pad"
          ltr
          editable={isAllocated && !hasFixedPrice && !isBusy}
          error={hasFixedPrice ? CAMPAIGN_PRICE_LOCKED : isAllocated ? undefined : TEXTS.notAllocated}
          value={formatMoneyInput(textOf('discount'))}
          onChangeText={(text) => onType('discount', text)}
        />
        <AppText variant="caption" tone="muted">
          {discountCaption(typedDiscount === (discount ?? 0) ? null : typedDiscount, discountBase)}
        </AppText>
      </View>
    </>
  );
}

type BasePriceButtonProps = { basePrice: number; disabled: boolean; onPress: () => void };

function BasePriceButton({ basePrice, disabled, onPress }: BasePriceButtonProps) {
  const { color, radius, space } = useTheme();
  const price = withRial(formatMoney(basePrice));
  return (
    <Pressable
      testID="btn-line-edit-base-price"
      accessibilityRole="button"
      accessibilityLabel={`${TEXTS.backToBase} ${price}`}
      accessibilityState={{ disabled }}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => ({
        padding: space[3],
        borderWidth: 1,
        borderRadius: radius.md,
        borderColor: color.statusDangerBorder,
        backgroundColor: color.statusDangerBg,
        opacity: disabled ? 0.6 : pressed ? 0.7 : 1,
      })}
    >
      <AppText variant="label" tone="danger">
        {`قیمت پایه: ${price} · ${TEXTS.backToBase}`}
      </AppText>
    </Pressable>
  );
}

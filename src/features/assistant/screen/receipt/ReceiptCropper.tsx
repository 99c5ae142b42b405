/*
 * Fills the window with a photo on which the user fits a box around the receipt, picks its kind
 * and sends it with or without the box. The state from `useCrop` is shared by the crop area, the
 * turn buttons and the send button, while the photo, the kind, `busy` and the problem belong to
 * the caller. Both ways of sending end in `onConfirm`, whose box refers to the photo after the
 * given turns, so the caller has to turn the photo before it applies the box. The page does not
 * close itself: it stays until the caller stops rendering it.
 */
import { Pressable, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { CropArea, type CropperImage, useCrop } from '@/design/images/CropArea';
import type { CropBox } from '@/design/images/cropBox';
import { roundBox } from '@/design/images/cropGeometry';
import { PhotoButton } from '@/design/images/PhotoButton';
import { FullScreenWindow } from '@/design/sheets/FullScreenWindow';
import { useTheme } from '@/design/theme';
import type { ReceiptKind } from '../../protocol/records';

/**
 * The hint quotes the title of the button that sends without a box, so the two have to change
 * together.
 */
const TEXTS = {
  title: 'کادر رسید',
  hint: 'گوشه‌ها را برای تغییر اندازه و داخل کادر را برای جابه‌جایی بکشید تا فقط دور رسید را بگیرد. اگر کل عکس رسید است، «بدون کادر» را بزنید.',
  handle: 'کشیدن گوشهٔ کادر',
} as const;

/**
 * `satisfies` checks each value against `ReceiptKind`, but a kind that is absent from this list
 * raises no type error and simply gets no chip. The values also end up in the test IDs.
 */
const RECEIPT_KINDS = [
  { value: 'auto', label: 'خودکار' },
  { value: 'pos_voucher', label: 'وچر کارتخوان' },
  { value: 'bank_transfer', label: 'حوالهٔ بانکی' },
] as const satisfies { value: ReceiptKind; label: string }[];

/**
 * Kept outside the component, so each render hands `useCrop` the same object.
 */
const LIMITS = { inset: 0.1, smallestSide: 50 };
/**
 * Fixed and not from the theme, because the page is black in light and dark mode alike.
 */
const WHITE = '#ffffff';

type ReceiptCropperProps = {
  photo: CropperImage;
  /** The photo is being turned or sent: only leaving is possible. */
  busy: boolean;
  /** Why the photo is still here. */
  problem?: string | null;
  /**
   * Also called when the window itself asks to be closed. It stays possible while busy, so the
   * caller must be ready to break an upload off.
   */
  onCancel: () => void;
  /** The box, in pixels of the photo after that many clockwise quarter turns; null for the whole photo. */
  onConfirm: (box: CropBox | null, steps: number) => void;
  /** In pixels of the photo before any turn. It may come late: the box follows it until it is changed. */
  initialBox?: CropBox | null;
  /**
   * The choice is held by the caller: a chip looks chosen only once the new kind comes back in
   * here.
   */
  kind: ReceiptKind;
  onKind: (kind: ReceiptKind) => void;
  /**
   * Without it the turn buttons are not rendered, and nothing else on this page calls `turn`.
   */
  rotatable?: boolean;
};

/** Lets the user mark the receipt on a photo, and say what kind it is. */
export function ReceiptCropper({
  photo,
  busy,
  problem,
  onCancel,
  onConfirm,
  initialBox = null,
  kind,
  onKind,
  rotatable = false,
}: ReceiptCropperProps) {
  const { space } = useTheme();
  // The page reaches under the system bars, so the insets are added to its own padding to keep the
  // title and the buttons clear of them.
  const insets = useSafeAreaInsets();
  const crop = useCrop(photo, initialBox, LIMITS);
  // `box` and `fit` can be missing. Sending with a box waits for both, while sending the whole
  // photo needs neither and still passes on the turns. The box is rounded only when it is sent, so
  // dragging does not gather rounding errors.
  const { steps, box, fit, turn } = crop;

  // A left turn counts as -1 and a right one as 1. The double negation before the problem keeps an
  // empty string from being rendered as bare text in a `View`, which React Native does not allow.
  return (
    <FullScreenWindow onClose={onCancel}>
      <View
        testID="receipt-cropper"
        style={[
          styles.page,
          { gap: space[3], paddingTop: insets.top + space[3], paddingBottom: insets.bottom + space[4] },
        ]}
      >
        <View style={{ gap: space[1], paddingHorizontal: space[4] }}>
          <AppText variant="heading5" accessibilityRole="header" style={styles.white}>
            {TEXTS.title}
          </AppText>
          <AppText variant="caption" style={styles.hint}>
            {TEXTS.hint}
          </AppText>
          {!!problem && <InlineMessage tone="danger" text={problem} />}
        </View>

        <View style={[styles.stage, { marginHorizontal: space[3] }]}>
          <CropArea crop={crop} handleLabel={TEXTS.handle} testID="receipt-crop" />
        </View>

        {rotatable && (
          <View style={[styles.row, styles.centred, { gap: space[2] }]}>
            <PhotoButton
              testID="btn-receipt-rotate-left"
              icon="rotate-left"
              title="چرخش به چپ"
              label="چرخش عکس به چپ"
              disabled={busy}
              onPress={() => turn(-1)}
            />
            <PhotoButton
              testID="btn-receipt-rotate-right"
              icon="rotate-right"
              title="چرخش به راست"
              label="چرخش عکس به راست"
              disabled={busy}
              onPress={() => turn(1)}
            />
          </View>
        )}

        <KindChips kind={kind} onKind={onKind} disabled={busy} />

        <View style={[styles.row, { gap: space[2], paddingHorizontal: space[4] }]}>
          <View style={styles.share}>
            <PhotoButton large testID="btn-receipt-cancel" label="انصراف" onPress={onCancel} />
          </View>
          <View style={styles.share}>
            <AppButton
              testID="btn-receipt-no-box"
              title="بدون کادر"
              variant="secondary"
              disabled={busy}
              onPress={() => onConfirm(null, steps)}
            />
          </View>
          <View style={styles.share}>
            <AppButton
              testID="btn-receipt-send"
              title="ارسال"
              loading={busy}
              disabled={busy || !box || !fit}
              onPress={() => onConfirm(box && roundBox(box), steps)}
            />
          </View>
        </View>
      </View>
    </FullScreenWindow>
  );
}

/**
 * Picked from the props of the cropper, so the types of the kind and its callback cannot drift
 * apart.
 */
type KindChipsProps = Pick<ReceiptCropperProps, 'kind' | 'onKind'> & { disabled: boolean };

/**
 * Behaves as a radio group: one chip at most matches `kind`. Pressing the chosen chip calls
 * `onKind` again with the same value.
 */
function KindChips({ kind, onKind, disabled }: KindChipsProps) {
  const { color, controlHeight, radius, space } = useTheme();
  return (
    <View accessibilityRole="radiogroup" style={[styles.row, { gap: space[2], paddingHorizontal: space[4] }]}>
      {RECEIPT_KINDS.map(({ value, label }) => {
        // Decides the border, the fill, the text colour and the state told to screen readers
        // together, so that what is seen and what is read out agree.
        const selected = value === kind;
        return (
          <Pressable
            key={value}
            testID={`receipt-kind-${value}`}
            accessibilityRole="radio"
            accessibilityLabel={label}
            accessibilityState={{ checked: selected, disabled }}
            disabled={disabled}
            onPress={() => onKind(value)}
            style={[
              styles.share,
              styles.chip,
              {
                minHeight: controlHeight.md,
                paddingHorizontal: space[1],
                borderRadius: radius.full,
                borderColor: selected ? color.accentDefault : WHITE,
                backgroundColor: selected ? color.accentDefault : 'transparent',
              },
            ]}
          >
            <AppText
              variant="caption"
              style={[styles.chipText, { color: selected ? color.textOnAccent : WHITE }]}
            >
              {label}
            </AppText>
          </Pressable>
        );
      })}
    </View>
  );
}

/**
 * `stage` takes the height that the other rows leave over, and `share` splits a row into equal
 * widths whatever the length of the labels.
 */
const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: '#000000' },
  white: { color: WHITE },
  hint: { color: '#d4d4d4' },
  stage: { flex: 1 },
  row: { flexDirection: 'row' },
  centred: { justifyContent: 'center' },
  share: { flex: 1 },
  chip: { borderWidth: 1, alignItems: 'center', justifyContent: 'center' },
  chipText: { textAlign: 'center' },
});

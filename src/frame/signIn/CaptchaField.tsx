/*
 * Shows a captcha picture with a field for its answer and a button for another one. The answer and
 * the captcha id are handed to the parent, while the picture stays here in the mutation's data.
 * Loading runs through refresh, whether on mount, from the button or through the ref, so asking
 * for a new picture also empties the answer.
 */
import { type Ref, useEffectEvent, useImperativeHandle, useLayoutEffect, useRef } from 'react';
import { ActivityIndicator, Image, Pressable, StyleSheet, type TextInputInstance, View } from 'react-native';
import { FieldError } from '@/design/inputs/FieldError';
import { TextField } from '@/design/inputs/TextField';
import { FieldArea } from '@/design/layout/typedField';
import { MdiIcon } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import { useCaptcha } from './api';
import { CAPTCHA_LENGTH, codeInput } from './rules';

const TEXTS = {
  label: 'کد امنیتی',
  placeholder: 'کد امنیتی را وارد کنید',
  image: 'تصویر کد امنیتی',
  refresh: 'کد جدید',
} as const;
const IMAGE_WIDTH = 120;
const ANSWER_WIDTH = 164;

export type CaptchaHandle = {
  /** Empties the answer and loads a new captcha. */
  refresh: () => void;
  focus: () => void;
};

type CaptchaFieldProps = {
  ref?: Ref<CaptchaHandle>;
  /**
   * Held by the parent. The field turns left-to-right once this is not empty, so the Persian
   * placeholder keeps its own direction.
   */
  value: string;
  onChange: (answer: string) => void;
  /**
   * Called when a captcha has loaded; an answer means nothing without the id of its picture.
   */
  onCaptchaId: (id: string) => void;
  error?: string;
};

export function CaptchaField({ ref, value, onChange, onCaptchaId, error }: CaptchaFieldProps) {
  const { color, component, controlHeight, space } = useTheme();
  const input = useRef<TextInputInstance>(null);
  const { data: captcha, isPending, mutate } = useCaptcha();

  const refresh = () => {
    // An answer belongs to one picture, so it goes before the next is requested.
    onChange('');
    // If loading fails, onCaptchaId is not called and the parent keeps the id it had. The callback
    // is also dropped if the field unmounts before the reply.
    mutate(undefined, { onSuccess: ({ captchaId }) => onCaptchaId(captchaId) });
  };
  // Lets the mount effect call the current refresh without listing it as a dependency; if it were
  // listed, a changed refresh would load another captcha.
  const loadFirst = useEffectEvent(refresh);
  // Before anything can be typed: it empties the answer.
  useLayoutEffect(() => loadFirst(), []);
  // There is no dependency list, so the handle is renewed after each render and its refresh uses
  // the current callbacks.
  useImperativeHandle(ref, () => ({ refresh, focus: () => input.current?.focus() }));

  // Shared by the picture frame and the button, so that they match in height and border.
  const box = {
    height: controlHeight.lg,
    borderRadius: component.fieldRadius,
    borderColor: component.fieldBorder,
  };
  return (
    <FieldArea style={{ gap: space[1] }}>
      <View style={[styles.row, { gap: space[2] }]}>
        <View style={styles.answer}>
          <TextField
            ref={input}
            testID="input-captcha"
            label={TEXTS.label}
            placeholder={TEXTS.placeholder}
            value={value}
            onChangeText={(text) => onChange(codeInput(text, CAPTCHA_LENGTH))}
            keyboardType="number-pad"
            autoComplete="off"
            maxLength={CAPTCHA_LENGTH}
            ltr={value !== ''}
            error={error}
            hideErrorText
          />
        </View>
        <View style={[styles.captcha, { gap: space[2] }]}>
          <View style={[styles.image, box, { backgroundColor: color.bgSurface }]}>
            {captcha && (
              <Image
                source={{ uri: captcha.imageDataUri }}
                resizeMode="contain"
                style={styles.picture}
                accessible
                accessibilityLabel={TEXTS.image}
              />
            )}
          </View>
          <Pressable
            testID="btn-captcha-refresh"
            onPress={refresh}
            disabled={isPending}
            accessibilityRole="button"
            accessibilityLabel={TEXTS.refresh}
            accessibilityState={{ busy: isPending, disabled: isPending }}
            style={({ pressed }) => [
              styles.refresh,
              box,
              { width: controlHeight.lg, backgroundColor: pressed ? color.accentSubtle : color.bgSurface },
            ]}
          >
            {isPending ? (
              <ActivityIndicator size="small" color={color.accentDefault} />
            ) : (
              <MdiIcon name="refresh" size={22} color={color.accentDefault} />
            )}
          </Pressable>
        </View>
      </View>
      <FieldError text={error} />
    </FieldArea>
  );
}

const styles = StyleSheet.create({
  // Where the placeholder does not fit beside the picture, the answer stands in a line of its own.
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'flex-end' },
  answer: { flex: 1, minWidth: ANSWER_WIDTH },
  captcha: { flexDirection: 'row' },
  image: { width: IMAGE_WIDTH, borderWidth: 1, overflow: 'hidden' },
  picture: { width: '100%', height: '100%' },
  refresh: { borderWidth: 1, alignItems: 'center', justifyContent: 'center' },
});

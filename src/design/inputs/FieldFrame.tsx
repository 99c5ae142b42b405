import type { ReactNode } from 'react';
import { StyleSheet, type TextStyle, View } from 'react-native';
import { fonts, type Theme, useTheme } from '../theme';

type FieldFrameProps = { focused: boolean; invalid?: boolean; children: ReactNode };

/** The box that text inputs stand in: border, background and the underline that marks the focus. */
export function FieldFrame({ focused, invalid = false, children }: FieldFrameProps) {
  const { component, controlHeight, controlPaddingInline, fieldFocus, space } = useTheme();
  const borderColor = invalid ? component.fieldErrorBorder : focused ? 'transparent' : component.fieldBorder;
  return (
    <View
      style={[
        styles.frame,
        {
          minHeight: controlHeight.lg,
          borderRadius: component.fieldRadius,
          backgroundColor: component.fieldBg,
          paddingHorizontal: controlPaddingInline.md,
          gap: space[2],
          borderColor,
        },
      ]}
    >
      {children}
      {focused && !invalid && (
        <View
          testID="field-focus-line"
          pointerEvents="none"
          style={[
            styles.focusLine,
            {
              start: component.fieldRadius,
              end: component.fieldRadius,
              backgroundColor: fieldFocus.border,
            },
          ]}
        />
      )}
    </View>
  );
}

/** The look of the text inside a `FieldFrame`. */
export function fieldTextStyle({ color, controlHeight, fontSize }: Theme): TextStyle {
  return {
    flex: 1,
    minWidth: 0,
    minHeight: controlHeight.lg - 2,
    padding: 0,
    color: color.textPrimary,
    fontFamily: fonts.regular,
    fontSize: fontSize.md,
    // The frame shows the focus, so the browser's own outline is taken away. `outlineWidth` alone wouldn't do.
    outlineStyle: 'solid',
    outlineWidth: 0,
  };
}

const styles = StyleSheet.create({
  frame: { flexDirection: 'row', alignItems: 'center', borderWidth: 1 },
  focusLine: { position: 'absolute', bottom: 0, height: 2, borderRadius: 1 },
});

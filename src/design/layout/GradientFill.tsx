import { useId, useState } from 'react';
import { type LayoutChangeEvent, StyleSheet, View } from 'react-native';
import Svg, { Defs, LinearGradient, Rect, Stop } from 'react-native-svg';

type GradientStop = { offset: number; color: string };
/** Left is left here, also in a right-to-left layout. */
type GradientFillProps = {
  /** Runs from left to right. Otherwise the gradient runs from the top left corner to the bottom right one. */
  horizontal?: boolean;
  /** Runs the other way round: from the right, or from the bottom right corner. */
  fromEnd?: boolean;
} & (
  | { from: string; to: string; stops?: GradientStop[] }
  | { from?: string; to?: string; stops: GradientStop[] }
);

/** A linear gradient behind the other content of a box; its first child. */
export function GradientFill({ from, to, stops, horizontal = false, fromEnd = false }: GradientFillProps) {
  const id = `grad${useId().replace(/[^a-zA-Z0-9]/g, '')}`;
  const [size, setSize] = useState<{ width: number; height: number } | null>(null);
  const onLayout = ({ nativeEvent: { layout } }: LayoutChangeEvent) => {
    const { width, height } = layout;
    setSize((known) => (known?.width === width && known.height === height ? known : { width, height }));
  };

  const start = { x: 0, y: horizontal ? 0.5 : 0 };
  const end = { x: 1, y: horizontal ? 0.5 : 1 };
  const [first, last] = fromEnd ? [end, start] : [start, end];
  const colorStops = stops ?? [
    { offset: 0, color: from ?? to ?? 'transparent' },
    { offset: 1, color: to ?? from ?? 'transparent' },
  ];
  return (
    <View onLayout={onLayout} style={[StyleSheet.absoluteFill, styles.fill]}>
      {size && (
        <Svg width={size.width} height={size.height}>
          <Defs>
            <LinearGradient id={id} x1={first.x} y1={first.y} x2={last.x} y2={last.y}>
              {colorStops.map(({ offset, color }, index) => (
                <Stop key={index} offset={offset} stopColor={color} />
              ))}
            </LinearGradient>
          </Defs>
          <Rect width={size.width} height={size.height} fill={`url(#${id})`} />
        </Svg>
      )}
    </View>
  );
}

const styles = StyleSheet.create({ fill: { pointerEvents: 'none' } });

import { useState } from 'react';
import { Pressable, StyleSheet, View, type ViewStyle } from 'react-native';
import Svg, { Path, Text as SvgText } from 'react-native-svg';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { ChartDot } from '@/design/charts/ChartDot';
import { FigureText } from '@/design/format/FigureText';
import { fonts, type Theme, toneColors, useTheme } from '@/design/theme';
import { BoundedRows } from './BoundedRows';
import type { AnswerChartData, ChartKind } from './chartData';
import { CHART_HEIGHT, drawChart } from './chartDrawing';

type AnswerChartProps = { type: ChartKind; data: AnswerChartData; tallest?: number; testID: string };
type Choice = { chosen: number | null; onChoose: (category: number | null) => void };

function paletteOf(theme: Theme) {
  const { color } = theme;
  const tones = (['success', 'warning', 'info', 'danger'] as const).map((tone) => toneColors(theme, tone).fg);
  const colors = [color.primary500, color.accentDefault, ...tones, color.textSecondary];
  return (place: number) => colors[place % colors.length] ?? color.textSecondary;
}

/** The rows of a table as a drawing, with the values in words under it. */
export function AnswerChart({ type, data, tallest, testID }: AnswerChartProps) {
  const { space } = useTheme();
  const [chosen, setChosen] = useState<number | null>(null);
  const choice: Choice = {
    chosen,
    onChoose: (category) => setChosen(category === chosen ? null : category),
  };
  return (
    <View testID={testID} style={{ gap: space[2] }}>
      <Drawing {...choice} type={type} data={data} />
      {type !== 'pie' && data.series.length > 1 && <SeriesLegend data={data} />}
      <ValueList
        {...choice}
        data={data}
        isColored={type === 'pie'}
        tallest={tallest}
        testID={`${testID}-values`}
      />
    </View>
  );
}

function Drawing({ type, data, chosen, onChoose }: Choice & Pick<AnswerChartProps, 'type' | 'data'>) {
  const theme = useTheme();
  const [width, setWidth] = useState(0);
  const drawing = width > 0 ? drawChart(type, { ...data, width, chosen }) : null;
  const colorAt = paletteOf(theme);
  const colorOf = (color: number | 'line' | undefined) =>
    color === undefined ? 'none' : color === 'line' ? theme.color.textPrimary : colorAt(color);
  return (
    <View
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      onStartShouldSetResponder={() => true}
      onResponderRelease={({ nativeEvent: { locationX, locationY } }) => {
        const category = drawing?.categoryAt(locationX, locationY) ?? null;
        if (category !== null) onChoose(category);
      }}
      style={styles.drawing}
    >
      {drawing && (
        // The finger's place is told from the view that it touches: that must be the whole drawing area.
        <View style={styles.untouched}>
          <Svg width={width} height={CHART_HEIGHT}>
            {drawing.shapes.map(({ path, fill, stroke, strokeWidth, opacity }, index) => (
              <Path
                key={index}
                d={path}
                fill={colorOf(fill)}
                stroke={colorOf(stroke)}
                strokeWidth={strokeWidth}
                opacity={opacity}
              />
            ))}
            {drawing.numbers.map(({ category, x, y }) => (
              <SvgText
                key={category}
                x={x}
                y={y}
                textAnchor="middle"
                fontSize={10}
                fontFamily={category === chosen ? fonts.bold : fonts.regular}
                fill={theme.color.textSecondary}
              >
                {toPersianDigits(category + 1)}
              </SvgText>
            ))}
          </Svg>
        </View>
      )}
    </View>
  );
}

function SeriesLegend({ data: { series } }: Pick<AnswerChartProps, 'data'>) {
  const theme = useTheme();
  const colorAt = paletteOf(theme);
  return (
    <View style={[styles.wrap, { columnGap: theme.space[3], rowGap: theme.space[1] }]}>
      {series.map(({ key, label }, index) => (
        <View key={key} style={[styles.row, { gap: theme.space[1] }]}>
          <ChartDot color={colorAt(index)} />
          <AppText variant="caption" tone="secondary">
            {label}
          </AppText>
        </View>
      ))}
    </View>
  );
}

type ValueListProps = Choice & Omit<AnswerChartProps, 'type'> & { isColored: boolean };

function ValueList({
  data: { categories, series },
  chosen,
  onChoose,
  isColored,
  tallest,
  testID,
}: ValueListProps) {
  const theme = useTheme();
  const { color, radius, space } = theme;
  const colorAt = paletteOf(theme);
  const [single] = series.length === 1 ? series : [];
  return (
    <View testID={testID} style={{ gap: space[1] }}>
      {single && (
        <AppText variant="caption" tone="muted">
          {single.label}
        </AppText>
      )}
      <BoundedRows
        rows={categories}
        tallest={tallest}
        renderRow={(category, index) => (
          <Pressable
            key={index}
            accessibilityRole="button"
            accessibilityLabel={category}
            accessibilityState={{ selected: index === chosen }}
            onPress={() => onChoose(index)}
            style={[
              styles.row,
              {
                gap: space[2],
                padding: space[2],
                borderRadius: radius.md,
                backgroundColor: index === chosen ? color.accentSubtle : undefined,
              },
            ]}
          >
            <View
              style={[styles.number, { backgroundColor: isColored ? colorAt(index) : color.bgSurfaceSunken }]}
            >
              <AppText variant="caption" tone={isColored ? 'onAccent' : 'secondary'}>
                {toPersianDigits(index + 1)}
              </AppText>
            </View>
            <View style={styles.fill}>
              <AppText>{category}</AppText>
              {series.map(({ key, label, textAt }) => (
                <FigureText key={key} variant="caption" style={{ color: color.textSecondary }}>
                  {single ? textAt(index) : `${label}: ${textAt(index)}`}
                </FigureText>
              ))}
            </View>
          </Pressable>
        )}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  drawing: { width: '100%', height: CHART_HEIGHT, direction: 'ltr', userSelect: 'none' } as ViewStyle,
  untouched: { pointerEvents: 'none' },
  wrap: { flexDirection: 'row', flexWrap: 'wrap' },
  row: { flexDirection: 'row', alignItems: 'center' },
  number: {
    minWidth: 22,
    height: 22,
    paddingHorizontal: 4,
    borderRadius: 11,
    alignItems: 'center',
    justifyContent: 'center',
  },
  fill: { flex: 1 },
});

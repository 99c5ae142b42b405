/*
 * Puts the page frame, cards, badges and gradients into one scrolling section. Headers and a whole
 * screen are drawn inside a box of fixed height, since a screen meant to fill its parent needs one
 * with a size of its own here. The rest are small samples coloured from the current theme.
 */
import { View } from 'react-native';
import { AppText } from '@/design/AppText';
import { Badge } from '@/design/layout/Badge';
import { Card } from '@/design/layout/Card';
import { CountBadge } from '@/design/layout/CountBadge';
import { EnvironmentBadge } from '@/design/layout/EnvironmentBadge';
import { GradientFill } from '@/design/layout/GradientFill';
import { Screen } from '@/design/layout/Screen';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { TONE_CYCLE, toneColors, useTheme } from '@/design/theme';

/**
 * Used as title and as subtitle, so that cutting off is tried in the header and in both lines of a
 * card.
 */
const LONG = 'عنوانی بسیار بلند که در یک سطر جا نمی‌شود و باید با سه نقطه بریده شود';

export function LayoutSection() {
  const theme = useTheme();
  const info = toneColors(theme, 'info').bg;
  // `as const` keeps 'hidden' a literal; as a plain string it would not fit the style type. The
  // hidden overflow clips the gradient to the rounded corners.
  const box = { height: 72, borderRadius: 8, overflow: 'hidden', padding: 12 } as const;
  // The counts 0, 1, 9 and 10 cover nothing, the smallest number and the step to two digits. The
  // two nested loops give four gradients, keyed 'falsefalse' to 'truetrue'. The last gradient
  // repeats its colour at 0.45 and 1, so it fades over the first 45% and is flat after that.
  return (
    <>
      <View style={{ height: 360 }}>
        <ScreenHeader
          title={LONG}
          subtitle="فروشگاه نمونه"
          onBack={() => {}}
          action={<Badge label="تازه" tone="accent" />}
        />
        <ScreenHeader title="بدون بازگشت" belowAppHeader />
        <Screen insetTop={false}>
          <Card title={LONG} subtitle={LONG} live actions={<Badge label="۳ مورد" />}>
            <AppText>محتوای کارت</AppText>
          </Card>
          <Card title="فروش امروز" isEmpty />
        </Screen>
        <EnvironmentBadge env="dev" />
      </View>
      <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: 8 }}>
        {[...TONE_CYCLE, 'neutral' as const].map((tone) => (
          <Badge key={tone} tone={tone} label={tone} />
        ))}
        {[0, 1, 9, 10].map((count) => (
          <CountBadge key={count} count={count} />
        ))}
      </View>
      {[false, true].map((horizontal) =>
        [false, true].map((fromEnd) => (
          <View key={`${horizontal}${fromEnd}`} style={box}>
            <GradientFill
              from={theme.color.accentDefault}
              to={theme.color.bgSurface}
              horizontal={horizontal}
              fromEnd={fromEnd}
            />
            <AppText variant="caption">{`${horizontal ? 'horizontal' : 'corner'}${fromEnd ? ', from the end' : ''}`}</AppText>
          </View>
        )),
      )}
      <View style={box}>
        <GradientFill
          stops={[
            { offset: 0, color: info },
            { offset: 0.45, color: theme.color.bgSurface },
            { offset: 1, color: theme.color.bgSurface },
          ]}
        />
      </View>
    </>
  );
}

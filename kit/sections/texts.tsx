import { useState } from 'react';
import { ScrollView, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { CollapsibleCard } from '@/design/text/CollapsibleCard';
import { FitText } from '@/design/text/FitText';
import { ItemUseRow } from '@/design/text/ItemUseRow';
import { Marquee } from '@/design/text/Marquee';
import { ScrollToTopButton, useScrollToTop } from '@/design/text/ScrollToTopButton';
import { TwoLineTitle } from '@/design/text/TwoLineTitle';
import { VehicleBadges } from '@/design/text/VehicleBadges';

const CHIPS = ['فروش ویژه', 'تحویل فوری', 'تخفیف نقدی', 'ارسال رایگان', 'موجودی محدود'];
const CARS = ['پژو ۲۰۶', 'پژو ۲۰۷', 'سمند', 'پژو ۲۰۶', 'دنا پلاس', 'رانا', 'تارا', 'پژو پارس', 'سورن'];
const LONG = 'لنت ترمز جلو مناسب برای خودروهای گروه صنعتی با پوشش سرامیکی و سنسور هشدار ساییدگی '.repeat(2);

export function TextsSection() {
  const [presses, setPresses] = useState(0);
  const { visible, onScroll } = useScrollToTop();
  const chips = CHIPS.map((label, place) => ({
    id: label,
    label,
    tone: (['info', 'success', 'warning', 'danger', 'accent'] as const)[place],
  }));
  return (
    <>
      <Marquee items={chips} testID="kit-moving" />
      <Marquee items={chips} autoPlay={false} testID="kit-paused" />
      <Marquee items={chips.slice(0, 2)} testID="kit-fitting" />
      <Marquee plain muted items={[{ id: 'long', label: LONG }]} testID="kit-plain" />
      <View style={{ width: 160 }}>
        <TwoLineTitle text="لنت ترمز جلو مناسب برای پژو" testID="kit-short-title" />
        <TwoLineTitle text={LONG} testID="kit-long-title" />
        <TwoLineTitle
          text={LONG}
          testID="kit-press-title"
          onPress={() => setPresses(presses + 1)}
          pressLabel="نمایش کالا"
        />
      </View>
      <AppText testID="kit-presses">{toPersianDigits(presses)}</AppText>
      <VehicleBadges vehicles={CARS.map((title) => ({ title }))} testID="kit-vehicles" />
      <ItemUseRow kind="places" titles={[]} size={20} textVariant="label" />
      {[80, 140, 300].map((width) => (
        <View key={width} style={{ width }}>
          <FitText variant="heading3">۱۲٬۳۴۵٬۶۷۸٬۹۰۰</FitText>
        </View>
      ))}
      <CollapsibleCard title="پرداخت‌ها" subtitle="این ماه" summary={<AppText>۱۲</AppText>} testID="kit-fold">
        <AppText>بدنهٔ کارت</AppText>
      </CollapsibleCard>
      <CollapsibleCard title="باز" defaultExpanded>
        <AppText>بدنهٔ کارت</AppText>
      </CollapsibleCard>
      <View style={{ height: 200 }}>
        <ScrollView onScroll={onScroll} scrollEventThrottle={16} testID="kit-list">
          {Array.from({ length: 60 }, (_, row) => (
            <AppText key={row}>{`ردیف ${toPersianDigits(row)}`}</AppText>
          ))}
        </ScrollView>
        <ScrollToTopButton visible={visible} onPress={() => setPresses(100)} testID="kit-to-top" />
      </View>
    </>
  );
}

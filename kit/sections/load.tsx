import { FlashList } from '@shopify/flash-list';
import { memo, useEffect, useState } from 'react';
import { View } from 'react-native';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { useTheme } from '@/design/theme';

const ROWS = Array.from({ length: 10_000 }, (_, index) => `ردیف ${index + 1}`);

/** What the measurements of `npm run bench` read. */
const loadCounters = { rowsAlive: 0, mostRowsAlive: 0, behindRenders: 0 };
if (typeof window !== 'undefined') Object.assign(window, { loadCounters });

const Row = memo(function Row({ title }: { title: string }) {
  useEffect(() => {
    loadCounters.rowsAlive += 1;
    loadCounters.mostRowsAlive = Math.max(loadCounters.mostRowsAlive, loadCounters.rowsAlive);
    return () => {
      loadCounters.rowsAlive -= 1;
    };
  }, []);
  return (
    <View style={{ height: 48, justifyContent: 'center' }}>
      <AppText variant="label">{title}</AppText>
    </View>
  );
});

function Behind() {
  useEffect(() => {
    loadCounters.behindRenders += 1;
  });
  return <AppText variant="caption">صفحه‌ای که پشت برگه می‌ماند</AppText>;
}

function OpensSheet() {
  const [open, setOpen] = useState(false);
  return (
    <>
      <AppButton title="باز کردن برگه" onPress={() => setOpen(true)} testID="btn-load-sheet" />
      <BottomSheet visible={open} title="برگه" onClose={() => setOpen(false)} testID="sheet-load">
        <AppText>متن برگه</AppText>
      </BottomSheet>
    </>
  );
}

/** A long list and a sheet, to be measured. */
export function LoadSection() {
  const { color, radius } = useTheme();
  return (
    <>
      <Behind />
      <OpensSheet />
      <View
        testID="list-load"
        style={{ height: 480, backgroundColor: color.bgSurface, borderRadius: radius.lg }}
      >
        <FlashList
          data={ROWS}
          renderItem={({ item }) => <Row title={item} />}
          keyExtractor={(item) => item}
        />
      </View>
    </>
  );
}

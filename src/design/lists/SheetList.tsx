import type { FlashListProps } from '@shopify/flash-list';
import { useState } from 'react';
import { View } from 'react-native';
import { FlashList } from './FlashList';

type SheetListProps<Row> = FlashListProps<Row> & { tallest?: number };

/** A long list among the other content of a sheet: as high as its rows, but from `tallest` on it scrolls by itself. */
export function SheetList<Row>({ tallest = 420, ...list }: SheetListProps<Row>) {
  const [contentHeight, setContentHeight] = useState(tallest);
  return (
    <View style={{ height: Math.min(tallest, contentHeight) }}>
      <FlashList
        nestedScrollEnabled
        {...list}
        onContentSizeChange={(width, height) => {
          if (height > 0) setContentHeight(height);
          list.onContentSizeChange?.(width, height);
        }}
      />
    </View>
  );
}

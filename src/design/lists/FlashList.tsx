import { FlashList as List, useFlashListContext } from '@shopify/flash-list';
import { View, type ViewProps } from 'react-native';

/** The size of a row may be told when the list has become shorter than that, which it answers by throwing. */
function Cell({ onLayout, index, ...cell }: ViewProps & { index: number }) {
  const list = useFlashListContext();
  return (
    <View
      {...cell}
      onLayout={(event) => {
        if (list?.getRef()?.getLayout(index)) onLayout?.(event);
      }}
    />
  );
}

/** The list for everything that can grow. */
export const FlashList: typeof List = (props) => <List CellRendererComponent={Cell} {...props} />;

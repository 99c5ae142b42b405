import { FlashList as List, useFlashListContext } from '@shopify/flash-list';
import { StyleSheet, View, type ViewProps } from 'react-native';
import { StepsAside } from '../layout/StepsAside';
import { TypingScroll } from '../layout/TypingScroll';

/**
 * The list draws a row that sticks to the top twice, and gives the copy behind it an opacity of 0. That copy must be
 * neither read out nor reached.
 */
const COVERED = { 'aria-hidden': true, inert: true } as const;

export type ListCellProps = ViewProps & { index: number };

/** `onLayout` may come late, for a row that the list has lost meanwhile: the list would throw. */
export function ListCell({ onLayout, index, ...cell }: ListCellProps) {
  const list = useFlashListContext();
  return (
    <View
      {...cell}
      {...(StyleSheet.flatten(cell.style)?.opacity === 0 && COVERED)}
      onLayout={(event) => {
        if (list?.getRef()?.getLayout(index)) onLayout?.(event);
      }}
    />
  );
}

/** The list for everything that can grow. What stands above its rows makes room for them while the user searches. */
export const FlashList: typeof List = ({ ListHeaderComponent: Header, ...props }) => (
  <List
    CellRendererComponent={ListCell}
    renderScrollComponent={TypingScroll}
    {...props}
    ListHeaderComponent={
      Header && <StepsAside>{typeof Header === 'function' ? <Header /> : Header}</StepsAside>
    }
  />
);

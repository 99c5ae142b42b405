import { createContext } from 'react';
import { type Animated, StyleSheet } from 'react-native';
import { ListCell, type ListCellProps } from '@/design/lists/FlashList';

/** How far the list of messages is scrolled. Outside of one there is none. */
export const MessageScrollContext = createContext<Animated.Value | null>(null);

/** Where a message begins in the list. */
export const MessageTopContext = createContext<number | null>(null);

/** The `CellRendererComponent` of the list of messages. */
export function MessageCell(cell: ListCellProps) {
  const { top } = StyleSheet.flatten(cell.style) ?? {};
  return (
    <MessageTopContext value={typeof top === 'number' ? top : null}>
      <ListCell {...cell} />
    </MessageTopContext>
  );
}

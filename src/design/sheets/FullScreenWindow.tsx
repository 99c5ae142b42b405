import { type ReactNode, use } from 'react';
import { Modal, StyleSheet, View } from 'react-native';
import { DIRECTION } from '@/platform/direction';
import { ToastHost } from '../feedback/toast';
import { useKeyboardHeight } from '../layout/keyboard';
import { OwnWindow } from '../layout/typedField';
import { useTheme } from '../theme';
import { SheetOpenContext } from './SheetHolder';
import { useWindowMayOpen } from './windowMayOpen';

type FullScreenWindowProps = { onClose: () => void; children: ReactNode; testID?: string };

/** Slides in over the whole screen while it is mounted; in a `SheetHolder` it slides out again too. */
export function FullScreenWindow({ onClose, children, testID }: FullScreenWindowProps) {
  const { color } = useTheme();
  const keyboard = useKeyboardHeight();
  const isOpen = useWindowMayOpen(use(SheetOpenContext));
  return (
    <Modal
      visible={isOpen}
      animationType="slide"
      statusBarTranslucent
      navigationBarTranslucent
      onRequestClose={onClose}
    >
      {/* Stands outside the app's root view, which otherwise gives the direction. */}
      <View
        {...DIRECTION.rtl}
        testID={testID}
        style={[styles.fill, { backgroundColor: color.bgCanvas, paddingBottom: keyboard }]}
      >
        <OwnWindow>{children}</OwnWindow>
        {/* The app's own host lies under this layer. */}
        <ToastHost />
      </View>
    </Modal>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });

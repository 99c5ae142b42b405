import type { PropsWithChildren } from 'react';
import { View, type ViewStyle } from 'react-native';
import { useOnceTrue } from '@/core/onceTrue';

type KeptContentProps = PropsWithChildren<{ shown: boolean; style?: ViewStyle }>;

/** Hides forms without dropping what was typed into them. They start to exist when they are first shown. */
export function KeptContent({ shown, style, children }: KeptContentProps) {
  return useOnceTrue(shown) ? <View style={[style, !shown && { display: 'none' }]}>{children}</View> : null;
}

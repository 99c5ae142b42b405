import { type PropsWithChildren, useState } from 'react';
import { View, type ViewStyle } from 'react-native';

type KeptContentProps = PropsWithChildren<{ shown: boolean; style?: ViewStyle }>;

/** Hides forms without dropping what was typed into them. They start to exist when they are first shown. */
export function KeptContent({ shown, style, children }: KeptContentProps) {
  const [wasShown, setWasShown] = useState(shown);
  if (shown && !wasShown) setWasShown(true);
  return wasShown || shown ? <View style={[style, !shown && { display: 'none' }]}>{children}</View> : null;
}

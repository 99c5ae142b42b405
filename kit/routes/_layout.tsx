/*
 * Holds the kit's pages back until the design fonts have loaded, then draws the current route
 * inside the safe-area provider and a right-to-left container.
 */
import { useFonts } from 'expo-font';
import { Slot } from 'expo-router';
import { View } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { designFontFiles } from '@/design/fontFiles';

// Native platforms have no `document`, so the check lets the same module load there.
if (typeof document !== 'undefined') document.documentElement.dir = 'rtl';

export default function KitLayout() {
  const [loaded] = useFonts(designFontFiles);
  if (!loaded) return null;
  return (
    <SafeAreaProvider>
      <View {...{ dir: 'rtl' }} style={{ flex: 1 }}>
        <Slot />
      </View>
    </SafeAreaProvider>
  );
}

/*
 * Turns the address's query into a gallery page: the brand picks the theme, the section narrows
 * what is drawn. The inner component is separate because it reads the theme, which exists only
 * below the provider.
 */
import { useLocalSearchParams } from 'expo-router';
import { ScrollView, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { ThemeProvider, useTheme } from '@/design/theme';
import { kitSections } from '../sections';

/** Every widget in its states. `?brand=korvel` draws the other brand, `?section=money` one section alone. */
export default function KitPage() {
  const { brand, section } = useLocalSearchParams<{ brand?: string; section?: string }>();
  return (
    <ThemeProvider brand={brand === 'korvel' ? 'korvel' : 'tejorix'}>
      <Sections only={section} />
    </ThemeProvider>
  );
}

function Sections({ only }: { only?: string }) {
  const theme = useTheme();
  // Without a section the whole map passes, in the order its keys are written; an unknown name
  // leaves an empty scroll view, not an error.
  const shown = Object.entries(kitSections).filter(([key]) => !only || key === only);
  return (
    <ScrollView
      testID="screen-kit"
      style={{ flex: 1, backgroundColor: theme.color.bgCanvas }}
      contentContainerStyle={{ padding: theme.space[4], gap: theme.space[6] }}
    >
      {shown.map(([key, Section]) => (
        <View key={key} testID={`kit-${key}`} style={{ gap: theme.space[3] }}>
          <AppText variant="heading3">{key}</AppText>
          <Section />
        </View>
      ))}
    </ScrollView>
  );
}

/*
 * Shows brands as a horizontal row of tiles of which at most one is meant to be chosen. The choice
 * lives with the caller: a tile is marked by comparing its key with the given value, and a press
 * only reports the wanted key, so the look changes once a new value comes back. Whether a tile
 * shows its logo or its title is settled in the tile itself.
 */
import { useState } from 'react';
import { type LayoutChangeEvent, Pressable, ScrollView, StyleSheet } from 'react-native';
import { useServerImage } from '@/core/http/serverImages';
import { AppText } from '@/design/AppText';
import { useChosenInView } from '@/design/inputs/useChosenInView';
import { useTheme } from '@/design/theme';
import { Image } from '@/platform/images';
import type { BrandChoice } from '../rules';

type BrandStripProps = {
  choices: readonly BrandChoice[];
  /** The key of the chosen brand. */
  value: string | null;
  /**
   * Gets null when the chosen brand is pressed again: with value "a", a press on "a" reports null
   * and a press on "b" reports "b".
   */
  onChange: (key: string | null) => void;
};

export function BrandStrip({ choices, value, onChange }: BrandStripProps) {
  const { space } = useTheme();
  const { rowProps, itemProps } = useChosenInView(value);
  // The negative margin cancels a parent padding of space[4], so tiles scroll to the edge of the
  // screen area, and the same padding inside lines the first tile up with the content around it.
  return (
    <ScrollView
      {...rowProps}
      horizontal
      testID="catalog-brands"
      accessibilityRole="radiogroup"
      accessibilityLabel="برند"
      showsHorizontalScrollIndicator={false}
      style={[styles.strip, { marginHorizontal: -space[4] }]}
      contentContainerStyle={{ gap: space[2], paddingHorizontal: space[4] }}
    >
      {choices.map((choice) => (
        <BrandTile
          key={choice.key}
          choice={choice}
          isChosen={choice.key === value}
          onLayout={itemProps(choice.key).onLayout}
          onPress={() => onChange(choice.key === value ? null : choice.key)}
        />
      ))}
    </ScrollView>
  );
}

type BrandTileProps = {
  choice: BrandChoice;
  isChosen: boolean;
  /**
   * Belongs on the outermost view of the tile, as a layout event gives the position relative to
   * the direct parent, here the row.
   */
  onLayout: (event: LayoutChangeEvent) => void;
  onPress: () => void;
};

function BrandTile({ choice: { key, title, logoPath }, isChosen, onLayout, onPress }: BrandTileProps) {
  const { color, radius } = useTheme();
  const source = useServerImage(logoPath);
  // Keeps the address that failed and not a plain flag, so another logo address gets its own try
  // while the failed one stays replaced by the title.
  const [failedUri, setFailedUri] = useState<string | null>(null);
  return (
    <Pressable
      testID={`catalog-brands-${key}`}
      accessibilityRole="radio"
      accessibilityLabel={title}
      accessibilityState={{ checked: isChosen }}
      onLayout={onLayout}
      onPress={onPress}
      style={({ pressed }) => [
        styles.tile,
        {
          borderRadius: radius.lg,
          borderColor: isChosen ? color.accentDefault : color.borderDefault,
          backgroundColor: isChosen ? color.accentSubtle : pressed ? color.bgSurfaceSunken : color.bgSurface,
        },
      ]}
    >
      {source && source.uri !== failedUri ? (
        <Image
          source={source}
          contentFit="contain"
          accessible
          accessibilityLabel={title}
          onError={() => setFailedUri(source.uri)}
          style={styles.logo}
        />
      ) : (
        <AppText variant="label" tone="secondary" numberOfLines={1}>
          {title}
        </AppText>
      )}
    </Pressable>
  );
}

/**
 * The logo fills what the tile leaves inside: 136 less two paddings of 4 and two borders of 2 is
 * 124, and 64 less the same 12 is 52. Change these sizes together.
 */
const styles = StyleSheet.create({
  strip: { flexGrow: 0 },
  tile: {
    width: 136,
    height: 64,
    padding: 4,
    borderWidth: 2,
    alignItems: 'center',
    justifyContent: 'center',
  },
  logo: { width: 124, height: 52 },
});

/*
 * Draws an icon and a single line that joins all titles, or a muted notice when there are none.
 * Screen readers meet the row as one element, whose label puts the name of the kind before the
 * text. `Marquee` draws the line, so it scrolls when it is too long.
 */
import { View } from 'react-native';
import { MdiIcon } from '../MdiIcon';
import { type TextVariant, useTheme } from '../theme';
import { Marquee } from './Marquee';

const KINDS = {
  vehicles: { icon: 'car', label: 'خودروهای سازگار' },
  places: { icon: 'car-cog', label: 'مجموعهٔ مرتبط' },
} as const;
const NONE = 'ثبت نشده';

type ItemUseRowProps = {
  kind: keyof typeof KINDS;
  titles: readonly string[];
  testID?: string;
  size?: number;
  textVariant?: TextVariant;
};

/** One line that names what an item fits or belongs to. */
export function ItemUseRow({ kind, titles, testID, size = 16, textVariant = 'caption' }: ItemUseRowProps) {
  const theme = useTheme();
  const { icon, label } = KINDS[kind];
  // Joined into one string, so the strip gets a single item and the kind can serve as its id.
  const text = titles.length ? titles.join('، ') : NONE;
  return (
    <View
      testID={testID}
      accessible
      role="group"
      aria-label={`${label}: ${text}`}
      style={{ flexDirection: 'row', alignItems: 'center', columnGap: theme.space[size > 16 ? 2 : 1] }}
    >
      <MdiIcon name={icon} size={size} color={theme.color.accentDefault} />
      <View style={{ flex: 1 }}>
        <Marquee
          plain
          items={[{ id: kind, label: text }]}
          textVariant={textVariant}
          color={titles.length ? theme.color.textSecondary : theme.color.textMuted}
          testID={testID && `${testID}-text`}
        />
      </View>
    </View>
  );
}

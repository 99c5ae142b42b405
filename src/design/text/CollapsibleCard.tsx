/*
 * Draws a card whose header folds and unfolds the content below it. The card holds that state
 * itself: it starts from `defaultExpanded` and changes only on a press on the header. Folding
 * normally unmounts the children, so their state is lost; with `keepContent` they go through
 * `KeptContent`, which is told whether to show them.
 */
import { type PropsWithChildren, type ReactNode, useState } from 'react';
import { Pressable, View } from 'react-native';
import { AppText } from '../AppText';
import { KeptContent } from '../layout/KeptContent';
import { MdiIcon } from '../MdiIcon';
import { useTheme } from '../theme';

type CollapsibleCardProps = PropsWithChildren<{
  title: string;
  subtitle?: string;
  /** Read once, when the card is created. */
  defaultExpanded?: boolean;
  /** Shown in the header while the card is folded. */
  summary?: ReactNode;
  /** For forms: folding the card drops nothing that was typed. */
  keepContent?: boolean;
  testID?: string;
}>;

/**
 * `keepContent` should stay the same for the life of a card: switching it puts the children at
 * another place in the tree, so they mount anew.
 */
export function CollapsibleCard({
  title,
  subtitle,
  defaultExpanded = false,
  summary,
  keepContent = false,
  testID,
  children,
}: CollapsibleCardProps) {
  const theme = useTheme();
  const [expanded, setExpanded] = useState(defaultExpanded);
  // The header's negative margin cancels its padding, so the press area grows while the card keeps
  // its height. Below the header it fills the row gap exactly, since both are `space[3]`, and ends
  // where the content starts. Change the three together, or the header will overlap the content or
  // leave a dead strip.
  return (
    <View
      testID={testID}
      style={{
        rowGap: theme.space[3],
        padding: theme.space[4],
        borderWidth: 1,
        borderColor: theme.color.borderSubtle,
        borderRadius: theme.component.cardRadius,
        backgroundColor: theme.color.bgSurface,
        boxShadow: theme.component.cardShadow,
      }}
    >
      <Pressable
        testID={testID && `${testID}-toggle`}
        role="button"
        aria-label={title}
        aria-expanded={expanded}
        onPress={() => setExpanded(!expanded)}
        style={{
          flexDirection: 'row',
          alignItems: 'center',
          columnGap: theme.space[2],
          // High enough for a thumb: the space above and below it can be pressed too.
          marginVertical: -theme.space[3],
          paddingVertical: theme.space[3],
        }}
      >
        <View style={{ flex: 1, rowGap: theme.space[1] }}>
          <AppText variant="heading5" numberOfLines={1}>
            {title}
          </AppText>
          {subtitle ? (
            <AppText variant="caption" tone="muted">
              {subtitle}
            </AppText>
          ) : null}
        </View>
        {summary && !expanded ? (
          <View style={{ flexShrink: 0, alignItems: 'flex-end' }}>{summary}</View>
        ) : null}
        <MdiIcon
          name={expanded ? 'chevron-up' : 'chevron-down'}
          size={22}
          color={theme.color.textSecondary}
        />
      </Pressable>
      {keepContent ? <KeptContent shown={expanded}>{children}</KeptContent> : expanded ? children : null}
    </View>
  );
}

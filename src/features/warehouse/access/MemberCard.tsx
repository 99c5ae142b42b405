import { Pressable, StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { Avatar } from '@/design/figures/Avatar';
import { formatJalaliDate } from '@/design/format/dates';
import { Badge } from '@/design/layout/Badge';
import { MdiIcon } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import { MISSING_VALUE } from '../requisitions/rules';
import type { WarehouseMember } from './records';
import { roleOf } from './rules';

const TEXTS = {
  since: (date: string) => `عضو از ${date}`,
  more: (name: string) => `عملیات ${name}`,
} as const;

const initialsOf = (name: string) =>
  name
    .trim()
    .split(/\s+/)
    .slice(0, 2)
    .map(([letter]) => letter)
    .join(' ');

type MemberCardProps = { member: WarehouseMember; onMore: () => void; testID: string };

export function MemberCard({ member, onMore, testID }: MemberCardProps) {
  const { color, component, space } = useTheme();
  const name = member.ownerUserName?.trim() || MISSING_VALUE;
  return (
    <View
      testID={testID}
      style={[
        styles.row,
        {
          gap: space[3],
          padding: space[3],
          borderWidth: 1,
          borderRadius: component.cardRadius,
          borderColor: color.borderSubtle,
          backgroundColor: color.bgSurface,
        },
      ]}
    >
      <Avatar size={44} initials={initialsOf(name)} />
      <View style={[styles.texts, { gap: space[1] }]}>
        <AppText variant="heading5" numberOfLines={1}>
          {name}
        </AppText>
        <View style={[styles.row, styles.wrap, { gap: space[2] }]}>
          <Badge {...roleOf(member)} />
          {!!member.insertDate && (
            <AppText variant="caption" tone="muted">
              {TEXTS.since(formatJalaliDate(member.insertDate))}
            </AppText>
          )}
        </View>
      </View>
      <Pressable
        testID={`${testID}-more`}
        accessibilityRole="button"
        accessibilityLabel={TEXTS.more(name)}
        hitSlop={8}
        onPress={onMore}
        style={({ pressed }) => [styles.more, { opacity: pressed ? 0.5 : 1 }]}
      >
        <MdiIcon name="dots-vertical" size={22} color={color.textSecondary} />
      </Pressable>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  wrap: { flexWrap: 'wrap' },
  texts: { flex: 1, minWidth: 0 },
  more: { width: 32, height: 32, alignItems: 'center', justifyContent: 'center' },
});

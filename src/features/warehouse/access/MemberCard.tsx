/*
 * Draws one member of a warehouse with initials, name, role badge and joining date, and a button
 * that opens further actions through onMore. The name is settled once, and the avatar, the heading
 * and the button label all use it.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { Avatar } from '@/design/figures/Avatar';
import { formatJalaliDate } from '@/design/format/dates';
import { MISSING } from '@/design/format/money';
import { Badge } from '@/design/layout/Badge';
import { useTheme } from '@/design/theme';
import { MoreButton } from '../cards/MoreButton';
import { Panel } from '../cards/Panel';
import type { WarehouseMember } from './records';
import { roleOf } from './rules';

const TEXTS = {
  since: (date: string) => `عضو از ${date}`,
  more: (name: string) => `عملیات ${name}`,
} as const;

/**
 * Takes the first letter of at most two words, so "Sara Ahmadi Rad" gives "S A". Splitting on runs
 * of whitespace keeps a double space from producing an empty word.
 */
const initialsOf = (name: string) =>
  name
    .trim()
    .split(/\s+/)
    .slice(0, 2)
    .map(([letter]) => letter)
    .join(' ');

type MemberCardProps = { member: WarehouseMember; onMore: () => void; testID: string };

export function MemberCard({ member, onMore, testID }: MemberCardProps) {
  const { space } = useTheme();
  // Trimmed before the fallback, so a name of spaces alone also becomes MISSING.
  const name = member.ownerUserName?.trim() || MISSING;
  return (
    <Panel testID={testID} style={styles.row}>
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
      <MoreButton testID={`${testID}-more`} label={TEXTS.more(name)} onPress={onMore} />
    </Panel>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  wrap: { flexWrap: 'wrap' },
  texts: { flex: 1, minWidth: 0 },
});

import { View } from 'react-native';
import { AppText } from '@/design/AppText';
import { MISSING } from '@/design/format/money';
import { useTheme } from '@/design/theme';

type Campaign = { campaignTitle?: string | null };

export const campaignLine = ({ campaignTitle }: Campaign) => `طرح فروش: ${campaignTitle || MISSING}`;

type CampaignNoteProps = {
  campaign: Campaign;
  /** How the campaign wants to be paid. */
  condition: string | null | undefined;
  /** Which credit a deferred payment is taken from. */
  credit: string;
  testID: string;
};

/** What the campaign of an order asks of its payment. */
export function CampaignNote({ campaign, condition, credit, testID }: CampaignNoteProps) {
  const { color, radius, space } = useTheme();
  return (
    <View
      testID={testID}
      accessibilityLabel="طرح فروش این سفارش"
      style={{
        gap: space[1],
        padding: space[3],
        borderRadius: radius.lg,
        backgroundColor: color.accentSubtle,
      }}
    >
      <AppText variant="label">{campaignLine(campaign)}</AppText>
      {!!condition && <AppText variant="caption">{condition}</AppText>}
      <AppText variant="caption">{credit}</AppText>
    </View>
  );
}

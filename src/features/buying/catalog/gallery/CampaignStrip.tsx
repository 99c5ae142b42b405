/*
 * Shows sales campaigns as a horizontal row of tiles, each of which opens a basket for its
 * campaign. A press hands the campaign, the seller and the store to one shared opener, and the
 * opener's state drives the rest: the spinner on a tile, the blocking of presses, and a sheet of
 * baskets when there are choices to offer. Picking a basket, asking for a new one and closing the
 * sheet all go back to that opener.
 */
import { ActivityIndicator, Pressable, ScrollView, StyleSheet, View } from 'react-native';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { Marquee } from '@/design/text/Marquee';
import { useTheme } from '@/design/theme';
import { CampaignLogo } from '../../../orders/campaigns/CampaignLogo';
import type { SalesCampaign } from '../../../orders/campaigns/records';
import { CampaignBasketChoices } from '../../campaigns/CampaignBasketChoices';
import { useOpenCampaignBasket } from '../../campaigns/openBasket';

type CampaignStripProps = {
  sellerOwnerId: string;
  /** The store that is being viewed; the baskets are opened there. */
  ownerNetworkId: string;
  campaigns: readonly SalesCampaign[];
};

/**
 * The check stands apart from Strip because hooks may not be called conditionally: without
 * campaigns Strip is not mounted and its opener does not exist. If the list becomes empty later,
 * Strip unmounts and an open sheet goes with it.
 */
export function CampaignStrip(props: CampaignStripProps) {
  return props.campaigns.length ? <Strip {...props} /> : null;
}

function Strip({ sellerOwnerId, ownerNetworkId, campaigns }: CampaignStripProps) {
  const { space } = useTheme();
  // Shared by all tiles, so that work on one campaign can block the others: working disables the
  // whole row, while pendingCampaignId puts the spinner on the matching tile alone.
  const opener = useOpenCampaignBasket();
  // The sheet stands beside the scroll view, not in it. Its content is built from the choices that
  // SheetHolder passes in, which also carry the campaign they were made for, so the title does not
  // depend on the tile pressed last.
  return (
    <>
      <ScrollView
        horizontal
        testID="catalog-campaigns"
        accessibilityLabel="طرح‌های فروش فعال"
        showsHorizontalScrollIndicator={false}
        style={[styles.strip, { marginHorizontal: -space[4] }]}
        contentContainerStyle={{ gap: space[2], paddingHorizontal: space[4] }}
      >
        {campaigns.map((campaign) => (
          <CampaignTile
            key={campaign.salesCampaignId}
            campaign={campaign}
            isOpening={opener.pendingCampaignId === campaign.salesCampaignId}
            isDisabled={opener.working}
            onPress={() => opener.open({ sellerOwnerId, ownerNetworkId, campaign })}
          />
        ))}
      </ScrollView>
      <SheetHolder sheet={opener.choices}>
        {(choices) => (
          <BottomSheet
            visible
            testID="sheet-campaign-baskets"
            title="سبدهای خرید این طرح"
            onClose={opener.dismissChoices}
          >
            <CampaignBasketChoices
              title={choices.target.campaign.title}
              rows={choices.rows}
              busy={opener.creating}
              onPick={opener.pick}
              onNew={opener.createNew}
            />
          </BottomSheet>
        )}
      </SheetHolder>
    </>
  );
}

type CampaignTileProps = {
  campaign: SalesCampaign;
  isOpening: boolean;
  isDisabled: boolean;
  onPress: () => void;
};

/**
 * The press target is laid over the finished tile as the last child and fills it inside the
 * border. It is invisible at rest and turns into a tint of 0.35 while pressed, so the content
 * under it is not dimmed itself. Anything interactive added below it in the tile would get no
 * presses.
 */
function CampaignTile({ campaign, isOpening, isDisabled, onPress }: CampaignTileProps) {
  const { color, radius, space } = useTheme();
  const { salesCampaignId: id, title, logoPath } = campaign;
  return (
    <View
      style={[
        styles.tile,
        {
          gap: space[2],
          paddingHorizontal: space[2],
          borderRadius: radius.lg,
          borderColor: color.statusSuccessBorder,
          backgroundColor: color.statusSuccessBg,
        },
      ]}
    >
      <CampaignLogo path={logoPath} size={40} />
      <View style={styles.title}>
        <Marquee
          plain
          testID={`catalog-campaign-title-${id}`}
          items={[{ id, label: title }]}
          color={color.statusSuccessText}
          surface={color.statusSuccessBg}
        />
      </View>
      {isOpening && <ActivityIndicator size="small" color={color.statusSuccessText} />}
      {/* Over the strip of text, which would take the press otherwise. */}
      <Pressable
        testID={`catalog-campaign-${id}`}
        accessibilityRole="button"
        accessibilityLabel={`طرح ${title}؛ باز کردن سبد خرید این طرح`}
        accessibilityState={{ busy: isOpening, disabled: isDisabled }}
        disabled={isDisabled}
        onPress={onPress}
        style={({ pressed }) => [
          StyleSheet.absoluteFill,
          {
            borderRadius: radius.md,
            backgroundColor: color.statusSuccessBorder,
            opacity: pressed ? 0.35 : 0,
          },
        ]}
      />
    </View>
  );
}

/**
 * The title takes the width that the logo and the spinner leave, and minWidth 0 lets it become
 * narrower than its text. Inside the borders the tile is 48 high (52 less 2 and 2), which holds
 * the logo of 40.
 */
const styles = StyleSheet.create({
  strip: { flexGrow: 0 },
  tile: { width: 240, height: 52, flexDirection: 'row', alignItems: 'center', borderWidth: 2 },
  title: { flex: 1, minWidth: 0 },
});

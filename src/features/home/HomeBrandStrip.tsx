/*
 * Draws a collapsible card on the home screen that leads into buying, with a row of campaigns
 * above rows of brands grouped by store. The user's menu paths decide which of the two queries
 * run; their replies are reduced to orderable stores and one flat list of campaigns. These decide
 * the title, the count and whether the card is drawn at all. A press goes to the catalogue or the
 * campaigns screen, with the chosen seller, brand or campaign as route parameters.
 */
import { type Href, useRouter } from 'expo-router';
import { Pressable, ScrollView, StyleSheet, View } from 'react-native';
import { useAccess } from '@/core/session/access';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { ServerThumbnail } from '@/design/images/ServerThumbnail';
import { CollapsibleCard } from '@/design/text/CollapsibleCard';
import { useTheme } from '@/design/theme';
import { MENU_PATHS } from '@/frame/navigation/menuPaths';
import { useMyCampaigns } from '../buying/campaigns/queries';
import { useCatalogBrands } from '../buying/catalog/queries';
import type { BrandCard } from '../buying/catalog/records';
import { CampaignLogo } from '../orders/campaigns/CampaignLogo';
import type { SalesCampaign } from '../orders/campaigns/records';

/**
 * An entry is spread into the card as its props, so `title` and `subtitle` must keep the names
 * that the card expects.
 */
const TEXTS = {
  brands: {
    title: 'خرید از برندها',
    subtitle: 'از برند دلخواه سبد بسازید',
  },
  brandsAndCampaigns: {
    title: 'خرید از برندها و طرح‌ها',
    subtitle: 'با طرح‌های ویژه ارزان‌تر بخرید یا از برند دلخواه سبد بسازید',
  },
} as const;

/**
 * Widens the touch area of the small "see all" link by 6 on each side without moving anything in
 * the layout.
 */
const LINK_MARGIN = 6;

/** A short way into buying: the brands that the business may order, and the campaigns for it. */
export function HomeBrandStrip() {
  // All hooks run before the early return below, as React needs the same hooks in the same order
  // on each render.
  const router = useRouter();
  const { can } = useAccess();
  const mayBuy = can({ anyMenuPath: [MENU_PATHS.basket] });
  // Campaigns need both rights: without the basket path this is false, whatever else the user may
  // open.
  const mayUseCampaigns = mayBuy && can({ anyMenuPath: [MENU_PATHS.buyerCampaigns] });
  // The flag enables the query, so a user without the right causes no request.
  const brands = useCatalogBrands(mayBuy);
  const sellers = useMyCampaigns(mayUseCampaigns).data ?? [];
  // The right is checked again here, so campaigns that the query may still hold aren't drawn once
  // it is gone. The lists of the sellers are joined into one: two sellers with 2 and 1 campaigns
  // give a single row of 3.
  const campaigns = mayUseCampaigns ? sellers.flatMap((seller) => seller.campaigns) : [];
  // Only an explicit `false` shuts a store out; null or a missing value lets it through. Stores
  // without cards go too, or they would leave a heading over an empty row.
  const stores = (brands.data ?? []).filter(({ canOrder, cards }) => canOrder !== false && cards.length > 0);
  // Counts cards, not stores: stores with 2 and 3 cards give 5. A brand sold by two stores is
  // counted twice, as it has a chip in each.
  const brandCount = stores.reduce((sum, { cards }) => sum + cards.length, 0);
  const hasCampaigns = campaigns.length > 0;

  // While the brands load, the card stays, with a line that says so. Once loading ends without a
  // store to order from, it is kept only if there are campaigns, so a failed request for brands
  // with no campaigns hides it as well.
  if (!mayBuy || (!brands.isLoading && stores.length === 0 && !hasCampaigns)) return null;
  // The cast lets a plain string pass as a route, so the compiler won't notice a mistyped path
  // here. Without `params` the screen opens unfiltered.
  const open = (pathname: string, params?: Record<string, string>) =>
    router.push({ pathname, params } as Href);
  return (
    <CollapsibleCard
      testID="home-brand-strip"
      {...TEXTS[hasCampaigns ? 'brandsAndCampaigns' : 'brands']}
      summary={
        brands.data && (
          <AppText variant="caption" tone="muted">
            {`${toPersianDigits(brandCount)} برند`}
          </AppText>
        )
      }
    >
      {hasCampaigns && (
        <>
          <AppText variant="label">طرح‌ها</AppText>
          <Row>
            {campaigns.map((campaign) => (
              <CampaignButton
                key={campaign.salesCampaignId}
                campaign={campaign}
                onPress={() => open('/buyer-campaigns', { campaign: campaign.salesCampaignId })}
              />
            ))}
          </Row>
          {stores.length > 0 && <AppText variant="label">برندها</AppText>}
        </>
      )}
      <Pressable
        testID="btn-home-brands-all"
        accessibilityRole="link"
        hitSlop={LINK_MARGIN}
        onPress={() => open('/seller-catalog')}
        style={styles.link}
      >
        <AppText variant="caption" tone="accent">
          مشاهده همه
        </AppText>
      </Pressable>
      {brands.isLoading && (
        <AppText variant="caption" tone="muted">
          در حال دریافت برندها…
        </AppText>
      )}
      {stores.map(({ ownerNetworkId, sellerName, cards }) => (
        <View key={ownerNetworkId}>
          {stores.length > 1 && <AppText variant="label">{sellerName ?? ''}</AppText>}
          <Row>
            {cards.map((card) => (
              <BrandChip
                key={card.key}
                card={card}
                onPress={() => open('/seller-catalog', { seller: ownerNetworkId, brand: card.key })}
              />
            ))}
          </Row>
        </View>
      ))}
    </CollapsibleCard>
  );
}

/**
 * Scrolls sideways, so that a long list of chips takes up no more height than a short one.
 */
function Row({ children }: { children: React.ReactNode }) {
  const { space } = useTheme();
  return (
    <ScrollView horizontal showsHorizontalScrollIndicator={false} contentContainerStyle={{ gap: space[2] }}>
      {children}
    </ScrollView>
  );
}

/**
 * The label for screen readers puts the word for a campaign before the title, and the tests find
 * the button by it. `!!benefitSummary` turns an empty string into false, since React Native allows
 * bare strings only inside a text element.
 */
function CampaignButton({ campaign, onPress }: { campaign: SalesCampaign; onPress: () => void }) {
  const { color, radius, space } = useTheme();
  const { salesCampaignId, title, logoPath, benefitSummary } = campaign;
  return (
    <Pressable
      testID={`home-campaign-${salesCampaignId}`}
      accessibilityRole="button"
      accessibilityLabel={`طرح ${title}`}
      onPress={onPress}
      style={({ pressed }) => [
        styles.campaign,
        {
          gap: space[2],
          padding: space[2],
          borderRadius: radius.lg,
          borderColor: color.statusSuccessText,
          opacity: pressed ? 0.7 : 1,
        },
      ]}
    >
      <CampaignLogo path={logoPath} size={48} />
      <View style={styles.fill}>
        <AppText variant="label" numberOfLines={1}>
          {title}
        </AppText>
        {!!benefitSummary && (
          <AppText variant="caption" numberOfLines={2} style={{ color: color.statusSuccessText }}>
            {benefitSummary}
          </AppText>
        )}
      </View>
    </Pressable>
  );
}

/**
 * Shows the logo if there is a path for it, and otherwise the title in up to two lines. With a
 * logo the title is heard only through the accessibility label, where `||` puts a general word in
 * place of a null or empty title.
 */
function BrandChip({ card: { key, title, logoPath }, onPress }: { card: BrandCard; onPress: () => void }) {
  const { color, radius, space } = useTheme();
  return (
    <Pressable
      testID={`home-brand-${key}`}
      accessibilityRole="button"
      accessibilityLabel={title || 'برند'}
      onPress={onPress}
      style={({ pressed }) => [
        styles.brand,
        {
          paddingHorizontal: space[1],
          borderRadius: radius.lg,
          borderColor: color.borderSubtle,
          backgroundColor: pressed ? color.accentSubtle : color.bgSurface,
        },
      ]}
    >
      {logoPath ? (
        <ServerThumbnail path={logoPath} size={44} radius="md" />
      ) : (
        <AppText variant="caption" numberOfLines={2} style={styles.brandTitle}>
          {title ?? ''}
        </AppText>
      )}
    </Pressable>
  );
}

/**
 * Brand chips have a fixed size, so a row stays even when logos and titles are mixed. The 44 logo
 * fits within the height of 56.
 */
const styles = StyleSheet.create({
  link: { alignSelf: 'flex-end' },
  fill: { flex: 1 },
  campaign: { width: 200, flexDirection: 'row', alignItems: 'center', borderWidth: 1 },
  brand: { width: 96, height: 56, alignItems: 'center', justifyContent: 'center', borderWidth: 1 },
  brandTitle: { textAlign: 'center' },
});

/*
 * Puts a modal picture of a campaign over the screen and, when it is pressed, leads the buyer to
 * that campaign's basket. The popup component weighs the session, menu rights, loaded campaigns
 * and picture, then asks for a turn among the sheets; the modal is mounted once that turn is
 * given. Inside it, one opener from useOpenCampaignBasket drives the picture, the waiting layer
 * and the list of baskets, so they agree on what is in progress. The account that saw the banner
 * is kept at module level and outlives the component, while the dismissal is local state.
 */
import { useEffect, useState } from 'react';
import { ActivityIndicator, Modal, Pressable, StyleSheet, useWindowDimensions, View } from 'react-native';
import { type ServerImageSource, useServerImage } from '@/core/http/serverImages';
import { createObservable, useObservable } from '@/core/observable';
import { useAccess } from '@/core/session/access';
import { useSession } from '@/core/session/SessionProvider';
import { type SessionState, sessionStore } from '@/core/session/session';
import { AppText } from '@/design/AppText';
import { ToastHost } from '@/design/feedback/toast';
import { MdiIcon } from '@/design/MdiIcon';
import { useWindowMayOpen } from '@/design/sheets/windowMayOpen';
import { useTheme } from '@/design/theme';
import { MENU_PATHS } from '@/frame/navigation/menuPaths';
import { useSheetTurn } from '@/frame/update/sheetTurn';
import { DIRECTION } from '@/platform/direction';
import { Image } from '@/platform/images';
import type { SellerCampaigns } from '../../orders/campaigns/records';
import { CampaignBasketChoices } from './CampaignBasketChoices';
import { type CampaignTarget, useOpenCampaignBasket } from './openBasket';
import { useMyCampaigns } from './queries';

const TEXTS = {
  dismiss: 'بستن بنر طرح',
  close: 'بستن',
  creating: 'در حال ساخت سبد خرید با این طرح…',
  finding: 'در حال یافتن سبدهای این طرح…',
  baskets: 'سبدهای خرید این طرح',
} as const;
/**
 * Upper bound of the banner's width; on narrower windows the side margins decide instead.
 */
const WIDEST = 480;
/**
 * The close button is 36 wide, so with 14 outside the corner 22 stay over the banner.
 */
const CLOSE_OVERHANG = 14;

/** The account for which the banner has shown in this run of the app; a sign-out forgets it. */
const shownAccount = createObservable('');
// Runs for as long as the module is loaded, with no unsubscribe. The check for a stored account
// spares a write when nothing is recorded.
sessionStore.subscribe(({ status }) => {
  if (status === 'signedOut' && shownAccount.get()) shownAccount.set('');
});

/**
 * Joins user and shop, so user u1 in shop 7 gives 'u1:7' and a change of shop gives another key.
 * Missing ids become empty text but the colon stays, so a signed-in session is truthy here even
 * before its profile is known; null is kept for a session that is not signed in.
 */
const accountOf = ({ status, user, profile }: SessionState) =>
  status === 'signedIn' ? `${user?.userId ?? ''}:${profile?.shopId ?? ''}` : null;

/**
 * Takes the first campaign with a non-empty bannerPath, in the order of the sellers and then of
 * their campaigns. The default covers the undefined that the query gives before it has data.
 */
function bannerOf(sellers: readonly SellerCampaigns[] = []): CampaignTarget | null {
  for (const { sellerOwnerId, campaigns } of sellers) {
    const campaign = campaigns.find(({ bannerPath }) => bannerPath);
    if (campaign) return { sellerOwnerId, campaign };
  }
  return null;
}

/** Advertises one of the buyer's campaigns over the tabs, once in a run of the app. */
export function CampaignBannerPopup({ blocked = false }: { blocked?: boolean }) {
  const account = accountOf(useSession());
  const { can } = useAccess();
  // Asks for one path at a time and requires both: the banner ends in a basket, so the right to
  // see campaigns is not enough.
  const isAllowed = [MENU_PATHS.basket, MENU_PATHS.buyerCampaigns].every((path) =>
    can({ anyMenuPath: [path] }),
  );
  // A disabled query can still hand out what its cache holds, which is why the target below is
  // tied to isAllowed a second time.
  const sellers = useMyCampaigns(isAllowed).data;
  const target = isAllowed ? bannerOf(sellers) : null;
  const source = useServerImage(target?.campaign.bannerPath);
  const shownFor = useObservable(shownAccount);
  const [isDismissed, setIsDismissed] = useState(false);

  // The record must be empty or name this very account. The second case keeps the banner open
  // after the effect below has written the record. Once 'u1:7' is recorded, 'u1:8' gets no banner
  // until a sign-out empties it.
  const wantsToShow =
    !!account && !!target && !!source && !blocked && !isDismissed && (!shownFor || shownFor === account);
  const isVisible = useSheetTurn(wantsToShow);

  // Records the account when the banner is really visible and not when it merely wants to show; a
  // banner still waiting for its turn has used up nothing.
  useEffect(() => {
    if (isVisible && account) shownAccount.set(account);
  }, [isVisible, account]);

  if (!isVisible || !target || !source) return null;
  return <Banner target={target} source={source} onDismiss={() => setIsDismissed(true)} />;
}

type BannerProps = { target: CampaignTarget; source: ServerImageSource; onDismiss: () => void };

function Banner({ target, source, onDismiss }: BannerProps) {
  const { color, space } = useTheme();
  const screen = useWindowDimensions();
  const mayOpen = useWindowMayOpen();
  // The opener calls onDismiss just before it navigates, so the modal is on its way out when the
  // basket's screen comes.
  const opener = useOpenCampaignBasket(onDismiss);
  const width = Math.min(screen.width - 2 * space[6], WIDEST);
  // Shared by the back button, the backdrop and the close button. Leaving during a search would
  // unmount the hook, and callbacks passed to mutate do not run after that, so the basket found
  // would not be opened.
  const close = () => {
    if (!opener.working) onDismiss();
  };

  return (
    <Modal
      transparent
      visible={mayOpen}
      animationType="fade"
      statusBarTranslucent
      navigationBarTranslucent
      onRequestClose={close}
    >
      {/* Stands outside the app's root view, which otherwise gives the direction. */}
      <View {...DIRECTION.rtl} style={styles.layer}>
        <Pressable
          testID="campaign-banner-backdrop"
          accessibilityRole="button"
          accessibilityLabel={TEXTS.dismiss}
          onPress={close}
          style={[StyleSheet.absoluteFill, { backgroundColor: color.bgBackdrop }]}
        />
        <View style={{ width }}>
          {opener.choices ? (
            <BasketChoices opener={opener} choices={opener.choices} />
          ) : (
            <BannerPicture
              target={target}
              source={source}
              width={width}
              opener={opener}
              // Without its picture there is nothing to show.
              onError={onDismiss}
            />
          )}
          <CloseButton onPress={close} />
        </View>
        {/* The app's own toasts lie under the backdrop. */}
        <ToastHost />
      </View>
    </Modal>
  );
}

type Opener = ReturnType<typeof useOpenCampaignBasket>;

type BannerPictureProps = {
  target: CampaignTarget;
  source: ServerImageSource;
  width: number;
  opener: Opener;
  onError: () => void;
};

/** Leads to the campaign's basket. */
function BannerPicture({ target, source, width, opener, onError }: BannerPictureProps) {
  const { radius } = useTheme();
  const screen = useWindowDimensions();
  const [ratio, setRatio] = useState<number | null>(null);
  // Until the picture has loaded its box is 0.6 of the width. With a width of 400 that is 240; a
  // 1200 by 800 picture then has ratio 1.5 and makes it about 267. A 400 by 1200 one would need
  // 1200, but a window 800 high caps it at 640, and "contain" leaves the sides empty.
  const height = Math.min(0.8 * screen.height, ratio ? width / ratio : 0.6 * width);
  const { working, creating } = opener;
  return (
    <Pressable
      testID="campaign-banner"
      accessibilityRole="button"
      accessibilityLabel={`طرح ${target.campaign.title}؛ باز کردن سبد خرید این طرح`}
      accessibilityState={{ disabled: working, busy: working }}
      disabled={working}
      onPress={() => opener.open(target)}
      style={{ width, height, borderRadius: radius.xl, overflow: 'hidden' }}
    >
      <Image
        source={source}
        contentFit="contain"
        onLoad={({ source: { width: imageWidth, height: imageHeight } }) => {
          // A height of 0 would give the ratio Infinity and shrink the banner to nothing; without
          // a usable size the first guess of 0.6 stays.
          if (imageWidth > 0 && imageHeight > 0) setRatio(imageWidth / imageHeight);
        }}
        onError={onError}
        style={StyleSheet.absoluteFill}
      />
      {working && <Wait text={creating ? TEXTS.creating : TEXTS.finding} />}
    </Pressable>
  );
}

/**
 * The tint is a view of its own, since an opacity on the outer view would fade the spinner and
 * text too. One press may show both texts in turn: first the search, then the making of a basket
 * when none was found.
 */
function Wait({ text }: { text: string }) {
  const { color, space } = useTheme();
  return (
    <View style={[StyleSheet.absoluteFill, styles.wait, { gap: space[2], padding: space[4] }]}>
      <View style={[StyleSheet.absoluteFill, { backgroundColor: color.bgSurface, opacity: 0.85 }]} />
      <ActivityIndicator color={color.accentDefault} />
      <AppText variant="caption" style={styles.waitText}>
        {text}
      </AppText>
    </View>
  );
}

type BasketChoicesProps = { opener: Opener; choices: NonNullable<Opener['choices']> };

/** Takes the place of the picture when the campaign has several baskets. */
function BasketChoices({ opener, choices }: BasketChoicesProps) {
  const { color, component, space } = useTheme();
  // The 0.7 below bounds the chooser alone; the heading and padding of this card come on top of
  // it.
  const screen = useWindowDimensions();
  return (
    <View
      style={{
        gap: space[3],
        padding: space[4],
        borderRadius: component.cardRadius,
        backgroundColor: color.bgSurface,
      }}
    >
      <AppText variant="heading4" accessibilityRole="header">
        {TEXTS.baskets}
      </AppText>
      <CampaignBasketChoices
        title={choices.target.campaign.title}
        rows={choices.rows}
        busy={opener.creating}
        maxHeight={0.7 * screen.height}
        onPick={opener.pick}
        onNew={opener.createNew}
      />
    </View>
  );
}

/**
 * Drawn after the picture and outside its clipped box, which would otherwise cut off the
 * overhanging corner. It stays pressable during work, when the handler it is given does nothing.
 */
function CloseButton({ onPress }: { onPress: () => void }) {
  const { color, component, radius } = useTheme();
  return (
    <Pressable
      testID="btn-campaign-banner-close"
      accessibilityRole="button"
      accessibilityLabel={TEXTS.close}
      hitSlop={8}
      onPress={onPress}
      style={[
        styles.close,
        { borderRadius: radius.full, backgroundColor: color.bgSurface, boxShadow: component.menuShadow },
      ]}
    >
      <MdiIcon name="close" size={20} color={color.textPrimary} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  layer: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  wait: { alignItems: 'center', justifyContent: 'center' },
  waitText: { textAlign: 'center' },
  close: {
    position: 'absolute',
    top: -CLOSE_OVERHANG,
    end: -CLOSE_OVERHANG,
    width: 36,
    height: 36,
    alignItems: 'center',
    justifyContent: 'center',
  },
});

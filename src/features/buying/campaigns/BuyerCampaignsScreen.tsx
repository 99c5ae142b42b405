/*
 * Shows a buyer the sales campaigns open to them, grouped by seller, and on a second tab their own
 * results. The menu right decides both whether the screen opens and whether the campaigns are
 * read. From a campaign, one button starts or resumes a purchase and passes the resulting order id
 * on to open the basket; the other stores the campaign above the tabs, which opens a sheet with
 * its items. The items and the report are both a `CampaignTable` and share one component for
 * loading, failure, emptiness and rows.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useRouteParams } from '@/core/routeParams';
import { useAccess } from '@/core/session/access';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { EmptyState } from '@/design/feedback/EmptyState';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { showToast } from '@/design/feedback/toast';
import { formatJalaliDate } from '@/design/format/dates';
import { formatMoney, MISSING } from '@/design/format/money';
import { SegmentedControl } from '@/design/inputs/SegmentedControl';
import { Card } from '@/design/layout/Card';
import { Screen } from '@/design/layout/Screen';
import { QueryView, type ShownQuery } from '@/design/lists/QueryView';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { MenuScreen } from '@/frame/navigation/MenuScreen';
import { MENU_PATHS } from '@/frame/navigation/menuPaths';
import { backToMore } from '@/frame/navigation/menuRoutes';
import { CampaignLogo } from '../../orders/campaigns/CampaignLogo';
import type { SalesCampaign } from '../../orders/campaigns/records';
import {
  CAMPAIGN_REUSED,
  campaignItemsSummaryText,
  ITEMS_RESTRICTED_NOTE,
} from '../../orders/campaigns/rules';
import type { CampaignTable } from './api';
import { MetaRows } from './MetaRows';
import { type CampaignTarget, messageOf, useShowCampaignBasket } from './openBasket';
import { useBuyWithCampaign, useCampaignItemsTable, useMyCampaignReport, useMyCampaigns } from './queries';

/**
 * `items` serves twice: as the button's label and as the start of the sheet's title, where the
 * campaign's own title follows it.
 */
const TEXTS = {
  title: 'طرح‌های من',
  none: 'در حال حاضر طرح فروش فعالی برای شما نیست.',
  failed: 'دریافت طرح‌ها انجام نشد.',
  buy: 'خرید با این طرح',
  buyFailed: 'شروع خرید با این طرح انجام نشد.',
  items: 'کالاهای طرح',
  itemsFailed: 'دریافت کالاهای طرح انجام نشد.',
  noItems: 'این طرح کالای مشخصی ندارد.',
  reportFailed: 'دریافت عملکرد طرح‌ها انجام نشد.',
  noReport: 'هنوز در طرحی سفارش، اعتبار یا بن نداشته‌اید.',
  close: 'بستن',
} as const;

const TABS = [
  { value: 'campaigns', label: 'طرح‌های فعال' },
  { value: 'report', label: 'عملکرد من' },
] as const;
/**
 * Derived from `TABS`, so a new entry there is accepted here at once. The screen's choice has just
 * two branches, though: a value other than 'campaigns' shows the report.
 */
type Tab = (typeof TABS)[number]['value'];

const SCREEN = 'screen-buyer-campaigns';
/**
 * One list for both the menu gate and the `can` check below, so the screen and its requests can't
 * ask for different rights.
 */
const MENUS = [MENU_PATHS.buyerCampaigns] as const;
/**
 * Caps the table inside the sheet; the report tab passes no such limit.
 */
const TALLEST_TABLE = 480;

/**
 * The route's `from` picks the way back: 'more' leads to the More menu, and with anything else
 * `onBack` is an explicit null. The inner component is separate so that its state and queries sit
 * inside the menu gate.
 */
export function BuyerCampaignsScreen() {
  const { from } = useRouteParams<{ from?: string }>();
  const { ready } = useAccess();
  return (
    <MenuScreen
      title={TEXTS.title}
      // It stands as it is until the rights are known.
      menuPaths={ready ? MENUS : undefined}
      keepsVisit
      onBack={from === 'more' ? backToMore : null}
      headerTestID="header-buyer-campaigns"
      screenTestID={SCREEN}
    >
      <BuyerCampaigns />
    </MenuScreen>
  );
}

/**
 * One tab is mounted at a time, so the report is first asked for when its tab is opened, and the
 * hooks of `Campaigns` don't run while the report is shown.
 */
function BuyerCampaigns() {
  const { campaign } = useRouteParams<{ campaign?: string }>();
  const isAllowed = useAccess().can({ anyMenuPath: MENUS });
  const [tab, setTab] = useState<Tab>('campaigns');
  // Holds the seller together with the campaign, since the items are asked for with both ids. Null
  // means no sheet. It is kept here rather than in `Campaigns` because the sheet is rendered
  // beside the screen, outside its layout.
  const [itemsOf, setItemsOf] = useState<CampaignTarget | null>(null);
  return (
    <>
      <Screen testID={SCREEN} scroll={false} insetTop={false}>
        <SegmentedControl
          testID="buyer-campaigns-tab"
          accessibilityLabel={TEXTS.title}
          options={TABS}
          value={tab}
          onChange={setTab}
        />
        {tab === 'campaigns' ? (
          <Campaigns enabled={isAllowed} highlighted={campaign} onItems={setItemsOf} />
        ) : (
          <MyReport />
        )}
      </Screen>
      <SheetHolder sheet={itemsOf}>
        {(target) => <CampaignItemsSheet target={target} onClose={() => setItemsOf(null)} />}
      </SheetHolder>
    </>
  );
}

type CampaignsProps = {
  /**
   * False until the buyer is known to have the menu right; passed on to the campaign query and to
   * the hook that opens baskets.
   */
  enabled: boolean;
  /** A `salesCampaignId`. */
  highlighted: string | undefined;
  onItems: (target: CampaignTarget) => void;
};

function Campaigns({ enabled, highlighted, onItems }: CampaignsProps) {
  const { space } = useTheme();
  const sellers = useMyCampaigns(enabled);
  const purchase = useBuyWithCampaign();
  const showBasket = useShowCampaignBasket(enabled);

  // The purchase answers with just an order header id, so the target goes along to `showBasket` to
  // tell which seller and campaign the basket belongs to. The title is sent too, as it becomes the
  // basket's title.
  const buy = (target: CampaignTarget) =>
    purchase.mutate(
      {
        sellerOwnerId: target.sellerOwnerId,
        salesCampaignId: target.campaign.salesCampaignId,
        campaignTitle: target.campaign.title,
        // Called when an open basket of this campaign is used instead of a new one. Without the
        // toast, the buyer would find rows in the basket with no explanation.
        onReuse: () => showToast(CAMPAIGN_REUSED, 'info'),
      },
      { onSuccess: (orderHeaderId) => showBasket(target, orderHeaderId) },
    );

  // A failed purchase is told above the scroll area, so it stays visible however far down the
  // pressed campaign is. Sellers without a name, even an empty one, get the `MISSING` mark,
  // because `||` also catches the empty string.
  return (
    <>
      {purchase.isError && <InlineMessage tone="danger" text={messageOf(purchase.error, TEXTS.buyFailed)} />}
      <ScrollView
        showsVerticalScrollIndicator={false}
        contentContainerStyle={{ gap: space[3], paddingBottom: space[4] }}
      >
        <QueryView query={sellers} failed={TEXTS.failed} skeletons={[200]} hidesOldData>
          {(loaded) =>
            loaded.length ? (
              loaded.map(({ sellerOwnerId, sellerName, campaigns }) => (
                <Card key={sellerOwnerId} testID={`buyer-campaigns-seller-${sellerOwnerId}`}>
                  <AppText variant="heading4" accessibilityRole="header">
                    {sellerName || MISSING}
                  </AppText>
                  {campaigns.map((campaign) => {
                    const { salesCampaignId: id } = campaign;
                    const target = { sellerOwnerId, campaign };
                    // During a purchase each buy button is disabled, but just the pressed one
                    // shows progress: after pressing «یلدا», «نوروز» is disabled without a
                    // spinner. This keeps a second purchase from starting before the first has
                    // ended. `variables` is read after `isPending`, as there are none before the
                    // first press.
                    return (
                      <CampaignBlock
                        key={id}
                        campaign={campaign}
                        isHighlighted={id === highlighted}
                        isStarting={purchase.isPending && purchase.variables.salesCampaignId === id}
                        isDisabled={purchase.isPending}
                        onBuy={() => buy(target)}
                        onItems={() => onItems(target)}
                      />
                    );
                  })}
                </Card>
              ))
            ) : (
              <EmptyState title={TEXTS.none} />
            )
          }
        </QueryView>
      </ScrollView>
    </>
  );
}

type CampaignBlockProps = {
  campaign: SalesCampaign;
  isHighlighted: boolean;
  isStarting: boolean;
  isDisabled: boolean;
  onBuy: () => void;
  onItems: () => void;
};

/**
 * Keeps no state of its own: progress, highlighting and both actions come from `Campaigns`, which
 * alone knows about the other blocks.
 */
function CampaignBlock(props: CampaignBlockProps) {
  const { campaign, isHighlighted, isStarting, isDisabled, onBuy, onItems } = props;
  const { color, radius, space } = useTheme();
  const { salesCampaignId: id, title, logoPath, benefitSummary, paymentSummary } = campaign;
  // The optional parts have different tests. Credit is compared with null, so a credit of 0 is
  // still written as «۰ ریال», whereas an empty benefit or payment text is left out. Without item
  // conditions there is nothing to list, and the items button is absent.
  const { fromDate, toDate, remainingExtraCredit, itemsRestricted, itemConditions } = campaign;
  const days = `از ${formatJalaliDate(fromDate)} تا ${formatJalaliDate(toDate)}`;
  return (
    <View
      testID={`buyer-campaign-${id}`}
      style={{
        gap: space[2],
        padding: space[3],
        borderWidth: isHighlighted ? 2 : 1,
        borderRadius: radius.lg,
        borderColor: isHighlighted ? color.accentDefault : color.borderSubtle,
      }}
    >
      <View style={[styles.row, { gap: space[3] }]}>
        <CampaignLogo path={logoPath} size={40} />
        <AppText variant="label" style={styles.fill}>
          {title}
        </AppText>
      </View>
      {!!benefitSummary && (
        <AppText
          variant="label"
          style={{ color: color.statusSuccessText }}
        >{`مزیت: ${benefitSummary}`}</AppText>
      )}
      {!!paymentSummary && <AppText variant="caption">{`شرط پرداخت: ${paymentSummary}`}</AppText>}
      <AppText variant="caption" tone="muted">
        {`${days} · کالاها: ${campaignItemsSummaryText(campaign)}`}
      </AppText>
      {remainingExtraCredit != null && (
        <AppText variant="caption" tone="muted">
          {`مانده اعتبار طرح: ${formatMoney(remainingExtraCredit)} ریال`}
        </AppText>
      )}
      {itemsRestricted && (
        <AppText variant="caption" style={{ color: color.statusWarningText }}>
          {ITEMS_RESTRICTED_NOTE}
        </AppText>
      )}
      <View style={[styles.row, styles.buttons, { gap: space[2] }]}>
        <AppButton
          testID={`btn-buyer-campaign-buy-${id}`}
          title={TEXTS.buy}
          loading={isStarting}
          disabled={isDisabled}
          onPress={onBuy}
        />
        {itemConditions.length > 0 && (
          <AppButton
            testID={`btn-buyer-campaign-items-${id}`}
            variant="secondary"
            title={TEXTS.items}
            onPress={onItems}
          />
        )}
      </View>
    </View>
  );
}

/**
 * Mounted when a campaign is chosen, so its items are read on opening and not for the whole list.
 * The query hook is called inside a prop but still runs on every render; moving it behind a
 * condition would break the rules of hooks.
 */
function CampaignItemsSheet({ target, onClose }: { target: CampaignTarget; onClose: () => void }) {
  const { sellerOwnerId, campaign } = target;
  return (
    <BottomSheet
      visible
      testID="sheet-campaign-items"
      title={`${TEXTS.items} ${campaign.title}`}
      onClose={onClose}
      footer={
        <AppButton
          testID="btn-campaign-items-close"
          variant="secondary"
          title={TEXTS.close}
          onPress={onClose}
        />
      }
    >
      <TableState
        query={useCampaignItemsTable(sellerOwnerId, campaign.salesCampaignId)}
        failed={TEXTS.itemsFailed}
        empty={TEXTS.noItems}
        maxHeight={TALLEST_TABLE}
        testID="campaign-items"
      />
    </BottomSheet>
  );
}

function MyReport() {
  return (
    <TableState
      query={useMyCampaignReport()}
      failed={TEXTS.reportFailed}
      empty={TEXTS.noReport}
      testID="buyer-campaign-report"
    />
  );
}

/**
 * `failed` and `empty` are separate texts because an answer without rows is a success, not an
 * error.
 */
type TableStateProps = {
  query: ShownQuery<CampaignTable>;
  failed: string;
  empty: string;
  maxHeight?: number;
  testID: string;
};

/**
 * What remains in `rest`, the test id and the optional height, goes to `MetaRows` alone. With an
 * empty table, that test id is therefore not on the screen.
 */
function TableState({ query, failed, empty, ...rest }: TableStateProps) {
  return (
    <QueryView query={query} failed={failed} skeletons={[200]} hidesOldData>
      {(table) => (table.rows.length ? <MetaRows table={table} {...rest} /> : <EmptyState title={empty} />)}
    </QueryView>
  );
}

/**
 * `fill` gives the title the width left beside the logo, so a long one breaks into lines instead
 * of running off the card. `flexWrap` lets the second button drop below the first on a narrow
 * screen.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  row: { flexDirection: 'row', alignItems: 'center' },
  buttons: { flexWrap: 'wrap' },
});

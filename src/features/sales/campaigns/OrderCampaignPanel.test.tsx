/*
 * Renders the panel twice, first for a campaign that doesn't apply today and then, through a
 * rerender, for an active one with an estimated progress.
 */
import { screen } from '@testing-library/react-native';
import { showWidget } from '@/testing/render';
import { OrderCampaignPanel } from './OrderCampaignPanel';

test('shows what a campaign gives, and warns where it does not apply today', async () => {
  const state = {
    salesCampaignId: 'c',
    campaignTitle: 'پاییزه',
    voucherCode: 'K-9',
    campaignCreditOnly: true,
  };
  // campaignActiveToday is absent here, which has to warn just like false. The empty progress must
  // not produce a progress section.
  await showWidget(<OrderCampaignPanel state={{ ...state, voucherDiscount: 5000, progress: {} }} />);
  expect(screen.getByText('بن خرید: \u2066K-9\u2069')).toBeTruthy();
  expect(screen.getByText('تخفیف بن: ۵٬۰۰۰ ریال')).toBeTruthy();
  expect(screen.getByText('طرح امروز فعال نیست؛ آن را بردارید یا عوض کنید.')).toBeTruthy();
  expect(screen.getByText(/نسیه اول از اعتبار طرح \(۰ ریال\)/)).toBeTruthy();
  expect(screen.queryByLabelText('پیشرفت حداقل خرید طرح')).toBeNull();

  // With an amount text the voucher line gains a suffix in brackets, and the warning has to
  // disappear.
  const voucher = { voucherAmountStr: '2,000', campaignActiveToday: true, progress: { isEstimate: true } };
  await screen.rerender(<OrderCampaignPanel state={{ ...state, ...voucher }} />);
  expect(screen.getByText('بن خرید: \u2066K-9\u2069 (۲,۰۰۰ ریال)')).toBeTruthy();
  expect(screen.queryByText(/^طرح امروز/)).toBeNull();
  expect(screen.getByTestId('sale-campaign-estimate')).toBeTruthy();
});

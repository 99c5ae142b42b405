/*
 * Renders the accountant's dashboard from sample data and checks the spoken labels of its rows,
 * its totals and the notices of its empty widgets. Zero, unknown and missing values are told apart
 * on purpose.
 */
import { screen, within } from '@testing-library/react-native';
import { accountantReply } from '@/fixtures/home';
import { showWidget } from '@/testing/render';
import { AccountantDashboard } from './AccountantDashboard';

// Jest moves this above the imports, so the dashboard already gets the mocked chart engine when it
// loads.
jest.mock('@/design/charts/engineModules');

const data = accountantReply({ fromDate: '2026-10-01', toDate: '2026-10-03' });
const EMPTY = 'در این بازه داده‌ای نیست';
/**
 * Looks inside one widget only, as several can show the same notice at once.
 */
const isEmpty = (testID: string) => within(screen.getByTestId(testID)).queryByText(EMPTY) !== null;

test('what needs attention is said of debtors and cheques', async () => {
  await showWidget(<AccountantDashboard data={data} />);
  // The pattern fixes the start and end of the label and leaves the middle open.
  expect(
    screen.getByLabelText(/^فروشگاه سپهر، معوق ۱۲۰ میلیون · ۶ قلم · بیشترین تأخیر ۷۴ روز .*ریسک بالا$/),
  ).toBeTruthy();
  expect(screen.getByLabelText(/^فروشگاه باران، سریال ۷۳۰۱۶۴ · سررسید ۱۴۰۵\/۰۷\/۲۵، .*برگشتی$/)).toBeTruthy();
  expect(screen.getByText('نقد ۴۲۰ میلیون — بانک ۳٫۵ میلیارد')).toBeTruthy();
});

test('only a period known to be without payments has no trend', async () => {
  // Both counts are 0, so the period is known to be empty. With 0 and null below, one side is
  // unknown, and the trend must not claim that there is nothing.
  const { rerender } = await showWidget(
    <AccountantDashboard data={{ ...data, receiptCount: 0, paymentCount: 0 }} />,
  );
  expect(isEmpty('widget-cash-trend')).toBe(true);
  await rerender(<AccountantDashboard data={{ ...data, receiptCount: 0, paymentCount: null }} />);
  expect(isEmpty('widget-cash-trend')).toBe(false);
});

test('a reply without anything still makes a dashboard', async () => {
  // Each of these widgets has to fall back to its own notice when its fields are missing.
  await showWidget(<AccountantDashboard data={{}} />);
  expect(['widget-documents', 'widget-receipt-mix', 'widget-debtors', 'widget-cheques'].every(isEmpty)).toBe(
    true,
  );
});

/*
 * Renders the line, round and donut charts with the engine modules mocked, and checks what a user
 * sees or hears: readout, axis note, legend and spoken labels. Layout events are fired by hand,
 * since the test renderer measures nothing itself, and the drawing appears only after one with a
 * usable width.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { showWidget } from '@/testing/render';
import { DonutChart } from './DonutChart';
import { LineChart } from './LineChart';
import { SolvaneChart } from './SolvaneChart';
import { prepareSlices } from './slices';
import type { ChartDataset } from './types';

// babel-jest lifts this call above the imports, so the charts are loaded against the mock.
jest.mock('./engineModules');

const format = (value: number) => `#${value}`;
const layout = (width: number) => ({ nativeEvent: { layout: { width, height: 200, x: 0, y: 0 } } });
const LABELS = ['فروردین', 'اردیبهشت', 'خرداد'];
/**
 * The zero and the null are there to be told apart: the zero must be read out as a value, the null
 * as missing.
 */
const SERIES = [
  { id: 'in', name: 'دریافت', values: [2_500_000, 0, 3] },
  { id: 'out', name: 'پرداخت', values: [1, null, 4], tone: 'danger' as const },
];

const lines = (labels = LABELS) => (
  <LineChart testID="cash" labels={labels} series={SERIES} formatValue={format} />
);

test('the readout follows the finger over a chart drawn in native vectors', async () => {
  const view = await showWidget(lines());
  const drawing = screen.getByTestId('cash-drawing');
  expect(screen.getByText('خرداد')).toBeTruthy();
  // The largest value, 2_500_000, puts the axis in millions.
  expect(screen.getByText('ارقامِ محور به میلیون')).toBeTruthy();
  // The second month names only #0, because the null of the other series is left out of the spoken
  // text.
  expect(drawing.props['aria-label'] ?? drawing.props.accessibilityLabel).toBe(
    'فروردین #2500000 #1؛ اردیبهشت #0؛ خرداد #3 #4',
  );
  // A width below one pixel must draw nothing.
  await fireEvent(drawing, 'layout', layout(0.4));
  expect(drawing.children).toHaveLength(0);

  await fireEvent(drawing, 'layout', layout(360.2));
  await waitFor(() => expect(JSON.stringify(view.toJSON())).toContain('RNSVGPath'));
  expect(JSON.stringify(view.toJSON())).toContain('SolvaneSansFD-Regular');

  // 180 is about half of 360.2, so the touch lands on the middle one of three categories.
  const touch = { nativeEvent: { locationX: 180, locationY: 100 } };
  await fireEvent(drawing, 'responderMove', touch);
  expect(screen.getByText('اردیبهشت')).toBeTruthy();
  expect(screen.getByText('#0')).toBeTruthy();
  // The null of the second series shows as a dash in the readout.
  expect(screen.getByText('—')).toBeTruthy();

  // The touched category is gone: the readout falls back to the last one.
  await view.rerender(lines(['فروردین']));
  expect(screen.getByText('فروردین')).toBeTruthy();
  // Lets pending promises settle inside `act` before the chart is unmounted.
  await act(async () => {});
  await view.unmount();
});

test('a round chart has a legend in place of the readout', async () => {
  const dataset: ChartDataset = {
    categories: ['x'],
    series: SERIES.map(({ id, name, values }) => ({ id, label: name, values })),
  };
  await showWidget(<SolvaneChart dataset={dataset} spec={{ kind: 'pie' }} formatValue={format} />);
  expect(screen.getByText('پرداخت')).toBeTruthy();
  expect(screen.queryByText('x')).toBeNull();
});

test('a donut gathers its small parts and says its shares', async () => {
  // Six of the eight values are positive. The four largest stay, and the two ones are summed into
  // a last slice of 2.
  const slices = [5, 0, -3, 7, 1, 1, 2, 4].map((value, key) => ({ key: `${key}`, label: `L${key}`, value }));
  expect(prepareSlices(slices).map(({ key, value }) => [key, value])).toEqual([
    ['3', 7],
    ['0', 5],
    ['7', 4],
    ['6', 2],
    ['__other', 2],
  ]);
  // Of 5, 0, -3 and 7 only two are positive, too few to need gathering.
  expect(prepareSlices(slices.slice(0, 4))).toHaveLength(2);
  await showWidget(<DonutChart slices={slices} formatValue={format} centerLabel="۲۰" centerCaption="" />);
  // The positive values add up to 20, so the gathered 2 is 10 percent and the largest slice, 7, is
  // 35.
  expect(screen.getByLabelText('سایر، #2، 10 درصد')).toBeTruthy();
  expect(screen.getByText('۳۵٪')).toBeTruthy();
});

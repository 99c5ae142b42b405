/*
 * Checks the tree's rows first as plain data and then through presses on the drawn widget. Both
 * parts share one small tree, three levels deep at its deepest, so the expected rows can be read
 * off it.
 */
import { fireEvent, screen } from '@testing-library/react-native';
import { showWidget } from '@/testing/render';
import { TreeSelect } from './TreeSelect';
import { branchesAbove, normalizedTitles, type TreeNode, treeRows } from './treeRows';

const TREE: TreeNode[] = [
  {
    id: 'oil',
    title: 'روغن',
    children: [
      { id: 'motor', title: 'روغن موتور', children: [{ id: '10w', title: 'موتور 10W' }] },
      { id: 'gear', title: 'دنده' },
    ],
  },
  { id: 'pad', title: 'لنت', children: [] },
];

const rowsOf = (query: string, open: string[] = [], nodes = TREE) =>
  treeRows(nodes, normalizedTitles(nodes), query, new Set(open));
/**
 * Packs a row into one string of depth, id and `+` if open: '1motor+' is an open branch one level
 * down.
 */
const shown = (query: string, open?: string[]) =>
  rowsOf(query, open).rows.map(({ node, depth, opened }) => `${depth}${node.id}${opened ? '+' : ''}`);

it('opens at first the branches above the chosen nodes, and no others', () => {
  expect(branchesAbove(TREE, ['10w', 'gear'])).toEqual(new Set(['motor', 'oil']));
  // A chosen branch isn't opened itself, only what stands above it.
  expect(branchesAbove(TREE, ['motor'])).toEqual(new Set(['oil']));
});

// In the third case Persian digits find '10W', and '210w' is depth 2 followed by the id '10w'. The
// last case finds nothing because the query is sought as one piece, not word by word.
it.each([
  ['', [], ['0oil', '0pad']],
  ['', ['oil'], ['0oil+', '1motor', '1gear', '0pad']],
  ['۱۰w', [], ['0oil+', '1motor+', '210w']],
  ['روغن', [], ['0oil+', '1motor+']],
  ['موتور روغن', [], []],
])('lists the rows for %j with %j open', (query, open, rows) => {
  expect(shown(query, open)).toEqual(rows);
});

it('cuts after 200 rows', () => {
  const flat = (length: number) => Array.from({ length }, (_, index) => ({ id: `${index}`, title: 'گره' }));
  // Exactly 200 nodes fit without a cut; the 201st is what sets it.
  expect(rowsOf('', [], flat(200))).toMatchObject({ cut: false, rows: { length: 200 } });
  expect(rowsOf('', [], flat(201))).toMatchObject({ cut: true, rows: { length: 200 } });
});

it('chooses branches and leaves alike, each for itself', async () => {
  const onChange = jest.fn();
  const tree = (mode: 'single' | 'multi') => (
    <TreeSelect nodes={TREE} mode={mode} selected={['gear']} onChange={onChange} emptyText="-" testID="t" />
  );
  await showWidget(tree('multi'));
  await fireEvent.press(screen.getByRole('checkbox', { name: 'روغن' }));
  await fireEvent.press(screen.getByTestId('t-option-gear'));
  await screen.rerender(tree('single'));
  await fireEvent.press(screen.getByRole('radio', { name: 'لنت' }));
  await fireEvent.press(screen.getByTestId('t-option-gear'));
  // The mock never changes `selected`, so each press starts again from ['gear']: adding 'oil'
  // gives both, and pressing 'gear' gives an empty list in either mode.
  expect(onChange.mock.calls).toEqual([[['gear', 'oil']], [[]], [['pad']], [[]]]);

  // 'oil' has been open since the first render, because the chosen 'gear' lies below it.
  await fireEvent.press(screen.getByLabelText('بستن روغن'));
  expect(screen.queryByTestId('t-option-gear')).toBeNull();
});

/*
 * Drives the catalog screen as a buyer would, against canned server answers, and checks both what
 * appears and which requests were sent. `serve` installs the answers and returns the growing
 * record of requests, so it has to run before the screen is shown. The tests cover choosing a
 * store, walking through categories and brands, searching, and the phone's back key.
 */
import '@shopify/flash-list/jestSetup';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { BackHandler } from 'react-native';
import { showInApp, signInBuyer } from '@/testing/render';
import { answerRequests } from '@/testing/server';
import { ElectronicCatalogScreen } from './ElectronicCatalogScreen';

// Jest hoists this above the imports, so modules that import the card get one that renders
// nothing.
jest.mock('../catalog/CatalogCard', () => ({ CatalogCard: () => null }));

/**
 * `serve` answers with only the first store unless a test passes both, as the screen behaves
 * differently with a single one.
 */
const STORES = [
  { ownerNetworkId: 'a', masterOwnerBusinessName: 'پخش البرز' },
  { ownerNetworkId: 'b', masterOwnerBusinessName: 'پخش زاگرس' },
];
/**
 * The title is spelled with the Arabic forms of yeh and kaf, while the test types the Persian
 * forms, so a plain text comparison would not find it.
 */
const BRANDS = [
  { kind: 'brand', key: 'isaco', title: 'ايساكو', sourceIds: ['s'], itemCount: 3 },
  { kind: 'others', key: 'rest', title: 'سایر' },
];
const group = (id: string, description: string, masterGroupItemId: string | null = null) => ({
  groupItemId: id,
  description,
  masterGroupItemId,
  itemCount: 1,
});

type Server = { stores?: object[]; cards?: object[] };

/**
 * Builds a small tree: engine has the child oil, brake has none. Without cards the store has no
 * brands and the screen begins with categories. Searches return an empty list, so the tests
 * recognize them by their requests and the empty texts.
 */
function serve({ stores = STORES.slice(0, 1), cards = [] }: Server = {}) {
  return answerRequests({
    'POST check': () => ({ roleList: [] }),
    'GET menus': () => [{ path: '/buyer/basket' }],
    'GET ownerNetwork': () => stores,
    'GET items/catalog-brands': () => [{ ownerNetworkId: 'a', cards }],
    'GET items/catalog-groups': () => [
      { ...group('engine', 'موتور'), children: [group('oil', 'روغن', 'engine')] },
      group('brake', 'ترمز'),
    ],
    'GET items/search': () => ({ list: [], totalPages: 1, currentPage: 1 }),
    'GET order/orderHeaderSummery': () => [],
  });
}

/**
 * Waits for the element, so it can follow a step that is still loading; `type` below expects the
 * field to be there already.
 */
const press = async (testID: string) => fireEvent.press(await screen.findByTestId(testID));
const type = (text: string) => fireEvent.changeText(screen.getByTestId('input-ecatalog-search'), text);

beforeEach(() => signInBuyer());

test('opens the only store at once, and asks for one among several', async () => {
  serve({ stores: STORES });
  const first = await showInApp(<ElectronicCatalogScreen />);
  await screen.findByTestId('ecatalog-pick-seller');
  // The first screen must be gone before the answers change, or the queries that follow could find
  // elements of both.
  await first.unmount();
  serve();
  await showInApp(<ElectronicCatalogScreen />);
  await screen.findByTestId('ecatalog-category-engine');
  expect(screen.getByText('همه دسته‌ها')).toBeTruthy();
  // Lets updates that are still pending finish inside act, before the test ends.
  await act(async () => {});
});

test('walks down to the items of a category and back up', async () => {
  const sent = serve();
  // A function and not a value: it reads the record again on each call, so the counts grow from 0
  // to 3 in the course of the test.
  const searches = () => sent.map(({ url }) => url).filter((url) => url.startsWith('items/search'));
  await showInApp(<ElectronicCatalogScreen initialSellerId="a" />);
  await press('ecatalog-category-engine');
  await screen.findByTestId('ecatalog-category-oil');
  // Engine has a sub-category, so opening it shows that level and must not search for items yet.
  expect(searches()).toEqual([]);

  await press('btn-ecatalog-all-items');
  await screen.findByText('این دسته کالایی ندارد.');
  expect(searches()).toHaveLength(1);
  expect(searches()[0]).toContain('groupIds=engine');
  expect(screen.getByTestId('ecatalog-crumb-0')).toBeEnabled();

  // One step up from all items leads back to the sub-categories of engine, where oil can be
  // pressed. Oil has no children, so opening it searches at once.
  await press('ecatalog-up');
  await press('ecatalog-category-oil');
  await waitFor(() => expect(searches()).toHaveLength(2));
  expect(searches()[1]).toContain('groupIds=oil');

  await type('فی');
  await type('فیلتر');
  await screen.findByText('کالایی با این جستجو پیدا نشد.', {}, { timeout: 5000 });
  // One search for the text as it came to rest.
  expect(searches()).toHaveLength(3);
  // Going to the top must also empty the search field, or the old text would go on filtering the
  // categories.
  await press('ecatalog-all-categories');
  await screen.findByTestId('ecatalog-category-brake');
  expect(screen.getByTestId('input-ecatalog-search').props.value).toBe('');
  await act(async () => {});
});

test('begins with the brands of the store, found whichever way they are typed', async () => {
  const sent = serve({ cards: BRANDS });
  await showInApp(<ElectronicCatalogScreen />);
  await screen.findByTestId('ecatalog-brand-rest');
  await type('ایساکو');
  // Checked without waiting: the brands are filtered as the text is typed.
  expect(screen.queryByTestId('ecatalog-brand-rest')).toBeNull();
  await press('ecatalog-brand-isaco');
  await screen.findByTestId('ecatalog-category-brake');
  // Choosing a brand narrows the categories by the brand's sourceIds, here "s".
  expect(sent.some(({ url }) => url.includes('catalog-groups') && url.includes('sourceIds=s'))).toBe(true);
  await press('btn-back');
  await screen.findByTestId('ecatalog-brand-rest');
  await act(async () => {});
});

test('the back key of the phone goes up as the arrow does, and leaves the top to the navigator', async () => {
  // Stands in for the native key: the mock collects the listeners, and `remove` takes them out
  // again, so the set holds just those registered at the moment.
  const listeners = new Set<Parameters<typeof BackHandler.addEventListener>[1]>();
  jest.spyOn(BackHandler, 'addEventListener').mockImplementation((_, listener) => {
    listeners.add(listener);
    return { remove: () => void listeners.delete(listener) };
  });
  // Calls each registered listener and returns their answers. True means that the screen handled
  // the key.
  const pressKey = () => act(async () => [...listeners].map((listener) => listener({} as never)));
  serve();
  await showInApp(<ElectronicCatalogScreen />);
  await press('ecatalog-category-engine');
  await screen.findByTestId('ecatalog-category-oil');
  expect(await pressKey()).toEqual([true]);
  await screen.findByTestId('ecatalog-category-brake');
  // At the top no listener is left, hence an empty list and not [false]; the key then falls to the
  // navigator.
  expect(await pressKey()).toEqual([]);
});

/*
 * Checks that `useCatalogTree` reports a failed brand read as an error, and that its `refetch`
 * recovers from it.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';
import { createTestClient, queryFrame } from '@/testing/render';
import { answerRequests } from '@/testing/server';
import { useCatalogTree } from './queries';

// Gives the code under test a shop id without a real session.
jest.mock('@/core/session/SessionProvider', () => ({ useSession: () => ({ profile: { shopId: 'shop' } }) }));

const client = createTestClient();
// The client is shared by the file, so cached answers must not reach a later test.
afterEach(() => client.clear());

const show = <Result,>(hook: () => Result) => renderHook(hook, { wrapper: queryFrame(client) });

test('a failed read of the brand is an error that can be tried again, not an empty catalog', async () => {
  let isDown = true;
  answerRequests({
    'GET items/catalog-groups': ({ url }) => {
      // Both reads use this route, and the one for the brand is told by its query string. The
      // store's own groups therefore arrive while the brand's fail.
      if (isDown && url.includes('marketSourceIds')) throw new Error('lost');
      return [{ groupItemId: 'g', description: 'g' }];
    },
  });
  const brand = { sellerItemsOnly: false, sourceIds: [], galleryOthersOnly: false, marketSourceIds: ['m'] };
  const { result } = await show(() => useCatalogTree('store', 'goods', brand));
  await waitFor(() => expect(result.current).toMatchObject({ isError: true, categories: [] }));
  isDown = false;
  // The flag is lowered first, so that the repeated brand read gets an answer.
  await act(async () => result.current.refetch());
  await waitFor(() =>
    expect(result.current).toMatchObject({ isError: false, categories: [{ id: 'g', disabled: false }] }),
  );
});

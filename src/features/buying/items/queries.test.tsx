/*
 * Runs `useItemInfo` against faked replies for an item that has both a base record and a seller's
 * record, and checks how the two are merged.
 */
import { renderHook, waitFor } from '@testing-library/react-native';
import { createTestClient, queryFrame } from '@/testing/render';
import { answerRequests } from '@/testing/server';
import { useItemInfo } from './queries';

jest.mock('@/core/session/SessionProvider', () => ({ useSession: () => ({ profile: { shopId: 'shop' } }) }));

/**
 * Shared by the tests here, so it is emptied after each one; cached replies would otherwise keep
 * later requests from being sent.
 */
const client = createTestClient();
afterEach(() => client.clear());

const show = <Result,>(hook: () => Result) => renderHook(hook, { wrapper: queryFrame(client) });

test('puts the information of an item together from both of its records', async () => {
  const sent = answerRequests({
    'GET referenceImage': () => [],
    'GET legacyItemImages': () => ['/legacy'],
    'POST baseItemFeature/list': ({ body }) =>
      'baseItemId' in (body as object)
        ? [
            { featureName: 'رنگ', value: 'سبز' },
            { featureName: 'وزن', value: '1' },
            { featureName: 'x', value: '' },
          ]
        : [{ featureName: 'رنگ', value: 'آبی' }],
    'GET referenceLangDesc': ({ params }) =>
      (params as { tableName: string }).tableName === 'BaseItems'
        ? [{ fieldName: 'ShortDesc', desc: 'base' }]
        : [
            { fieldName: 'ShortDesc', desc: null },
            { fieldName: 'Article', desc: 'own' },
          ],
  });
  const item = { baseItemId: 'b', marketSourceBaseItemId: 'm', marketAbbreviation: 'M', oemPartNumber: '1' };
  const { result } = await show(() => useItemInfo(item));
  // The legacy pictures are asked for once both picture lists have come back empty, hence the
  // wait.
  await waitFor(() => expect(result.current.images).toEqual(['/legacy']));
  await waitFor(() => expect(result.current.descriptionsLoading).toBe(false));
  // The seller's colour replaces the base one but keeps its first place, and the feature with an
  // empty value is gone.
  expect(result.current.features).toEqual([
    { name: 'رنگ', value: 'آبی' },
    { name: 'وزن', value: '1' },
  ]);
  // The seller's short text is null, so the base one shows through.
  expect(result.current.descriptions).toEqual({ short: 'base', long: null, article: 'own' });
  // Two requests each for pictures, features and descriptions, plus one for the legacy pictures.
  expect(sent).toHaveLength(7);
});

/*
 * Checks the fixture registry in both of its states. Switched off, it keeps nothing that is
 * registered; switched on, its adapter answers an axios client without touching the network.
 */
import axios from 'axios';
import {
  createDevFixtureRegistry,
  DEV_PREVIEW_TOKEN,
  DevFixtureRefusal,
  isDevPreviewToken,
} from './devFixtures';

it('stays empty while the preview mode is off', () => {
  const registry = createDevFixtureRegistry(false);
  registry.register('sal', 'get', 'order', () => 1);
  expect(registry.fixtureOf('sal', 'get', 'order')).toBeUndefined();
  expect(isDevPreviewToken(DEV_PREVIEW_TOKEN)).toBe(false);
});

it('answers a client from the registered replies', async () => {
  const registry = createDevFixtureRegistry(true);
  registry.register('sal', 'POST', 'order/*', (body, path) => ({ body, path }));
  registry.register('sal', 'GET', 'refused', () => {
    throw new DevFixtureRefusal('نمی‌شود');
  });
  const client = axios.create({ adapter: registry.adapter('sal') });
  // Axios turns the body into JSON text before the adapter runs, and the adapter parses it back,
  // so the fixture sees `{ a: 1 }` again. The leading slash is gone by then.
  const reply = await client.post('/order/12', { a: 1 });
  expect(reply.data).toEqual({ success: true, data: { body: { a: 1 }, path: 'order/12' }, message: null });
  expect((await client.get('refused')).data).toMatchObject({
    success: false,
    message: { description: 'نمی‌شود' },
  });
  await expect(client.get('order/12/lines')).rejects.toMatchObject({ response: { status: 503 } });
});

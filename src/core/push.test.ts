import { parsePushPayload, pushDeviceId, routeOfPush } from './push';

it.each([
  ['/orders/12', '/orders/12'],
  ['//orders', '/notifications'],
  ['TEJORIX://orders/12', '/orders/12'],
  ['tejorix:///orders/12', '/orders/12'],
  ['tejorix://', '/notifications'],
  ['https://elsewhere.example/orders', '/notifications'],
  [null, '/notifications'],
])('an opened notification with the link %s leads to %s', (link, route) => {
  expect(routeOfPush({ userMessageId: null, link }, 'tejorix')).toBe(route);
});

it('reads payloads of any shape', () => {
  expect(parsePushPayload({ userMessageId: ' 7 ', link: ' ' })).toEqual({ userMessageId: '7', link: null });
  expect(parsePushPayload('text')).toEqual({ userMessageId: null, link: null });
});

it('makes one device id, also for calls that overlap', async () => {
  const [first, second] = await Promise.all([pushDeviceId(), pushDeviceId()]);
  expect(first).toBe(second);
  expect(first).toMatch(/^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/);
});

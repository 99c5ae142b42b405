/*
 * Runs `openOnce` in a real stack and reads the resulting history by going back through it step by
 * step.
 */
import { act } from '@testing-library/react-native';
import { router, Stack } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import { openOnce } from './openOnce';

// The real router is needed here, since a mocked `push` would leave no history to check.
jest.unmock('expo-router');

const Nothing = () => null;

test('a double tap opens a screen once, and addresses that differ open from one another', async () => {
  const app = await renderRouter(
    { _layout: () => <Stack UNSTABLE_router={openOnce} />, index: Nothing, 'orders/[id]': Nothing },
    { initialUrl: '/' },
  );
  const open = (...hrefs: string[]) =>
    act(async () => {
      // Pushing within one `act` imitates a double tap.
      for (const href of hrefs) router.push(href);
    });
  const back = () => act(async () => router.back());

  await open('/orders/1', '/orders/1');
  await open('/orders/1');
  // Same path but other parameters, so both are opened.
  await open('/orders/2?kind=sale', '/orders/2');
  expect(app.getPathnameWithParams()).toBe('/orders/2');
  await back();
  expect(app.getPathnameWithParams()).toBe('/orders/2?kind=sale');
  await back();
  expect(app.getPathnameWithParams()).toBe('/orders/1');
  await back();
  expect(app.getPathnameWithParams()).toBe('/');
});

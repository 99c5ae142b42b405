/*
 * Checks which address a picture path leads to, whether the access token goes along, and that the
 * hook follows the session. The hook reads the session store, so every test signs in before it
 * renders.
 */
import { act, renderHook } from '@testing-library/react-native';
import { appConfig } from '../config';
import { SIGNED_OUT, sessionStore } from '../session/session';
import { useServerImage } from './serverImages';

const IMAGES = appConfig.services.image;
/**
 * Taken from the configuration, so the rows below hold for whichever image address is set there.
 */
const own = new URL(IMAGES).origin;

const signIn = (accessToken: string) =>
  sessionStore.set({
    ...SIGNED_OUT,
    status: 'signedIn',
    tokens: { accessToken, refreshToken: null, expiresAt: Number.MAX_SAFE_INTEGER },
  });

test.each([
  ['items/1.png', `${IMAGES}items/1.png`, true],
  ['/items/1.png', `${IMAGES}items/1.png`, true],
  [`${own}/1.png`, `${own}/1.png`, true],
  // These don't count as whole addresses, so they only name something below the service's own pictures.
  ['//evil.example/1.png', `${IMAGES}evil.example/1.png`, true],
  ['HTTPS://evil.example/1.png', `${IMAGES}HTTPS://evil.example/1.png`, true],
  ['\\\\evil.example/1.png', `${IMAGES}\\\\evil.example/1.png`, true],
  ['https://evil.example/1.png', 'https://evil.example/1.png', false],
  [`${own}\\@evil.example/1.png`, `${own}\\@evil.example/1.png`, false],
])('the picture %j is asked for at %j, with the token: %s', async (path, uri, hasToken) => {
  signIn('a');
  const { result } = await renderHook(() => useServerImage(path));
  expect(result.current).toEqual({ uri, ...(hasToken && { headers: { Authorization: 'Bearer a' } }) });
});

test('a picture goes with the session', async () => {
  signIn('a');
  const { result } = await renderHook(() => useServerImage('1.png'));
  // `act` lets the hook render again with the changed session before its result is read.
  await act(async () => signIn('b'));
  expect(result.current?.headers).toEqual({ Authorization: 'Bearer b' });
  // Without a token there is no source at all, rather than one without headers.
  await act(async () => sessionStore.set(SIGNED_OUT));
  expect(result.current).toBeUndefined();
});

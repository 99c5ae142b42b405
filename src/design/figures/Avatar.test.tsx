/*
 * Checks when `Avatar` swaps the picture for the initials: a failed request stays failed across a
 * rerender, and a new token brings the picture back.
 */
import { act, screen } from '@testing-library/react-native';
import { networkReturn } from '@/core/networkReturn';
import { Image } from '@/platform/images';
import { showWidget } from '@/testing/render';
import { Avatar } from './Avatar';

// Draws nothing, but records its props, so the test can call `onError` by hand.
jest.mock('@/platform/images', () => ({ Image: jest.fn(() => null) }));

/**
 * Builds a new object on each call, so equal requests must be recognised by content, not identity.
 */
const sourceOf = (token: string) => ({ uri: 'https://x/p', headers: { Authorization: token } });

test('a picture that failed is tried again with the next token or network only', async () => {
  const { rerender } = await showWidget(<Avatar initials="ع" source={sourceOf('old')} />);
  expect(screen.queryByText('ع')).toBeNull();
  const fail = jest.mocked(Image as unknown as jest.Mock).mock.lastCall?.[0].onError;
  await act(async () => fail());
  await rerender(<Avatar initials="ع" source={sourceOf('old')} />);
  expect(screen.getByText('ع')).toBeTruthy();
  await rerender(<Avatar initials="ع" source={sourceOf('new')} />);
  expect(screen.queryByText('ع')).toBeNull();
  await act(async () => fail());
  await act(async () => networkReturn.set());
  expect(screen.queryByText('ع')).toBeNull();
});

/*
 * Checks when a picture that failed to load is given up and when it is asked for again. Each test
 * renders a widget, sends an error event to the stubbed image and then changes the source through
 * `rerender`. What the widget remembers between these steps is what is tested, so their order
 * matters.
 */
import { fireEvent, screen } from '@testing-library/react-native';
import { showWidget } from '@/testing/render';
import { Avatar } from '../figures/Avatar';
import { ServerThumbnail } from './ServerThumbnail';

// Makes a new object at each call, so two requests for one path are alike only in content.
jest.mock('@/core/http/serverImages', () => ({
  useServerImage: (path?: string) => (path ? { uri: `https://images.test/${path}` } : undefined),
}));
// Jest lifts this call above the imports, so the factory has to fetch `View` itself.
jest.mock('@/platform/images', () => {
  const { View } = jest.requireActual('react-native');
  return { Image: (props: object) => <View testID="picture" {...props} /> };
});

const thumbnail = (path?: string) => <ServerThumbnail path={path} />;
const avatar = (uri?: string) => <Avatar initials="ر ا" source={uri ? { uri } : undefined} />;
/**
 * Includes hidden elements, since a picture may be hidden from screen readers.
 */
const fail = () => fireEvent(screen.getByTestId('picture', { includeHiddenElements: true }), 'error');

test('a thumbnail gives up a failed path until another one has failed', async () => {
  const { rerender } = await showWidget(thumbnail());
  expect(screen.getByLabelText('بدون تصویر')).toBeTruthy();
  await rerender(thumbnail('a.png'));
  await fail();
  expect(screen.getByLabelText('بدون تصویر')).toBeTruthy();
  await rerender(thumbnail('b.png'));
  expect(screen.getByLabelText('تصویر کالا')).toBeTruthy();
  await rerender(thumbnail('a.png'));
  expect(screen.getByLabelText('بدون تصویر')).toBeTruthy();
  await rerender(thumbnail('b.png'));
  // Only one failure is remembered: that of b.png takes the place of a.png, which is therefore
  // tried again.
  await fail();
  await rerender(thumbnail('a.png'));
  expect(screen.getByLabelText('تصویر کالا')).toBeTruthy();
});

test('an avatar shows initials after a failure, and tries a new picture', async () => {
  const { rerender } = await showWidget(avatar('https://images.test/old.png'));
  expect(screen.queryByText('ر ا')).toBeNull();
  await fail();
  expect(screen.getByText('ر ا')).toBeTruthy();
  await rerender(avatar('https://images.test/new.png'));
  expect(screen.queryByText('ر ا')).toBeNull();
});

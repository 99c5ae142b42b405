import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { createTestClient, queryFrame } from '@/testing/render';
import { QtyEditor } from './QtyEditor';

test('the quantity that is shown is written too, where another one may still arrive', async () => {
  const commit = jest.fn(async (qty: number) => qty);
  await render(
    <QtyEditor testID="qty" label="" value={1} onCommit={commit} line={{ recordId: 'r', lineId: 'l' }} />,
    { wrapper: queryFrame(createTestClient()) },
  );
  const type = async (text: string) => {
    await fireEvent.changeText(screen.getByTestId('qty'), text);
    await fireEvent(screen.getByTestId('qty'), 'blur');
  };
  await type('1');
  expect(commit).not.toHaveBeenCalled();
  commit.mockRejectedValueOnce(new Error('late'));
  await type('60');
  await waitFor(() => expect(screen.getByTestId('qty').props.value).toBe('۱'));
  await type('01');
  await waitFor(() => expect(commit).toHaveBeenLastCalledWith(1, 1));
  await waitFor(() => expect(screen.getByTestId('qty').props.value).toBe('۱'));
});

import type { QueryClient } from '@tanstack/react-query';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import type { ReactElement } from 'react';
import { ApiError, kindFromStatus, type ServerMessage } from '@/core/http/envelope';
import { setFailureTeller } from '@/core/writes/failures';
import { writeQueueOf } from '@/core/writes/writeQueue';
import { comeToRest, createTestClient, queryFrame } from '@/testing/render';
import { answerRequests, writesOf } from '@/testing/server';
import { useBasketLines } from '../queries';
import { LineCard } from './LineCard';

jest.mock('@/core/session/SessionProvider', () => ({ useSession: () => ({ profile: { shopId: 'shop' } }) }));

let client: QueryClient;
beforeEach(() => {
  client = createTestClient();
});
afterEach(() => client.clear());

const show = (element: ReactElement) => render(element, { wrapper: queryFrame(client) });
const press = (testID: string) => fireEvent.press(screen.getByTestId(testID));
const refuse = () => {
  throw new Error('refused');
};

function Line() {
  const line = useBasketLines('o').data?.pages[0]?.lines[0];
  if (!line) return null;
  return (
    <LineCard
      line={line}
      orderHeaderId="o"
      ownerNetworkId="s"
      campaignItem={false}
      mandatory={false}
      onInfo={jest.fn()}
    />
  );
}

describe('quantity of a line', () => {
  const stored = { qty: 6 };
  let isAway = false;
  function lineServer(update?: () => unknown) {
    stored.qty = 6;
    isAway = false;
    const line = {
      orderDetailId: 'l',
      msbiId: 'm',
      partNumber: 'LN',
      batchSize: 6,
      itemDesc: 'لنت',
      price: 5,
    };
    return answerRequests({
      'GET order/orderHeaderListSummery/o': () => {
        if (isAway) throw new ApiError('network', 'قطع');
        return { list: [{ ...line, ...stored }], totalRecords: 1 };
      },
      'GET favoriteList': () => [],
      'POST check': () => null,
      'PUT order/orderDetail': async ({ body }) => {
        await update?.();
        stored.qty = (body as { orderQty: number }).orderQty;
      },
      'DELETE order/orderDetail': () => null,
    });
  }
  const shown = () => screen.getByTestId('line-qty-l-input').props.value;
  const type = (text: string) => fireEvent.changeText(screen.getByTestId('line-qty-l-input'), text);
  const settle = async () => {
    await act(() =>
      writeQueueOf('o')
        .flush()
        .catch(() => {}),
    );
    await comeToRest(client);
  };

  test('is written in whole packs, and shown as it is ordered', async () => {
    const sent = lineServer();
    await show(<Line />);
    await screen.findByTestId('basket-line-l');
    await type('5');
    await settle();
    expect([writesOf(sent), shown()]).toEqual([[], '۶']);
    await type('7');
    await settle();
    await waitFor(() => expect(shown()).toBe('۱۲'));
    // Back to the first quantity: what counts is the quantity that the earlier write left.
    await type('6');
    await settle();
    expect(writesOf(sent)).toEqual([
      { orderDetailId: 'l', orderQty: 12 },
      { orderDetailId: 'l', orderQty: 6 },
    ]);
  });

  test.each([
    ['raised to whole packs', () => {}],
    ['refused', refuse],
  ])('is the one typed last, though the one before was still on its way and is %s', async (_, answer) => {
    let tell = () => {};
    const sent = lineServer(async () => {
      if (writesOf(sent).length > 1) return;
      await new Promise<void>((resolve) => {
        tell = resolve;
      });
      answer();
    });
    await show(<Line />);
    await screen.findByTestId('basket-line-l');
    await type('7');
    await waitFor(() => expect(writesOf(sent)).toHaveLength(1));
    await type('18');
    tell();
    await settle();
    await waitFor(() => expect([stored.qty, shown()]).toEqual([18, '۱۸']));
    expect(screen.queryByText(/دوباره تلاش کنید/)).toBeNull();
    expect(writesOf(sent)).toEqual([
      { orderDetailId: 'l', orderQty: 12 },
      { orderDetailId: 'l', orderQty: 18 },
    ]);
  });

  test('is not lost when the line leaves the screen', async () => {
    const sent = lineServer();
    const { unmount } = await show(<Line />);
    await screen.findByTestId('basket-line-l');
    await type('18');
    await unmount();
    await waitFor(() => expect(writesOf(sent)).toEqual([{ orderDetailId: 'l', orderQty: 18 }]));
  });

  test('is named where the network has kept it back, though its screen was left', async () => {
    lineServer();
    const { unmount } = await show(<Line />);
    await screen.findByTestId('basket-line-l');
    isAway = true;
    await type('18');
    await unmount();
    await expect(writeQueueOf('o').flush()).rejects.toThrow(/تعداد ۱۸ برای «LN» ثبت نشد/);
  });

  test('is told to be open while a try that was given up may still arrive, and by what it became', async () => {
    let arrive = () => {};
    let isSlow = true;
    const sent = lineServer(() => {
      if (!isSlow) return;
      isSlow = false;
      arrive = () => {
        stored.qty = 18;
      };
      throw new ApiError('timeout', 'دیر');
    });
    await show(<Line />);
    await screen.findByTestId('basket-line-l');
    await type('18');
    await settle();
    await screen.findByText(/هنوز معلوم نیست که تعداد ۱۸ برای «LN» ثبت شد یا نه/);
    expect(shown()).toBe('۶');
    await act(async () => arrive());
    await waitFor(() => expect(shown()).toBe('۱۸'), { timeout: 8_000 });
    await waitFor(() => expect(screen.queryByText(/هنوز معلوم نیست/)).toBeNull());
    expect(writesOf(sent)).toHaveLength(1);
  }, 15_000);

  test('is told not to be stored where it turns out so after its line has left the screen', async () => {
    const told: string[] = [];
    setFailureTeller(({ message }) => void told.push(message));
    lineServer(() => {
      isAway = true;
      throw new ApiError('network', 'قطع');
    });
    const { unmount } = await show(<Line />);
    await screen.findByTestId('basket-line-l');
    await type('18');
    await settle();
    await unmount();
    isAway = false;
    await waitFor(() => expect(told).toContainEqual(expect.stringMatching(/^تعداد ۱۸ برای «LN» ثبت نشد/)), {
      timeout: 8_000,
    });
    setFailureTeller(() => {});
  }, 15_000);

  test('is told not to be stored once the service is back and does not hold it', async () => {
    lineServer(() => {
      isAway = true;
      throw new ApiError('network', 'قطع');
    });
    await show(<Line />);
    await screen.findByTestId('basket-line-l');
    await type('18');
    await settle();
    await screen.findByText(/هنوز معلوم نیست که تعداد ۱۸ برای «LN» ثبت شد یا نه/);
    isAway = false;
    await screen.findByText(/^تعداد ۱۸ برای «LN» ثبت نشد/, {}, { timeout: 8_000 });
  }, 15_000);

  test.each([500, 503])('shows why the service refuses it with %i', async (status) => {
    const serverMessage = { description: 'سقف خرید این کالا ۱۰ عدد است.' } as ServerMessage;
    lineServer(() => {
      throw new ApiError(kindFromStatus(status), 'سقف خرید این کالا ۱۰ عدد است.', { status, serverMessage });
    });
    await show(<Line />);
    await screen.findByTestId('basket-line-l');
    await type('18');
    await settle();
    await screen.findByText('سقف خرید این کالا ۱۰ عدد است.');
  });

  test('a deletion that arrives after it was given up takes the line off the screen', async () => {
    let isGone = false;
    answerRequests({
      'GET order/orderHeaderListSummery/o': () => ({
        list: isGone ? [] : [{ orderDetailId: 'l', msbiId: 'm', partNumber: 'LN', qty: 6 }],
      }),
      'GET favoriteList': () => [],
      'DELETE order/orderDetail': () => {
        throw new ApiError('timeout', 'دیر');
      },
    });
    await show(<Line />);
    await screen.findByTestId('basket-line-l');
    await press('btn-line-delete-l');
    await press('btn-line-delete-confirm');
    await screen.findByText(/هنوز معلوم نیست که حذف «LN» ثبت شد یا نه/);
    isGone = true;
    await waitFor(() => expect(screen.queryByTestId('basket-line-l')).toBeNull(), { timeout: 8_000 });
  }, 15_000);

  test('goes with its line when that is deleted', async () => {
    const sent = lineServer();
    const { unmount } = await show(<Line />);
    await screen.findByTestId('basket-line-l');
    await type('18');
    await press('btn-line-delete-l');
    await press('btn-line-delete-confirm');
    const isDeleted = () => expect(writesOf(sent).at(-1)).toEqual({ orderHeaderId: 'o', orderDetailId: 'l' });
    await waitFor(isDeleted);
    await settle();
    await unmount();
    isDeleted();
  });

  test('is the stored one again after a refusal', async () => {
    lineServer(refuse);
    await show(<Line />);
    await screen.findByTestId('basket-line-l');
    await type('18');
    await settle();
    await waitFor(() => expect(shown()).toBe('۶'));
    expect(screen.getByText('تغییر ثبت نشد؛ دوباره تلاش کنید.')).toBeTruthy();
  });
});

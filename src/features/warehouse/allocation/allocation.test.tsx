/*
 * Runs the allocation screens and the delete write against a faked service, to fix what must hold
 * when an answer is lost or somebody else changes the same address. The serve helper keeps a
 * single mutable item that stands for the server's state: the list answer reads it, and the tests
 * or their write answers change it. Each test then looks at the screen, the navigation and the
 * exact writes that were sent.
 */
import '@shopify/flash-list/jestSetup';
import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import { ApiError } from '@/core/http/envelope';
import { currentToast, expireToast } from '@/design/feedback/toastStore';
import { showInApp, signInBuyer } from '@/testing/render';
import { router, standAt } from '@/testing/router';
import { answerRequests } from '@/testing/server';
import { AllocateItemScreen } from './AllocateItemScreen';
import { AllocateListScreen } from './AllocateListScreen';
import type { StoredItem } from './records';
import { locationWrites } from './writes';

type Answers = Parameters<typeof answerRequests>[0];

/** The service with one item, whose place can be changed by others too. */
function serve(place: Partial<StoredItem>, answers: Answers = {}) {
  // Returned to the test by reference, so assigning to it later changes what the next list request
  // answers.
  const item: StoredItem = {
    warehouseId: 'w',
    ownerMarketSourceBaseItemId: 'i',
    partNumber: 'P-1',
    ...place,
  };
  // The answers of a test are spread last and so replace a default under the same name.
  const sent = answerRequests({
    'GET warehouse': () => [{ warehouseId: 'w', warehouseName: 'مرکزی' }],
    'POST warehouseOmsbi/list': () => ({ list: [item], totalRecords: 1 }),
    ...answers,
  });
  // Leaves out the reads: "warehouseOmsbi/list" neither equals the first address nor ends with
  // "del". Creating, changing and deleting all pass.
  const writes = () => sent.filter(({ url }) => url === 'warehouseOmsbi' || url.endsWith('del'));
  return { item, sent, writes };
}
const press = async (testID: string) => fireEvent.press(await screen.findByTestId(testID));
/**
 * Slot keys come from a counter that runs on through the file, so a field is found by its part and
 * not by its full id.
 */
const field = (part: string) => screen.getByTestId(new RegExp(`^input-allocate-${part}-`));
/**
 * Waits for the summary, so that the item has been read before a test types or changes the
 * server's state.
 */
const showItem = async () => {
  await standAt({ params: { id: 'i', warehouseId: 'w' } });
  await showInApp(<AllocateItemScreen />);
  await screen.findByTestId('allocate-item-summary');
};

beforeEach(async () => {
  // Clears a toast left by an earlier test, which could otherwise satisfy a check on its text.
  expireToast(currentToast()?.id ?? 0);
  await signInBuyer();
});

test('a first place is created once, though the answer is lost', async () => {
  const { item, writes } = serve(
    {},
    {
      'POST warehouseOmsbi': ({ body }) => {
        // The address is stored first and the error thrown after it: the write took effect, but
        // the caller only sees a timeout.
        Object.assign(item, { warehouseOmsbiId: 'o' }, body);
        throw new ApiError('timeout', 'دیر شد');
      },
    },
  );
  await showItem();
  // The only slot is still empty, so no second one may be added yet.
  await press('btn-allocate-add-slot');
  expect(screen.getByText('ابتدا جایگاه‌های خالی را پر کنید.')).toBeTruthy();
  // The hyphen separates parts, so this text is refused before anything is sent; the single write
  // expected below proves it.
  await fireEvent.changeText(field('row'), 'A-1');
  await press('btn-allocate-save');
  expect(screen.getByText('نویسه‌های «-» و «|» در آدرس مجاز نیست.')).toBeTruthy();
  await fireEvent.changeText(field('row'), 'A');
  await press('btn-allocate-save');
  await waitFor(() => expect(router.replace).toHaveBeenCalledWith('/warehouse/allocate'));
  // One POST in all, so the timeout led to no second creation. With only the row filled, the
  // address is "A--": the empty column and cell keep their separators.
  expect(writes().map(({ method, body }) => [method, body])).toEqual([
    ['POST', { warehouseId: 'w', ownerMarketSourceBaseItemId: 'i', omsbiLocation: 'A--' }],
  ]);
  expect(currentToast()?.text).toBe('آدرس کالا ذخیره شد.');
});

test('what somebody else has saved meanwhile is shown, and wipes nothing that was typed', async () => {
  const { item, writes } = serve(
    { warehouseOmsbiId: 'o', omsbiLocation: 'A-1-1' },
    {
      'PUT warehouseOmsbi': ({ body }) => {
        const { currentOmsbiLocation, omsbiLocation } = body as Record<string, string>;
        // Plays the server's rule: a change must name the address that is stored at that moment.
        if (currentOmsbiLocation !== item.omsbiLocation) throw new ApiError('business', 'تغییر کرده است');
        item.omsbiLocation = omsbiLocation;
      },
    },
  );
  await showItem();
  await fireEvent.changeText(field('cell'), '7');
  // Somebody else's save, made after the screen has read "A-1-1".
  item.omsbiLocation = 'B-2-2';
  await press('btn-allocate-save');
  expect(await screen.findByTestId('allocate-item-changed')).toBeTruthy();
  // The typed cell outlives the reading of the new address.
  expect(field('cell').props.value).toBe('7');
  expect(router.replace).not.toHaveBeenCalled();
  await press('btn-allocate-save');
  await waitFor(() => expect(router.replace).toHaveBeenCalled());
  // A single PUT, carrying the newer address: the first press sent no write, and the second was
  // made knowing what had changed.
  expect(writes().map(({ body }) => (body as Record<string, string>).currentOmsbiLocation)).toEqual([
    'B-2-2',
  ]);
  // The user's own slot wins on the second save: "A-1" from the first reading with the typed 7.
  expect(item.omsbiLocation).toBe('A-1-7');
});

test('a place that somebody else has taken away is not deleted once more', async () => {
  const { item, writes } = serve({});
  // The caller's copy still holds an address while the server's item has none, so the write must
  // look at the server before it deletes.
  await locationWrites.delete({ ...item, omsbiLocation: 'A-1-1' });
  expect(writes()).toEqual([]);
});

test('the list of the only warehouse opens by itself, and a place is deleted from it', async () => {
  // Deleting empties the shared item, so the list shows the change only if it is read again.
  const { item, writes } = serve(
    { warehouseOmsbiId: 'o', omsbiLocation: 'A-1-1' },
    {
      'POST warehouseOmsbi/del': () =>
        void Object.assign(item, { warehouseOmsbiId: null, omsbiLocation: null }),
    },
  );
  await showInApp(<AllocateListScreen />);
  expect(await screen.findByText('۱ کالا')).toBeTruthy();
  await press('allocate-i-more');
  await press('sheet-allocate-actions-delete');
  await press('sheet-allocate-delete-confirm');
  // The card's label turns from editing to registering an address, which shows that the row was
  // refreshed.
  expect(await screen.findByLabelText('ثبت آدرس کالای P-۱')).toBeTruthy();
  expect(writes().map(({ body }) => body)).toEqual([{ warehouseId: 'w', ownerMarketSourceBaseItemId: 'i' }]);
  await press('allocate-i-open');
  expect(router.push).toHaveBeenCalledWith({
    pathname: '/warehouse/allocate/[id]',
    params: { id: 'i', warehouseId: 'w' },
  });
});

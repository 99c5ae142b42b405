import type { Phone } from './harness';

/** Chooses a photo in the file dialog that a button opens. */
export async function choosePhoto({ page, tap }: Phone, testID: string) {
  const picture = { name: 'photo.png', mimeType: 'image/png', buffer: await page.screenshot() };
  const chooser = page.waitForEvent('filechooser');
  await tap(testID);
  await (await chooser).setFiles(picture);
}

/** Photographs a receipt for the payment that was registered last. */
export async function attach(phone: Phone, testID: string) {
  const { page, tap } = phone;
  await tap(`${testID}-attach-${testID.startsWith('cheque') ? 1 : 0}`);
  await choosePhoto(phone, `${testID}-source-files`);
  await tap(`${testID}-cropper-confirm`);
  await page.getByTestId(`${testID}-cropper`).waitFor({ state: 'detached' });
}

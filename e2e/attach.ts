import type { Page } from 'playwright-core';
import type { Phone } from './harness';

/** As large as the camera of a phone makes them, so that it has to be made smaller. */
async function takePhoto(page: Page) {
  const url = await page.evaluate(() => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 2400, height: 1800 });
    canvas.getContext('2d')?.fillRect(600, 600, 1200, 300);
    return canvas.toDataURL('image/png');
  });
  return Buffer.from(url.split(',')[1] ?? '', 'base64');
}

/** Chooses a photo in the file dialog that a button opens. */
export async function choosePhoto({ page, tap }: Phone, testID: string) {
  const picture = { name: 'photo.png', mimeType: 'image/png', buffer: await takePhoto(page) };
  const chooser = page.waitForEvent('filechooser');
  await tap(testID);
  await (await chooser).setFiles(picture);
}

/** Photographs a receipt for the payment that was registered last. */
export async function attach(phone: Phone, testID: string) {
  const { page, tap } = phone;
  await tap(`${testID}-attach-${testID.startsWith('cheque') ? 1 : 0}`);
  await choosePhoto(phone, `${testID}-source-files`);
  await tap(`${testID}-cropper-rotate-right`);
  await tap(`${testID}-cropper-confirm`);
  await page.getByTestId(`${testID}-cropper`).waitFor({ state: 'detached' });
}

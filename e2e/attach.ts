import type { Phone } from './harness';

/** Photographs a receipt for the payment that was registered last. */
export async function attach({ page, tap }: Phone, testID: string) {
  const picture = { name: 'receipt.png', mimeType: 'image/png', buffer: await page.screenshot() };
  await tap(`${testID}-attach-${testID.startsWith('cheque') ? 1 : 0}`);
  const chooser = page.waitForEvent('filechooser');
  await tap(`${testID}-source-files`);
  await (await chooser).setFiles(picture);
  await tap(`${testID}-cropper-confirm`);
  await page.getByTestId(`${testID}-cropper`).waitFor({ state: 'detached' });
}

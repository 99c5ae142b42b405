/*
 * Reads the file's address into memory, since a browser's form takes the content itself.
 */
import type { UploadPlatform } from './upload.types';

export const upload: UploadPlatform = {
  async appendFile(form, field, { uri, name, mimeType }) {
    const content = await (await fetch(uri)).blob();
    form.append(field, new File([content], name, { type: mimeType }));
  },
};

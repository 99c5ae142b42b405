import type { UploadPlatform } from './upload.types';

export const upload: UploadPlatform = {
  async appendFile(form, field, { uri, name, mimeType }) {
    // The phone reads the file itself while it sends the form; the types know only the browser's files.
    form.append(field, { uri, name, type: mimeType } as unknown as Blob);
  },
};

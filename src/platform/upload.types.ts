export type UploadFile = { uri: string; name: string; mimeType: string };

export type UploadPlatform = {
  /** Adds the file at its address to a form that is sent to the service. */
  appendFile(form: FormData, field: string, file: UploadFile): Promise<void>;
};

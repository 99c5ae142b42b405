/*
 * Keeps the files chosen for the next message by handing the work to useFileUpload and giving its
 * results the chat's names. A file entry becomes a message part through
 * attachmentPartFromFileEntry, which the hook doesn't call itself.
 */
import { useState } from 'react';
import type { MessagePart } from '../../conversation/records';
import type { FileLimits } from '../upload/checks';
import { createMockUploadAdapter } from '../upload/mockAdapter';
import type { FileEntry, UploadAdapter } from '../upload/records';
import { useFileUpload } from '../upload/useFileUpload';

type AttachmentOptions = Pick<FileLimits, 'accept' | 'maxSize'> & {
  adapter?: UploadAdapter;
  maxFiles?: number;
};

/** The files that go with the next message. */
export function useConversationAttachments({ adapter, accept, maxSize, maxFiles }: AttachmentOptions = {}) {
  // Made once for each mount, so the adapter stays the same object between renders; it is made
  // even when the caller brings an adapter.
  const [mockAdapter] = useState(() => createMockUploadAdapter({ durationMs: 200 }));
  const upload = useFileUpload({ adapter: adapter ?? mockAdapter, accept, maxSize, maxFiles });
  return {
    pendingAttachments: upload.files,
    addFiles: upload.addFiles,
    removeAttachment: upload.removeFile,
    clearAttachments: upload.clear,
    isUploading: upload.isUploading,
  };
}

export function attachmentPartFromFileEntry({ id, file, result, previewUrl }: FileEntry): MessagePart {
  // The uploaded address goes before the local preview. When the chosen one is missing or empty,
  // the part has no url key at all.
  const url = result?.url ?? previewUrl;
  return {
    type: 'attachment',
    attachmentId: id,
    fileName: file.name,
    mimeType: file.type,
    sizeBytes: file.size,
    ...(url ? { url } : {}),
  };
}

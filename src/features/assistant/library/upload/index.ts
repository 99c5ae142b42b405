export {
  isDuplicateFile,
  matchesAccept,
  runAsyncValidation,
  toTransformErrorInfo,
  validateFile,
  validateFileCount,
} from './checks';
export {
  addEntries,
  canTransition,
  clearEntryError,
  createFileEntry,
  DEFAULT_PARALLEL_LIMIT,
  fromFileEntryMap,
  nextFileEntryId,
  patchEntry,
  removeEntriesByStatus,
  removeEntry,
  resolveConcurrencyLimit,
  selectNextToStart,
  toFileEntryMap,
  transitionEntry,
} from './entries';
export { filesFromClipboard, filesFromDataTransfer, filesFromFileList } from './fileSources';
export { createMockUploadAdapter } from './mockAdapter';
export { createXhrUploadAdapter } from './multipartAdapter';
export { classifyPreviewKind, createPreviewUrl, revokePreviewUrl } from './previews';
export { computeAggregateProgress, computeSpeed, formatBytes } from './progress';
export type * from './records';
export { createLocalStorageTusStore, createTusUploadAdapter } from './tusAdapter';
export { useFileUpload } from './useFileUpload';

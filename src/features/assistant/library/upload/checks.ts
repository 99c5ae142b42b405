/*
 * Decides whether files may join an upload and words each refusal as a code with a message. Type,
 * size, count and duplicates are judged at once from the arguments alone, while checks supplied by
 * the caller are awaited one by one. Refusals are returned and not thrown, so a caller has to read
 * the result.
 */
import { messageOfFailure } from '../../conversation/failures';
import type { FileError, ValidationResult } from './records';

export type FileLimits = {
  /** Endings (".pdf"), groups of types ("image/*") and types. */
  accept?: readonly string[];
  /** In bytes; a size equal to a bound passes. */
  maxSize?: number;
  minSize?: number;
};

export type AsyncCheck = (file: File) => Promise<ValidationResult>;

const resultOf = (errors: readonly FileError[]): ValidationResult =>
  errors.length ? { valid: false, errors } : { valid: true };

/**
 * No patterns means that any file passes. Case and outer spaces don't count: ' .PDF ' accepts
 * 'a.pdf'.
 */
export function matchesAccept(file: File, patterns: readonly string[]): boolean {
  const name = file.name.toLowerCase();
  const type = file.type.toLowerCase();
  const matches = (pattern: string) => {
    if (pattern.startsWith('.')) return name.endsWith(pattern);
    return pattern.endsWith('/*') ? type.startsWith(pattern.slice(0, -1)) : type === pattern;
  };
  return !patterns.length || patterns.some((pattern) => matches(pattern.trim().toLowerCase()));
}

/**
 * Gathers all the refusals: a file of the wrong type that is also too large gets two errors.
 */
export function validateFile(file: File, { accept = [], maxSize, minSize }: FileLimits): ValidationResult {
  const errors: FileError[] = [];
  const refuse = (code: string, why: string) => errors.push({ code, message: `"${file.name}" ${why}` });
  if (!matchesAccept(file, accept)) refuse('SV-file-001', 'is not an accepted file type.');
  // Compared with undefined, so that a bound of 0 still counts.
  if (maxSize !== undefined && file.size > maxSize) refuse('SV-file-002', 'exceeds the maximum file size.');
  if (minSize !== undefined && file.size < minSize) {
    refuse('SV-file-003', 'is smaller than the minimum file size.');
  }
  return resultOf(errors);
}

/**
 * Judges the batch as a whole: with 3 listed and a maximum of 4, adding 2 is refused, adding 1
 * passes.
 */
export const validateFileCount = (listed: number, added: number, maxFiles?: number): ValidationResult =>
  resultOf(
    maxFiles !== undefined && listed + added > maxFiles
      ? [{ code: 'SV-file-004', message: `Only ${maxFiles} file(s) are allowed.` }]
      : [],
  );

/**
 * The content isn't read, so different files of equal name and size count as the same.
 */
export const isDuplicateFile = (file: File, known: readonly File[]): boolean =>
  known.some(({ name, size }) => name === file.name && size === file.size);

export const duplicateError = ({ name }: File): FileError => ({
  code: 'SV-file-006',
  message: `"${name}" has already been added.`,
});

/** Ends with the first check that refuses the file. */
export async function runAsyncValidation(
  file: File,
  checks: readonly AsyncCheck[],
): Promise<ValidationResult> {
  // Because each check is awaited inside the try, one that throws and one that rejects both end as
  // a refusal.
  try {
    for (const check of checks) {
      const result = await check(file);
      if (!result.valid) return result;
    }
    return { valid: true };
  } catch {
    return resultOf([{ code: 'SV-file-005', message: `Validation failed for "${file.name}".` }]);
  }
}

/** A transform may fail with an error of its own that has a code of ours. */
export function toTransformErrorInfo(failure: unknown): FileError {
  // Anything can be thrown. Destructuring null would throw in turn, hence the empty object.
  const { code, message } = (failure ?? {}) as Partial<Record<keyof FileError, unknown>>;
  return typeof code === 'string' && code.startsWith('SV-') && typeof message === 'string'
    ? { code, message }
    : { code: 'SV-file-008', message: messageOfFailure(failure, 'Processing the file failed.') };
}

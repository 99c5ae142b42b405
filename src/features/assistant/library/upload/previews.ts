export type PreviewKind = 'image' | 'video' | 'audio' | 'pdf' | 'office' | 'generic';

const MEDIA = ['image', 'video', 'audio'] as const;
const OFFICE = /\.(?:docx?|xlsx?|pptx?|od[tsp])$/;

export function classifyPreviewKind(file: File): PreviewKind {
  const type = file.type.toLowerCase();
  const name = file.name.toLowerCase();
  const media = MEDIA.find((kind) => type.startsWith(`${kind}/`));
  if (media) return media;
  if (type === 'application/pdf' || name.endsWith('.pdf')) return 'pdf';
  return OFFICE.test(name) ? 'office' : 'generic';
}

/** A local address through which the browser shows the file. It holds the file in memory until it is revoked. */
export function createPreviewUrl(file: File): string | undefined {
  const kind = classifyPreviewKind(file);
  return kind === 'office' || kind === 'generic' ? undefined : URL.createObjectURL(file);
}

export function revokePreviewUrl(url: string | undefined): void {
  if (url) URL.revokeObjectURL(url);
}

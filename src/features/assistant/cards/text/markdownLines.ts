/**
 * Parses a small part of Markdown without drawing it: markdownLineOf tells what a line is, and
 * inlineParts cuts a text into plain, bold and linked pieces. plainTextOf uses only the second, so
 * the signs at the start of a line, such as "#" or "-", stay in its result.
 */
export type MarkdownLine =
  | { kind: 'break' }
  | { kind: 'heading' | 'bullet' | 'paragraph'; text: string }
  /** The marker is the number as it was written. */
  | { kind: 'number'; marker: string; text: string };

export type InlinePart = { bold: boolean; text: string; link?: string };

export function markdownLineOf(line: string): MarkdownLine {
  const text = line.trim();
  if (!text) return { kind: 'break' };
  const [, heading] = /^#{1,6}\s+(.*)$/.exec(text) ?? [];
  if (heading !== undefined) return { kind: 'heading', text: heading };
  // The space after the sign is required: "-5" stays a paragraph, and so does a line that opens
  // with bold text, whose second asterisk follows at once.
  const [, bullet] = /^[-*•]\s+(.*)$/.exec(text) ?? [];
  if (bullet !== undefined) return { kind: 'bullet', text: bullet };
  const [, marker, numbered] = /^([0-9۰-۹]+)[.)]\s+(.*)$/.exec(text) ?? [];
  if (marker !== undefined && numbered !== undefined) return { kind: 'number', marker, text: numbered };
  return { kind: 'paragraph', text };
}

const LINK = /\[([^\]\n]+)\]\(([^)\s]+)\)/g;
const BOLD = /\*\*(.+?)\*\*/g;

/** Every second piece is what the marks enclose. */
const boldParts = (text: string): InlinePart[] =>
  text.split(BOLD).flatMap((piece, index) => (piece ? [{ bold: index % 2 === 1, text: piece }] : []));

/** Without its marks and addresses, as it is read out. */
export const plainTextOf = (markdown: string): string =>
  markdown
    .split('\n')
    .map((line) =>
      inlineParts(line)
        .map(({ text }) => text)
        .join(''),
    )
    .join('\n');

/**
 * Links are found first, and only the stretches between them are searched for bold. Inside a label
 * the bold marks are dropped, so a linked piece is never bold.
 */
export function inlineParts(line: string): InlinePart[] {
  const parts: InlinePart[] = [];
  let end = 0;
  for (const { 0: whole, 1: label = '', 2: link, index } of line.matchAll(LINK)) {
    parts.push(...boldParts(line.slice(end, index)));
    parts.push({ bold: false, text: label.replaceAll('**', ''), link });
    end = index + whole.length;
  }
  return [...parts, ...boldParts(line.slice(end))];
}

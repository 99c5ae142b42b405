/*
 * Turns typed text into the editor's block document and reads text back out of a record. The two
 * directions are not exact inverses: reading folds three or more line breaks into two and trims
 * the ends. That is why saysText sends the typed text through both before it compares.
 */
import { arrayOf } from '@/core/http/replies';
import type { EditorBlock, EditorDocument, WithBody } from './records';

export const EDITOR_CONTENT_TYPE = 'solvane-editor-json';
export const EDITOR_SCHEMA_VERSION = 1;

const PICTURE = '[تصویر]';

/** Each line becomes a paragraph. */
export const documentFromText = (text: string): EditorDocument => ({
  blocks: text.split(/\r\n|\r|\n/).map((line, index) => ({
    id: `mb${(index + 1).toString(36)}`,
    type: 'paragraph',
    content: line ? [{ text: line }] : [],
  })),
});

function blockText({ type, content, text }: EditorBlock): string {
  if (type === 'image') return PICTURE;
  // A content list wins over text; a run that is missing or has no text adds nothing.
  if (Array.isArray(content)) return content.map((run) => run?.text ?? '').join('');
  return typeof text === 'string' ? text : '';
}

export const documentText = (document: EditorDocument | null | undefined): string =>
  arrayOf<EditorBlock>(document?.blocks)
    .map(blockText)
    .join('\n')
    .replace(/\n{3,}/g, '\n\n')
    .trim();

/** What a ticket or a message says. */
export const bodyText = ({ bodyDocument, body }: WithBody): string =>
  bodyDocument ? documentText(bodyDocument) : (body ?? '').trim();

/** Whether a record says what was typed, once that has been sent. */
export const saysText = (record: WithBody, typed: string): boolean =>
  bodyText(record) === documentText(documentFromText(typed.trim()));

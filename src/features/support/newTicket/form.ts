/*
 * Holds the rules of a new ticket: the empty form, its checks, the body that is sent and the
 * search through the category tree. The checks measure trimmed text and buildCreateTicketBody
 * trims the same way, so what was measured is what goes out. An unchosen category or priority
 * becomes null there, but systemId is sent as it stands and relies on newTicketErrors having run
 * before.
 */
import { toPersianDigits } from '@/core/text/digits';
import type { SelectOption } from '@/design/pickers/SelectField';
import { documentFromText, EDITOR_CONTENT_TYPE, EDITOR_SCHEMA_VERSION } from '../editorDocument';
import type { SupportCategory } from '../records';
import { BODY_MAX } from '../rules';

export const TITLE_MAX = 200;

/** An empty id stands for no choice. */
export type NewTicketForm = {
  systemId: string;
  categoryId: string;
  priorityId: string;
  title: string;
  body: string;
};

export const emptyNewTicket = (): NewTicketForm => ({
  systemId: '',
  categoryId: '',
  priorityId: '',
  title: '',
  body: '',
});

export type NewTicketErrors = Partial<Record<'systemId' | 'title' | 'body', string>>;

/** Photos can stand for the description. */
export function newTicketErrors({ systemId, title, body }: NewTicketForm, photoCount = 0): NewTicketErrors {
  const errors: NewTicketErrors = {};
  const titleLength = title.trim().length;
  const bodyLength = body.trim().length;
  if (!systemId) errors.systemId = 'سیستم را انتخاب کنید.';
  if (!titleLength) errors.title = 'عنوان را وارد کنید.';
  else if (titleLength > TITLE_MAX) {
    errors.title = `عنوان نباید بیش از ${toPersianDigits(TITLE_MAX)} نویسه باشد.`;
  }
  // Photos excuse an empty description, but not one that is too long.
  if (!bodyLength && !photoCount) errors.body = 'شرح درخواست را وارد کنید.';
  else if (bodyLength > BODY_MAX) {
    errors.body = `شرح نباید بیش از ${toPersianDigits(BODY_MAX)} نویسه باشد.`;
  }
  return errors;
}

const GUID = /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/i;

/**
 * Whatever is not a GUID becomes null, the empty string of "no choice" included.
 */
function guidOrNull(text: string): string | null {
  const id = text.trim();
  return GUID.test(id) ? id : null;
}

/**
 * The text travels in bodyDocument, so body stays null. With photos alone, the document still has
 * one paragraph, without content.
 */
export const buildCreateTicketBody = (form: NewTicketForm) => ({
  systemId: form.systemId,
  categoryId: guidOrNull(form.categoryId),
  title: form.title.trim(),
  body: null,
  bodyContentType: EDITOR_CONTENT_TYPE,
  bodySchemaVersion: EDITOR_SCHEMA_VERSION,
  bodyDocument: documentFromText(form.body.trim()),
  priorityId: guidOrNull(form.priorityId),
  menuId: null,
  menuPath: null,
  menuAutoCaptured: false,
  asDraft: false,
});

export type CreateTicketBody = ReturnType<typeof buildCreateTicketBody>;

export function findCategory(tree: readonly SupportCategory[], categoryId: string): SupportCategory | null {
  for (const category of tree) {
    // Depth first: a category is compared before its children, and the first match ends the
    // search.
    const found =
      category.categoryId === categoryId ? category : findCategory(category.children ?? [], categoryId);
    if (found) return found;
  }
  return null;
}

/** Each category with the way to it, parents before their children. */
export const categoryOptions = (tree: readonly SupportCategory[], above = ''): SelectOption[] =>
  tree.flatMap(({ categoryId, title, children }) => [
    { value: categoryId, label: above + title },
    ...categoryOptions(children ?? [], `${above}${title} / `),
  ]);

/** The form with a category; it brings its priority where none was chosen. */
export function withCategory(
  form: NewTicketForm,
  categoryId: string | null,
  tree: readonly SupportCategory[],
): NewTicketForm {
  // A priority already in the form wins, even one that an earlier category brought: with P1 set, a
  // category whose default is P2 leaves P1. A null categoryId clears the category and keeps the
  // priority.
  const category = categoryId ? findCategory(tree, categoryId) : null;
  return {
    ...form,
    categoryId: categoryId ?? '',
    priorityId: form.priorityId || category?.defaultPriorityId || '',
  };
}

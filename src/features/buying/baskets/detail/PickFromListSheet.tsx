/*
 * Lets the user choose one of a seller's ready lists and creates a basket from it. The choice
 * lives in `listId`, and the form helper gets it together with its one rule, that a list is
 * required; the messages at the choice and in the footer come back from that helper. Saving sends
 * the id with the seller and the kind, and while that write is pending both the sheet and its
 * footer are busy.
 */
import { useState } from 'react';
import { AppText } from '@/design/AppText';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { Skeleton } from '@/design/feedback/Skeleton';
import { MISSING } from '@/design/format/money';
import { SearchableChoiceList } from '@/design/pickers/SearchableChoiceList';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { FormSection } from '@/design/sheets/FormSection';
import { useFormSave } from '@/design/sheets/FormSheet';
import { SaveFooter } from '@/design/sheets/SaveFooter';
import type { BuyingKind } from '../../../orders/kinds';
import { useAddBasket, useDefaultLists } from '../queries';

/**
 * The title ends in a dash because the store's name is appended to it.
 */
const TEXTS = {
  title: 'از لیست — ',
  info: 'از لیست انتخاب‌شده یک سبد تازه برای همین فروشنده ساخته می‌شود.',
  none: 'این فروشنده لیست آماده‌ای ندارد.',
  search: 'جستجوی لیست',
  list: 'لیست آماده',
  lists: 'لیست‌ها',
  notFound: 'لیستی پیدا نشد.',
  build: 'ساخت سبد از لیست',
  required: 'یک لیست انتخاب کنید.',
  done: 'سبد خرید از لیست ساخته شد.',
  failed: 'سبد از لیست ساخته نشد.',
} as const;

type PickFromListSheetProps = {
  ownerNetworkId: string;
  storeName?: string | null;
  kind: BuyingKind;
  onClose: () => void;
  onCreated: () => void;
};

/** Builds another basket of the same store from one of the seller's ready lists. */
export function PickFromListSheet(props: PickFromListSheetProps) {
  const { ownerNetworkId, storeName, kind, onClose, onCreated } = props;
  const [listId, setListId] = useState<string | null>(null);
  const lists = useDefaultLists(ownerNetworkId);
  const addBasket = useAddBasket(kind);

  // The first argument holds the values, the second the problem of each field, undefined meaning
  // none. Both are worked out anew on each render, so choosing a list lifts the requirement.
  const saving = useFormSave({ listId }, { listId: listId ? undefined : TEXTS.required });

  const build = () =>
    saving.save({
      // `mutateAsync` returns a promise that rejects on failure, which `mutate` does not, so the
      // helper can tell the two outcomes apart.
      write: () => addBasket.mutateAsync({ kind, ownerNetworkId, defaultListHeaderId: listId }),
      done: TEXTS.done,
      failed: TEXTS.failed,
      // The sheet is told to close before the caller hears of the new basket, so whatever
      // `onCreated` does comes after that.
      onSaved() {
        onClose();
        onCreated();
      },
    });

  // `||` rather than `??` before MISSING also covers an empty store name and a list name that
  // trims down to nothing. The choice list works with arrays even in single mode: the id is
  // wrapped on the way in, and the first entry is taken on the way out, an empty array becoming
  // null.
  return (
    <BottomSheet
      visible
      testID="sheet-basket-from-list"
      title={TEXTS.title + (storeName || MISSING)}
      onClose={onClose}
      busy={addBasket.isPending}
      footer={
        <SaveFooter
          testID="btn-basket-from-list"
          title={TEXTS.build}
          problem={saving.problem}
          problemTestID="basket-from-list-error"
          busy={addBasket.isPending}
          onSave={build}
        />
      }
    >
      <InlineMessage text={TEXTS.info} />
      {lists.isLoading ? (
        <Skeleton height={100} />
      ) : lists.data?.length ? (
        <FormSection title={TEXTS.list} required error={saving.errors.listId}>
          <SearchableChoiceList
            mode="single"
            testID="basket-from-list-choice"
            options={lists.data.map(({ id, listName }) => ({
              value: id,
              label: listName?.trim() || MISSING,
            }))}
            selected={listId ? [listId] : []}
            onChange={([next]) => setListId(next ?? null)}
            searchPlaceholder={TEXTS.search}
            listTitle={TEXTS.lists}
            emptyText={TEXTS.notFound}
          />
        </FormSection>
      ) : (
        <AppText tone="muted">{TEXTS.none}</AppText>
      )}
    </BottomSheet>
  );
}

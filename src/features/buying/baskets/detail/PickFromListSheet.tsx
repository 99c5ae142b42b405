import { useState } from 'react';
import { shownText } from '@/core/writes/failures';
import { AppText } from '@/design/AppText';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { Skeleton } from '@/design/feedback/Skeleton';
import { MISSING } from '@/design/format/money';
import { SearchableChoiceList } from '@/design/pickers/SearchableChoiceList';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { FormSection } from '@/design/sheets/FormSection';
import { SaveFooter } from '@/design/sheets/SaveFooter';
import type { BuyingKind } from '../../../orders/kinds';
import { useAddBasket, useDefaultLists } from '../queries';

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
  const [attempted, setAttempted] = useState(false);
  const [message, setMessage] = useState('');
  const lists = useDefaultLists(ownerNetworkId);
  const addBasket = useAddBasket(kind);

  const missing = attempted && !listId ? TEXTS.required : null;

  const build = async () => {
    setAttempted(true);
    setMessage('');
    if (!listId) return;
    try {
      await addBasket.mutateAsync({ kind, ownerNetworkId, defaultListHeaderId: listId });
    } catch (error) {
      setMessage(shownText(error, TEXTS.failed));
      return;
    }
    onClose();
    onCreated();
  };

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
          problem={missing ?? (message || null)}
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
        <FormSection title={TEXTS.list} required error={missing}>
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

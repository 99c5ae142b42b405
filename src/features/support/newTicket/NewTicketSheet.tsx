/*
 * Collects a new ticket with its topic, text and photos, and sends it. useNewTicket holds the
 * typed values, the photos, the checks and the saving; NewTicketSheet and TopicFields draw the
 * fields from the one object it returns. Fields read from form and write through change, which
 * updates typed, from which the next form is derived. Saving passes form and photos to the create
 * mutation, settles what becomes of the photos and then reports through onCreated.
 */
import { useState } from 'react';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { TextField } from '@/design/inputs/TextField';
import { onlyOr, SelectField } from '@/design/pickers/SelectField';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { useFormSave } from '@/design/sheets/FormSheet';
import { SaveFooter } from '@/design/sheets/SaveFooter';
import { PhotoAttachments } from '../photos/PhotoAttachments';
import { useAttachmentPhotos } from '../photos/useAttachmentPhotos';
import {
  useCreateSupportTicket,
  useSupportCategories,
  useSupportConstants,
  useSupportSystems,
} from '../queries';
import { BODY_MAX } from '../rules';
import { useHandOverPhotos } from '../ticket/replyDraft';
import type { TicketCreation } from '../writes';
import {
  categoryOptions,
  emptyNewTicket,
  type NewTicketForm,
  newTicketErrors,
  TITLE_MAX,
  withCategory,
} from './form';

const TEXTS = {
  title: 'ثبت درخواست جدید',
  intro: 'سیستم و موضوع درخواست را مشخص کنید تا درخواست به تیم مناسب ارجاع شود.',
  system: 'سیستم',
  chooseSystem: 'انتخاب سیستم',
  category: 'دسته',
  chooseCategory: 'انتخاب دسته',
  systemFirst: 'ابتدا سیستم را انتخاب کنید',
  priority: 'اولویت',
  choosePriority: 'انتخاب اولویت',
  priorityHint: 'اولویت نهایی را پشتیبانی تعیین می‌کند.',
  subject: 'عنوان',
  body: 'شرح درخواست',
  length: (length: number) => `${toPersianDigits(length)} از ${toPersianDigits(BODY_MAX)} نویسه`,
  save: 'ثبت درخواست',
  failed: 'ثبت درخواست انجام نشد. ورودی‌ها را بررسی و دوباره تلاش کنید.',
} as const;

type NewTicketSheetProps = { onClose: () => void; onCreated: (creation: TicketCreation) => void };

/** The ticket that is being written, until it stands at the desk. */
function useNewTicket(onCreated: NewTicketSheetProps['onCreated']) {
  // The function itself is passed, so React calls it for the first render only.
  const [typed, setTyped] = useState(emptyNewTicket);
  const attachments = useAttachmentPhotos();
  const creation = useCreateSupportTicket();
  const handOver = useHandOverPhotos();

  const systems = useSupportSystems();
  // An empty list until the systems have arrived.
  const systemOptions = systems.data?.map(({ systemId, name }) => ({ value: systemId, label: name })) ?? [];
  // The system is worked out from the choice and the options on each render and is not stored in
  // typed. Read form.systemId, as typed.systemId can still be empty when form has a system.
  const form: NewTicketForm = { ...typed, systemId: onlyOr(typed.systemId || null, systemOptions) ?? '' };

  const { photos } = attachments;
  // The photo count goes into the check because an empty description is no error once a photo is
  // attached.
  const saving = useFormSave(form, newTicketErrors(form, photos.length));

  const save = () =>
    saving.save({
      write: async () => ({ data: await creation.mutateAsync({ form, photos }), hadMessage: false }),
      failed: TEXTS.failed,
      // The photos are settled before onCreated, which may close this sheet and open the ticket.
      // If they could not be sent, they are handed over under the id of the new ticket instead of
      // being dropped, so that they can go out with a reply.
      onSaved(created) {
        // Without a created ticket there is no id to hand the photos to and nothing to announce.
        if (!created) return;
        if (created.photosFailed) handOver(created.ticket.ticketId, photos);
        else attachments.drop(photos);
        onCreated(created);
      },
    });

  return {
    form,
    // Merges into the typed values of this render, so a second call in the same handler would
    // overwrite the first. Fields that change together belong in one call, as system and category
    // do below.
    change: (part: Partial<NewTicketForm>) => setTyped({ ...typed, ...part }),
    systems,
    systemOptions,
    attachments,
    errors: saving.errors,
    problem: saving.problem,
    busy: creation.isPending,
    save,
  };
}

export function NewTicketSheet({ onClose, onCreated }: NewTicketSheetProps) {
  const ticket = useNewTicket(onCreated);
  // While busy, the fields are locked. The save button also waits for isPreparing, because save
  // sends the photos that are in the list at that moment and would leave out one still being
  // prepared.
  const { form, change, attachments, errors, busy } = ticket;
  return (
    <BottomSheet
      visible
      testID="sheet-support-new"
      title={TEXTS.title}
      busy={busy}
      onClose={onClose}
      footer={
        <SaveFooter
          testID="btn-support-new-save"
          title={TEXTS.save}
          problem={ticket.problem}
          problemTestID="support-new-error"
          busy={busy || attachments.isPreparing}
          onSave={ticket.save}
        />
      }
    >
      <AppText variant="caption" tone="muted">
        {TEXTS.intro}
      </AppText>
      <TopicFields ticket={ticket} />
      <TextField
        testID="input-support-title"
        label={TEXTS.subject}
        required
        value={form.title}
        maxLength={TITLE_MAX}
        error={errors.title}
        editable={!busy}
        onChangeText={(title) => change({ title })}
      />
      <TextField
        testID="input-support-body"
        label={TEXTS.body}
        // Photos may say it all.
        required={!attachments.photos.length}
        value={form.body}
        maxLength={BODY_MAX}
        multiline
        numberOfLines={6}
        error={errors.body}
        editable={!busy}
        onChangeText={(body) => change({ body })}
      />
      <AppText variant="caption" tone="muted">
        {TEXTS.length(form.body.length)}
      </AppText>
      <PhotoAttachments testID="support-new-photos" attachments={attachments} disabled={busy} />
    </BottomSheet>
  );
}

/** What the ticket is about: it decides who takes care of it. */
function TopicFields({ ticket }: { ticket: ReturnType<typeof useNewTicket> }) {
  const { form, change, systems, systemOptions, errors, busy } = ticket;
  // Categories belong to a system, so this query follows the derived one. Until there is a system
  // the id is empty and the select below is disabled.
  const categories = useSupportCategories(form.systemId);
  const tree = categories.data ?? [];
  const priorities = useSupportConstants('priority');
  // A category is set through withCategory, which may fill in the priority too. It returns the
  // whole form, so from then on typed also holds the derived system.
  return (
    <>
      <SelectField
        testID="input-support-system"
        label={TEXTS.system}
        required
        placeholder={TEXTS.chooseSystem}
        query={systems}
        options={systemOptions}
        value={form.systemId}
        error={errors.systemId}
        disabled={busy}
        onChange={(systemId) => {
          // A category of the old system would not fit the new one, so both change in one step.
          // Choosing the same system again keeps the category. The priority stays, even if a
          // category had brought it.
          if (systemId && systemId !== form.systemId) change({ systemId, categoryId: '' });
        }}
      />
      <SelectField
        testID="input-support-category"
        label={TEXTS.category}
        placeholder={form.systemId ? TEXTS.chooseCategory : TEXTS.systemFirst}
        query={categories}
        options={categoryOptions(tree)}
        value={form.categoryId}
        disabled={!form.systemId || busy}
        clearable
        onChange={(categoryId) => change(withCategory(form, categoryId, tree))}
      />
      <SelectField
        testID="input-support-priority"
        label={TEXTS.priority}
        placeholder={TEXTS.choosePriority}
        query={priorities}
        options={priorities.data?.map(({ id, title }) => ({ value: id, label: title })) ?? []}
        value={form.priorityId}
        hint={TEXTS.priorityHint}
        disabled={busy}
        clearable
        onChange={(priorityId) => change({ priorityId: priorityId ?? '' })}
      />
    </>
  );
}

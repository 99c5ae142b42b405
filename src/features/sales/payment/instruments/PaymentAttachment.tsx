/*
 * Lets the user attach or replace the picture of a registered payment, with one pill per picture
 * place: a single one, or those of a cheque. A press on a pill remembers its place and opens the
 * sheet of sources; choosing a source closes the sheet and, after a short wait, starts the picker.
 * The upload hook then calls back with the image and the place, and the attach write sends them.
 * All pills share one upload, so while its status is not null each of them is busy.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { showToast } from '@/design/feedback/toast';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { AttachPill, PictureUploadCropper, PictureUploadStatus } from '@/frame/images/PictureUploadParts';
import { type PictureSource, usePictureUpload } from '@/frame/images/pictureUpload';
import { ServerImagePreview } from '@/frame/images/ServerImagePreview';
import { usePaidOrder } from '../channel';
import { attachmentFields, CHEQUE_IMAGE_SLOTS, invalidIdField } from '../rules';
import { paymentWrites } from '../writes';
import { type OnPlanChanged, usePaymentWrite } from './sectionWrites';

const SOURCES: readonly { source: PictureSource; label: string }[] = [
  { source: 'camera', label: 'عکس با دوربین' },
  { source: 'gallery', label: 'انتخاب از گالری' },
  { source: 'files', label: 'انتخاب فایل' },
];

const TEXTS = {
  attach: 'پیوست',
  picture: 'تصویر',
  replace: 'جایگزینی تصویر',
  crop: 'برش',
  sources: 'پیوست تصویر',
  note: 'پس از انتخاب، می‌توانید تصویر را برش بزنید. فقط تصویر (png، jpg، gif) پذیرفته می‌شود.',
  saveFirst: 'ابتدا خودِ ردیفِ پرداخت را ثبت کنید، سپس تصویر را ضمیمه کنید.',
  attached: 'تصویر پیوست شد.',
} as const;

/** The system's picker opens over the app's own window, which has to be gone by then. */
const SHEET_CLOSES_MS = 300;

type PaymentAttachmentProps = {
  orderHeaderId: string;
  paymentId: string;
  /** What is stored: the picture, or the front and the back of a cheque. */
  imageNames: readonly (string | null | undefined)[];
  cheque?: boolean;
  /** The name of the picture. */
  label: string;
  onChanged: OnPlanChanged;
  testID: string;
};

/** The proof of a registered payment. */
export function PaymentAttachment({
  orderHeaderId,
  paymentId,
  imageNames,
  cheque = false,
  label,
  onChanged,
  testID,
}: PaymentAttachmentProps) {
  const theme = useTheme();
  const order = usePaidOrder(orderHeaderId);
  const attach = usePaymentWrite(paymentWrites.attachPicture, onChanged);
  const [isAsking, setIsAsking] = useState(false);
  // The place the sheet was opened for. It outlives the sheet, because pick and the title of the
  // cropper still read it afterwards.
  const [slot, setSlot] = useState(0);
  // The order has to match imageNames, since names are paired with places by position and not by
  // slot number.
  const slots = cheque ? CHEQUE_IMAGE_SLOTS : [{ slot: 0, title: label }];

  // The callback receives a slot number, which need not be a position, so the position is looked
  // up first. If the slots were numbered 1 and 2, slot 2 would be found at position 1 and
  // imageNames[1] sent as seen, the name that was on screen before the replacement.
  const picture = usePictureUpload(
    (image, place: number) =>
      attach.mutateAsync({
        ...order,
        paymentId,
        slot: place,
        image,
        seen: imageNames[slots.findIndex((entry) => entry.slot === place)],
      }),
    () => showToast(TEXTS.attached),
  );

  function pick(source: PictureSource) {
    // Closed ahead of the check, so the refusal below does not leave the sheet open either.
    setIsAsking(false);
    // An id that does not pass ends here with the advice to register the row first, before the
    // user has spent time choosing and cropping a picture.
    if (invalidIdField(attachmentFields(orderHeaderId, paymentId, slot))) {
      showToast(TEXTS.saveFirst, 'danger');
      return;
    }
    // The source and the slot are those of this press; a state change during the wait does not
    // alter them.
    setTimeout(() => picture.pick(source, slot), SHEET_CLOSES_MS);
  }

  // The label stands in if the remembered slot is not among the current ones.
  const slotTitle = slots.find((entry) => entry.slot === slot)?.title ?? label;
  return (
    <View style={{ gap: theme.space[2] }}>
      <View style={{ flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: theme.space[2] }}>
        {slots.map(({ slot: place, title }, index) => {
          // Without a name the pill offers to attach; with one it offers a replacement and the
          // preview appears. A cheque pill keeps its title in both cases, so there the difference
          // is spoken only in the accessibility label.
          const stored = imageNames[index];
          return (
            <View key={place} style={{ flexDirection: 'row', alignItems: 'center', gap: theme.space[2] }}>
              <AttachPill
                testID={`${testID}-attach-${place}`}
                title={cheque ? title : stored ? TEXTS.replace : `${TEXTS.attach} ${label}`}
                accessibilityLabel={`${stored ? TEXTS.replace : TEXTS.sources} ${title}`}
                stored={!!stored}
                busy={picture.status !== null}
                onPress={() => {
                  setSlot(place);
                  setIsAsking(true);
                }}
              />
              {stored && (
                <ServerImagePreview
                  testID={`${testID}-view-${place}`}
                  path={stored}
                  title={`${TEXTS.picture} ${title}`}
                />
              )}
            </View>
          );
        })}
      </View>
      <PictureUploadStatus picture={picture} testID={testID} />
      <SheetHolder sheet={isAsking}>
        {() => (
          <BottomSheet
            visible
            testID={`${testID}-sources`}
            title={TEXTS.sources}
            onClose={() => setIsAsking(false)}
          >
            {SOURCES.map(({ source, label: title }) => (
              <AppButton
                key={source}
                testID={`${testID}-source-${source}`}
                variant="secondary"
                title={title}
                onPress={() => pick(source)}
              />
            ))}
            <AppText variant="caption" tone="muted">
              {TEXTS.note}
            </AppText>
          </BottomSheet>
        )}
      </SheetHolder>
      <PictureUploadCropper
        picture={picture}
        title={cheque ? `${TEXTS.crop} ${TEXTS.picture} ${slotTitle}` : `${TEXTS.crop} ${label}`}
        testID={testID}
      />
    </View>
  );
}

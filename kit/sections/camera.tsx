/*
 * Runs the document camera and the picture pickers by hand and prints what they return. Each
 * button goes through one runner that keeps the last picture and a note; the finishing button
 * takes that picture on through turning and finishing.
 */
import { useState } from 'react';
import { Image } from 'react-native';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import {
  finishImage,
  type PickedImage,
  pickImage,
  takeDocumentPhoto,
  turnImage,
} from '@/frame/camera/attachmentPhotos';
import { DocumentCameraHost, openDocumentCamera } from '@/frame/camera/documentCamera';

/**
 * The pickers and the camera return different shapes. The address and the size are required
 * because the preview divides width by height.
 */
type Result = Partial<PickedImage> & { uri: string; width: number; height: number };

/**
 * The keys serve as button titles and in the test ids, so renaming one changes both.
 */
const choices = {
  shot: () => openDocumentCamera({ gray: true }),
  gray: () => takeDocumentPhoto(undefined, undefined, true),
  document: () => pickImage('camera', { document: true }),
  files: () => pickImage('files'),
  gallery: () => pickImage('gallery'),
} as const satisfies Record<string, () => Promise<Result | null>>;

/**
 * The JPEG type stands before the spread, so a type that the result brings with it wins. A turned
 * picture without a box is finished with null.
 */
async function turnAndFinish(result: Result) {
  const turned = await turnImage({ mimeType: 'image/jpeg', ...result }, 1);
  return finishImage(turned, turned.box ?? null);
}

/** The document camera, and the road of a picture to an upload. */
export function CameraSection() {
  const [result, setResult] = useState<Result | null>(null);
  const [note, setNote] = useState('');
  // A failure shows its text and leaves the previous picture in place. A null answer is no
  // failure: it clears the picture, prints 'null' and disables the finishing button.
  const run = async (ask: () => Promise<Result | null>) => {
    setNote('…');
    try {
      const next = await ask();
      setResult(next);
      setNote(JSON.stringify(next));
    } catch (error) {
      setNote(String(error));
    }
  };
  return (
    <>
      {Object.entries(choices).map(([name, ask]) => (
        <AppButton key={name} title={name} onPress={() => run(ask)} testID={`kit-camera-${name}`} />
      ))}
      <AppButton
        title="turnImage, finishImage"
        variant="secondary"
        disabled={!result}
        testID="kit-camera-finish"
        onPress={() => result && run(() => turnAndFinish(result))}
      />
      <AppText testID="kit-camera-result" variant="caption">
        {note}
      </AppText>
      {result && (
        <Image
          source={{ uri: result.uri }}
          style={{ width: 200, aspectRatio: result.width / result.height }}
        />
      )}
      <DocumentCameraHost diagnostics />
    </>
  );
}

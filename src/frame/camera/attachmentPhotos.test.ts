import { documentPicker } from '@/platform/documentPicker';
import { files } from '@/platform/files';
import { imagePicker } from '@/platform/imagePicker';
import { imageTools } from '@/platform/imageTools';
import type { PictureChanges } from '@/platform/imageTools.types';
import {
  AttachmentError,
  finishImage,
  fitImage,
  fitToPixels,
  type PickedImage,
  pickImage,
  removeFile,
  takeDocumentPhoto,
  turnImage,
} from './attachmentPhotos';
import { type DocumentShot, documentCameraAvailable, openDocumentCamera } from './documentCamera';
import { setPhotoSetting } from './photoSettings';

// Jest lifts these calls above the imports, so the module under test already receives the mocks
// when it loads.
jest.mock('./documentCamera', () => ({
  documentCameraAvailable: jest.fn(() => true),
  openDocumentCamera: jest.fn(),
}));
jest.mock('@/platform/files', () => ({ files: { writeToCache: jest.fn() } }));
jest.mock('@/platform/documentPicker', () => ({ documentPicker: { pickFile: jest.fn() } }));
jest.mock('@/platform/imagePicker', () => ({
  imagePicker: { askForCamera: jest.fn(), takePhoto: jest.fn(), pickPhoto: jest.fn() },
}));
jest.mock('@/platform/imageTools', () => ({
  imageTools: {
    decode: jest.fn(),
    readPixels: jest.fn(),
    encodePixels: jest.fn(),
    fileSize: jest.fn(),
    deleteFile: jest.fn(),
  },
}));

const tools = jest.mocked(imageTools);

/** The phone's files: the size of each once it is upright, and how each was made. */
let stored: Map<string, { width: number; height: number }>;
/**
 * In the order of the saves, so the index of an entry tells which step made it.
 */
let made: { from: string; quality: number; changes: PictureChanges }[];

beforeEach(async () => {
  // Forgets calls but keeps implementations: `documentCameraAvailable` goes on returning true.
  // That is why the storage mocks are set anew below, on a fresh map.
  jest.clearAllMocks();
  stored = new Map();
  made = [];
  // Really removes the entry, which lets tests prove through the remaining keys that a temporary
  // file was deleted.
  tools.deleteFile.mockImplementation(async (uri) => void stored.delete(uri));
  tools.decode.mockImplementation(async (from) => {
    const size = stored.get(from);
    // An address that was never stored cannot be decoded, which is how a test gets an unreadable
    // picture.
    if (!size) throw new Error('unreadable');
    return {
      ...size,
      release() {},
      async save(quality, changes = {}) {
        made.push({ from, quality, changes });
        // Quarter turns swap the sides: 90 and 270 leave 90 after division by 180, while 0 and 180
        // leave nothing.
        const isAcross = (changes.degrees ?? 0) % 180 !== 0;
        const turned = isAcross ? { width: size.height, height: size.width } : size;
        // An explicit size decides first, then the crop, and only without both the turned
        // original.
        const { width, height } = changes.size ?? changes.crop ?? turned;
        // The entry was logged just before, so numbering starts at 1.
        const uri = `file:///made-${made.length}.jpg`;
        stored.set(uri, { width, height });
        return { uri, width, height };
      },
    };
  });
  // The setting outlives a test, and one below turns it off, so each starts from a known value.
  await setPhotoSetting('grayscale', true);
});

const keep = (uri: string, width: number, height: number) => stored.set(uri, { width, height });

// The limit is on the number of pixels, not on a side. 1500 × 2000 is 3,000,000 and passes as it
// is, shown by null; 4000 × 3000 is four times that, so each side is halved. For 1 by 4,000,000
// the factor is the root of 0.75, about 0.866, giving 3,464,101 with a width that stays 1 instead
// of falling to 0. An empty side gives null as well.
it.each([
  [1500, 2000, null],
  [1536, 2048, { width: 1500, height: 2000 }],
  [4000, 3000, { width: 2000, height: 1500 }],
  [1, 4_000_000, { width: 1, height: 3_464_101 }],
  [0, 4_000_000, null],
])('fits %i by %i', (width, height, fitted) => expect(fitToPixels(width, height)).toEqual(fitted));

describe('pictures of the phone', () => {
  it('are made upright, small enough and JPEG, whatever the picker said of their size', async () => {
    // The tag of the file turns it: the picker gave the size as stored.
    keep('file:///photo', 3000, 4000);
    // Says 4000 by 3000 where the stored file is 3000 by 4000. The expected 1500 by 2000 can only
    // come from the decoded size.
    jest
      .mocked(imagePicker.pickPhoto)
      .mockResolvedValue({ uri: 'file:///photo', width: 4000, height: 3000, mimeType: 'image/heic' });
    const picture = await pickImage('gallery');
    expect(picture).toMatchObject({ width: 1500, height: 2000, mimeType: 'image/jpeg', turned: 0 });
    expect(made.map(({ quality }) => quality)).toEqual([1, 0.95]);
    // The copies that the picker and the first step made are gone.
    expect([...stored.keys()]).toEqual([picture?.uri]);
  });

  it('come from the system camera only with permission', async () => {
    // Holds for one call only. The first pick wants a document but finds no document camera and so
    // falls back to the system's; the second does not ask for a document at all.
    jest.mocked(documentCameraAvailable).mockReturnValueOnce(false);
    jest.mocked(imagePicker.askForCamera).mockResolvedValue(false);
    const refused = pickImage('camera', { document: true });
    await expect(refused).rejects.toThrow(new AttachmentError('دسترسی دوربین داده نشده است.'));
    jest.mocked(imagePicker.askForCamera).mockResolvedValue(true);
    jest.mocked(imagePicker.takePhoto).mockResolvedValue(null);
    await expect(pickImage('camera')).resolves.toBeNull();
    expect(openDocumentCamera).not.toHaveBeenCalled();
  });

  it('come from files of the accepted types', async () => {
    keep('file:///scan', 800, 600);
    const pick = jest.mocked(documentPicker.pickFile);
    pick.mockResolvedValue({ uri: 'file:///scan', name: 'scan.webp', mimeType: 'image/webp' });
    await expect(pickImage('files')).rejects.toBeInstanceOf(AttachmentError);
    // A missing type is no reason to refuse: the file can be decoded, and at 800 by 600 it keeps
    // its size.
    pick.mockResolvedValue({ uri: 'file:///scan', name: 'scan', mimeType: undefined });
    await expect(pickImage('files')).resolves.toMatchObject({ width: 800, height: 600 });
    pick.mockResolvedValue(null);
    await expect(pickImage('files')).resolves.toBeNull();
  });

  // Nothing is stored under this address, so decoding throws; the given details come back
  // unchanged instead of an error.
  it('stay as they are when they cannot be read', async () => {
    const info = { width: 10, height: 10, mimeType: 'image/png' };
    expect(await fitImage('file:///broken', info)).toEqual({ uri: 'file:///broken', ...info });
  });
});

describe('photos of the document camera', () => {
  // The box is in fractions of the unturned photo, and `steps` counts quarter turns clockwise.
  const SHOT: DocumentShot = {
    uri: 'file:///shot.jpg',
    width: 1500,
    height: 2000,
    box: { x: 0.1, y: 0.2, w: 0.5, h: 0.6 },
    autoSend: true,
    steps: 1,
  };
  // Stores the camera's file afresh each time, since an earlier run in the same test may have
  // deleted it.
  const take = async (shot: Partial<DocumentShot>, gray = false) => {
    keep(SHOT.uri, 1500, 2000);
    jest.mocked(openDocumentCamera).mockResolvedValue({ ...SHOT, ...shot });
    return takeDocumentPhoto(undefined, undefined, gray);
  };

  // After one turn the box starts at 1 - 0.2 - 0.6 = 0.2 of the new width, 0.2 × 2000 = 400, and
  // at 0.1 × 1500 = 150 from the top. Its sides swap: 0.6 × 2000 = 1200 and 0.5 × 1500 = 750.
  it('are turned together with their box, and replace the file of the camera', async () => {
    const picture = await take({});
    expect(picture).toMatchObject({
      width: 2000,
      height: 1500,
      turned: 1,
      autoSend: true,
      box: { x: 400, y: 150, w: 1200, h: 750 },
    });
    expect([...stored.keys()]).toEqual([picture?.uri]);
  });

  it('pass untouched when nothing is to be done', async () => {
    expect(await take({ steps: 0, box: null })).toEqual({
      uri: SHOT.uri,
      width: 1500,
      height: 2000,
      mimeType: 'image/jpeg',
      box: null,
      autoSend: true,
    });
    // Here the camera's file is itself the result, so it must not be deleted.
    expect(stored.has(SHOT.uri)).toBe(true);
  });

  it('become grey when asked for, if the user wants it and it works', async () => {
    // Four bytes for each of 3 × 2 pixels make 24. The sides differ, so the turn to 2 by 3 shows
    // in the result.
    const pixels = { buffer: new ArrayBuffer(24), width: 3, height: 2, pixelFormat: 'RGBA' } as const;
    tools.readPixels.mockResolvedValue(pixels);
    tools.encodePixels.mockResolvedValue(new Uint8Array(5));
    jest
      .mocked(files.writeToCache)
      .mockImplementation(async (name, _content, mimeType) => ({ uri: `file:///${name}`, name, mimeType }));
    const gray = await take({}, true);
    expect(gray).toMatchObject({
      uri: expect.stringMatching(/gray-\d+\.jpg$/),
      width: 2,
      height: 3,
      turned: 1,
    });
    expect(tools.encodePixels).toHaveBeenCalledWith(expect.objectContaining({ width: 2, height: 3 }), 95);

    // An encoder that returns no bytes counts as failed, and the colour photo is turned instead,
    // hence the width of 2000.
    tools.encodePixels.mockResolvedValue(new Uint8Array(0));
    expect(await take({}, true)).toMatchObject({ width: 2000, turned: 1 });
    await setPhotoSetting('grayscale', false);
    // Drops the calls of the two runs before, so the last check sees only the run with the setting
    // off.
    tools.readPixels.mockClear();
    await take({}, true);
    expect(tools.readPixels).not.toHaveBeenCalled();
  });
});

describe('the finished picture', () => {
  const PICTURE: PickedImage = { uri: 'file:///p', width: 1000, height: 800, mimeType: 'image/jpeg' };
  // Runs after the outer setup, so the picture lands in the new map.
  beforeEach(() => {
    keep(PICTURE.uri, 1000, 800);
    tools.fileSize.mockResolvedValue(1000);
  });

  // The left edge rounds to 101 and the top rises to 0, which leaves 1000 - 101 = 899 of width.
  // With a turn of -1, that is 270 degrees, the picture is 800 by 1000 and the box is read in
  // those turned measures, so 100 remains on each side.
  it('is cut inside its edges, after the turn', async () => {
    await finishImage(PICTURE, { x: 100.6, y: -5, w: 99999, h: 20 });
    expect(made[0]?.changes.crop).toEqual({ originX: 101, originY: 0, width: 899, height: 20 });
    const turned = await finishImage(PICTURE, { x: 700, y: 900, w: 500, h: 500 }, -1);
    expect(made[1]?.changes).toMatchObject({
      degrees: 270,
      crop: { originX: 700, originY: 900, width: 100, height: 100 },
    });
    expect(turned).toEqual({ uri: 'file:///made-2.jpg', width: 100, height: 100, mimeType: 'image/jpeg' });
  });

  // 972,800 bytes is still accepted at the first try, while one byte more leads to the next lower
  // quality. The last row shows the end of the ladder: after 0.6 the result is taken even though
  // it is too big.
  it.each([
    [[972_800], [0.85]],
    [
      [972_801, 972_801, 900_000],
      [0.85, 0.75, 0.68],
    ],
    [
      [2e6, 2e6, 2e6, 2e6],
      [0.85, 0.75, 0.68, 0.6],
    ],
  ])('of %j bytes is encoded at %j, always from the original', async (sizes, qualities) => {
    // Queued in order, one size for each attempt.
    for (const size of sizes) tools.fileSize.mockResolvedValueOnce(size);
    const { uri } = await finishImage(PICTURE, null);
    expect(made.map(({ quality }) => quality)).toEqual(qualities);
    expect(made.every(({ from }) => from === PICTURE.uri)).toBe(true);
    // Only the original and the final file remain, so each rejected attempt was deleted.
    expect([...stored.keys()]).toEqual([PICTURE.uri, uri]);
  });

  // Four quarter turns are a full circle, and the very same object comes back without a new file.
  // One turn back puts the box at x = 200, its old y, and at y = 1000 - 100 - 300 = 600, with its
  // sides swapped.
  it('is turned with its box', async () => {
    const picture = { ...PICTURE, box: { x: 100, y: 200, w: 300, h: 400 }, autoSend: true };
    expect(await turnImage(picture, 4)).toBe(picture);
    expect(await turnImage(picture, -1)).toMatchObject({
      width: 800,
      height: 1000,
      autoSend: true,
      box: { x: 200, y: 600, w: 400, h: 300 },
    });
    expect(made[0]).toMatchObject({ quality: 0.95, changes: { degrees: 270 } });
  });

  // A `content:` address belongs to another provider on the phone, so it must never reach
  // `deleteFile`.
  it('leaves files of others alone', () => {
    removeFile('content://media/1');
    expect(tools.deleteFile).not.toHaveBeenCalled();
  });
});

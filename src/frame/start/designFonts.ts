import { createObservable, useObservable } from '@/core/observable';
import { designFontFiles } from '@/design/fontFiles';
import { loadFonts } from '@/platform/fonts';

const settled = createObservable(false);
const settle = () => settled.set(true);

// Asked for while the rest of the app is still being read. Without its font the app draws with that of the phone.
loadFonts(designFontFiles).then(settle, settle);

/** Whether the faces of the design font have been loaded, or have failed to. */
export const useDesignFontsSettled = () => useObservable(settled);

import { addGlyphs } from './MdiIcon';
import { LATER_GLYPHS } from './mdiLaterGlyphs.generated';

// Imported by whatever stands above the signed-in screens.
addGlyphs(LATER_GLYPHS);

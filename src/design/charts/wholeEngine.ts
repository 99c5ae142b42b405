// One script for all of it: what two scripts shared would be loaded at every start. Its larger half runs only when asked.
export { registerGeoMap } from './advancedEngine';
export { openDrawing } from './drawing';

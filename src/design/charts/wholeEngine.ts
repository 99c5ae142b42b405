// The engine is one script: what two scripts share would be loaded at every start. `advancedEngine`, the larger half,
// runs only when it is first used.
export { registerGeoMap } from './advancedEngine';
export { openDrawing } from './drawing';

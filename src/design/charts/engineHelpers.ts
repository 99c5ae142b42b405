/**
 * The engine's compiled code takes its helpers from the default export of `tslib`. That package marks itself
 * as an ES module without one, so the bundler hands over nothing. Import this before any part of the engine.
 */
const helpers: Record<string, unknown> = require('tslib');
helpers.default ??= helpers;

export {};

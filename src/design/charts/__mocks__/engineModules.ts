/** Jest has no `import()`; the engine itself is the real one. */
export const importDrawing = async () => jest.requireActual<typeof import('../drawing')>('../drawing');
export const importAdvancedEngine = async () =>
  jest.requireActual<typeof import('../advancedEngine')>('../advancedEngine');

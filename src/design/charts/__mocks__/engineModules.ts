/** Jest has no `import()`; the engine itself is the real one. */
export const importEngine = async () => jest.requireActual<typeof import('../wholeEngine')>('../wholeEngine');

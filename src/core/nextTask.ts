/** Gives pending promises time to settle, and the query cache time to update the screens. */
export const nextTask = () => new Promise((resolve) => setTimeout(resolve, 0));

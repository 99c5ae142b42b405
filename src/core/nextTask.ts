/** Lets pending promises settle, and the caches of the server's state reach the screen. */
export const nextTask = () => new Promise((resolve) => setTimeout(resolve, 0));

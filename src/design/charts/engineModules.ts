/** The only way to the chart engine. It imports when called, so that no start-up script carries it. */
export const importEngine = () => import('./wholeEngine');

/** The only ways to the chart engine. They import when called, so that no start-up script carries it. */
export const importDrawing = () => import('./drawing');
export const importAdvancedEngine = () => import('./advancedEngine');

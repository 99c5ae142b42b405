/** On its own, so that tests can replace it: Jest has no `import()`. */
export const importBarcodeScanner = () => import('./BarcodeScanner');

/*
 * Joins the two steps of reading a code: the scanner while `isScanning` holds, then a sheet with
 * the result. The parent owns whether the scanner is open, while the result is kept here until the
 * sheet is closed.
 */
import { lazy, Suspense, useState } from 'react';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import type { BarcodeResult } from '../../protocol/records';
import { BarcodeResultSheet } from './BarcodeResultSheet';
import { importBarcodeScanner } from './barcodeScannerModule';

/**
 * The scanner's module is loaded only when it is first drawn. `lazy` expects a default export, so
 * the named one is wrapped.
 */
const BarcodeScanner = lazy(async () => ({ default: (await importBarcodeScanner()).BarcodeScanner }));

type BarcodeReadingProps = Pick<
  React.ComponentProps<typeof BarcodeResultSheet>,
  'cartQtyOf' | 'onAddToCart'
> & {
  isScanning: boolean;
  /** Closes the scanner. */
  onClose: () => void;
  onFail: (reason: string) => void;
};

/** The scanner while it is open, and then what the code stands for. */
export function BarcodeReading({ isScanning, onClose, onFail, ...cart }: BarcodeReadingProps) {
  const [result, setResult] = useState<BarcodeResult | null>(null);
  return (
    <>
      {isScanning && (
        <Suspense fallback={null}>
          <BarcodeScanner
            onClose={onClose}
            onResult={(read) => {
              // The scanner does not close itself on a result or a failure; without this call it
              // would stay open along with the sheet.
              onClose();
              setResult(read);
            }}
            onFail={(reason) => {
              onClose();
              onFail(reason);
            }}
          />
        </Suspense>
      )}
      <SheetHolder sheet={result}>
        {(shown) => <BarcodeResultSheet {...cart} result={shown} onClose={() => setResult(null)} />}
      </SheetHolder>
    </>
  );
}

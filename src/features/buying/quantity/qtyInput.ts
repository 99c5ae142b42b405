import { useState } from 'react';
import { readTypedPieces } from '@/design/format/money';

/** A quantity as `QtyStepper` shows and changes it. */
export type QtyInput = {
  /** In pieces, as everywhere: what the text comes to while there is one. */
  qty: number;
  /** The text as it is being typed. */
  text?: string;
  /** What it shows isn't stored yet. */
  isUnsaved?: boolean;
  /** `qty`: what was typed comes to; null for an emptied field. */
  type: (text: string, qty: number | null) => void;
  step: (qty: number) => void;
  leave: () => void;
};

/** The quantity of a form with a button: an empty field means 0. */
export function useFormQty(qty: number, onChange: (qty: number) => void): QtyInput {
  const [text, setText] = useState<string>();
  return {
    qty,
    // Another quantity may have taken its place.
    text: text !== undefined && (readTypedPieces(text) ?? qty) === qty ? text : undefined,
    type(typed, next) {
      setText(typed);
      onChange(next ?? 0);
    },
    step(next) {
      setText(undefined);
      onChange(next);
    },
    leave: () => setText(undefined),
  };
}

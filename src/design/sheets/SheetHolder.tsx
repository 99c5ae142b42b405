import { createContext, Fragment, type ReactNode, use, useEffect, useState } from 'react';

/** Longer than a sheet takes to slide away. */
const GONE_MS = 400;

/** For a sheet in a `SheetHolder`: false once it is closed and only slides away. */
export const SheetOpenContext = createContext(true);

type SheetHolderProps<Sheet> = {
  /** Which sheet is open: one of a union, or true if there is only one. Null, false or undefined if none is open. */
  sheet: Sheet | null | false | undefined;
  /** Draws the sheet. It is unmounted once it has slid away, and each opening starts anew. */
  children: (sheet: Sheet) => ReactNode;
};

/** Keeps the sheet that was closed last until it has slid away. */
export function SheetHolder<Sheet>({ sheet, children }: SheetHolderProps<Sheet>) {
  const isOuterOpen = use(SheetOpenContext);
  const isOpen = sheet !== null && sheet !== undefined && sheet !== false;
  const [held, setHeld] = useState<{ sheet: Sheet; opening: number; isOpen: boolean } | null>(null);
  if (isOpen && !(held?.isOpen && held.sheet === sheet)) {
    // An open sheet that is given something else to show keeps its state; one that opens after a closing starts anew.
    setHeld({ sheet, opening: (held?.opening ?? 0) + (held?.isOpen ? 0 : 1), isOpen });
  }
  if (!isOpen && held?.isOpen) setHeld({ ...held, isOpen });

  useEffect(() => {
    if (isOpen) return;
    const timer = setTimeout(() => setHeld(null), GONE_MS);
    return () => clearTimeout(timer);
  }, [isOpen]);

  if (!held) return null;
  return (
    <SheetOpenContext value={held.isOpen && isOuterOpen}>
      <Fragment key={held.opening}>{children(held.sheet)}</Fragment>
    </SheetOpenContext>
  );
}

import { createContext, Fragment, type ReactNode, use, useEffect, useState } from 'react';

/** Longer than a sheet takes to slide away. */
const GONE_MS = 400;

/** Whether the sheet of the holder around it is still wanted. */
export const SheetOpenContext = createContext(true);

type SheetHolderProps<Sheet> = {
  /** What is open: one of a union, or true for a single sheet. */
  sheet: Sheet | null | false | undefined;
  /** Draws it; mounted only while it is open, so that each opening starts anew. */
  children: (sheet: Sheet) => ReactNode;
};

/** Keeps the sheet that was closed last until it has slid away. */
export function SheetHolder<Sheet>({ sheet, children }: SheetHolderProps<Sheet>) {
  const isOuterOpen = use(SheetOpenContext);
  const isOpen = sheet !== null && sheet !== undefined && sheet !== false;
  const [held, setHeld] = useState<{ sheet: Sheet; opening: number; isOpen: boolean } | null>(null);
  if (isOpen && !(held?.isOpen && held.sheet === sheet)) {
    // One sheet that changes what it shows goes on; after a closing the next one is new.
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

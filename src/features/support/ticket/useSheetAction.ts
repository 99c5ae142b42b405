import { useMutation } from '@tanstack/react-query';
import { use, useEffect, useRef } from 'react';
import { shownText } from '@/core/writes/failures';
import type { WriteResult } from '@/core/writes/writeTo';
import { sayDone } from '@/design/feedback/sayDone';
import { SheetOpenContext } from '@/design/sheets/SheetHolder';

const DONE = (title: string) => `«${title}» انجام شد.`;

type SheetAction<Input> = {
  /** Of the sheet. */
  title: string;
  act: (input: Input) => Promise<WriteResult>;
  onClose: () => void;
  /** Said of a failure when the server says nothing. */
  failed: string;
};

/** What a sheet does. It can be left meanwhile: a toast then says what became of it. */
export function useSheetAction<Input = void>({ title, act, onClose, failed }: SheetAction<Input>) {
  const isWanted = use(SheetOpenContext);
  const isOpen = useRef(false);
  useEffect(() => {
    isOpen.current = isWanted;
    return () => {
      isOpen.current = false;
    };
  }, [isWanted]);

  const { mutate, isPending, isSuccess, error } = useMutation({
    async mutationFn(input: Input) {
      const result = await act(input);
      if (isOpen.current) onClose();
      else sayDone(result, DONE(title));
    },
  });
  return {
    start: mutate,
    busy: isPending || isSuccess,
    // Nobody reads it in a sheet that was left.
    problem: isWanted && error ? shownText(error, failed) : null,
  };
}

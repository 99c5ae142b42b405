/**
 * How the field that is typed in stays in view above the keyboard, with its error or with what its search finds:
 *
 * - Screens and sheets end where the keyboard begins (`useKeyboardHeight`).
 * - `TypingInput` sets `typedField`: which field is typed in, and what contains it (`Surroundings`).
 * - `TypingScroll`, the scroll view of screens, sheets and lists, scrolls to the field and its `FieldArea`.
 * - `StepsAside` hides its content, such as a header, while the field needs that room.
 */
import { createContext, type PropsWithChildren, type RefObject, use, useRef, useState } from 'react';
import { type HostInstance, type StyleProp, View, type ViewStyle } from 'react-native';
import { createObservable, useObservable } from '@/core/observable';
import { useKeyboard } from './keyboard';

export type Area = RefObject<HostInstance | null>;

/** The window, the scroll view and the like that contain a component. */
type Surroundings = {
  /** The `OwnWindow`; null in the app's main window. */
  window: object | null;
  /** The nearest `TypingScroll`. */
  scroller: { showFirst(areas: readonly Area[]): void } | null;
  /** The outermost `FieldArea` in that `TypingScroll`. */
  area: Area | null;
  /** All `StepsAside` that contain it. */
  asides: readonly object[];
};

const NOWHERE: Surroundings = { window: null, scroller: null, area: null, asides: [] };
export const SurroundingsContext = createContext(NOWHERE);

/** Holds the content of a sheet or another window of its own: a field in it moves nothing in the windows below. */
export function OwnWindow({ children }: PropsWithChildren) {
  const [inside] = useState(() => ({ ...NOWHERE, window: {} }));
  return <SurroundingsContext value={inside}>{children}</SurroundingsContext>;
}

type FieldAreaProps = PropsWithChildren<{ style?: StyleProp<ViewStyle>; testID?: string }>;

/** A field with what stands under it, such as its error: `TypingScroll` keeps both in view while the user types. */
export function FieldArea(props: FieldAreaProps) {
  const view = useRef<HostInstance>(null);
  const around = use(SurroundingsContext);
  return (
    <SurroundingsContext value={around.area ? around : { ...around, area: view }}>
      <View {...props} ref={view} />
    </SurroundingsContext>
  );
}

export type TypedField = Surroundings & {
  input: Area;
  /** A search gets the rest of the screen for what it finds. */
  isSearch: boolean;
  /** False once the user has scrolled, or was shown a mistake elsewhere; true again with the next key at the latest. */
  staysInView: boolean;
};

/**
 * The field that was typed in last. On Android it keeps the focus, and stays here, when the keyboard is closed or a
 * sheet opens over it.
 */
export const typedField = createObservable<TypedField | null>(null);

/** The field that is typed in; null while the keyboard is closed. */
export function useTypedField(): TypedField | null {
  const field = useObservable(typedField);
  return useKeyboard() ? field : null;
}

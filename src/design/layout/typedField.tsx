/**
 * Whoever types sees little of a small phone. So the field that has the keyboard stands in view with what it brings up:
 * what scrolls brings it there (`TypingScroll`), and what is fixed steps aside (`StepsAside`).
 */
import { createContext, type PropsWithChildren, type RefObject, use, useRef, useState } from 'react';
import { type HostInstance, type StyleProp, View, type ViewStyle } from 'react-native';
import { createObservable, useObservable } from '@/core/observable';
import { useKeyboard } from './keyboard';

export type Area = RefObject<HostInstance | null>;

type Place = {
  /** Null in the app's own. */
  window: object | null;
  /** What scrolls there. */
  scroller: { showFirst(areas: readonly Area[]): void } | null;
  /** The field with all that stands under it. */
  area: Area | null;
  /** All `StepsAside` around it. */
  asides: readonly object[];
};

const NOWHERE: Place = { window: null, scroller: null, area: null, asides: [] };
export const PlaceContext = createContext(NOWHERE);

/** For the content of a window that lies over the others. */
export function OwnWindow({ children }: PropsWithChildren) {
  const [place] = useState(() => ({ ...NOWHERE, window: {} }));
  return <PlaceContext value={place}>{children}</PlaceContext>;
}

type FieldAreaProps = PropsWithChildren<{ style?: StyleProp<ViewStyle>; testID?: string }>;

/** A field with what stands under it, such as the reason of a refusal: seen together while one types. */
export function FieldArea(props: FieldAreaProps) {
  const view = useRef<HostInstance>(null);
  const around = use(PlaceContext);
  return (
    <PlaceContext value={around.area ? around : { ...around, area: view }}>
      <View {...props} ref={view} />
    </PlaceContext>
  );
}

export type TypedField = Place & {
  input: Area;
  /** What it finds fills the rest of the screen. */
  isSearch: boolean;
  /** False once its user has scrolled on. */
  staysInView: boolean;
};

/** The field that had the focus last. It may keep it without the keyboard, and in a window that lies below. */
export const typedField = createObservable<TypedField | null>(null);

/** The field that is typed in with the keyboard open. */
export function useTypedField(): TypedField | null {
  const field = useObservable(typedField);
  return useKeyboard() ? field : null;
}

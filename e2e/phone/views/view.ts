/** What React's native nodes become on the phone. */
import type { Node as YogaNode } from 'yoga-layout';
import type { TextContent } from './text';

// biome-ignore lint/suspicious/noExplicitAny: What React hands over is described by no types.
export type Props = Record<string, any>;

/** All versions of one native node. */
export type Family = { tag: number; name: string; instance: unknown; view?: View; forced?: Props };
/** React never changes a node: it makes another one of the same family. */
export type ShadowNode = { family: Family; props: Props; children: ShadowNode[] };

export type Frame = { x: number; y: number; width: number; height: number };

export type View = {
  family: Family;
  node: ShadowNode | undefined;
  props: Props;
  /** The root has none. */
  parent: View | undefined;
  children: View[];
  yoga: YogaNode;
  /** What `yoga` was given last. */
  layoutStyle: Record<string, unknown>;
  el: HTMLElement;
  frame?: Frame;
  toldFrame?: string;
  text?: TextContent;
  /** Where a text is measured. Beside a baseline, that is a leaf within a box, whose baseline `marker` tells. */
  leaf?: YogaNode;
  marker?: YogaNode;
  field?: HTMLInputElement | HTMLTextAreaElement;
  /** How often the user has changed the text of the field. */
  typed: number;
};

export const viewOf = (target: ShadowNode | null | undefined): View | undefined => target?.family?.view;

const TEXTS = new Set(['RCTText', 'RCTSelectableText']);
export const isText = (name: string) => TEXTS.has(name);
/** Parts of a text and their wording. */
export const isInText = (name: string) => name === 'RCTRawText' || name === 'RCTVirtualText';
export const isDrawing = (name: string) => name.startsWith('RNSVGSvgView');
export const isField = (name: string) => name === 'AndroidTextInput';
export const isScroller = (name: string) => name === 'RCTScrollView' || isRowScroller(name);
export const isRowScroller = (name: string) => name === 'AndroidHorizontalScrollView';
export const isWindow = (name: string) => name.endsWith('ModalHostView');

/** What is laid out and drawn as a plain box, some with a picture of their own. */
const BOXES = new Set([
  'AndroidHorizontalScrollContentView',
  'AndroidProgressBar',
  'AndroidSwipeRefreshLayout',
  'RCTImageView',
  'RCTView',
  'RNCSafeAreaProvider',
  'RNSScreen',
  'RNSScreenContainer',
  'RNSScreenContentWrapper',
  'RNSScreenStack',
  'RNSScreenStackHeaderConfig',
  'ViewManagerAdapter_ExpoImage',
]);
export const isBox = (name: string) => BOXES.has(name);

export type Direction = 'rtl' | 'ltr';
/** The app is written from right to left, but for the parts that say otherwise. */
export function directionOf({ props, parent }: View): Direction {
  if (props.direction === 'ltr' || props.direction === 'rtl') return props.direction;
  return parent ? directionOf(parent) : 'rtl';
}

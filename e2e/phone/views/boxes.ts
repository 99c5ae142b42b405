/** Draws views as plain boxes of the page. */
import { send } from '../events';
import { addressOf } from '../modules/files';
import { fetch, URL } from '../originals';
import { colorOf, cssOf } from './text';
import { directionOf, isRowScroller, isScroller, isText, isWindow, type Props, type View } from './view';

const CORNERS = ['TopLeft', 'TopRight', 'BottomLeft', 'BottomRight'] as const;
/** What a browser calls the roles of Android. */
const ROLES: Record<string, string> = {
  header: 'heading',
  image: 'img',
  imagebutton: 'button',
  adjustable: 'slider',
};

export function drawBox(view: View): void {
  const { props: p, el, family } = view;
  describe(isWindow(family.name) ? { role: 'dialog', ...p } : p, view.field ?? el);
  const { left, top, width, height, padding, borderWidth } = el.style;
  el.style.cssText = cssOf({
    left,
    top,
    width,
    height,
    padding,
    'border-width': borderWidth,
    'background-color': colorOf(p.backgroundColor),
    opacity: p.opacity,
    'z-index': p.zIndex ?? (p.elevation && Math.round(p.elevation)),
    display: p.display === 'none' || p.activityState === 0 ? 'none' : undefined,
    transform: transformOf(p.transform),
    'transform-origin': [p.transformOrigin ?? []].flat().map(lengthOf).join(' '),
    'box-shadow': shadowOf(p.boxShadow),
    'backface-visibility': p.backfaceVisibility,
    'border-style': p.borderStyle,
    ...overflowOf(view),
    ...edgesOf(view),
  });
  drawTouches(view);
  if (family.name === 'ViewManagerAdapter_ExpoImage' || family.name === 'RCTImageView') {
    drawPicture(view);
  }
  if (family.name === 'AndroidProgressBar') el.classList.add('spinner');
}

/** A field is read out as what it holds or suggests, in place of its label: its hint names it. */
function labelOf(p: Props, el: HTMLElement): string | undefined {
  if (p.importantForAccessibility === 'no-hide-descendants') return undefined;
  const isField = el instanceof HTMLInputElement || el instanceof HTMLTextAreaElement;
  return isField ? p.accessibilityHint : p.accessibilityLabel;
}

/** What a test finds an element by, and a screen reader is told. */
function describe(p: Props, el: HTMLElement): void {
  const role = p.role ?? p.accessibilityRole;
  const state = p.accessibilityState ?? {};
  const attributes: Record<string, unknown> = {
    'data-testid': p.testID,
    role: ROLES[role] ?? role,
    'aria-label': labelOf(p, el),
    'aria-valuetext': p.accessibilityValue?.text,
    'aria-live': p.accessibilityLiveRegion,
    'aria-disabled': state.disabled,
    'aria-selected': state.selected,
    'aria-checked': state.checked,
    'aria-expanded': state.expanded,
    'aria-busy': state.busy,
    'aria-hidden': p.importantForAccessibility === 'no-hide-descendants' || undefined,
  };
  for (const [name, value] of Object.entries(attributes)) {
    if (value == null || value === '' || value === 'none') el.removeAttribute(name);
    else el.setAttribute(name, String(value));
  }
}

function overflowOf({ props: p, family: { name } }: View) {
  if (isScroller(name)) {
    const [across, down] = isRowScroller(name) ? ['auto', 'hidden'] : ['hidden', 'auto'];
    return p.scrollEnabled === false ? { overflow: 'hidden' } : { 'overflow-x': across, 'overflow-y': down };
  }
  // Unlike "hidden", "clip" keeps the page from scrolling a box that no finger could move.
  return {
    overflow: p.overflow === 'hidden' || p.overflow === 'scroll' || isText(name) ? 'clip' : undefined,
  };
}

/** The colours of the borders and the corners. Plain views turn left and right with the layout; others keep them. */
function edgesOf(view: View) {
  const { props: p, family } = view;
  const isRtl = directionOf(view) === 'rtl';
  const turns = isRtl && !/Image|Text/.test(family.name);
  const sideOf = (nameOf: (side: string) => string, side: 'Left' | 'Right') => {
    const named = turns ? (side === 'Left' ? 'Right' : 'Left') : side;
    return p[nameOf(named)] ?? p[nameOf((side === 'Right') === isRtl ? 'Start' : 'End')];
  };
  const css: Record<string, unknown> = { 'border-color': colorOf(p.borderColor) ?? 'black' };
  for (const side of ['Top', 'Bottom']) {
    css[`border-${side.toLowerCase()}-color`] = colorOf(p[`border${side}Color`]);
  }
  for (const side of ['Left', 'Right'] as const) {
    css[`border-${side.toLowerCase()}-color`] = colorOf(sideOf((name) => `border${name}Color`, side));
  }
  for (const corner of CORNERS) {
    const [, down = '', across] = /(Top|Bottom)(Left|Right)/.exec(corner) ?? [];
    const radius = sideOf((name) => `border${down}${name}Radius`, across as 'Left' | 'Right');
    css[`border-${down.toLowerCase()}-${across?.toLowerCase()}-radius`] = lengthOf(radius ?? p.borderRadius);
  }
  return css;
}

/**
 * `pointerEvents` counts for all that lies in a view, whatever that says itself. A window lets no touch through to what
 * it covers, not even while its sheet slides away.
 */
function drawTouches(view: View): void {
  const isApart = isWindow(view.family.name);
  const around = isApart ? undefined : view.parent?.el.dataset.touches;
  const now = around === 'none' || around === 'box-only' ? 'none' : (view.props.pointerEvents ?? 'auto');
  view.el.style.pointerEvents = !isApart && (now === 'none' || now === 'box-none') ? 'none' : 'auto';
  if (view.el.dataset.touches === now) return;
  view.el.dataset.touches = now;
  for (const child of view.children) drawTouches(child);
}

const lengthOf = (value: unknown) => (typeof value === 'number' ? `${value}px` : value);
const angleOf = (value: unknown) => (typeof value === 'number' ? `${value}rad` : value);

function transformOf(parts: Props[] | undefined): string {
  const steps = (parts ?? []).flatMap((part) => Object.entries(part));
  return steps
    .map(([name, value]) => {
      if (name === 'matrix') return `${value.length === 16 ? 'matrix3d' : 'matrix'}(${value})`;
      if (name === 'perspective' || name.startsWith('translate')) {
        return `${name}(${[value].flat().map(lengthOf)})`;
      }
      return `${name}(${name.startsWith('scale') ? value : angleOf(value)})`;
    })
    .join(' ');
}

const shadowOf = (shadows: Props[] | undefined) =>
  (shadows ?? []).map(
    ({ offsetX = 0, offsetY = 0, blurRadius = 0, spreadDistance = 0, color, inset }) =>
      `${inset ? 'inset ' : ''}${[offsetX, offsetY, blurRadius, spreadDistance].map(lengthOf).join(' ')} ${colorOf(color) ?? 'black'}`,
  );

async function drawPicture({ family, props: p, el }: View): Promise<void> {
  const source = [p.source ?? p.src].flat()[0];
  const uri: string | undefined = typeof source === 'string' ? source : source?.uri;
  const image = el.querySelector('img') ?? document.createElement('img');
  if (!uri) return image.remove();
  el.prepend(image);
  const fit = p.contentFit ?? { stretch: 'fill', center: 'none' }[p.resizeMode as string] ?? p.resizeMode;
  image.style.cssText = `width:100%;height:100%;object-fit:${fit ?? 'cover'};border-radius:inherit`;
  if (image.dataset.uri === uri) return;
  image.dataset.uri = uri;
  send(family, 'topLoadStart');
  try {
    image.src = await sourceOf(uri, source.headers);
    await image.decode();
    const { naturalWidth: width, naturalHeight: height } = image;
    send(family, 'topLoad', { source: { uri, url: uri, width, height }, cacheType: 'none' });
    send(family, family.name === 'RCTImageView' ? 'topLoadEnd' : 'topDisplay');
  } catch (error) {
    if (image.dataset.uri === uri) send(family, 'topError', { error: String(error) });
  }
}

/** The page's pictures send no headers: a file that wants some is fetched first. */
async function sourceOf(uri: string, headers?: Record<string, string>): Promise<string> {
  if (!headers || !Object.keys(headers).length) return addressOf(uri);
  const reply = await fetch(uri, { headers });
  if (!reply.ok) throw new Error(`Status ${reply.status}`);
  return URL.createObjectURL(await reply.blob());
}

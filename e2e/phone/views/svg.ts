/** Draws the nodes of react-native-svg. */
import { colorOf } from './text';
import type { Props, ShadowNode } from './view';

const SVG = 'http://www.w3.org/2000/svg';
const PLAIN = 'x y x1 y1 x2 y2 cx cy r rx ry fx fy width height d dx dy'.split(' ');
const CAPS = ['butt', 'round', 'square'];
const JOINS = ['miter', 'round', 'bevel'];
let drawn = 0;

function make(tag: string, attributes: Record<string, unknown>, children: Element[] = []): SVGElement {
  const element = document.createElementNS(SVG, tag) as SVGElement;
  for (const [name, value] of Object.entries(attributes)) {
    if (value !== undefined && value !== null) element.setAttribute(name, [value].flat().join(' '));
  }
  element.append(...children);
  return element;
}

export function drawingOf({ props, children }: ShadowNode): SVGElement {
  const { minX = 0, minY = 0, vbWidth, vbHeight, align, meetOrSlice, color } = props;
  drawn += 1;
  // Two drawings may use the same names for their parts.
  const idOf = (name: string) => `drawing-${drawn}-${name}`;
  return make(
    'svg',
    {
      style: `position:absolute;inset:0;width:100%;height:100%;color:${colorOf(color) ?? 'black'}`,
      viewBox: vbWidth ? [minX, minY, vbWidth, vbHeight] : undefined,
      preserveAspectRatio: align && `${align} ${meetOrSlice === 1 ? 'slice' : 'meet'}`,
    },
    children.map((child) => partOf(child, idOf, true)),
  );
}

const matrixOf = (numbers?: number[]) => numbers && `matrix(${numbers.join(',')})`;

function partOf({ family, props, children }: ShadowNode, idOf: (name: string) => string, isTop = false) {
  const name = family.name.replace('RNSVG', '');
  const tag = { Group: 'g', TSpan: 'tspan' }[name] ?? name.charAt(0).toLowerCase() + name.slice(1);
  const attributes: Record<string, unknown> = { id: props.name && idOf(props.name), ...fontOf(props.font) };
  for (const key of PLAIN) attributes[key] = props[key];
  if (tag.endsWith('Gradient')) {
    attributes.gradientUnits = props.gradientUnits === 1 ? 'userSpaceOnUse' : undefined;
    attributes.gradientTransform = matrixOf(props.gradientTransform);
    return make(tag, attributes, stopsOf(props.gradient ?? []));
  }
  const brushOf = (value: Props | number | null | undefined) => {
    if (typeof value === 'number') return colorOf(value);
    if (value?.type === 0) return colorOf(value.payload);
    if (value?.type === 1) return `url(#${idOf(value.brushRef)})`;
    return value ? 'currentColor' : 'none';
  };
  const styles: Record<string, () => unknown> = {
    fill: () => brushOf(props.fill),
    fillOpacity: () => props.fillOpacity,
    fillRule: () => (props.fillRule === 0 ? 'evenodd' : 'nonzero'),
    stroke: () => brushOf(props.stroke),
    strokeOpacity: () => props.strokeOpacity,
    strokeWidth: () => props.strokeWidth,
    strokeLinecap: () => CAPS[props.strokeLinecap],
    strokeLinejoin: () => JOINS[props.strokeLinejoin],
    strokeDasharray: () => props.strokeDasharray,
    strokeDashoffset: () => props.strokeDashoffset,
  };
  // A style counts only where it was named; otherwise it comes from the group around.
  for (const key of props.propList ?? []) {
    attributes[key.replace(/[A-Z]/g, (letter: string) => `-${letter.toLowerCase()}`)] = styles[key]?.();
  }
  Object.assign(attributes, {
    transform: matrixOf(props.matrix),
    // The outermost group repeats the opacity of the view, which has its own.
    opacity: isTop ? undefined : props.opacity,
    'clip-path': props.clipPath && `url(#${idOf(props.clipPath)})`,
  });
  const element = make(tag, attributes);
  if (props.content != null) element.append(String(props.content));
  element.append(...children.map((child): SVGElement => partOf(child, idOf)));
  return element;
}

const fontOf = (font: Props = {}) => ({
  'font-size': font.fontSize,
  'font-family': font.fontFamily,
  'font-weight': font.fontWeight,
  'text-anchor': font.textAnchor,
});

function stopsOf(gradient: number[]): SVGElement[] {
  const stops: SVGElement[] = [];
  for (let at = 0; at < gradient.length; at += 2) {
    stops.push(make('stop', { offset: gradient[at], 'stop-color': colorOf(gradient[at + 1]) }));
  }
  return stops;
}

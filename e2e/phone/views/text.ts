/** Texts: worded by React's nodes, measured and drawn by the page under Android's rules. */
import { MeasureMode } from 'yoga-layout';
import { FontFace, fetch } from '../originals';
import { screen } from '../screen';
import type { Direction, Props, ShadowNode } from './view';

export type TextContent = { html: string; plain: string; lines: number; align: string | undefined };
type Size = { width: number; height: number };

const INHERITED = [
  'color',
  'fontFamily',
  'fontSize',
  'fontWeight',
  'fontStyle',
  'fontVariant',
  'lineHeight',
  'letterSpacing',
  'textDecorationLine',
];

/** React Native sends colours as numbers. */
export function colorOf(value: unknown): string | undefined {
  if (typeof value !== 'number') return typeof value === 'string' ? value : undefined;
  const bits = value >>> 0;
  return `rgba(${(bits >> 16) & 255}, ${(bits >> 8) & 255}, ${bits & 255}, ${(bits >>> 24) / 255})`;
}

const ESCAPES: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' };
const escaped = (text: string) => text.replace(/[&<>"]/g, (sign) => ESCAPES[sign] ?? '');

const ISOLATED = /[\u2066-\u2068][^\u2069]*\u2069/g;
const STRONG = /[\p{L}\u200e\u200f]/u;
const STRONG_RTL = /[\p{Script=Arabic}\p{Script=Hebrew}\u200f]/u;
/** The first strong letter decides; without one, the layout does. */
export function writingOf(text: string, layout: Direction): Direction {
  const letter = text.replace(ISOLATED, '').match(STRONG)?.[0];
  if (!letter) return layout;
  return STRONG_RTL.test(letter) ? 'rtl' : 'ltr';
}

// ---- Fonts

const ROBOTO = 1.172;
/** How tall a line of each family is without a `lineHeight`, in parts of the font's size. */
const lineHeights = new Map<string, number>();

/** With the padding that Android gives a text, it reaches from the highest to the lowest glyph of its font. */
function lineHeightOf(font: DataView): number {
  for (let at = 12; at < 12 + 16 * font.getUint16(4); at += 16) {
    if (font.getUint32(at) !== 0x68656164) continue; // The table "head"
    const head = font.getUint32(at + 8);
    return (font.getInt16(head + 42) - font.getInt16(head + 38)) / font.getUint16(head + 18);
  }
  return ROBOTO;
}

export async function loadFont(family: string, address: string): Promise<void> {
  const file = await (await fetch(address)).arrayBuffer();
  lineHeights.set(family, lineHeightOf(new DataView(file)));
  document.fonts.add(await new FontFace(family, file).load());
  known.clear();
}

// ---- Wording

/** Android takes whole pixels. */
const roundedUp = (length: number) => Math.ceil(length * screen.scale - 0.001) / screen.scale;

export function fontCss({ fontFamily, color, ...p }: Props): string {
  const scale = p.allowFontScaling === false ? 1 : screen.fontScale;
  // Of the size alone, as on Android.
  const fontScale = Math.min(scale, p.maxFontSizeMultiplier || scale);
  const fontSize = roundedUp((p.fontSize ?? 14) * fontScale);
  const height = p.lineHeight
    ? roundedUp(p.lineHeight * scale)
    : fontSize * (lineHeights.get(fontFamily) ?? ROBOTO);
  const css: Record<string, unknown> = {
    'font-family': `${fontFamily ? `'${fontFamily}',` : ''}Roboto,sans-serif`,
    'font-size': `${fontSize}px`,
    'line-height': `${height}px`,
    color: colorOf(color),
    'font-weight': p.fontWeight,
    'font-style': p.fontStyle,
    'font-variant': p.fontVariant?.length ? [p.fontVariant].flat().join(' ') : undefined,
    'letter-spacing': p.letterSpacing && `${p.letterSpacing * scale}px`,
    'text-decoration': p.textDecorationLine,
    background: colorOf(p.backgroundColor),
  };
  return cssOf(css);
}

export const cssOf = (css: Record<string, unknown>) =>
  Object.entries(css)
    .filter(([, value]) => value !== undefined && value !== null && value !== '')
    .map(([name, value]) => `${name}:${value}`)
    .join(';');

type Piece = { text: string; css: string; tag: number };

function piecesOf({ family, children }: ShadowNode, style: Props): Piece[] {
  return children.flatMap((child) => {
    if (child.family.name === 'RCTRawText') {
      return { text: child.props.text ?? '', css: fontCss(style), tag: family.tag };
    }
    const own: Props = { ...style, backgroundColor: child.props.backgroundColor };
    for (const key of INHERITED) if (child.props[key] != null) own[key] = child.props[key];
    return piecesOf(child, own);
  });
}

export function contentOf(paragraph: ShadowNode, layout: Direction): TextContent {
  const { backgroundColor: _drawnByTheBox, ...style } = paragraph.props;
  const pieces = piecesOf(paragraph, style);
  const rows: Piece[][] = [[]];
  for (const piece of pieces) {
    piece.text.split('\n').forEach((text, index) => {
      if (index) rows.push([]);
      rows.at(-1)?.push({ ...piece, text });
    });
  }
  const base = escaped(fontCss(style));
  const html = rows.map((row) => {
    const text = row.map((piece) => piece.text).join('');
    const spans = row.map(
      (piece) => `<span data-tag="${piece.tag}" style="${escaped(piece.css)}">${escaped(piece.text)}</span>`,
    );
    return `<div dir="${writingOf(text, layout)}" style="${base}">${text ? spans.join('') : '&#8203;'}</div>`;
  });
  return {
    html: html.join(''),
    plain: pieces.map((piece) => piece.text).join(''),
    lines: style.numberOfLines ?? 0,
    align: style.textAlign,
  };
}

/** What measured and drawn texts have in common. */
export const blockCss = (lines: number) =>
  `white-space:pre-wrap;overflow-wrap:anywhere;${
    lines
      ? `display:-webkit-box;-webkit-box-orient:vertical;-webkit-line-clamp:${lines};overflow:hidden;`
      : ''
  }`;

// ---- Measuring

const ruler = document.createElement('div');
const rulers = document.createElement('div');
rulers.style.cssText = 'position:fixed;width:0;height:0;visibility:hidden;contain:layout';
// Closed: a test that looks for a text must not find it here.
rulers.attachShadow({ mode: 'closed' }).append(ruler);
document.body.append(rulers);
const known = new Map<string, Size>();

function sizeAt(content: TextContent, width: string, lines: number): Size {
  // A view that is drawn anew has another tag, and the same size.
  const key = `${width}|${lines}|${content.html.replace(/ data-tag="\d+"/g, '')}`;
  let size = known.get(key);
  if (!size) {
    ruler.style.cssText = `position:absolute;width:${width};${blockCss(lines)}`;
    ruler.innerHTML = content.html;
    const box = ruler.getBoundingClientRect();
    size = { width: roundedUp(box.width), height: roundedUp(box.height) };
    known.set(key, size);
  }
  return size;
}

export function measureText(content: TextContent, width: number, mode: MeasureMode): Size {
  // Measured without a limit of lines: under one, the page would tell the width of the whole text.
  const natural = sizeAt(content, 'max-content', 0);
  if (!content.plain) return { width: 0, height: natural.height };
  const isWhole = !content.lines || !content.plain.includes('\n');
  if (isWhole && (mode === MeasureMode.Undefined || natural.width <= width)) return natural;
  if (mode === MeasureMode.Undefined) return sizeAt(content, 'max-content', content.lines);
  // Android rounds a fixed width up, and a limit down.
  const round = mode === MeasureMode.Exactly ? Math.ceil : Math.floor;
  const room = round(width * screen.scale) / screen.scale;
  return {
    width: Math.min(natural.width, room),
    height: sizeAt(content, `${room}px`, content.lines).height,
  };
}

/** Where the first line's letters stand, from the top of the text. */
export function baselineOf(content: TextContent): number {
  ruler.style.cssText = `position:absolute;width:max-content;${blockCss(0)}`;
  ruler.innerHTML = content.html;
  const mark = document.createElement('span');
  mark.style.cssText = 'display:inline-block;width:0;height:0';
  ruler.firstElementChild?.prepend(mark);
  return mark.getBoundingClientRect().bottom - ruler.getBoundingClientRect().top;
}

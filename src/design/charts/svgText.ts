const LETTER_CENTRE = 0.35;

/** The declarations of a `style` as attributes of their own, sizes without their unit. */
const attributesOf = (style: string): string =>
  style
    .replace(/font:[^;]*?([\d.]+px) ([^;]+)/, 'font-size:$1;font-family:$2')
    .split(';')
    .map((declaration) => declaration.split(':').map((part) => part.trim()))
    .map(([name, value]) => (name && value ? ` ${name}="${value.replace(/px$/, '')}"` : ''))
    .join('');

/**
 * The engine writes its drawing for a browser. The phone's vector view knows no style sheet, no styled
 * text and no central baseline, so the drawing says the same in plain attributes.
 */
export function plainSvg(svg: string): string {
  return svg
    .replace(/<style[\s\S]*?<\/style>/g, '')
    .replace(/ (?:class|pointer-events|ecmeta_\w+)="[^"]*"/g, '')
    .replace(/<text([^>]*)>/g, (_, written: string) => {
      const attributes = written.replace(/ style="([^"]*)"/, (_style, style: string) => attributesOf(style));
      if (!attributes.includes('dominant-baseline="central"')) return `<text${attributes}>`;
      const size = Number(/ font-size="([\d.]+)"/.exec(attributes)?.[1] ?? 12);
      const y = Number(/ y="([-\d.]+)"/.exec(attributes)?.[1] ?? 0);
      const rest = attributes.replace(/ (?:dominant-baseline|y)="[^"]*"/g, '');
      return `<text y="${Number((y + size * LETTER_CENTRE).toFixed(2))}"${rest}>`;
    });
}

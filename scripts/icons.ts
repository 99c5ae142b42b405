/** Writes the path data of the Material Design glyphs that the source names, and of no others. */
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join, resolve } from 'node:path';

const root = resolve(import.meta.dirname, '..');
const glyphFolder = join(root, 'node_modules/@mdi/svg/svg');

const known = new Set(readdirSync(glyphFolder).map((file) => file.replace(/\.svg$/, '')));
const sources = readdirSync(join(root, 'src'), { recursive: true, encoding: 'utf8' }).filter(
  (file) => /\.tsx?$/.test(file) && !/\.(generated|test)\.tsx?$/.test(file),
);

const used = new Set<string>();
for (const file of sources) {
  let iconLineBefore = false;
  for (const line of readFileSync(join(root, 'src', file), 'utf8').split('\n')) {
    const iconLine = /icon/i.test(line);
    if (iconLine || iconLineBefore) {
      for (const [, name] of line.matchAll(/['"]([a-z0-9-]+)['"]/g)) {
        if (name && known.has(name)) used.add(name);
      }
    }
    iconLineBefore = iconLine;
  }
}

function entryOf(name: string): string {
  const path = /<path d="([^"]+)"/.exec(readFileSync(join(glyphFolder, `${name}.svg`), 'utf8'))?.[1];
  if (!path) throw new Error(`No path data in the glyph ${name}`);
  return `  '${name}': '${path}',`;
}

const entries = [...used].sort().map(entryOf).join('\n');
writeFileSync(
  join(root, 'src/design/mdiGlyphs.generated.ts'),
  `// Written by \`npm run icons\`.\nexport const MDI_GLYPHS = {\n${entries}\n} as const;\n`,
);
console.log(`${used.size} glyphs`);

/** Writes the path data of the Material Design glyphs that the source names, and of no others. */
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join, resolve } from 'node:path';

const root = resolve(import.meta.dirname, '..');
const glyphFolder = join(root, 'node_modules/@mdi/svg/svg');
/** Whoever is not signed in sees the widgets and these; all other glyphs come with the signed-in app. */
const FIRST = /^(?:design|frame\/(?:lock|password|registration|signIn|start))\//;

const known = new Set(readdirSync(glyphFolder).map((file) => file.replace(/\.svg$/, '')));
const sources = readdirSync(join(root, 'src'), { recursive: true, encoding: 'utf8' }).filter(
  (file) => /\.tsx?$/.test(file) && !/\.(generated|test)\.tsx?$/.test(file),
);

const used = new Set<string>();
const first = new Set<string>();
for (const file of sources) {
  let iconLineBefore = false;
  for (const line of readFileSync(join(root, 'src', file), 'utf8').split('\n')) {
    const iconLine = /icon/i.test(line);
    if (iconLine || iconLineBefore) {
      for (const [, name] of line.matchAll(/['"]([a-z0-9-]+)['"]/g)) {
        if (!name || !known.has(name)) continue;
        used.add(name);
        if (FIRST.test(file)) first.add(name);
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

function write(file: string, constant: string, names: string[]) {
  const entries = names.sort().map(entryOf).join('\n');
  writeFileSync(
    join(root, 'src/design', file),
    `// Written by \`npm run icons\`.\nexport const ${constant} = {\n${entries}\n} as const;\n`,
  );
}
write('mdiGlyphs.generated.ts', 'MDI_GLYPHS', [...first]);
write(
  'mdiLaterGlyphs.generated.ts',
  'LATER_GLYPHS',
  [...used].filter((name) => !first.has(name)),
);
console.log(`${used.size} glyphs, ${first.size} of them in the first script`);

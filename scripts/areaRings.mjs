/** Part of `npm run lint`: the areas of `src/features` may use each other, but not in a ring. */
import { globSync, readFileSync } from 'node:fs';
import { dirname, relative, resolve } from 'node:path';
import { root } from './install.mjs';

const features = resolve(root, 'src/features');
const IMPORTS = /(?:\bfrom|\bimport|\bimport\()\s*'(@\/features\/|\.\.?\/)([^']+)'/g;
const areaOf = (path) => relative(features, path).split('/')[0];

/** The areas that each area uses, with an import that shows it. */
const uses = new Map();
for (const file of globSync('**/*.{ts,tsx}', { cwd: features })) {
  const path = resolve(features, file);
  const own = uses.get(areaOf(path)) ?? new Map();
  uses.set(areaOf(path), own);
  for (const [, start, rest] of readFileSync(path, 'utf8').matchAll(IMPORTS)) {
    const base = start === '@/features/' ? features : resolve(dirname(path), start);
    const area = areaOf(resolve(base, rest));
    if (area !== areaOf(path) && area !== '..') own.set(area, `src/features/${file}`);
  }
}

function reaches(from, to, seen = new Set()) {
  if (seen.has(from)) return false;
  seen.add(from);
  return [...(uses.get(from)?.keys() ?? [])].some((next) => next === to || reaches(next, to, seen));
}

const inRings = [...uses].flatMap(([area, used]) =>
  [...used].filter(([other]) => reaches(other, area)).map(([other, file]) => `${area} → ${other}: ${file}`),
);
if (inRings.length) {
  console.error(`Areas import each other in a ring. What they share belongs in one of them, or below.`);
  console.error(inRings.join('\n'));
  process.exit(1);
}

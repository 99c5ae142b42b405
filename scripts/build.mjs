/** Builds what a browser opens when its sources have changed since the last build. */
import { createHash } from 'node:crypto';
import { existsSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { root, run } from './install.mjs';

const SOURCES = [
  'src',
  'assets',
  '.env',
  '.env.local',
  '.env.production',
  'app.config.ts',
  'babel.config.js',
  'metro.config.js',
  'package-lock.json',
  'tsconfig.json',
];
const BUILDS = {
  web: { name: 'the app for the browser', sources: SOURCES },
  kit: { name: 'the widget gallery for the browser', sources: [...SOURCES, 'kit'] },
  phone: { name: 'the app for the phone of the tests', sources: [...SOURCES, 'e2e/phone'] },
};
/** What a build for the local service is made with. */
export const SETTINGS = {
  TEJORIX_API_ROOT: '/erp',
  TEJORIX_PUSH_PROVIDER: 'fcm',
  TEJORIX_SUPPORT_PHONES: '0912-000-0000,021-9100-0000',
};

/** @param {keyof typeof BUILDS} build */
export const folderOf = (build) => join(root, 'dist', build);

function* filesIn(path) {
  if (!statSync(join(root, path)).isDirectory()) {
    yield path;
    return;
  }
  const entries = readdirSync(join(root, path), { withFileTypes: true });
  for (const entry of entries.sort((a, b) => (a.name < b.name ? -1 : 1))) {
    const inner = join(path, entry.name);
    if (entry.isDirectory()) yield* filesIn(inner);
    else if (!/\.test\.tsx?$/.test(entry.name)) yield inner;
  }
}

function stampOfSources(sources) {
  const settings = Object.entries(process.env).filter(([name]) => name.startsWith('TEJORIX_'));
  const hash = createHash('sha256').update(JSON.stringify([settings.sort(), SETTINGS]));
  const present = sources.filter((source) => existsSync(join(root, source)));
  for (const file of present.flatMap((source) => [...filesIn(source)])) {
    hash.update(file).update(readFileSync(join(root, file)));
  }
  return hash.digest('hex');
}

function readStamp(file) {
  try {
    return readFileSync(file, 'utf8');
  } catch {
    return undefined;
  }
}

/** @param {keyof typeof BUILDS} build */
export async function ensureBuilt(build) {
  const { name, sources } = BUILDS[build];
  const stampFile = join(folderOf(build), '.sources');
  const stamp = stampOfSources(sources);
  if (stamp === readStamp(stampFile)) return;
  console.log(`Building ${name} (about a minute) ...`);
  // An interrupted build must not pass for the earlier one.
  rmSync(stampFile, { force: true });
  await run('npm', ['run', `build:${build}`], {
    env: { ...SETTINGS, CI: '1', EXPO_OFFLINE: '1' },
    failure: `Building ${name} failed.`,
  });
  writeFileSync(stampFile, stamp);
}

/** Builds the app for the browser when its sources have changed since the last build. */
import { createHash } from 'node:crypto';
import { readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { root, run } from './install.mjs';

const SOURCES = ['src', 'assets', 'app.config.ts', 'babel.config.js', 'package-lock.json', 'tsconfig.json'];
const SETTINGS = { TEJORIX_API_ROOT: '/erp', TEJORIX_PUSH_PROVIDER: 'fcm' };
export const buildFolder = join(root, 'dist/web');
const stampFile = join(buildFolder, '.sources');

function* filesIn(path) {
  let entries;
  try {
    entries = readdirSync(join(root, path), { withFileTypes: true });
  } catch {
    yield path;
    return;
  }
  for (const entry of entries.sort((a, b) => (a.name < b.name ? -1 : 1))) {
    const inner = join(path, entry.name);
    if (entry.isDirectory()) yield* filesIn(inner);
    else if (!/\.test\.tsx?$/.test(entry.name)) yield inner;
  }
}

function stampOfSources() {
  const settings = Object.entries(process.env).filter(([name]) => name.startsWith('TEJORIX_'));
  const hash = createHash('sha256').update(JSON.stringify([settings.sort(), SETTINGS]));
  for (const file of SOURCES.flatMap((source) => [...filesIn(source)])) {
    hash.update(file).update(readFileSync(join(root, file)));
  }
  return hash.digest('hex');
}

function stampOfBuild() {
  try {
    return readFileSync(stampFile, 'utf8');
  } catch {
    return undefined;
  }
}

export async function ensureBuilt() {
  const stamp = stampOfSources();
  if (stamp === stampOfBuild()) return;
  console.log('Building the app for the browser (about a minute) ...');
  // An interrupted build must not pass for the earlier one.
  rmSync(stampFile, { force: true });
  await run('npm', ['run', 'build:web'], {
    env: { ...SETTINGS, CI: '1', EXPO_OFFLINE: '1' },
    failure: 'The app could not be built.',
  });
  writeFileSync(stampFile, stamp);
}

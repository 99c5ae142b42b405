/** Compiles the app for the phone (Hermes bytecode) and writes the native Android project beside it. */
import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { parseEnv } from 'node:util';
import { ensureInstalled, exitWith, root } from './install.mjs';

await ensureInstalled().catch(exitWith);
const env = { ...process.env, CI: '1', EXPO_OFFLINE: process.env.EXPO_OFFLINE ?? '1' };
for (const args of [
  ['export', '--platform', 'android', '--output-dir', 'dist/android'],
  ['prebuild', '--platform', 'android', '--no-install', '--clean'],
]) {
  const { status } = spawnSync('expo', args, { stdio: 'inherit', env });
  if (status !== 0) process.exit(status ?? 1);
}

// Gradle compiles the app once more. What it doesn't find then takes its default, as the local service does.
const file = join(root, '.env');
const kept = existsSync(file) ? parseEnv(readFileSync(file, 'utf8')) : {};
const passing = Object.keys(process.env).filter(
  (name) => name.startsWith('TEJORIX_') && process.env[name] !== kept[name],
);
if (passing.length) {
  console.warn(`\nGradle needs these settings too. Put them into .env, or into its environment:`);
  console.warn(passing.map((name) => `  ${name}`).join('\n'));
}

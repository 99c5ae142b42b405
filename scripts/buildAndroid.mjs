/** Compiles the app for the phone (Hermes bytecode) and writes the native Android project beside it. */
import { spawnSync } from 'node:child_process';
import { ensureInstalled, exitWith } from './install.mjs';

await ensureInstalled().catch(exitWith);
const env = { ...process.env, CI: '1', EXPO_OFFLINE: process.env.EXPO_OFFLINE ?? '1' };
for (const args of [
  ['export', '--platform', 'android', '--output-dir', 'dist/android'],
  ['prebuild', '--platform', 'android', '--no-install', '--clean'],
]) {
  const { status } = spawnSync('expo', args, { stdio: 'inherit', env });
  if (status !== 0) process.exit(status ?? 1);
}

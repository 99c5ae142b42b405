/** Builds the app and the widget gallery for the browser and runs the browser tests: `npm run e2e -- basket`. */
import { spawnSync } from 'node:child_process';
import { readdirSync } from 'node:fs';
import { ensureBuilt } from './build.mjs';
import { exitWith } from './install.mjs';

const run = (command, args, env = {}) => {
  const { status } = spawnSync(command, args, { stdio: 'inherit', env: { ...process.env, ...env } });
  if (status !== 0) process.exit(status ?? 1);
};

const [filter = ''] = process.argv.slice(2);
const files = readdirSync('e2e').filter((file) => file.endsWith('.e2e.ts') && file.includes(filter));
if (!files.length) {
  console.error(`No browser test is named like "${filter}".`);
  process.exit(1);
}
await ensureBuilt().catch(exitWith);
run('npm', ['run', '--silent', 'build:kit'], { CI: '1', EXPO_OFFLINE: '1' });
run('node', ['--import', 'tsx', '--test', '--test-concurrency=3', ...files.map((file) => `e2e/${file}`)]);

/** Builds what the browser tests open and runs them: `npm run e2e -- buying`. */
import { spawnSync } from 'node:child_process';
import { readdirSync, readFileSync } from 'node:fs';
import { availableParallelism } from 'node:os';
import { ensureBuilt } from './build.mjs';
import { exitWith } from './install.mjs';

const [filter = ''] = process.argv.slice(2);
const files = readdirSync('e2e')
  .filter((file) => file.endsWith('.e2e.ts') && file.includes(filter))
  .map((file) => `e2e/${file}`);
if (!files.length) {
  console.error(`No browser test is named like "${filter}".`);
  process.exit(1);
}
const sources = files.map((file) => readFileSync(file, 'utf8')).join();
const usual = process.env.E2E_DEVICE === 'browser' ? 'web' : 'phone';
const builds = new Set(
  [...sources.matchAll(/appUnderTest\((?:'(\w+)')?\)/g)].map(([, build = usual]) => build),
);
if (sources.includes('onEachDevice(')) builds.add(usual).add('web');
for (const build of builds) await ensureBuilt(build).catch(exitWith);
// A journey has a browser and a service of its own, which keep more than one core busy.
const atOnce = Math.max(3, Math.floor(0.75 * availableParallelism()));
const args = ['--import', 'tsx', '--test', `--test-concurrency=${atOnce}`, ...files];
process.exit(spawnSync('node', args, { stdio: 'inherit' }).status ?? 1);

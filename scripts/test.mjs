/**
 * `npm test`: installs what is missing, then checks types, lint, unit tests and browser tests.
 * Plain Node.js, because nothing may be installed yet.
 */
import { spawnSync } from 'node:child_process';
import { ensureInstalled, exitWith } from './install.mjs';

const STEPS = ['types', 'lint', 'unit', 'e2e'];

await ensureInstalled({ browser: true }).catch(exitWith);
const failed = STEPS.filter((step) => {
  console.log(`\n— ${step}`);
  return spawnSync('npm', ['run', '--silent', step], { stdio: 'inherit' }).status !== 0;
});
if (failed.length) {
  console.error(`\nFailed: ${failed.join(', ')}`);
  process.exit(1);
}

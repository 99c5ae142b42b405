/** The app in the browser with live reload (port 8081), against a local service (port 4000): `npm run watch`. */
import { spawn } from 'node:child_process';
import { SETTINGS } from './build.mjs';
import { ensureInstalled, exitWith } from './install.mjs';

await ensureInstalled().catch(exitWith);
const env = { ...process.env, ...SETTINGS, TEJORIX_API_ROOT: 'http://localhost:4000/erp' };
const children = [
  ['npm', ['run', '--silent', 'service']],
  ['npm', ['exec', '--', 'expo', 'start', '--web', '--localhost']],
].map(([command, args]) => spawn(command, args, { stdio: 'inherit', env }));
const endAll = () => {
  for (const child of children) child.kill();
};
for (const child of children) child.on('exit', endAll);
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, endAll);

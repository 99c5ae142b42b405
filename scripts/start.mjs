/**
 * Runs the whole app on this machine: `npm start`. It installs and builds what is missing, then serves the app
 * and the local service at one address. `npm start -- --port 4500` asks for another port.
 */
import { parseArgs } from 'node:util';
import { ensureBuilt, folderOf } from './build.mjs';
import { ensureInstalled, exitWith, SetupError } from './install.mjs';

function wantedPort() {
  const options = { port: { type: 'string', default: '4000' } };
  const port = Number(parseArgs({ options, strict: false }).values.port);
  if (Number.isInteger(port) && port > 0 && port < 65_536) return port;
  throw new SetupError('--port wants a number from 1 to 65535.');
}

try {
  const wanted = wantedPort();
  await ensureInstalled();
  await ensureBuilt('web');
  const { tsImport } = await import('tsx/esm/api');
  const { accountLines, startService } = await tsImport('../service/start.ts', import.meta.url);
  const { url, port } = await startService({
    port: wanted,
    buildFolder: folderOf('web'),
    findFreePort: true,
    log: () => {},
  }).catch((error) => {
    throw new SetupError(error.message);
  });
  if (port !== wanted) console.log(`Port ${wanted} is taken; using ${port}.`);
  console.log(`\nThe app:  ${url}/\n\nSign in with:\n  ${accountLines().join('\n  ')}\n\nCtrl-C ends it.`);
} catch (error) {
  exitWith(error);
}

/**
 * Runs the whole app on this machine: `npm start`. It installs and builds what is missing, then serves the app
 * and the local service at one address. `npm start -- --port 4500` asks for another port.
 */
import { buildFolder, ensureBuilt } from './build.mjs';
import { ensureInstalled, exitWith, SetupError } from './install.mjs';

const DEFAULT_PORT = 4000;

function wantedPort() {
  const at = process.argv.indexOf('--port');
  const port = at > 0 ? Number(process.argv[at + 1]) : DEFAULT_PORT;
  if (Number.isInteger(port) && port > 0 && port < 65_536) return port;
  throw new SetupError('--port wants a number from 1 to 65535.');
}

try {
  const wanted = wantedPort();
  await ensureInstalled();
  await ensureBuilt();
  const { tsImport } = await import('tsx/esm/api');
  const { accountLines, startService } = await tsImport('../service/start.ts', import.meta.url);
  const { url, port } = await startService({
    port: wanted,
    buildFolder,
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

/** Builds the gallery of the widget kit and serves it: `npm run kit`, or `npm run kit -- --port 4100`. */
import { execSync } from 'node:child_process';
import { resolve } from 'node:path';
import { serve } from '@hono/node-server';
import { Hono } from 'hono';
import { serveBuild } from '../service/staticFiles';

const root = resolve(import.meta.dirname, '..');
const portAt = process.argv.indexOf('--port');
const port = portAt > 0 ? Number(process.argv[portAt + 1]) : 4100;

execSync('npm run build:kit', { cwd: root, stdio: 'inherit' });
const { fetch } = new Hono().use(serveBuild(resolve(root, 'dist/kit')));
const server = serve({ fetch, port, hostname: '127.0.0.1' }, () => {
  console.log(`The widget kit: http://localhost:${port}/`);
});
server.on('error', (error: NodeJS.ErrnoException) => {
  console.error(
    error.code === 'EADDRINUSE' ? `Port ${port} is taken; give another with --port.` : error.message,
  );
  process.exit(1);
});

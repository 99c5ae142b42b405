/** Makes sure that what the project needs is there. Plain Node.js: it runs before anything is installed. */
import { spawn } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { BROWSER_NAMES, findOnPath, isExecutable } from './programs.mjs';

export const root = resolve(import.meta.dirname ?? new URL('.', import.meta.url).pathname, '..');

/** A failure that the developer can mend: it is shown without a stack. */
export class SetupError extends Error {}

/**
 * Ends the process with the reason; only an unforeseen failure shows where it happened. Ctrl-C can reach a tool
 * before it reaches this process: the short wait keeps the tool's end from being reported as a failure.
 * Whoever awaits it goes no further.
 */
export function exitWith(error) {
  return new Promise(() => {
    setTimeout(() => {
      console.error(error instanceof SetupError ? `\n${error.message}` : error);
      process.exit(1);
    }, 200);
  });
}

/** @type {Set<import('node:child_process').ChildProcess>} */
const running = new Set();

/** Each command runs in a process group of its own, so that whatever it started ends with it. */
function endAll() {
  for (const child of running) {
    try {
      if (child.pid) process.kill(-child.pid, 'SIGTERM');
    } catch {}
  }
}
process.on('exit', endAll);
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => process.exit(130));

/**
 * Runs a command quietly and shows the end of its output only when it fails.
 * @param {string} command
 * @param {string[]} args
 * @param {{ env?: Record<string, string>, failure: string }} options
 */
export function run(command, args, { env, failure }) {
  return new Promise((done, fail) => {
    let output = '';
    const child = spawn(command, args, {
      cwd: root,
      env: { ...process.env, ...env },
      detached: true,
      stdio: ['ignore', 'pipe', 'pipe'],
    });
    running.add(child);
    for (const stream of [child.stdout, child.stderr]) {
      stream.on('data', (data) => {
        output = (output + data).slice(-4000);
      });
    }
    child.on('error', (error) => fail(new SetupError(`${failure}\n${command}: ${error.message}`)));
    child.on('close', (code) => {
      running.delete(child);
      if (code === 0) done(undefined);
      else fail(new SetupError(`${output.trim()}\n\n${failure}`));
    });
  });
}

function packagesIn(file) {
  try {
    return JSON.parse(readFileSync(join(root, file), 'utf8')).packages ?? {};
  } catch {
    return {};
  }
}

/** Packages for other machines are missing rightly; every other must be there in the locked version. */
function packagesAreInstalled() {
  const installed = packagesIn('node_modules/.package-lock.json');
  return Object.entries(packagesIn('package-lock.json')).every(
    ([path, { version, optional, devOptional, peer }]) =>
      path === '' ||
      installed[path]?.version === version ||
      (!installed[path] && (optional || devOptional || peer)),
  );
}

/** The build tools want a newer Node.js than the scripts do. Where there is a package of it, `npm run` uses that. */
function assertBuildTools() {
  const [major, minor] = process.versions.node.split('.').map(Number);
  const isNewEnough = major > 22 || (major === 22 && minor >= 13);
  if (isNewEnough || isExecutable(join(root, 'node_modules/.bin/node'))) return;
  throw new SetupError(
    `On this kind of machine the build needs Node.js 22.13 or later; this is ${process.version}.`,
  );
}

async function ensureBrowser() {
  const named = process.env.CHROMIUM_PATH;
  if (named && isExecutable(named)) return;
  if (named) throw new SetupError(`CHROMIUM_PATH names ${named}, which is no program.`);
  if (findOnPath(BROWSER_NAMES)) return;
  const missing =
    'The browser tests need Chromium. Install it (on Debian: apt-get install chromium), or set CHROMIUM_PATH to the full path of a Chromium or Chrome.';
  const packageTool = findOnPath(['apt-get']);
  if (!packageTool || process.getuid?.() !== 0) throw new SetupError(missing);
  console.log('Installing Chromium ...');
  await run(packageTool, ['update'], { failure: missing });
  await run(packageTool, ['install', '--yes', '--no-install-recommends', 'chromium'], {
    env: { DEBIAN_FRONTEND: 'noninteractive' },
    failure: missing,
  });
  if (!findOnPath(BROWSER_NAMES)) throw new SetupError(missing);
}

/** Installs the locked packages when any is missing or has another version, and on demand a browser. */
export async function ensureInstalled({ browser = false } = {}) {
  if (Number(process.versions.node.split('.')[0]) < 20) {
    throw new SetupError(`Node.js 20 or later is needed; this is ${process.version}.`);
  }
  if (!packagesAreInstalled()) {
    console.log('Installing packages ...');
    await run('npm', ['ci', '--no-audit', '--no-fund'], {
      failure: 'The packages could not be installed. Check the network connection and try again.',
    });
  }
  assertBuildTools();
  if (browser) await ensureBrowser();
}

import { type ServerType, serve } from '@hono/node-server';
import { ACCOUNT_NOTES, createAccounts } from './accounts';
import { createService } from './app';

const PORTS_TO_TRY = 20;

type StartOptions = {
  port: number;
  /** Only this machine may connect unless a host says otherwise. */
  host?: string;
  buildFolder?: string;
  /** Takes the next free port when the wanted one is taken. */
  findFreePort?: boolean;
  log?: (line: string) => void;
};

/** The people who can sign in, one a line, for a developer to read. */
export const accountLines = () =>
  createAccounts().map(
    ({ mobileNumber, password }, index) => `${mobileNumber}  ${password}  ${ACCOUNT_NOTES[index]}`,
  );

/** Starts the local service with its control area open. */
export async function startService({
  port: wanted,
  host = '127.0.0.1',
  buildFolder,
  findFreePort = false,
  log = console.log,
}: StartOptions): Promise<{ url: string; port: number; close: () => void }> {
  const { fetch } = createService({ buildFolder, control: true, log });
  for (let port = wanted; ; port++) {
    try {
      const server = await new Promise<ServerType>((resolve, reject) => {
        const starting = serve({ fetch, port, hostname: host }, () => resolve(starting));
        starting.on('error', reject);
      });
      return { url: `http://localhost:${port}`, port, close: () => server.close() };
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code !== 'EADDRINUSE') throw error;
      if (!findFreePort || port >= wanted + PORTS_TO_TRY) {
        throw new Error(`Port ${port} is taken; give another with --port.`);
      }
    }
  }
}

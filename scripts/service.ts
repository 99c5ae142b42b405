/**
 * The local service alone: `npm run service -- --port 4200 --build dist/web`. `--host 0.0.0.0` lets other
 * machines in; the control area is open to whoever can reach it.
 */
import { parseArgs } from 'node:util';
import { startService } from '../service/start';

const { values } = parseArgs({
  options: {
    port: { type: 'string', default: '4000' },
    host: { type: 'string' },
    build: { type: 'string' },
  },
});

startService({ port: Number(values.port), host: values.host, buildFolder: values.build }).then(
  ({ url }) => console.log(`The local service: ${url}/`),
  (error: Error) => {
    console.error(error.message);
    process.exit(1);
  },
);

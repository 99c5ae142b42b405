/** Measures start-up, lists, pickers, buying and orders in the browser: `npm run bench`. Fails when a limit is exceeded. */
import { execFileSync } from 'node:child_process';
import { resolve } from 'node:path';
import { launchBrowser } from '../e2e/browser';
import { startService } from '../service/start';
import { measureAccounting } from './measures/accounting';
import { measureAssistant } from './measures/assistant';
import { measureBuying } from './measures/buying';
import { measureCheques } from './measures/cheques';
import { measureCredits } from './measures/credits';
import { measureCustomerCards } from './measures/customerCards';
import { measureHome } from './measures/home';
import { measureKit } from './measures/kit';
import { measureOrders } from './measures/orders';
import { measurePartners } from './measures/partners';
import { measurePersonnel } from './measures/personnel';
import { measureProducts } from './measures/products';
import { measureReports } from './measures/reports';
import { measureSales } from './measures/sales';
import { measureStartUp } from './measures/startUp';
import { measureSupport } from './measures/support';
import { measureWarehouse } from './measures/warehouse';

const root = resolve(__dirname, '..');
const MEASURES = {
  startUp: measureStartUp,
  home: measureHome,
  kit: measureKit,
  buying: measureBuying,
  sales: measureSales,
  orders: measureOrders,
  products: measureProducts,
  partners: measurePartners,
  credits: measureCredits,
  cheques: measureCheques,
  reports: measureReports,
  customerCards: measureCustomerCards,
  accounting: measureAccounting,
  personnel: measurePersonnel,
  support: measureSupport,
  warehouse: measureWarehouse,
  assistant: measureAssistant,
};

/** Apart from the builds that `npm start` and the browser tests keep. */
const folderOf = (name: string) => resolve(root, 'dist/bench', name);

function build(folder: string, settings: Record<string, string>) {
  console.log(`Building ${folder} ...`);
  execFileSync('expo', ['export', '--platform', 'web', '--output-dir', folderOf(folder)], {
    cwd: root,
    stdio: ['ignore', 'ignore', 'inherit'],
    env: { ...process.env, CI: '1', EXPO_OFFLINE: '1', ...settings },
  });
}

async function main() {
  const [only] = process.argv.slice(2);
  build('web', { TEJORIX_API_ROOT: '/erp', TEJORIX_PUSH_PROVIDER: 'fcm' });
  build('kit', { TEJORIX_ROUTES: './kit/routes' });
  build('blank', { TEJORIX_ROUTES: './bench/blank' });

  const serveFolder = (folder: string) =>
    startService({
      port: 4600,
      findFreePort: true,
      buildFolder: folderOf(folder),
      log: () => {},
    });
  const services = [await serveFolder('web'), await serveFolder('kit'), await serveFolder('blank')] as const;
  const [app, kit, blank] = services.map(({ url }) => url) as [string, string, string];
  const browser = await launchBrowser();

  let isWithinLimits = true;
  for (const [name, measure] of Object.entries(MEASURES)) {
    if (only && only !== name) continue;
    for (const { name: what, value, unit, limit } of await measure({ browser, app, kit, blank })) {
      const isKept = limit === undefined || value <= limit;
      isWithinLimits &&= isKept;
      const verdict = limit === undefined ? '' : `   limit ${limit}: ${isKept ? 'kept' : 'EXCEEDED'}`;
      console.log(`${what}: ${value.toFixed(value < 10 ? 2 : 0)} ${unit}${verdict}`);
    }
  }
  await browser.close();
  for (const service of services) service.close();
  if (!isWithinLimits) process.exitCode = 1;
}

main().catch((error) => {
  console.error(error);
  process.exit(1);
});

import { launchBrowser } from '../e2e/browser';
import { startService } from '../service/start';
import { measureAssistant } from './measures/assistant';
const s = await startService({ port: 4690, findFreePort: true, buildFolder: '/tmp/assvc/web', log: () => {} });
const browser = await launchBrowser();
try { console.table(await measureAssistant({ browser, app: s.url, kit: '', blank: '' })); } finally { await browser.close(); s.close(); process.exit(); }

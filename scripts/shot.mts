/**
 * Takes a screenshot of a page as the phone shows it:
 * `npm run shot -- http://localhost:4100/?section=text /tmp/text.png [--full]`
 */
import { launchBrowser, openPhonePage } from '../e2e/browser';

const [url, file, flag] = process.argv.slice(2);
if (!url || !file) throw new Error('Give the address and the file to write.');
const browser = await launchBrowser();
const page = await openPhonePage(browser);
page.on('console', (message) => message.type() === 'error' && console.error(message.text()));
page.on('pageerror', (error) => console.error(error));
if (flag === '--full') await page.setViewportSize({ width: 390, height: 3000 });
await page.goto(url, { waitUntil: 'networkidle' });
await page.screenshot({ path: file });
await browser.close();

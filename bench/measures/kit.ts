/*
 * Measures two sections of the component gallery, without signing in: the search of a picker, and
 * a long list with a sheet opened over it. The first relies on the browser's long tasks, the
 * second on counters that the gallery keeps on `window`.
 */
import { type Bench, busyAfterKeys, byId, type Measure, withPage } from '../measure';

const QUERY = 'روغن مدل 12';

/** How long the page is busy after each key typed into a search over 20,000 options. */
async function measurePicker({ browser, kit }: Bench): Promise<Measure> {
  return withPage(browser, async (page) => {
    await page.goto(`${kit}/?section=pickers`);
    await byId(page, 'kit-good').click();
    // The input is found by its place: once the picker is open, its search is taken to be the last
    // visible one.
    const input = page.locator('input:visible').last();
    await input.waitFor();
    await page.waitForTimeout(1000);
    return {
      name: 'longest task after a key, 20,000 options, 95th percentile (0: under 50)',
      value: await busyAfterKeys(page, input, QUERY),
      unit: 'ms',
      limit: 50,
    };
  });
}

type Counters = { mostRowsAlive: number; behindRenders: number };

async function measureListAndSheet({ browser, kit }: Bench): Promise<Measure[]> {
  return withPage(browser, async (page) => {
    await page.goto(`${kit}/?section=load`);
    await byId(page, 'list-load').waitFor();
    // Gives the counters as they stand at the call, so two readings can be subtracted: 7 renders
    // before and 7 after make 0.
    const counters = () =>
      page.evaluate(() => ({ ...(window as unknown as { loadCounters: Counters }).loadCounters }));

    // The first renders of the screen have to settle, or they would be put down to the sheet.
    await page.waitForTimeout(500);
    const before = await counters();
    await byId(page, 'btn-load-sheet').click();
    await byId(page, 'sheet-load').waitFor();
    await page.waitForTimeout(500);
    const renders = (await counters()).behindRenders - before.behindRenders;
    // The sheet closes after the second reading, so renders caused by closing are not counted.
    await byId(page, 'sheet-load-close').click();
    await page.waitForTimeout(500);

    const reachedEnd = await page.evaluate(async () => {
      const list = [...document.querySelectorAll('[data-testid="list-load"] *')].find(
        (element) => element.scrollHeight > element.clientHeight + 1000 && element.clientHeight > 0,
      );
      if (!list) return false;
      // The height is read again at each step, as it may change while rows are drawn. The margin
      // of 1 px allows for a fractional position that never quite meets the end.
      while (list.scrollTop + list.clientHeight < list.scrollHeight - 1) {
        list.scrollTop += 500;
        await new Promise(requestAnimationFrame);
      }
      return true;
    });
    if (!reachedEnd) throw new Error('The long list did not scroll.');
    await page.getByText('ردیف 10000').waitFor();
    return [
      { name: 'renders of the screen behind an opening sheet', value: renders, unit: '', limit: 0 },
      {
        name: 'rows alive at most, list of 10,000 scrolled end to end',
        value: (await counters()).mostRowsAlive,
        unit: '',
        limit: 60,
      },
    ];
  });
}

export async function measureKit(bench: Bench): Promise<Measure[]> {
  return [await measurePicker(bench), ...(await measureListAndSheet(bench))];
}

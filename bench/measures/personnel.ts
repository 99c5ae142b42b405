import { SELLER } from '../../service/accounts';
import type { Employee } from '../../src/features/hr/personnel/records';
import { type Bench, busyAfterKeys, byId, type Measure, reply, scrollTo, signIn, withPage } from '../measure';

const EMPLOYEES = 1000;
const MOST_ALIVE = 60;
const KEY_MS = 50;

const ROWS: Employee[] = Array.from({ length: EMPLOYEES }, (_, i) => ({
  employeeId: `long-${i + 1}`,
  firstName: 'پرسنل',
  lastName: `شماره ${i + 1}.`,
  personnelNumber: String(1001 + i),
  nationalCode: String(1_000_000_000 + i),
  phoneNumber: '09350000000',
  jobStatusDesc: 'فعال',
}));

export const measurePersonnel = (bench: Bench): Promise<Measure[]> =>
  withPage(bench.browser, async (page) => {
    await signIn(page, bench, SELLER);
    await page.route('**/employee/list', (route) => reply(route, { list: ROWS, totalCount: EMPLOYEES }));
    await page.goto(`${bench.app}/personnel-management`);
    await byId(page, 'card-personnel-long-1').waitFor();
    const alive = await scrollTo(
      page,
      'list-personnel',
      '[data-testid^="card-personnel-long-"]',
      `شماره ${EMPLOYEES}.`,
    );
    await byId(page, 'btn-personnel-new').click();
    const busy = await busyAfterKeys(page, byId(page, 'personnel-fatherName'), 'محمدحسین');
    return [
      {
        name: `cards alive at most, ${EMPLOYEES} employees scrolled end to end`,
        value: alive,
        unit: '',
        limit: MOST_ALIVE,
      },
      { name: 'busy after a key, form of an employee', value: busy, unit: 'ms', limit: KEY_MS },
    ];
  });

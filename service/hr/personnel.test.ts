/*
 * Drives the personnel routes through a test client, mostly signed in as the seller. The first
 * test follows employees through listing, creation, removal and a change of phone number, the
 * second follows one medical record, and the third asks for accounts by national code. Within a
 * test the steps build on each other, since each request changes the state that the next one
 * reads.
 */
import type { Employee, SubRecord } from '../../src/features/hr/personnel/records';
import { BUYER, SELLER } from '../accounts';
import { createTestClient } from '../testClient';

type List<Row> = { list: Row[]; totalCount: number };

const containing = (filter: string) => ({ filterType: 'text', type: 'contains', filter });

test('the employees of a business are found, employed once, and let go', async () => {
  const client = createTestClient();
  const call = await client.signIn(SELLER);
  // Without a column no filter is sent, and the first twenty rows come back.
  const list = async (column?: string, text = '') =>
    (
      await call<List<Employee>>('POST', 'hr/employee/list', {
        startRow: 0,
        endRow: 20,
        filterModel: column ? { [column]: containing(text) } : {},
      })
    ).data;
  const all = await list();
  expect(all.list).toHaveLength(20);
  // The total counts all the rows, not just the page. With 38 invented employees, at least 8
  // colleagues are needed to pass 45.
  expect(all.totalCount).toBeGreaterThan(45);
  // The seller's own row can be found this way because a colleague with an account is listed under
  // the account's number.
  const [manager] = (await list('phoneNumber', SELLER)).list;

  // The new national code gets past the first check for duplicates, so the personnel number copied
  // from the manager is what is refused next.
  const body = { ...manager, employeeId: undefined, nationalCode: '0082345671' };
  expect((await call('POST', 'hr/employee', body)).description).toContain('شماره پرسنلی');
  expect((await call('POST', 'hr/employee', { ...body, personnelNumber: '' })).status).toBe(400);
  const created = await call<Employee>('POST', 'hr/employee', { ...body, personnelNumber: '99' });
  const { employeeId } = created.data;
  expect((await list('personnelNumber', '99')).list).toMatchObject([{ employeeId }]);
  // The new employee has the manager's phone number too, so it must be gone before the search by
  // that number below can give a single row.
  await call('POST', 'hr/employee/delete', { id: employeeId });
  expect((await call('POST', 'hr/employee/getOne', { id: employeeId })).status).toBe(404);

  // The manager has an account and can't be deleted, so the row stays and turns inactive.
  await call('POST', 'hr/employee/delete', { id: manager?.employeeId });
  expect((await list('phoneNumber', SELLER)).list).toMatchObject([{ jobStatusDesc: 'غیرفعال' }]);
  // Changing the employee's number changes the account's as well: the new number signs in and the
  // old one gets 401.
  await call('PUT', 'hr/employee', { ...manager, phoneNumber: '09121112233' });
  expect(await client.signIn('09121112233')).toBeTruthy();
  expect((await client.withToken()('POST', 'sec/login', { mobileNumber: SELLER })).status).toBe(401);
  const buyer = await client.signIn(BUYER);
  expect((await buyer('POST', 'hr/employee/list')).status).toBe(403);
});

test('what is kept about an employee is stored, changed and deleted', async () => {
  const call = await createTestClient().signIn(SELLER);
  const [employee] = (await call<List<Employee>>('POST', 'hr/employee/list')).data.list;
  const { employeeId } = employee as Employee;
  const rows = async () =>
    (await call<List<SubRecord>>('POST', 'hr/medicalRecord/list', { id: employeeId })).data.list;
  // Without a title the record is refused, and nothing is stored.
  expect((await call('POST', 'hr/medicalRecord', { employeeId })).status).toBe(400);
  await call('POST', 'hr/medicalRecord', { employeeId, title: 'آسم' });
  // Read back because creating returns no row, and the later steps need the id the service gave
  // it.
  const [row] = await rows();
  await call('PUT', 'hr/medicalRecord', { ...row, title: 'میگرن' });
  expect(await rows()).toMatchObject([{ title: 'میگرن' }]);
  await call('POST', 'hr/medicalRecord/delete', { employeeId, id: row?.medicalRecordId });
  expect(await rows()).toEqual([]);
});

test('a national code leads to an account, in part, in vain or not at all', async () => {
  const call = await createTestClient().signIn(SELLER);
  // Gives the pair of names on success and the bare status otherwise, so one comparison covers
  // each outcome.
  const known = async (nationalCode: string) => {
    const { status, data } = await call<{ firstName?: string; lastName?: string } | null>(
      'POST',
      'sec/detailCode',
      { nationalCode },
    );
    return status === 200 ? [data?.firstName, data?.lastName] : status;
  };
  expect(await known('0082345671')).toEqual(['شیوا', 'فروزان']);
  expect(await known('0082345672')).toEqual(['مانی', undefined]);
  expect(await known('0082345673')).toBe(400);
  // Neither known nor refused by the personnel routes, this code is passed on and answered with
  // 200 and no names.
  expect(await known('0082345674')).toEqual([undefined, undefined]);
});

/*
 * Checks the role rules as plain functions, then drives the members screen through presses against
 * answered requests. The screen tests go through `show`, which sets up the answers, renders the
 * screen and hands back a lookup of the bodies sent to one endpoint. The answers share one mutable
 * member list, so what a write handler pushes or changes there is what the next list request
 * returns. The assertions therefore cover both what was sent and what the screen reads back
 * afterwards.
 */
import '@shopify/flash-list/jestSetup';
import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import { ApiError } from '@/core/http/envelope';
import { currentToast, expireToast } from '@/design/feedback/toastStore';
import { showInApp, signInBuyer } from '@/testing/render';
import { standAt } from '@/testing/router';
import { answerRequests } from '@/testing/server';
import type { RoleSelection, WarehouseAssignment, WarehouseMember, WarehouseRole } from './records';
import { assignmentsOf, availableCandidates, sortMembers, toggleRole } from './rules';
import { WarehouseMembersScreen } from './WarehouseMembersScreen';

describe('the rules', () => {
  test('a user has one role, keeps the place of the first choice, and supervisors are added first', () => {
    // The keys go in as b, a, c. The second choice for a overwrites its value without moving its
    // key, and the repeated supervisor for d deletes that entry again. The map ends as b, a, c, so
    // a comes to the front only through `assignmentsOf`.
    const choices: [string, WarehouseRole][] = [
      ['b', 'warehouseman'],
      ['a', 'warehouseman'],
      ['c', 'warehouseman'],
      ['a', 'supervisor'],
      ['d', 'supervisor'],
      ['d', 'supervisor'],
    ];
    const selection = choices.reduce<RoleSelection>(
      (chosen, choice) => toggleRole(chosen, ...choice),
      new Map(),
    );
    const assignments = assignmentsOf('w', selection);
    expect(assignments.map((one) => [one.ownerUserInfoId, one.isSupervisor])).toEqual([
      ['a', true],
      ['b', false],
      ['c', false],
    ]);
  });

  test('members come with the supervisors first, in the order of the Persian alphabet', () => {
    const member = (ownerUserName: string, isSupervisor = false) =>
      ({ ownerUserName, isSupervisor }) as WarehouseMember;
    const members = [member('آرش'), member('پری', true), member('گلی'), member('بابک', true), member('کیان')];
    expect(sortMembers(members).map(({ ownerUserName }) => ownerUserName)).toEqual([
      'بابک',
      'پری',
      'آرش',
      'کیان',
      'گلی',
    ]);
  });

  test('a member without a user hides nobody', () => {
    const candidates = [{ ownerUserInfoId: 'a' }, { ownerUserInfoId: 'b' }];
    // The empty member puts `undefined` into the set of taken ids, which equals no candidate's id,
    // so b stays available.
    expect(availableCandidates(candidates, [{}, { ownerUserInfoId: 'a' }])).toEqual([candidates[1]]);
  });
});

describe('the members', () => {
  const ADD = 'POST wrehouseOwnerUser';
  const lose = (): never => {
    throw new ApiError('timeout', 'دیر شد');
  };

  // `answers` receives the very array that the list request returns, so a test's handlers can
  // store into it. Its result is spread last and may replace a default answer, as the first test
  // does with the member list.
  async function show(answers: (members: WarehouseMember[]) => Parameters<typeof answerRequests>[0]) {
    const members: WarehouseMember[] = [
      { warehouseOwnerUserId: 'm', warehouseId: 'w', ownerUserInfoId: 'u0', ownerUserName: 'کاربر ۰' },
    ];
    const sent = answerRequests({
      'GET warehouse/list': () => ({ list: [{ warehouseId: 'w', warehouseName: 'انبار مرکزی' }] }),
      'GET warehouseman/list': () =>
        [0, 1, 2, 3].map((n) => ({ ownerUserInfoId: `u${n}`, ownerUserName: `کاربر ${n}` })),
      'POST wrehouseOwnerUser/list': () => members,
      ...answers(members),
    });
    await standAt({ params: { id: 'w' } });
    await showInApp(<WarehouseMembersScreen />);
    // Filters `sent` at the moment of the call, so requests made after `show` has returned are
    // counted too.
    return (line: string) =>
      sent.filter(({ method, url }) => `${method} ${url}` === line).map(({ body }) => body);
  }

  const press = async (testID: string) => fireEvent.press(await screen.findByTestId(testID));

  beforeEach(async () => {
    // A toast left by an earlier test would still be the current one here; 0 is passed when there
    // is none.
    expireToast(currentToast()?.id ?? 0);
    await signInBuyer();
  });

  test('after a half-failed addition only the others are tried again, and nothing while nobody can look', async () => {
    // `isDown` makes the member list unreadable, and `isRefused` lets the service turn u2 down
    // once. The refusal switches both, so the failure and the outage begin together.
    let isDown = false;
    let isRefused = true;
    const bodiesOf = await show((members) => ({
      'POST wrehouseOwnerUser/list': () => (isDown ? lose() : members),
      [ADD]: ({ body }) => {
        const assignment = body as WarehouseAssignment;
        if (assignment.ownerUserInfoId === 'u2' && isRefused) {
          isRefused = false;
          isDown = true;
          throw new ApiError('business', 'نشد');
        }
        // Stored before the answer for u1 is thrown away: the caller sees a timeout although the
        // member exists, and only another look at the list can tell.
        members.push({ ...assignment, warehouseOwnerUserId: assignment.ownerUserInfoId });
        // It is stored, though the answer is lost.
        if (assignment.ownerUserInfoId === 'u1') lose();
      },
    }));
    const added = () => bodiesOf(ADD).map((body) => (body as WarehouseAssignment).ownerUserInfoId);
    const submit = async () => {
      await press('btn-add-members-submit');
      // The press returns before the writes are over. Without this wait the next press would meet
      // a button that is still busy.
      await waitFor(() =>
        expect(screen.getByTestId('btn-add-members-submit').props.accessibilityState.busy).toBe(false),
      );
    };
    await press('btn-members-add');
    expect(await screen.findByText('برای هر کاربر نقش او را انتخاب کنید.')).toBeTruthy();
    // u0 is already a member, so no role is offered for them.
    expect(screen.queryByTestId('chip-supervisor-u0')).toBeNull();
    // Nothing is chosen yet, so this press must end in the message alone. The later check of
    // `added()` also proves that it sent nothing.
    await submit();
    expect(await screen.findByText('دست‌کم یک سرپرست یا انباردار انتخاب کنید.')).toBeTruthy();
    for (const user of ['u1', 'u2', 'u3']) await press(`chip-warehouseman-${user}`);
    await submit();
    await submit();
    // Two presses, yet u1 and u2 were sent once each. The refusal of u2 ended the run before u3,
    // and with the list unreadable nothing more went out.
    expect(added()).toEqual(['u1', 'u2']);
    isDown = false;
    await press('btn-add-members-submit');
    // With the list readable again, u2 is repeated and u3 follows. u1 is not sent a second time,
    // because it is found among the members.
    await waitFor(() => expect(added()).toEqual(['u1', 'u2', 'u2', 'u3']));
  });

  test('a changed role goes back with the whole member, and an untouched one not at all', async () => {
    let stored: WarehouseMember[] = [];
    const bodiesOf = await show((members) => {
      stored = members;
      // Changes the shared member in place, so the list read after the write shows one supervisor.
      // `void` leaves the answer without a body.
      return {
        'PUT wrehouseOwnerUser': () => void Object.assign(members[0] ?? {}, { isSupervisor: true }),
      };
    });
    await press('member-m-more');
    await press('sheet-member-actions-edit');
    await press('check-member-supervisor');
    await press('btn-member-role-save');
    expect(await screen.findByText('۱ عضو، ۱ سرپرست و ۰ انباردار')).toBeTruthy();
    // Somebody else takes the right away while it is looked at.
    await press('member-m-more');
    await press('sheet-member-actions-edit');
    // The form was opened on a supervisor, and the stored role changes behind it. Saving the
    // untouched form must not write the old role back; the counts on the screen then follow the
    // stored one.
    Object.assign(stored[0] ?? {}, { isSupervisor: false });
    await press('btn-member-role-save');
    expect(await screen.findByText('۱ عضو، ۰ سرپرست و ۱ انباردار')).toBeTruthy();
    // One body for two saves: the first save sent the whole member with `parentDataId` added, the
    // second sent nothing.
    expect(bodiesOf('PUT wrehouseOwnerUser')).toEqual([
      {
        warehouseOwnerUserId: 'm',
        warehouseId: 'w',
        ownerUserInfoId: 'u0',
        ownerUserName: 'کاربر ۰',
        parentDataId: 'w',
        isSupervisor: true,
      },
    ]);
  });
});

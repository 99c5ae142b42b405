/*
 * Puts the warehouse writes through the shared mishaps: who belongs to a warehouse, where an item
 * lies, and what is decided about discrepancies. The `open` of a kind gets a fresh world, prepares
 * records through the colleague where it needs to, and hands `simulate` the press, the reading of
 * the result and the states to expect. Mishaps are set, and requests counted, after `open` has
 * returned, so the preparing writes don't disturb a test even where they use the path that it is
 * about.
 */
import { fetchCandidates, fetchMembers } from '@/features/warehouse/access/api';
import { memberWrites } from '@/features/warehouse/access/writes';
import { fetchAllocatePage, fetchAllocateRow } from '@/features/warehouse/allocation/api';
import { NO_FILTERS } from '@/features/warehouse/allocation/list';
import { locationWrites } from '@/features/warehouse/allocation/writes';
import { fetchDiscrepancyDetail, fetchPendingDiscrepancies } from '@/features/warehouse/discrepancy/api';
import type { DecisionKind } from '@/features/warehouse/discrepancy/records';
import { PENDING_DISCREPANCY_STATE, REASON_OPTIONS, reasonOf } from '@/features/warehouse/discrepancy/rules';
import { discrepancyWrites } from '@/features/warehouse/discrepancy/writes';
import { WAREHOUSES } from '../books/warehouses';
import { type Kind, simulate } from './simulate';
import type { World } from './world';

const [{ warehouseId }, , { warehouseId: EMPTIER }] = WAREHOUSES;

// Who works in a warehouse

const MEMBERS = 'inv/wrehouseOwnerUser';

/** Two who don't work in the warehouse yet, and how to make the first a member. */
async function openMembers({ colleague }: World) {
  // Taken before anything is changed. Whoever is in this set is left out of `read`, so `held`
  // shows just the people added since, however many the warehouse started with: ['man'] after one
  // plain member was added, [] once he is removed.
  const old = new Set((await fetchMembers(EMPTIER)).map(({ ownerUserInfoId }) => ownerUserInfoId));
  const [one, other] = (await fetchCandidates()).filter(({ ownerUserInfoId }) => !old.has(ownerUserInfoId));
  if (!one || !other) throw new Error('Everybody works there.');
  const read = async () =>
    (await fetchMembers(EMPTIER)).filter(({ ownerUserInfoId }) => !old.has(ownerUserInfoId));
  const assign = ({ ownerUserInfoId }: typeof one, isSupervisor: boolean) => ({
    warehouseId: EMPTIER,
    ownerUserInfoId,
    isSupervisor,
  });
  return {
    one,
    other,
    read,
    assign,
    // Takes `one`, whom the kinds below add as well, so the colleague's write collides with the
    // user's instead of standing beside it.
    add: (isSupervisor: boolean) => colleague('POST', MEMBERS, assign(one, isSupervisor)),
    held: async () => (await read()).map(({ isSupervisor }) => (isSupervisor ? 'supervisor' : 'man')),
  };
}

async function openMember(world: World) {
  const members = await openMembers(world);
  // Added without the supervisor's role, so that a promotion is a real change. The record is then
  // read back, because `remove` and `promote` send it as the service returned it.
  await members.add(false);
  const [member] = await members.read();
  if (!member) throw new Error('Nobody was added.');
  return {
    ...members,
    member,
    remove: () => world.colleague('POST', `${MEMBERS}/del`, member),
    promote: () => world.colleague('PUT', MEMBERS, { ...member, isSupervisor: true }),
  };
}

// Where items lie

async function openItem(world: World, hasPlace: boolean) {
  const { rows } = await fetchAllocatePage(
    warehouseId,
    { ...NO_FILTERS, status: hasPlace ? 'allocated' : 'unallocated' },
    1,
  );
  const [item] = rows;
  if (!item) throw new Error('There is no such item.');
  const address = item.omsbiLocation ?? '';
  // `seen` keeps the address from the time of opening, however often the form is pressed. Once a
  // colleague has moved the item to X-9-9 that address no longer holds, and the press has to fail.
  const write = (typed: string) => (form: object) =>
    locationWrites.save({ ...item, seen: { address }, typed: { address: typed } }, form);
  const move = () =>
    world.colleague(hasPlace ? 'PUT' : 'POST', 'inv/warehouseOmsbi', {
      ...item,
      currentOmsbiLocation: address,
      omsbiLocation: 'X-9-9',
    });
  // Read afresh by item rather than from the page above: that page is filtered by status, and an
  // item that gains or loses its place would drop out of it. A missing row gives undefined, which
  // doesn't equal the null expected after a deletion, so the row itself has to stay.
  const held = async () => (await fetchAllocateRow(item))?.omsbiLocation;
  return { item, write, move, held };
}

/**
 * The user types A-1-2 and the correction types A-1-3 into the same form. After a cut, A-1-3 has
 * to stand if the corrected press said it was done, and A-1-2 if it was refused.
 */
const savesPlace = (name: string, method: string, hasPlace: boolean): Kind => ({
  name,
  writes: [`${method} inv/warehouseOmsbi`],
  cases: ['corrected'],
  async open(world) {
    const { write, move, held } = await openItem(world, hasPlace);
    return {
      press: write('A-1-2'),
      held,
      after: 'A-1-2',
      corrected: { press: write('A-1-3'), after: 'A-1-3' },
      opposite: { act: move, after: 'X-9-9', stops: true },
    };
  },
});

// Discrepancies

const [COUNTED, QUALITY] = REASON_OPTIONS;
const STATE = { currentState: PENDING_DISCREPANCY_STATE };

/** An open discrepancy of several lines, all with a reason. */
async function openDiscrepancy({ colleague }: World) {
  // Needs several lines, all of them pending: 3 of 3 will do, 3 with 2 pending won't, nor will 1
  // of 1. Two missing counts are equal as well, but `?? 0` then fails the second condition. The
  // second line is there for a colleague to change.
  const [found] = (await fetchPendingDiscrepancies()).filter(
    ({ detailCount, pendingDetailCount }) => detailCount === pendingDetailCount && (detailCount ?? 0) > 1,
  );
  const masterId = found?.discrepancyId ?? '';
  const read = async () => (await fetchDiscrepancyDetail(masterId))?.rows ?? [];
  const ids = (await read()).map(({ discrepancyDetailId }) => discrepancyDetailId);
  const [detailId = '', otherId = ''] = ids;
  const explain = (id: string, reason: string, description: string | null = null) =>
    colleague('PUT', `inv/discrepancy/detail/${id}/reason`, { reason, description });
  // Has to come before `line` is read below: the line then carries the COUNTED reason without a
  // description, and that is the state the forms are opened over.
  for (const id of ids) await explain(id, COUNTED.value);
  const decideLine = (id: string, verb: 'approve' | 'reject') =>
    colleague('PUT', `inv/discrepancy/detail/${id}/${verb}?currentState=${PENDING_DISCREPANCY_STATE}`);
  const [line] = await read();
  if (!line) throw new Error('No discrepancy is open.');
  return { masterId, ids, detailId, otherId, line, read, explain, decideLine };
}

/**
 * A colleague's new reason for another line leaves the verdict on this one valid, so `elsewhere`
 * expects the same state as a plain press.
 */
const decidesLine = (
  kind: DecisionKind,
  verb: 'approve' | 'reject',
  after: string,
  opposite: string,
): Kind => ({
  name: `${verb} a line of a discrepancy`,
  writes: [`PUT inv/discrepancy/detail/*/${verb}`],
  cases: ['elsewhere'],
  async open(world) {
    const { masterId, detailId, otherId, line, read, explain, decideLine } = await openDiscrepancy(world);
    const decision = { kind, masterId, detailId, label: '', lines: [line] };
    return {
      press: (form) => discrepancyWrites.decide(decision, form),
      // The first row is the line of `detailId` as long as the service keeps the order in which
      // the ids were read.
      held: async () => (await read())[0]?.detailStatusDesc,
      after,
      opposite: {
        // The opposite verdict on the same line. It ends the pending state from which the user's
        // decision starts, so the press has to fail and the colleague's verdict stays.
        act: () => decideLine(detailId, verb === 'approve' ? 'reject' : 'approve'),
        after: opposite,
        stops: true,
      },
      elsewhere: { act: () => explain(otherId, QUALITY.value), after },
    };
  },
});

const decidesWhole = (
  kind: DecisionKind,
  verb: 'approve' | 'reject',
  after: string,
  opposite: string,
): Kind => ({
  name: `${verb} a discrepancy`,
  writes: [`PUT inv/discrepancy/*/${verb}`],
  async open(world) {
    const { masterId, ids, decideLine } = await openDiscrepancy(world);
    // The lines are decided before the whole is. Both kinds approve them, so a rejection of the
    // whole is tried over approved lines too.
    for (const id of ids) await decideLine(id, 'approve');
    return {
      press: (form) => discrepancyWrites.decide({ kind, masterId, label: '' }, form),
      held: async () => (await fetchDiscrepancyDetail(masterId))?.discrepancyStatusDesc,
      after,
      opposite: {
        act: () =>
          world.colleague(
            'PUT',
            `inv/discrepancy/${masterId}/${verb === 'approve' ? 'reject' : 'approve'}`,
            STATE,
          ),
        after: opposite,
        stops: true,
      },
    };
  },
});

const KINDS: Kind[] = [
  {
    name: 'add members to a warehouse',
    writes: [`POST ${MEMBERS}`],
    // Two people in one press, of whom one can fail alone. If the colleague has made `one` a
    // supervisor, the press has to be reported as failed, yet `other` is added all the same: two
    // supervisors stand and no 'man'.
    async open(world) {
      const { one, other, assign, add, held } = await openMembers(world);
      const write = (isSupervisor: boolean) => (form: object) =>
        memberWrites.addAll([assign(other, true), assign(one, isSupervisor)], form);
      return {
        press: write(false),
        held,
        after: ['supervisor', 'man'],
        opposite: { act: () => add(true), after: ['supervisor', 'supervisor'], stops: true },
      };
    },
  },
  {
    name: 'add a member to a warehouse',
    writes: [`POST ${MEMBERS}`],
    cases: ['corrected'],
    // The correction changes the role and not the person, who may already be in from the cut try.
    // One entry is expected either way: 'supervisor' if the correction went through, 'man' if it
    // was refused.
    async open(world) {
      const { one, assign, add, held } = await openMembers(world);
      const write = (isSupervisor: boolean) => (form: object) =>
        memberWrites.addAll([assign(one, isSupervisor)], form);
      return {
        press: write(false),
        held,
        after: ['man'],
        corrected: { press: write(true), after: ['supervisor'] },
        opposite: { act: () => add(true), after: ['supervisor'], stops: true },
      };
    },
  },
  {
    name: 'change the role of a member',
    writes: [`PUT ${MEMBERS}`],
    // If the colleague has removed the member, the press has to fail and the list stays empty: a
    // change of role must not bring him back.
    async open(world) {
      const { member, remove, held } = await openMember(world);
      const change = { ...member, seen: { isSupervisor: false }, typed: { isSupervisor: true } };
      return {
        press: (form) => memberWrites.changeRole(change, form),
        held,
        after: ['supervisor'],
        opposite: { act: remove, after: [], stops: true },
      };
    },
  },
  {
    name: 'remove a member',
    writes: [`POST ${MEMBERS}/del`],
    cases: ['agreed'],
    // The promotion makes the record differ from the one that was opened, so the first press after
    // it fails and the supervisor stays. Pressing the same form again counts as agreeing, and
    // nobody is left.
    async open(world) {
      const { member, held, promote } = await openMember(world);
      return {
        press: (form) => memberWrites.remove(member, form),
        held,
        after: [],
        opposite: { act: promote, after: ['supervisor'], stops: true, agreed: [] },
      };
    },
  },
  savesPlace('give an item its first place', 'POST', false),
  savesPlace('change the place of an item', 'PUT', true),
  {
    name: 'delete the place of an item',
    writes: ['POST inv/warehouseOmsbi/del'],
    async open(world) {
      const { item, move, held } = await openItem(world, true);
      return {
        press: (form) => locationWrites.delete(item, form),
        held,
        after: null,
        opposite: { act: move, after: 'X-9-9', stops: true, agreed: null },
      };
    },
  },
  {
    name: 'give a line of a discrepancy its reason',
    writes: ['PUT inv/discrepancy/detail/*/reason'],
    cases: ['corrected', 'elsewhere'],
    // The user types a description and leaves the reason alone. If a colleague changes the reason
    // to QUALITY meanwhile, both changes stand: QUALITY with شکسته. If the colleague writes the
    // description گم instead, the two have touched the same field and the press has to stop.
    async open(world) {
      const { masterId, detailId, line, read, explain } = await openDiscrepancy(world);
      const seen = reasonOf(line);
      const write = (description: string) => (form: object) =>
        discrepancyWrites.setReason({ masterId, detailId, seen, typed: { description } }, form);
      return {
        press: write('شکسته'),
        // Reason and description are compared as one text, so a write that saves one and resets
        // the other is noticed.
        held: async () => {
          const [{ reasonDesc, reasonDescription } = line] = await read();
          return `${reasonDesc} ${reasonDescription}`;
        },
        after: `${COUNTED.label} شکسته`,
        corrected: { press: write('خیس'), after: `${COUNTED.label} خیس` },
        opposite: {
          act: () => explain(detailId, COUNTED.value, 'گم'),
          after: `${COUNTED.label} گم`,
          stops: true,
        },
        elsewhere: { act: () => explain(detailId, QUALITY.value), after: `${QUALITY.label} شکسته` },
      };
    },
  },
  decidesLine('approveDetail', 'approve', 'تایید شده', 'رد شده'),
  decidesLine('rejectDetail', 'reject', 'رد شده', 'تایید شده'),
  decidesWhole('approveMaster', 'approve', 'تایید شده', 'رد شده'),
  decidesWhole('rejectMaster', 'reject', 'رد شده', 'تایید شده'),
];

simulate(KINDS);

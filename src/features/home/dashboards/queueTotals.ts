import type { DashboardQueue } from './records';

/** How many of the waiting items are in time and how many are not, and how many wait in queues that lag behind. */
export function queueTotals(queues: readonly DashboardQueue[]) {
  const totals = { within: 0, over: 0, attention: 0 };
  for (const { openCount, overSlaPercent, status } of queues) {
    const open = openCount ?? 0;
    const over = Math.round((open * Math.min(100, Math.max(0, overSlaPercent ?? 0))) / 100);
    totals.over += over;
    totals.within += open - over;
    if (status !== 1) totals.attention += open;
  }
  return totals;
}

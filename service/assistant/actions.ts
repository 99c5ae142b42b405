/** What the assistant does only once its user has confirmed it: done once, however often the confirmation comes. */
import { randomUUID } from 'node:crypto';
import type {
  ActionDecision,
  ActionState,
  ConfirmPreview,
  ConfirmRequest,
} from '../../src/features/assistant/protocol/records';
import type { Session } from '../state';
import { isSamePerson } from './conversations';

/**
 * Counted from `prepare`; nothing here extends it.
 */
const LIFETIME_MS = 10 * 60_000;
/** Long enough for a second confirmation to meet the first. */
const WORK_MS = 250;

/**
 * An action's state is not stored but read by `stateOf` from `decision`, `isExecuting` and
 * `expiresAt`.
 */
export type Action = {
  id: string;
  owner: Session;
  preview: ConfirmPreview;
  expiresAt: Date;
  isExecuting: boolean;
  decision: ActionDecision | null;
  /**
   * Holds the actual work, which waits here until `confirm` calls it.
   */
  run: () => ActionDecision;
};

/**
 * An action that is running or decided cannot expire, so one confirmed just in time may finish
 * after its deadline.
 */
export const isExpired = ({ decision, isExecuting, expiresAt }: Action) =>
  !decision && !isExecuting && expiresAt <= new Date();

/**
 * The decision is looked at first, so a finished action keeps reporting its result after its time
 * has passed.
 */
export function stateOf(action: Action): ActionState {
  const { decision, isExecuting } = action;
  if (decision) {
    return {
      status: decision.status,
      result: decision,
      error: decision.status === 'failed' ? decision.message : null,
    };
  }
  if (isExecuting) return { status: 'executing' };
  return { status: isExpired(action) ? 'expired' : 'pending' };
}

export const requestOf = ({ id, expiresAt, preview }: Action): ConfirmRequest => ({
  action_id: id,
  expires_at: expiresAt.toISOString(),
  preview,
});

export function createActions() {
  const actions = new Map<string, Action>();
  return {
    all: () => actions.values(),
    // Another person's action looks the same as an unknown one: both give undefined.
    find(id: unknown, session: Session): Action | undefined {
      const action = actions.get(String(id));
      return action && isSamePerson(action.owner, session) ? action : undefined;
    },
    prepare(owner: Session, preview: ConfirmPreview, run: Action['run']): Action {
      const action: Action = {
        id: randomUUID(),
        owner,
        preview,
        expiresAt: new Date(Date.now() + LIFETIME_MS),
        isExecuting: false,
        decision: null,
        run,
      };
      actions.set(action.id, action);
      return action;
    },
    // The flag is set before the first wait, so a request arriving meanwhile reads `executing`.
    // Expiry and earlier decisions are not checked here; the caller has to consult `stateOf`
    // first.
    async confirm(action: Action): Promise<ActionDecision> {
      action.isExecuting = true;
      await new Promise((resolve) => setTimeout(resolve, WORK_MS));
      // If `run` throws, the flag is still cleared and no decision is kept, so the action is
      // pending again, or expired if its time is up.
      try {
        action.decision = action.run();
      } finally {
        action.isExecuting = false;
      }
      return action.decision;
    },
  };
}
export type Actions = ReturnType<typeof createActions>;

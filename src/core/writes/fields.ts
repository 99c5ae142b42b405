/**
 * Keeps all fields that are stored without a button (`field.ts`) until the session ends, also when their screen has
 * gone. A step first has the fields of its record stored (`settleFields`).
 */
import { ofSession, sessionEnd, sessionStore } from '../session/session';
import { reportFailure } from './failures';
import { createField, type Editing, type Field, type FieldKind, type KindField } from './field';
import { concern, type RecordName } from './late';
import { sessionGuard, stopped, WriteStopped, whenKnown } from './write';

const SESSION_OVER =
  'پیش از پایان نشست معلوم نشد که آنچه وارد کرده بودید ثبت شد یا نه. پس از ورود دوباره آن را ببینید.';

const BEING_WRITTEN = 'آخرین مقدار آن هنوز در حال ثبت است؛ حذف نشد. کمی بعد دوباره بزنید.';
/**
 * How long a deletion waits for a value that is being written: its sheet is closed already, and the user sees nothing.
 */
const PATIENCE_MS = 3_000;

type AnyField = KindField<never, never>;
type Fields = Map<string, AnyField>;

const currentFields = ofSession(() => {
  const fields: Fields = new Map();
  void sessionEnd().then(() => tellOpen(fields));
  return fields;
});

/** After a sign-out, tells that some values may not be stored. Whoever changes the business was warned before. */
function tellOpen(fields: Fields) {
  const isOpen = [...fields.values()].some((field) => field.get().wanted);
  if (isOpen && sessionStore.get().status === 'signedOut')
    reportFailure(new WriteStopped(SESSION_OVER), true);
}

/** Gives the one `Field` of an input: all that show it share it. */
export function fieldOf<Input, Value, Row>(kind: FieldKind<Input, Value, Row>, input: Input): Field<Value> {
  const name = JSON.stringify(kind.record(input));
  const all = currentFields();
  const field = (all.get(name) as KindField<Input, Value> | undefined) ?? createField(kind, input);
  all.set(name, field as unknown as AnyField);
  return { ...field, change: (draft, editing) => field.change(draft, editing, input) };
}

/** The fields that are parts of these records, or have them as parts. */
export const fieldsIn = (records: readonly RecordName[]) =>
  [...currentFields().values()].filter((field) => records.some((record) => concern(field.record, record)));

/**
 * Called before a step: waits until all that was typed into the fields of these records is stored, and throws if
 * something can't be. If a value was refused and the user hasn't read why, the first step throws and says so, and the
 * next one goes on without it. For a value that may still be stored, each step throws.
 */
export async function settleFields(...records: readonly RecordName[]): Promise<void> {
  const checkSession = sessionGuard();
  for (;;) {
    const asked = fieldsIn(records);
    const problems = await Promise.all(asked.map((field) => field.settle()));
    checkSession();
    const texts = [...new Set(problems.filter((text) => text !== null))];
    if (texts.length) throw stopped(texts.join(' '));
    // Somebody may have typed on meanwhile.
    const states = fieldsIn(records).map((field) => field.get());
    if (!states.some(({ draft, stand }) => draft || stand === 'writing')) return;
  }
}

/** Called when the user leaves the screen that shows the fields of these records. */
export function finishTyping(...records: readonly RecordName[]): void {
  for (const field of fieldsIn(records)) field.leave();
}

/** Whether a task ends within `PATIENCE_MS`. */
const endsInTime = (task: Promise<unknown>) =>
  new Promise<boolean>((resolve) => {
    const timer = setTimeout(() => resolve(false), PATIENCE_MS);
    void task.then(() => {
      clearTimeout(timer);
      resolve(true);
    });
  });

/**
 * Deletes a record by `remove`. Values that wait to be written into its fields are dropped with it; if the deletion
 * fails, they are written after all. `hasNoId`: something else may stand in its place afterwards, and must not get a
 * value that is just being written: the deletion waits a little for that one, and stops if it takes longer.
 */
export async function removeWithFields<Result>(
  record: RecordName,
  remove: () => Promise<Result>,
  hasNoId = false,
) {
  const checkSession = sessionGuard();
  const frozen = fieldsIn([record]);
  const standstill = Promise.all(frozen.map((field) => field.freeze()));
  try {
    if (hasNoId && !(await endsInTime(standstill))) throw stopped(BEING_WRITTEN);
    checkSession();
    const result = await remove();
    for (const field of frozen) field.drop();
    return result;
  } catch (error) {
    for (const field of frozen) field.release(!!whenKnown(error));
    throw error;
  }
}

/** Whether a value that the service holds in a field comes from this phone, or stood there when the typing began. */
export const isOwnValue = (record: RecordName, value: unknown): boolean =>
  currentFields().get(JSON.stringify(record))?.isOwn(value) ?? false;

/** For a button: writes a value into a field and gives what the service accepted. Throws if it isn't stored. */
export async function writeField<Value>(
  field: Field<Value>,
  value: Value,
  editing: Omit<Editing<Value>, 'pause'>,
): Promise<Value> {
  const checkSession = sessionGuard();
  field.change({ value }, editing);
  const problem = await field.settle();
  checkSession();
  // Beside the pressed button the message needn't name the field.
  if (problem) throw stopped(field.takeProblem() ?? problem);
  return field.get().held?.value ?? value;
}

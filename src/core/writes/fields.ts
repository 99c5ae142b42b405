/**
 * The home of all fields that are written by themselves, for the session and whatever becomes of their screens. Steps ask
 * the fields of their record first (`settleFields`).
 */
import { ofSession, sessionEnd, sessionStore } from '../session/session';
import { createField, type Editing, type Field, type FieldKind, type KindField } from './field';
import { concern, type RecordName } from './late';
import { sessionGuard, stopped, whenKnown } from './write';

const SESSION_OVER =
  'پیش از پایان نشست معلوم نشد که آنچه وارد کرده بودید ثبت شد یا نه. پس از ورود دوباره آن را ببینید.';

const BEING_WRITTEN = 'آخرین مقدار آن هنوز در حال ثبت است؛ حذف نشد. کمی بعد دوباره بزنید.';
/** Longer than this nobody waits before a closed sheet without a word. */
const PATIENCE_MS = 3_000;

type AnyField = KindField<never, never>;
type Fields = Map<string, AnyField>;

const currentFields = ofSession(() => {
  const fields: Fields = new Map();
  void sessionEnd().then(() => tellOpen(fields));
  return fields;
});

/** Whoever changes the business was warned before. */
function tellOpen(fields: Fields) {
  const isOpen = [...fields.values()].some((field) => field.get().wanted);
  if (isOpen && sessionStore.get().status === 'signedOut') stopped(SESSION_OVER);
}

/** The one home of a field, for whoever shows it. */
export function fieldOf<Input, Value, Row>(kind: FieldKind<Input, Value, Row>, input: Input): Field<Value> {
  const name = JSON.stringify(kind.record(input));
  const all = currentFields();
  const field = (all.get(name) as KindField<Input, Value> | undefined) ?? createField(kind, input);
  all.set(name, field as unknown as AnyField);
  return { ...field, change: (draft, editing) => field.change(draft, editing, input) };
}

export const fieldsIn = (records: readonly RecordName[]) =>
  [...currentFields().values()].filter((field) => records.some((record) => concern(field.record, record)));

/**
 * Before something happens to records: all that was typed to them and their parts is stored. Otherwise it stops, and
 * names what isn't: once for what is over, each time for what is still open.
 */
export async function settleFields(...records: readonly RecordName[]): Promise<void> {
  const goOn = sessionGuard();
  for (;;) {
    const asked = fieldsIn(records);
    const problems = await Promise.all(asked.map((field) => field.settle()));
    goOn();
    const texts = [...new Set(problems.filter((text) => text !== null))];
    if (texts.length) throw stopped(texts.join(' '));
    // One may type on while another is being written.
    const states = fieldsIn(records).map((field) => field.get());
    if (!states.some(({ draft, stand }) => draft || stand === 'writing')) return;
  }
}

/** For whoever leaves the screen that shows them. */
export function finishTyping(...records: readonly RecordName[]): void {
  for (const field of fieldsIn(records)) field.leave();
}

const endsInTime = (task: Promise<unknown>) =>
  new Promise<boolean>((resolve) => {
    const timer = setTimeout(() => resolve(false), PATIENCE_MS);
    void task.then(() => {
      clearTimeout(timer);
      resolve(true);
    });
  });

/**
 * What waits to be written to something that is deleted goes with it, and only then. `isPlace`: something else may stand
 * there afterwards, which must not get what is just being written.
 */
export async function replacingFields<Result>(
  record: RecordName,
  remove: () => Promise<Result>,
  isPlace = false,
) {
  const goOn = sessionGuard();
  const held = fieldsIn([record]);
  const standstill = Promise.all(held.map((field) => field.hold()));
  try {
    if (isPlace && !(await endsInTime(standstill))) throw stopped(BEING_WRITTEN);
    goOn();
    const result = await remove();
    for (const field of held) field.drop();
    return result;
  } catch (error) {
    for (const field of held) field.release(!!whenKnown(error));
    throw error;
  }
}

/** Whether a value that the service holds in a field was typed here, and is nobody else's. */
export const isOwnValue = (record: RecordName, value: unknown): boolean =>
  currentFields().get(JSON.stringify(record))?.isOwn(value) ?? false;

/** For a button: writes a value and ends when the service holds it. Gives what was accepted. */
export async function writeField<Value>(
  field: Field<Value>,
  value: Value,
  editing: Omit<Editing<Value>, 'pause'>,
): Promise<Value> {
  const goOn = sessionGuard();
  field.change({ value }, editing);
  const problem = await field.settle();
  goOn();
  // Whoever has pressed it knows what it is about.
  if (problem) throw stopped(field.takeProblem() ?? problem);
  return field.get().held?.value ?? value;
}

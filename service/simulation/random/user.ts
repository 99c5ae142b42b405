/**
 * A user who does what comes to mind, on a bad line and beside a colleague. Each run is a list of lines in words; where
 * one ends badly, fast-check looks for the shortest list that does, and prints it with its seed.
 */
import fc from 'fast-check';
import { ApiError } from '@/core/http/envelope';
import { sessionStore } from '@/core/session/session';
import { setFailureTeller } from '@/core/writes/failures';
import { valueSeen } from '@/core/writes/field';
import { finishTyping, settleFields } from '@/core/writes/fields';
import { type Opening, WriteStopped, whenKnown } from '@/core/writes/write';
import { createWorld, type Network, type World } from '../world';
import { createBadLine, FATES, GATEWAY_TEXT, READING_FATES } from './badLine';
import type { Cells, Ground, Opened, Sheet, TypedCell, Value } from './ground';
import { pass, startOwnClock } from './time';
import { createWitness, isDoneIn, type Known, type Witness } from './witness';

type CreateGround = (network: Network) => Ground | Promise<Ground>;
/**
 * `form` is made once and handed to every press of the same opening, while `opened` follows what
 * is typed. `known` dates from the opening, not from the press.
 */
type Visit = { sheet: Sheet; form: Opening; opened: Opened; known: Known; isBusy: boolean };

/**
 * The lines are drawn before a run has read anything, so this text stands in for a value that is
 * looked up only when the line is played.
 */
const FIRST_VALUE = 'what stood there first';
/** By then nothing is on its way any more, and every pause is over. */
const LONG_AFTER_MS = 400_000;

/** Lives one run; throws where something doesn't hold. */
async function live(createGround: CreateGround, lines: readonly string[]) {
  const startedAt = Date.now();
  const diary: string[] = [];
  // Times are seconds on the faked clock since the run began, as in '    1.3 presses'.
  const note = (text: string) =>
    diary.push(`${((Date.now() - startedAt) / 1000).toFixed(1).padStart(7)} ${text}`);
  let fault: string | undefined;
  // The first fault is the one the run fails with; later ones only go into the diary, as they may
  // follow from it.
  const blame = (text: string) => {
    fault ??= text;
    note(`FAULT: ${text}`);
  };

  sessionStore.set({ status: 'signedIn' });
  let witness: Witness;
  // The witness needs the ground, and the ground needs this line, so the callback reads `witness`
  // only when a request is sent. Until it is set, nothing may be written off the good line, which
  // passes `send` by.
  const line = createBadLine((act) => witness.send(act));
  const ground = await line.onGoodLine(() => createGround(line.network));
  witness = await createWitness(ground, line.onGoodLine, blame);

  let mishaps = 0;
  let colleagues = 0;
  let messages = 0;
  setFailureTeller((error) => {
    const { message } = error;
    messages += 1;
    note(`  toast: ${message}`);
    if (error instanceof WriteStopped && message.includes(GATEWAY_TEXT)) {
      blame('what was typed was given up for a time-out of the gateway');
    }
    // One's own value can be told from a colleague's only while no colleague has acted; after the
    // first doing these two checks rest.
    if (!colleagues && witness.namesOwn(message)) blame("one's own value was called a colleague's");
    if (!colleagues && witness.namesOwnDeletion(message))
      blame("one's own deletion was called a colleague's");
  });

  // The screen

  let isAway = false;
  let opening: Visit | null = null;
  let isWaiting = false;
  let running = 0;
  const read = () => ({ ...witness.latest(), at: Date.now() });
  let shown = read();
  // Without a network the screen keeps its old data and its old `at`, and so grows stale as a real
  // one would.
  const refresh = async () => {
    if (!line.isConnected()) return;
    shown = read();
    witness.shows(shown.cells);
  };

  const fields = new Map((ground.fields ?? []).map((one) => [one.cell, one]));
  const seenAt = ({ cell, field }: TypedCell) =>
    valueSeen(field().get(), shown.cells[cell] as number, shown.at);
  const cellsWith = (valueAt: (field: TypedCell) => Value): Cells => ({
    ...shown.cells,
    ...Object.fromEntries([...fields].map(([cell, one]) => [cell, valueAt(one)])),
  });

  // The witness hears of it before the field does, since leaving may send the write at once.
  function leave(cell: string) {
    witness.finish(cell, true);
    fields.get(cell)?.field().leave();
  }
  const leaveFields = () => [...fields.keys()].forEach(leave);
  function leaveScreen() {
    for (const cell of fields.keys()) witness.finish(cell, true);
    if (ground.record) finishTyping(ground.record);
  }
  // Only one field has the cursor, so typing into it leaves the others, and those without a pause
  // are written then.
  function typeInto(one: TypedCell, text: string) {
    for (const cell of fields.keys()) if (cell !== one.cell) leave(cell);
    const seen = seenAt(one);
    // An emptied field means no value; `Number('')` would make it 0.
    const value = text ? Number(text) : undefined;
    witness.types(one.cell, value, seen);
    one.field().change({ text, value }, { seen, pause: one.pause, onStored: refresh, onRefused: refresh });
  }

  // Follows a task to its end, for presses and for the wait before a sheet opens. `running` rises
  // at once and falls when the task settles, so a task that never settles is caught at the end of
  // the run.
  function run(task: Promise<unknown>, whenDone: () => void, whenStopped: (error: ApiError) => void) {
    running += 1;
    witness.accepts(witness.isProblemKnown);
    task
      .then(whenDone, (error) => {
        // A write may stop only with an `ApiError`; anything else is a fault of the code under
        // test, and is blamed with its stack.
        if (!(error instanceof ApiError)) blame(`broke: ${error?.stack ?? error}`);
        note(`  stopped: ${error.message}`);
        messages += 1;
        witness.accepts((cell) => error.message.includes(cell));
        whenStopped(error);
        // The outcome may become known only later, and the screen is read again then, besides the
        // refresh that follows every task.
        void whenKnown(error)?.then(refresh);
      })
      .finally(() => {
        running -= 1;
        void refresh();
      });
  }

  function open(sheet: Sheet) {
    leaveFields();
    // Taken after the fields are left, and through `seenAt`, so the sheet opens over what the
    // fields show and not just over the last reading.
    const seen = cellsWith(seenAt);
    opening = {
      sheet,
      form: { openedAt: Date.now(), ...(sheet.adds && { sawAt: shown.at }) },
      opened: { screen: shown.data, seen, typed: {} },
      known: witness.knownOf(seen),
      isBusy: false,
    };
  }

  function press(mine: Visit) {
    const { sheet, form, known } = mine;
    // The copy keeps the `typed` of this moment. Typing replaces that object and never changes it,
    // so a later comparison by identity tells whether anything was typed since the press.
    const opened = { ...mine.opened };
    const { task, isDone, isStopped } = witness.press(sheet, opened, known, () => sheet.press(opened, form));
    mine.isBusy = true;
    run(
      task,
      () => {
        note('  done');
        mine.isBusy = false;
        // Suppose 200 is pressed and 300 typed while it is saved: an inline sheet then stays open
        // with the 300, and any other closes.
        const hasTypedOn = sheet.isInline && mine.opened.typed !== opened.typed;
        if (opening === mine && !hasTypedOn) opening = null;
        isDone();
      },
      (error) => {
        mine.isBusy = false;
        isStopped(error);
      },
    );
  }

  // What comes to mind; false where that can't be done now

  const befall = (fate: string) => {
    // Counted even if the mishap meets no request, so a run with any mishap is excused from the
    // check that nothing was said.
    mishaps += 1;
    line.befall(fate);
  };
  const doings: Record<string, (what: string, value: string) => unknown> = {
    opens(name) {
      const sheet = ground.sheets.find((one) => one.name === name);
      // `isWaiting` bars a second sheet while the first still waits for its fields to be written.
      if (!sheet || opening || isWaiting || isAway || isDoneIn(shown.cells, sheet)) return false;
      leaveFields();
      if (!sheet.onceWritten) return open(sheet);
      isWaiting = true;
      const isOver = () => {
        isWaiting = false;
      };
      const next = () => {
        isOver();
        // The user may have left the screen during the wait, and then no sheet opens.
        if (!isAway) open(sheet);
      };
      return run(settleFields(sheet.onceWritten), next, isOver);
    },
    closes() {
      // A sheet stays while it writes.
      if (!opening || opening.isBusy) return false;
      opening = null;
    },
    presses(fate) {
      if (!opening || opening.isBusy) return false;
      const { sheet, opened } = opening;
      // An unchanged form isn't sent.
      if (sheet.types && !sheet.adds && !Object.keys(opened.typed).length) return false;
      // Set just before the press, yet it befalls whichever write goes out next, which may be that
      // of a field.
      if (fate) befall(fate);
      press(opening);
    },
    types(cell, text) {
      if (isAway) return false;
      const one = fields.get(cell);
      // An open sheet covers the fields: a cell that both have is then typed into the sheet, and
      // one that only a field has is refused.
      if (one && !opening) {
        const isThere = seenAt(one) !== undefined && (ground.isOpen?.(shown.cells) ?? true);
        return isThere && typeInto(one, text);
      }
      const values = opening?.sheet.types?.[cell];
      if (!opening || !values) return false;
      const { opened } = opening;
      // Lines are text, so the value is found again by its text: '200' gives the number 200 from
      // the sheet's own list.
      const value = text === FIRST_VALUE ? opened.seen[cell] : values.find((it) => String(it) === text);
      // Touched once, it stays so.
      if (cell in opened.typed || value !== opened.seen[cell]) {
        // Over a seen 100, choosing the first value adds nothing to an untouched form; after a 200
        // it puts the 100 into `typed`.
        opened.typed = { ...opened.typed, [cell]: value };
      }
    },
    // With a cell only that field is left; without one, the whole screen is.
    leaves(cell) {
      if (isAway || opening) return false;
      if (cell) return leave(cell);
      isAway = true;
      leaveScreen();
    },
    returns() {
      if (!isAway) return false;
      isAway = false;
      void refresh();
    },
    'a colleague'(what) {
      // Not awaited: the pass of time after each line lets the doing finish, and what it returns
      // can't strike the line from the diary.
      colleagues += 1;
      void witness.colleagueDoes(() => ground.colleague[what]?.());
    },
    'the next request': befall,
    'the next reading'(fate) {
      mishaps += 1;
      line.befallReading(fate);
    },
    'the network'(what) {
      mishaps += 1;
      line.connect(what === 'is back');
    },
    // The unit is dropped by `parseInt`: '25 s' gives 25, and so 25000 ms.
    waits: (time) => pass(Number.parseInt(time, 10) * 1_000),
  };

  for (const text of lines) {
    // 'types: a: 5' gives the doing, the cell and the value; 'presses' alone leaves both others
    // empty, which means a press without a mishap.
    const [doing = '', what = '', value = ''] = text.split(': ');
    const place = diary.length;
    note(text);
    // A line that couldn't be played is struck from the diary by its place, as notes may have been
    // added after it.
    if ((await doings[doing]?.(what, value)) === false) diary.splice(place, 1);
    await pass(1);
    if (fault) break;
  }

  note('the end');
  // The line is mended before the fields are left, so that their last writes can arrive. Only
  // after the long wait are open tasks counted and the end judged; signing out comes last, so it
  // can't disturb either.
  line.mend();
  leaveFields();
  leaveScreen();
  await pass(LONG_AFTER_MS);
  if (running) blame(`${running} still wait`);
  witness.judgeEnd();
  // In a run without mishaps or colleagues, any toast or stopped task is one too many.
  if (!mishaps && !colleagues && messages) blame('something was said, though all went well');
  sessionStore.set({ status: 'signedOut' });
  await pass(LONG_AFTER_MS);
  jest.clearAllTimers();
  if (fault) throw new Error(`${fault}\n${diary.join('\n')}`);
}

/** The lines that a ground offers to its user, and how often each sort of them comes. */
function linesOf({ sheets, fields = [], colleague, record }: Ground) {
  const fates = Object.keys(FATES);
  const typed = sheets.flatMap(({ types = {}, adds }) =>
    Object.entries(types).flatMap(([cell, values]) =>
      [...values, ...(adds ? [] : [FIRST_VALUE])].map((value) => `types: ${cell}: ${value}`),
    ),
  );
  // The number weighs the whole sort, whatever its length, and within a sort each entry is equally
  // likely. That is why some stand twice: `presses` comes twice as often as `closes`.
  const sorts: [number, string[]][] = [
    [3, sheets.map(({ name }) => `opens: ${name}`)],
    [3, sheets.length ? ['presses', 'presses', 'closes'] : []],
    [1, sheets.length ? fates.map((what) => `presses: ${what}`) : []],
    [3, typed],
    [5, fields.flatMap(({ cell, texts }) => texts.map((text) => `types: ${cell}: ${text}`))],
    [1, fields.map(({ cell }) => `leaves: ${cell}`)],
    [1, record ? ['leaves', 'returns', 'returns'] : []],
    [2, ['1 s', '5 s', '25 s', '60 s'].map((time) => `waits: ${time}`)],
    [1, fates.map((what) => `the next request: ${what}`)],
    [1, READING_FATES.map((what) => `the next reading: ${what}`)],
    [2, ['the network: goes', 'the network: is back', 'the network: is back']],
    [2, Object.keys(colleague).map((what) => `a colleague: ${what}`)],
  ];
  // Sorts without lines are dropped first, as `fc.constantFrom` needs at least one value to choose
  // from.
  return fc.oneof(
    ...sorts
      .filter(([, lines]) => lines.length)
      .map(([weight, lines]) => ({ weight, arbitrary: fc.constantFrom(...lines) })),
  );
}

/**
 * Both arrive as text. A given seed is used as it is; a number of runs without a seed leaves the
 * choice to fast-check. A number that is 0 or can't be read falls back to `runs`.
 */
const { TEJORIX_RANDOM_RUNS, TEJORIX_RANDOM_SEED } = process.env;
/** The tests search the same ground each time, so that nobody's change fails by chance; a longer search is a new one. */
const seed = TEJORIX_RANDOM_SEED || (TEJORIX_RANDOM_RUNS ? undefined : 1);
/** It may be let go on for as long as one likes. */
export const DAY_MS = 24 * 3_600_000;
const MOST_LINES = 40;

/** `runs`: as many as `npm test` has time for. */
export async function letLive(createGround: CreateGround, runs: number): Promise<void> {
  // The clock is faked before the first ground is made, so that all timers of the session are ones
  // that `pass` can move on.
  startOwnClock();
  // Serves only to make one ground whose lines can be listed; every run then makes its own on a
  // bad line.
  const goodLine: Network = { read: async (ask) => ask(), write: async (act) => act() };
  const lines = fc.array(linesOf(await createGround(goodLine)), { maxLength: MOST_LINES, size: 'max' });
  await fc.assert(
    fc.asyncProperty(lines, (list) => live(createGround, list)),
    {
      numRuns: Number(TEJORIX_RANDOM_RUNS) || runs,
      ...(seed && { seed: Number(seed) }),
    },
  );
  jest.useRealTimers();
}

type Screen = {
  name: string;
  by?: string;
  /** Lays out records of its own, and their screen. */
  open: (world: World) => Promise<Ground>;
};

/** A world serves so many runs: it grows with what they leave. */
const RUNS_IN_A_WORLD = 40;

/**
 * Never set back, so numbers differ across worlds too: with 4 digits the first call gives '1001'
 * and the next '1002'.
 */
let numbers = 0;
/** For what no two records of a world may share. */
export const anotherNumber = (digits: number) => `1${String(++numbers).padStart(digits - 1, '0')}`;

/** The same on screens of the app, against the local service. */
export function simulateAtRandom(screens: readonly Screen[], runs = 80): void {
  test.each(screens.map((screen) => [screen.name, screen] as const))(
    '%s, whatever comes to mind',
    async (_, { by, open }) => {
      // Replaced at every call, while the world's closures look it up at each request. A world
      // that outlives a run thus speaks over the line of the current one.
      let network: Network;
      let world: Promise<World> | undefined;
      let count = 0;
      await letLive(async (its) => {
        network = its;
        // The count includes the ground made for listing the lines: 80 runs make 81 calls, and
        // worlds are created at counts 0, 40 and 80.
        if (count++ % RUNS_IN_A_WORLD === 0) {
          world = createWorld(by, by, {
            read: (ask) => network.read(ask),
            write: (act) => network.write(act),
          });
        }
        return open((await world) as World);
      }, runs);
    },
    DAY_MS,
  );
}

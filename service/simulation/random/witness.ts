/**
 * Judges what the app does by what was typed, pressed and told, and by what the service held when. However bad the line:
 *
 * - What was typed last is stored, or a colleague has changed it since, or its user was told that it isn't known.
 * - Nothing replaces a value that its user hasn't seen, and nothing changes that they haven't touched.
 * - A step is taken over what its sheet showed or asked, and neither it nor an addition is done twice.
 * - What is called done was done, and what is called a failure wasn't.
 *
 * No phone can know what happens once a request has left it, nor tell a colleague's value from the very same that is on
 * its own way. Nothing else is forgiven.
 */
import { AsyncLocalStorage } from 'node:async_hooks';
import type { ApiError } from '@/core/http/envelope';
import { toPersianDigits } from '@/core/text/digits';
import { isAlike } from '@/core/writes/same';
import { WriteStopped } from '@/core/writes/write';
import type { Cells, Ground, Opened, Sheet, Value } from './ground';
import { atOnce } from './time';

/** Values that the user has read or typed, by cell. */
class Known {
  private readonly values = new Map<string, Value[]>();
  add(cell: string, ...more: readonly Value[]) {
    this.values.set(cell, [...(this.values.get(cell) ?? []), ...more]);
    return this;
  }
  has = (cell: string, value: Value) => !!this.values.get(cell)?.some((one) => isAlike(one, value));
  last = (cell: string) => this.values.get(cell)?.at(-1);
  cells = () => [...this.values.keys()];
}

/** The tries of one thing that is wanted once. */
type Chain = { before: Cells; adds: string[]; done: number; asked: number; isOver?: boolean };
type Press = { opened: Opened; known: Known; sheet: Sheet; chain: Chain; since: number };
/** `sentAt`: how many changes there had been when the request left the phone. */
type Author = 'colleague' | { press?: Press; sentAt: number };
type Change = { data: unknown; cells: Cells; by?: Author };
/** What was typed into a field, and what its user had seen there. */
type Typed = { value?: number; at: number; since: number; known: Known };

const shownText = (value: Value) => toPersianDigits(value || (value === 0 ? 0 : '—'));

const isSameAs = (cells: Cells, others: Cells = {}) =>
  Object.entries(cells).every(([cell, value]) => isAlike(value, others[cell]));

export const isDoneIn = (cells: Cells, { does }: Sheet): boolean =>
  !!does && Object.entries(does).every(([cell, value]) => isAlike(cells[cell], value));

const intendedBy = ({ sheet, opened }: Press): Cells => sheet.does ?? (sheet.adds ? {} : opened.typed);

export async function createWitness(
  ground: Ground,
  onGoodLine: <Result>(task: () => Result | Promise<Result>) => Promise<Result>,
  blame: (text: string) => void,
) {
  async function look() {
    const data = await onGoodLine(ground.read);
    return { data, cells: { ...ground.cellsOf(data) } };
  }
  const history: Change[] = [await look()];
  const latest = () => history.at(-1) as Change;
  const now = () => latest().cells;
  const heldSince = (since: number, cell: string, value: Value) =>
    history.slice(since).some(({ cells }) => isAlike(cells[cell], value));

  const fields = new Map((ground.fields ?? []).map((one) => [one.cell, one]));
  const problemAt = (cell: string) => fields.get(cell)?.field().get().problem;

  /** Every value that the user has given a cell. */
  const own = new Known();
  /** What was said to be stored last. */
  const claims = new Map<string, { value: Value; since: number }>();
  const chains = new Map<string, Chain>();
  /** What is being typed into fields, and what was typed there last. */
  const drafts = new Map<string, Typed>();
  const wants = new Map<string, Typed>();
  /** When each cell was typed into last, and when last pressed for. */
  const touched = new Map<string, number>();
  const pressedFor = new Map<string, number>();
  const isDeletedSince = (cell: string, at: number) =>
    now()[cell] === undefined && (pressedFor.get(cell) ?? Number.NEGATIVE_INFINITY) > at;

  const pressing = new AsyncLocalStorage<Press>();
  let last: Promise<unknown> = Promise.resolve();

  /** One after the other, so that each change has its author. */
  function happens<Reply>(by: Author, act: () => Reply | Promise<Reply>) {
    const result = last.then(() =>
      atOnce(async () => {
        const before = now();
        const reply = await act();
        history.push({ ...(await look()), by });
        return { before, reply };
      }),
    );
    last = result.catch(() => {});
    return atOnce(() => result);
  }

  /** `sent`: what the service held when the request left the phone; `known`: what was seen at the fields by then. */
  function judgeArrival(press: Press | undefined, sent: Cells, before: Cells, known: readonly Known[]) {
    const after = now();
    const intended = press ? intendedBy(press) : {};
    const isSeen: Known['has'] = (cell, value) => [own, ...known].some((one) => one.has(cell, value));
    for (const cell of Object.keys({ ...before, ...after })) {
      if (isAlike(before[cell], after[cell]) || !isAlike(sent[cell], before[cell])) continue;
      if (ground.derived?.includes(cell) || (press?.sheet.adds && !fields.has(cell))) continue;
      // A step may take the record to where this isn't shown any more.
      if (press?.sheet.does && (cell in intended || after[cell] === undefined)) continue;
      const change = `«${cell}» from «${before[cell]}» to «${after[cell]}»`;
      if (!fields.has(cell) && !(cell in intended)) blame(`nobody touched ${change}`);
      else if (!isSeen(cell, before[cell]) && !press?.known.has(cell, before[cell])) {
        blame(`replaced what its user hasn't seen: ${change}`);
      }
    }
    if (press) judgeStep(press, sent, before, isSeen);
  }

  function judgeStep({ sheet, known, chain }: Press, sent: Cells, before: Cells, isSeen: Known['has']) {
    const { does = {}, adds, agreesTo = [] } = sheet;
    const isEffective = adds
      ? Object.keys(now()).some((cell) => !isAlike(before[cell], now()[cell]))
      : Object.entries(does).some(
          ([cell, value]) => !isAlike(before[cell], value) && isAlike(now()[cell], value),
        );
    if (!isEffective) return;
    chain.done += 1;
    if (chain.done > 1 + chain.asked) blame(`«${sheet.name}» was done twice`);
    for (const cell of agreesTo) {
      // What is deleted may hold what was typed here last.
      if (known.has(cell, sent[cell]) || (cell in does && isSeen(cell, sent[cell]))) continue;
      blame(`«${sheet.name}» was done over «${cell}»: «${sent[cell]}», which wasn't shown`);
    }
  }

  /** `isLeft`: its user has finished typing, whatever the pause. */
  function finish(cell: string, isLeft: boolean) {
    const draft = drafts.get(cell);
    const pause = fields.get(cell)?.pause ?? Number.POSITIVE_INFINITY;
    const isOver = isLeft || (draft && Date.now() - draft.at >= pause);
    if (!draft || !isOver) return;
    if (draft.value !== undefined) wants.set(cell, draft);
    if (draft.value !== undefined || isLeft) drafts.delete(cell);
  }

  const changesOf = (cell: string) =>
    history.flatMap((one, index) =>
      index > 0 && !isAlike(one.cells[cell], history[index - 1]?.cells[cell]) ? [{ ...one, index }] : [],
    );
  const authorsSince = (since: number, cell: string) =>
    changesOf(cell).flatMap(({ index, by }) => (by && index >= since ? [by] : []));

  /** Who has given a cell its value; a colleague too where it was the very same that was on its way. */
  function authorOf(cell: string, since: number): Author | undefined {
    const by = authorsSince(since, cell).at(-1);
    if (!by || by === 'colleague') return by;
    const isTheirs = changesOf(cell).some(
      (one) => one.by === 'colleague' && one.index >= by.sentAt && isAlike(one.cells[cell], now()[cell]),
    );
    return isTheirs ? 'colleague' : by;
  }

  return {
    latest,

    /** A request leaves the phone; gives its arrival. */
    send<Reply>(act: () => Reply | Promise<Reply>) {
      const press = pressing.getStore();
      const sentAt = history.length;
      const sent = now();
      const known = [...wants.values(), ...drafts.values()].map((typed) => typed.known);
      return async () => {
        const { before, reply } = await happens({ press, sentAt }, act);
        judgeArrival(press, sent, before, known);
        return reply;
      };
    },
    colleagueDoes: (act: () => unknown) => happens('colleague', () => onGoodLine(act)),

    /** The screen was read again: who sees it done knows what became of it. */
    shows(cells: Cells) {
      for (const sheet of ground.sheets) {
        const chain = chains.get(sheet.name);
        if (chain && isDoneIn(cells, sheet)) chain.isOver = true;
      }
    },

    // What is typed into fields
    finish,
    types(cell: string, value: number | undefined, seen: Value) {
      touched.set(cell, Date.now());
      const { draft, wanted } = fields.get(cell)?.field().get() ?? {};
      // A step may have taken what was typed before.
      finish(cell, !draft || draft.isHandedOver);
      // It was read at the field.
      if (problemAt(cell)) wants.delete(cell);
      const isOpen = draft?.isHandedOver === false || wanted;
      const known = (isOpen && (drafts.get(cell) ?? wants.get(cell))?.known) || new Known();
      drafts.set(cell, { value, at: Date.now(), since: history.length - 1, known: known.add(cell, seen) });
      if (value !== undefined) own.add(cell, value);
    },
    /** Whoever goes on after a problem of a field was named has accepted it. */
    accepts(isNamed: (cell: string) => boolean) {
      for (const cell of fields.keys()) {
        finish(cell, false);
        if (problemAt(cell) && isNamed(cell)) wants.delete(cell);
      }
    },
    isProblemKnown: (cell: string) => !!problemAt(cell)?.isKnown,

    // What is pressed
    knownOf(...shown: readonly Cells[]) {
      const known = new Known();
      for (const cells of shown) {
        for (const [cell, value] of Object.entries(cells)) known.add(cell, value);
      }
      return known;
    },
    press(sheet: Sheet, opened: Opened, known: Known, write: () => Promise<unknown>) {
      let chain = chains.get(sheet.name);
      // Whoever sees it on the screen, and opens the form once more, wants another.
      const isSeen = chain?.adds.some((cell) => Number(opened.seen[cell]) > Number(chain?.before[cell]));
      if (!chain || chain.isOver || isSeen) chain = { before: now(), adds: [], done: 0, asked: 0 };
      chains.set(sheet.name, chain);
      const added = sheet.adds?.(opened.typed);
      if (added) chain.adds.push(added);
      const press: Press = { opened, known, sheet, chain, since: history.length - 1 };
      const intended = Object.entries(intendedBy(press));
      for (const [cell, value] of Object.entries(opened.typed)) own.add(cell, value);
      // Until it is known what became of it, nothing is said to be stored.
      for (const [cell] of intended) {
        claims.delete(cell);
        pressedFor.set(cell, Date.now());
      }
      return {
        task: pressing.run(press, write),
        isDone() {
          chain.isOver = true;
          // Whether one is one's own or a colleague's very same, no phone can know.
          if (added && Number(now()[added]) <= Number(chain.before[added])) {
            blame(`«${sheet.name}» was called done, and isn't`);
          }
          for (const [cell, value] of intended) {
            // A colleague may have moved it on before the step arrived, which then led elsewhere.
            const isOvertaken = !!sheet.does && authorsSince(press.since + 1, cell).includes('colleague');
            if (!isOvertaken && !heldSince(press.since, cell, value)) {
              blame(`«${cell}» was called «${value}», and isn't`);
            }
            claims.set(cell, { value, since: history.length });
            wants.delete(cell);
            drafts.delete(cell);
          }
        },
        isStopped(error: ApiError) {
          if (error.kind === 'business') chain.asked += 1;
          const isForm = !sheet.does && !sheet.adds;
          const isAlone = !history.some(({ by }) => by === 'colleague');
          if (isForm && isAlone && error.message.includes('تغییر کرده است')) {
            blame('a form was asked about a change, though nobody else has made any');
          }
          const text = error.message.replaceAll('٬', '');
          for (const cell of Object.keys({ ...opened.seen, ...now() })) {
            if (text.includes(shownText(now()[cell]))) known.add(cell, now()[cell]);
          }
          const isThere =
            intended.every(([cell, value]) => isAlike(now()[cell], value)) &&
            history.some(
              ({ by, cells }, index) =>
                typeof by === 'object' && by.press === press && !isSameAs(cells, history[index - 1]?.cells),
            );
          if (isThere && !(error instanceof WriteStopped)) {
            blame(`«${sheet.name}» was called a failure, and is done`);
          }
        },
      };
    },

    /** Whether a text calls something changed that its user knows to be stored by themselves. */
    namesOwn: (text: string) =>
      text.includes('تغییر کرده است') &&
      own
        .cells()
        .some(
          (cell) =>
            (fields.has(cell) || claims.has(cell)) &&
            isAlike(now()[cell], own.last(cell)) &&
            text.includes(cell) &&
            text.includes(`«${shownText(own.last(cell))}»`),
        ),

    /** Whether a text calls something deleted that its user has deleted, and not typed into since. */
    namesOwnDeletion: (text: string) =>
      text.includes('حذف شده است') && [...touched].some(([cell, at]) => isDeletedSince(cell, at)),

    /** Once nothing is on its way any more. */
    judgeEnd() {
      const end = now();
      for (const [cell, { value, since }] of claims) {
        const by = authorOf(cell, since);
        if (!isAlike(end[cell], value) && by && by !== 'colleague' && by.sentAt < since) {
          blame(`«${cell}» was called «${value}», and then an earlier try made it «${end[cell]}»`);
        }
      }
      for (const [cell, { value, since, at }] of wants) {
        if (problemAt(cell) || isAlike(end[cell], value)) continue;
        const isStored = heldSince(since, cell, value);
        const by = authorOf(cell, since + 1);
        // With all that waited for it.
        const isDeleted = isDeletedSince(cell, at);
        if (isDeleted || (isStored && (by === 'colleague' || end[cell] === undefined))) continue;
        blame(`«${cell}» holds «${end[cell]}», though «${value}» was typed last, and nobody was told`);
      }
    },
  };
}

export type Witness = Awaited<ReturnType<typeof createWitness>>;
export type { Known };

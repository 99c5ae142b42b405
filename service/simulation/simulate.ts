import type { Opening } from '@/core/writes/write';
import { createWorld, type Fate, type World } from './world';

/** What a colleague does meanwhile, and what the service holds after the user has pressed as well. */
type Meanwhile = { act: () => Promise<unknown>; after: unknown };

/** A form or confirmation as it was opened over the records that it is about. */
export type Opened = {
  /** Presses its button. */
  press: (form: Opening) => Promise<unknown>;
  /** What the service holds of it, without ids. */
  held: () => Promise<unknown>;
  /** The same once the write is done. */
  after: unknown;
  /** The form with another value typed into it. */
  corrected?: { press: (form: Opening) => Promise<unknown>; after: unknown };
  /**
   * A colleague undoes or overrules it. `after` is what stands once the user has pressed again: theirs where the write
   * has to stop, both where they don't touch each other.
   */
  opposite: Meanwhile & {
    stops: boolean;
    /** What stands once the user has agreed to it, where they are asked. */
    agreed?: unknown;
  };
  /** A colleague puts it back to what it was: the next press must not do it once more by itself. */
  undone?: Meanwhile;
  /** A colleague changes another field of the record. */
  elsewhere?: Meanwhile;
};

/** What a kind can be put through besides the mishaps of every write; each is the part of `Opened` that it needs. */
type Case = 'corrected' | 'agreed' | 'undone' | 'elsewhere';

const partsOf = ({ corrected, opposite: { agreed }, undone, elsewhere }: Opened) => ({
  corrected,
  agreed,
  undone,
  elsewhere,
});
type Parts = ReturnType<typeof partsOf>;

export type Kind = {
  name: string;
  /** The requests that write, as "POST fin/credit"; `*` stands for an id. */
  writes: readonly string[];
  /** Those for which `open` gives what they need. Only their tests are made. */
  cases?: readonly Case[];
  /** Who does it; a seller unless named. */
  by?: string;
  /** Who interferes; the same person on another phone unless named. */
  colleague?: string;
  open: (world: World) => Promise<Opened>;
};

/** By then a write that doesn't wait for an earlier one has ended. */
const SOON_MS = 100;
const soon = () => new Promise<false>((resolve) => setTimeout(() => resolve(false), SOON_MS));

const inAnyOrder = (held: unknown) => (Array.isArray(held) ? held.map(String).sort() : held);

/** Whether the write said that it was done. */
const press = (opened: Pick<Opened, 'press'>, form: Opening) =>
  opened.press(form).then(
    () => true,
    () => false,
  );

/** What follows a try that was given up: told to wait, or still waiting by itself when that one arrives. */
async function pressWhileLate(world: World, again: () => Promise<boolean>) {
  const next = again();
  await Promise.race([next, soon()]);
  await world.arriveLate();
  return (await next) || again();
}

/**
 * Takes every kind of write through the same mishaps, each in a world of its own. A write must never be done twice,
 * undo what somebody else did, or be called done when it wasn't.
 */
export function simulate(kinds: readonly Kind[]): void {
  describe.each(kinds.map((kind) => [kind.name, kind] as const))(
    '%s',
    (_, { writes, cases = [], by, colleague, open }) => {
      async function begin() {
        const world = await createWorld(by, colleague);
        const opened = await open(world);
        const parts = partsOf(opened);
        const given = Object.entries(parts).filter(([, part]) => part);
        expect(given.map(([name]) => name).sort()).toEqual([...cases].sort());
        // Each part is there for the tests of its own case.
        const present = parts as { [Name in Case]: NonNullable<Parts[Name]> };
        return { world, opened, form: {} satisfies Opening, ...present };
      }

      async function pressPlainly() {
        const { world, opened, form } = await begin();
        const before = await opened.held();
        const earlier = world.countOf(writes);
        await opened.press(form);
        const requests = world.countOf(writes) - earlier;
        return { opened, before, held: await opened.held(), requests };
      }
      let plain: ReturnType<typeof pressPlainly> | undefined;
      /** The write without a mishap: one for all tests. */
      const plainly = () => {
        plain ??= pressPlainly();
        return plain;
      };

      /** Once for each of the requests that the write takes. */
      async function forEachRequest(
        fate: Fate,
        go: (begun: Awaited<ReturnType<typeof begin>>) => Promise<void>,
      ) {
        const { requests } = await plainly();
        expect(requests).toBeGreaterThan(0);
        for (let skip = 0; skip < requests; skip += 1) {
          const begun = await begin();
          begun.world.befall(fate, writes, skip);
          await go(begun);
          expect(begun.world.hasBefallen()).toBe(true);
        }
      }

      const testOf = (name: Case, title: string, run: () => Promise<void>) => {
        if (cases.includes(name)) test(title, run);
      };

      test('plain', async () => {
        const { opened, before, held } = await plainly();
        expect(before).not.toEqual(opened.after);
        expect(held).toEqual(opened.after);
      });

      test('the answer is lost', () =>
        forEachRequest('lost', async ({ opened, form }) => {
          await opened.press(form);
          expect(await opened.held()).toEqual(opened.after);
        }));

      test('cut, and pressed again', () =>
        forEachRequest('cut', async ({ world, opened, form }) => {
          expect(await press(opened, form)).toBe(false);
          expect(await press(opened, form)).toBe(false);
          world.reconnect();
          await opened.press(form);
          expect(await opened.held()).toEqual(opened.after);
        }));

      test('cut, left, and filled in once more', () =>
        forEachRequest('cut', async ({ world, opened, form }) => {
          expect(await press(opened, form)).toBe(false);
          world.reconnect();
          // Either it is done now, or the user reads that it was done before.
          await press(opened, {});
          expect(await opened.held()).toEqual(opened.after);
        }));

      testOf('corrected', 'cut, corrected and pressed again', () =>
        forEachRequest('cut', async ({ world, opened, corrected, form }) => {
          expect(await press(opened, form)).toBe(false);
          world.reconnect();
          const isDone = await press(corrected, form);
          expect(await opened.held()).toEqual(isDone ? corrected.after : opened.after);
        }),
      );

      test('given up, pressed again, and arrived after all', () =>
        forEachRequest('late', async ({ world, opened, form }) => {
          if (await press(opened, form)) await world.arriveLate();
          else await pressWhileLate(world, () => press(opened, form));
          expect(await opened.held()).toEqual(opened.after);
        }));

      testOf('corrected', 'given up, corrected, and arrived after the correction was pressed', () =>
        forEachRequest('late', async ({ world, opened, corrected, form }) => {
          expect(await press(opened, form)).toBe(false);
          const isCorrected = await pressWhileLate(world, () => press(corrected, form));
          expect(await opened.held()).toEqual(isCorrected ? corrected.after : opened.after);
        }),
      );

      // What the phone had sent may take the colleague's value away, but nothing is there twice.
      testOf(
        'elsewhere',
        'given up, pressed twice after a colleague has changed something else, and arrived after all',
        () =>
          forEachRequest('late', async ({ world, opened, elsewhere, form }) => {
            expect(await press(opened, form)).toBe(false);
            await elsewhere.act();
            const again = press(opened, form);
            expect(await Promise.race([again.then(() => true), soon()])).toBe(true);
            const isDone = (await again) || (await press(opened, form));
            await world.arriveLate();
            if (!isDone) await press(opened, form);
            expect([elsewhere.after, opened.after].map(inAnyOrder)).toContainEqual(
              inAnyOrder(await opened.held()),
            );
          }),
      );

      test('refused as too busy, then a colleague does the opposite', async () => {
        const { world, opened, form } = await begin();
        world.befall('busy', writes);
        expect(await press(opened, form)).toBe(false);
        await opened.opposite.act();
        expect(await press(opened, form)).toBe(!opened.opposite.stops);
        expect(await opened.held()).toEqual(opened.opposite.after);
      });

      testOf('agreed', 'changed by a colleague, agreed to, cut, and pressed again', async () => {
        const { world, opened, agreed, form } = await begin();
        await opened.opposite.act();
        expect(await press(opened, form)).toBe(false);
        world.befall('cut', writes);
        expect(await press(opened, form)).toBe(false);
        world.reconnect();
        expect(await press(opened, form)).toBe(true);
        expect(await opened.held()).toEqual(agreed);
      });

      testOf('undone', 'cut, and undone by a colleague', async () => {
        const { world, opened, undone, form } = await begin();
        world.befall('cut', writes);
        expect(await press(opened, form)).toBe(false);
        world.reconnect();
        await undone.act();
        expect(await press(opened, form)).toBe(false);
        expect(await opened.held()).toEqual(undone.after);
      });

      testOf('elsewhere', 'a colleague changes another field meanwhile', async () => {
        const { opened, elsewhere, form } = await begin();
        await elsewhere.act();
        await opened.press(form);
        expect(await opened.held()).toEqual(elsewhere.after);
      });
    },
  );
}

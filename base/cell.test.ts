/*
 * Writes down what listeners hear and compares the whole record, so that a missing, surplus or
 * misplaced call shows. The earlier tests pin single rules with small numbers: batches, laziness,
 * equality, failures, eager order and writable views. The last one takes random steps from a seed
 * on cells and on plain numbers side by side, and expects both to agree after each batch.
 */
import { expect, test, vi } from "vitest";
import { batch, cell, derive, deriveWritable, type Equal, observe, type Readable } from "./cell";
import { sameItems } from "./equality";
import { randomInt } from "./random-int";
import { seededRandom } from "./seeded-random";

test("ordinary listeners hear once a batch, eager ones at every set", () => {
  const a$ = cell(1);
  const b$ = cell(2);
  const sum$ = derive(() => a$.value + b$.value);
  const heard: string[] = [];
  const stops = [
    sum$.subscribe((sum, previous) => heard.push(`${previous} -> ${sum}`)),
    a$.subscribe((a) => heard.push(`a is ${a}`)),
    a$.subscribeEagerly((a) => heard.push(`a becomes ${a}, the sum ${sum$.peek()}`)),
  ];
  // The eager listener runs in the middle of the batch and peeks a sum that is already up to date:
  // 2 + 2, then 5 + 2. The ordinary ones wait for the end and miss the 2.
  batch(() => {
    a$.value = 2;
    a$.value = 5;
    b$.value = 5;
  });
  // The sum goes from 10 to 11 and back to 10, so its ordinary listener stays silent, though the
  // eager one saw the 11.
  batch(() => {
    a$.value = 6;
    b$.value = 4;
  });
  a$.value = 6;
  for (const stop of stops) stop();
  a$.value = 9;
  expect(heard).toEqual([
    "a becomes 2, the sum 4",
    "a becomes 5, the sum 7",
    "3 -> 10",
    "a is 5",
    "a becomes 6, the sum 11",
    "a is 6",
  ]);
});

test("a derived value is computed when it is read and only after a change, without glitches", () => {
  const a$ = cell(1);
  const double$ = derive(() => a$.value * 2);
  const compute = vi.fn(() => `${a$.value} ${double$.value}`);
  const both$ = derive(compute);
  expect(compute).not.toHaveBeenCalled();
  expect([both$.value, both$.value]).toEqual(["1 2", "1 2"]);
  const heard: string[] = [];
  const stop = observe(both$, (both) => heard.push(both));
  // Were `both$` computed before `double$` is renewed, "2 2" would be heard.
  a$.value = 2;
  stop();
  expect(heard).toEqual(["1 2", "2 4"]);
  expect(compute).toHaveBeenCalledTimes(2);
});

test("equality decides what is a change, and the former value stays", () => {
  const sameLength = (a: string, b: string) => a.length === b.length;
  const word$ = cell("one", sameLength);
  const plural$ = derive(
    () => [word$.value],
    (a, b) => a.length === b.length,
  );
  const first = plural$.value;
  word$.value = "two";
  expect(word$.value).toBe("one");
  // The new array has one item like the former, so the former array itself is answered, still with
  // "one" in it.
  word$.value = "three";
  expect(plural$.value).toBe(first);
});

test("a failing listener stops no other, and a disposed cell ignores writes", () => {
  const log = vi.spyOn(console, "error").mockImplementation(() => {});
  const a$ = cell(1);
  const heard: number[] = [];
  const stops = [
    a$.subscribeEagerly(() => {
      throw new Error("eager");
    }),
    a$.subscribe(() => {
      throw new Error("ordinary");
    }),
    a$.subscribe((a) => heard.push(a)),
  ];
  // Each of the two throwing listeners is logged once; the third still hears the 2.
  a$.value = 2;
  a$.dispose();
  a$.value = 3;
  for (const stop of stops) stop();
  expect([a$.value, heard, log.mock.calls.length]).toEqual([2, [2], 2]);
});

test("eager listeners hear the newest value last, and nothing after their end", () => {
  const a$ = cell(1);
  const heard: string[] = [];
  const stops = [
    a$.subscribeEagerly((a) => {
      // The nested set tells the listeners of 3 first. Back in the outer set, a newer turn has
      // begun, so nobody else is told of 2.
      if (a === 2) a$.set(3);
    }),
    a$.subscribeEagerly((a) => {
      heard.push(`second ${a}`);
      stopThird();
    }),
  ];
  // The second listener may name this before it is declared, because it runs only at a set, and
  // the first set comes below.
  const stopThird = a$.subscribeEagerly((a) => heard.push(`third ${a}`));
  a$.set(2);
  for (const stop of stops) stop();
  expect(heard).toEqual(["second 3"]);
});

test("a writable view reads and writes the cells behind it", () => {
  const celsius$ = cell(0);
  const fahrenheit$ = deriveWritable(
    () => celsius$.value * 1.8 + 32,
    (next) => celsius$.set((next - 32) / 1.8),
  );
  const heard: number[] = [];
  const stops = [
    fahrenheit$.subscribe((value) => heard.push(value)),
    fahrenheit$.subscribeEagerly(() => heard.push(celsius$.peek())),
  ];
  fahrenheit$.set(32);
  // This puts (212 - 32) / 1.8 = 100 into `celsius$`. The eager listener finds it there before the
  // ordinary one hears 212.
  fahrenheit$.set(212);
  // Only the ordinary listener hears this, as 50: eager ones follow sets made through the view
  // itself.
  celsius$.set(10);
  for (const stop of stops) stop();
  expect(heard).toEqual([100, 212, 50]);
});

test("a failing derived value fails its readers, not whoever sets the cell behind it", () => {
  const log = vi.spyOn(console, "error").mockImplementation(() => {});
  const a$ = cell(1);
  const inverse$ = derive(() => {
    if (a$.value === 0) throw new Error("zero");
    return 1 / a$.value;
  });
  const heard: number[] = [];
  const stop = observe(inverse$, (inverse) => heard.push(inverse));
  // The subscription logs the error and lives on, so it can hear 0.25 later. Direct readers get
  // the error thrown at them.
  a$.set(0);
  expect(() => inverse$.peek()).toThrow("zero");
  expect(() => observe(inverse$, () => {})).toThrow("zero");
  a$.set(4);
  stop();
  expect([heard, log.mock.calls.length]).toEqual([[1, 0.25], 1]);
});

/**
 * 3 and 7 are equal here, 9 and 10 are not.
 */
const sameTens = (a: number, b: number) => Math.floor(a / 10) === Math.floor(b / 10);

test.each(Array.from({ length: 30 }, (_, seed) => seed))("agrees with a naive model, seed %i", (seed) => {
  const random = seededRandom(seed);
  const pick = (count: number) => randomInt(0, count - 1, random);

  // The last cell takes all values of the same ten for one.
  const equals = [Object.is, Object.is, Object.is, sameTens];
  const model = [0, 0, 0, 0];
  const cells = equals.map((equal) => cell(0, equal));
  const valueOf = (index: number) => cells[index]!.value;
  const sum$ = derive(() => valueOf(0) + valueOf(1));
  // What this depends on changes as it runs: the sum is read only while the third cell is above
  // 15.
  const either$ = derive(() => (valueOf(2) > 15 ? sum$.value : valueOf(3)));
  const rests$ = derive(() => [either$.value % 3, sum$.value % 2], sameItems);
  const sum = () => model[0]! + model[1]!;
  const either = () => (model[2]! > 15 ? sum() : model[3]!);
  const sources = [
    ...cells.map((source, index) => ({ source, read: () => model[index], equal: equals[index]! })),
    { source: sum$, read: sum, equal: Object.is },
    { source: either$, read: either, equal: Object.is },
    { source: rests$, read: () => [either() % 3, sum() % 2], equal: sameItems },
  ];

  const follow = () => {
    const { source, read, equal } = sources[pick(sources.length)]!;
    const heard: unknown[] = [];
    const stop = (source as Readable<unknown>).subscribe((value) => heard.push(value));
    // `last` starts from the model at the moment of subscribing, which may be mid-batch, so
    // earlier changes of that batch aren't expected.
    return { read, equal: equal as Equal<unknown>, heard, stop, expected: [] as unknown[], last: read() };
  };
  const followers = [follow()];
  const steps = [
    () => followers.push(follow()),
    () => followers.splice(pick(followers.length), 1)[0]?.stop(),
    () => {
      const { source, read } = sources[pick(sources.length)]!;
      expect(source.value).toEqual(read());
    },
  ];
  const set = () => {
    const index = pick(cells.length);
    const next = pick(30);
    // The model must refuse equal values as the cell does: when the last cell holds 12, setting 17
    // leaves 12.
    if (!equals[index]!(model[index]!, next)) model[index] = next;
    cells[index]!.set(next);
  };
  for (let round = 0; round < 100; round++) {
    batch(() => {
      // Picks 0 to 2 name a step, and higher ones fall back to `set`.
      for (let count = pick(5); count >= 0; count--) (steps[pick(10)] ?? set)();
    });
    for (const follower of followers) {
      const now = follower.read();
      // Compared once a batch, so a value that went forth and back is not expected to be heard.
      if (!follower.equal(follower.last, now)) follower.expected.push((follower.last = now));
      expect(follower.heard).toEqual(follower.expected);
    }
  }
  for (const follower of followers) follower.stop();
});

/*
 * Tests the reactive map, list and set by what their readers, listeners and `onRemoved` callbacks
 * hear. The long test makes random changes to a reactive map and a plain `Map` side by side:
 * inside a batch, `step` checks what left and what eager listeners heard, and after the batch come
 * the derived views, the bound entries and the batched notices. The shorter tests fix single
 * cases: writes that change nothing, disposal, a replacement heard once, and effects that change
 * the map they follow.
 */
import { expect, test, vi } from "vitest";
import { bindMapEntries } from "./bind-map-entries";
import { batch, derive, type Readable } from "./cell";
import { deriveByKey } from "./derive-by-key";
import { sameItems } from "./equality";
import type { MapChanges } from "./map-changes";
import { randomInt } from "./random-int";
import { ReactiveList } from "./reactive-list";
import { ReactiveMap } from "./reactive-map";
import { ReactiveSet } from "./reactive-set";
import { seededRandom } from "./seeded-random";

test.each(Array.from({ length: 20 }, (_, seed) => seed))(
  "a map agrees with a naive model, seed %i",
  (seed) => {
    const random = seededRandom(seed);
    const pick = (count: number) => randomInt(0, count - 1, random);
    // Six objects for four keys, picked freely, so one object can stand under two keys.
    const values = Array.from({ length: 6 }, (_, id) => ({ id }));
    const keys = ["a", "b", "c", "d"];
    const randomEntries = () => keys.filter(() => pick(2)).map((key) => [key, values[pick(6)]!] as const);

    let model = new Map<string, { id: number }>();
    const left = new Map<{ id: number }, number>();
    const map = new ReactiveMap<string, { id: number }>([], {
      onRemoved: (value) => left.set(value, (left.get(value) ?? 0) + 1),
    });
    const bound = new Map<string, { id: number }>();
    const views: { source: Readable<unknown>; read: () => unknown }[] = [
      { source: map.$, read: () => new Map(model) },
      { source: derive(() => map.size), read: () => model.size },
      { source: derive(() => [...map.keys()], sameItems), read: () => [...model.keys()] },
      { source: derive(() => [...map.values()], sameItems), read: () => [...model.values()] },
      ...keys.flatMap((key) => [
        { source: deriveByKey(map, key), read: () => model.get(key) },
        { source: derive(() => map.has(key)), read: () => model.has(key) },
      ]),
    ];
    const text = (value: unknown) => JSON.stringify(value instanceof Map ? [...value] : value);
    const followers = views.map(({ source, read }) => {
      const heard: unknown[] = [];
      return { read, heard, stop: source.subscribe((value) => heard.push(value)), last: text(read()) };
    });
    // The stop of a former value has to run before the start for the next one under the same key,
    // or its delete would take the new entry out of `bound`.
    const stopBinding = bindMapEntries(map, (value, key) => {
      bound.set(key, value);
      return () => void bound.delete(key);
    });
    const notices: MapChanges<string>[] = [];
    const eagerNotices: MapChanges<string>[] = [];
    const stopListening = [
      map.subscribe((changes) => notices.push(changes)),
      map.subscribeEagerly((changes) => eagerNotices.push(changes)),
    ];

    const step = () => {
      const key = keys[pick(4)]!;
      const former = new Map(model);
      const before = new Set(model.values());
      left.clear();
      if (pick(3)) {
        const value = values[pick(6)]!;
        map.set(key, value);
        model.set(key, value);
      } else if (pick(2)) {
        expect(map.delete(key)).toBe(model.delete(key));
      } else {
        // One time in three the same entries come back reversed, so that at most the order of the
        // keys changes.
        const entries = pick(3) ? randomEntries() : [...model].toReversed();
        map.replace(entries);
        model = new Map(entries);
      }
      const staying = new Set(model.values());
      // Each value that was there before and is under no key now must be told once, however many
      // keys held it.
      expect(left).toEqual(
        new Map([...before].filter((value) => !staying.has(value)).map((value) => [value, 1])),
      );
      expectChanges(eagerNotices, former, model);
    };
    for (let round = 0; round < 80; round++) {
      const former = new Map(model);
      batch(() => {
        for (let count = pick(3); count >= 0; count--) step();
      });
      for (const follower of followers) {
        const now = follower.read();
        // A view that changes and changes back within the batch must stay silent; one that ends up
        // different is heard once, with its final value.
        expect(follower.heard.splice(0).map(text)).toEqual(text(now) === follower.last ? [] : [text(now)]);
        follower.last = text(now);
      }
      expect(bound).toEqual(model);
      expectChanges(notices, former, model);
    }
    for (const stop of [...stopListening, ...followers.map(({ stop }) => stop)]) stop();
    stopBinding();
    expect(bound.size).toBe(0);
  },
);

/** One notice at most, with exactly what differs; none when there was nothing to tell. */
function expectChanges<V>(
  notices: MapChanges<string>[],
  former: ReadonlyMap<string, V>,
  now: ReadonlyMap<string, V>,
): void {
  const changes = {
    came: [...now.keys()].filter((key) => !former.has(key)),
    changed: [...now.keys()].filter((key) => former.has(key) && former.get(key) !== now.get(key)),
    went: [...former.keys()].filter((key) => !now.has(key)),
  };
  const sorted = ({ came, changed, went }: MapChanges<string>) =>
    [came, changed, went].map((all) => all.toSorted());
  const [notice = { came: [], changed: [], went: [] }, ...more] = notices;
  expect([sorted(notice), more]).toEqual([sorted(changes), []]);
  // A mere change of order gives three empty lists, which look the same as no notice above, so the
  // count is checked here.
  if (!sameItems([...former.keys()], [...now.keys()])) expect(notices.length).toBe(1);
  notices.length = 0;
}

test("lists and sets keep their value while their content stays, and tell what left", () => {
  const left: string[] = [];
  const list = new ReactiveList(["a", "b", "a"], { onRemoved: (item) => left.push(item) });
  const set = new ReactiveSet(["a", "b"]);
  const notify = vi.fn();
  const stops = [list.subscribe(notify), set.subscribe(notify)];
  list.replace(["a", "b", "a"]);
  list.splice(0, 0);
  set.add("a");
  set.replace(["a", "b"]);
  expect([notify.mock.calls.length, list.remove("c"), set.delete("c")]).toEqual([0, false, false]);

  // One "a" leaves but another stays, so `onRemoved` is not called; the next line drops "b", and
  // disposal tells "c" and "a".
  list.splice(0, 1);
  list.replace(["c", "a"]);
  set.delete("a");
  expect(notify.mock.calls).toEqual([
    [
      ["b", "a"],
      ["a", "b", "a"],
    ],
    [
      ["c", "a"],
      ["b", "a"],
    ],
    [{ came: [], changed: [], went: ["a"] }],
  ]);
  list.dispose();
  list.push("d");
  expect([left, list.value]).toEqual([
    ["b", "c", "a"],
    ["c", "a"],
  ]);
  for (const stop of stops) stop();
});

test("an eager listener of a map hears of a replacement once, when it is complete", () => {
  const map = new ReactiveMap([
    ["a", 1],
    ["b", 2],
  ]);
  // Reading by key sets up a signal for "a", which goes with the key in the replacement; reading
  // the 6 at the end needs a new one.
  expect(map.get("a")).toBe(1);
  const heard: string[] = [];
  const stop = map.subscribeEagerly(() => heard.push([...map.keys()].join("")));
  map.replace([
    ["c", 3],
    ["b", 4],
    ["d", 5],
  ]);
  stop();
  // The keys pass through "b", "bc" and "bcd" before they are put in order, but the version grows
  // only after that.
  expect(heard).toEqual(["cbd"]);
  map.set("a", 6);
  expect(map.get("a")).toBe(6);
});

test("effects follow a map that they change themselves, and one that fails stops no other", () => {
  const log = vi.spyOn(console, "error").mockImplementation(() => {});
  const map = new ReactiveMap<string, number>();
  const living: string[] = [];
  const begin = (value: number, key: string) => {
    if (value === 0) throw new Error("zero");
    if (value === 1) map.delete(key);
    if (value === 2) map.change([[key, 3]], ["c"]);
    if (value === 4) map.set("d", 1);
    // This runs after the changes above, so "a1" and "b2" are added when their entries are already
    // gone or replaced; the expected lists need their stops to be called as well.
    living.push(`${key}${value}`);
    return () => void living.splice(living.indexOf(`${key}${value}`), 1);
  };
  const entries = Object.entries({ z: 0, a: 1, b: 2, c: 3, e: 4, f: 5 });
  map.replace(entries);
  const stops = [bindMapEntries(map, begin)];
  expect(living.toSorted()).toEqual(["b3", "e4", "f5"]);
  map.clear();
  expect(living).toEqual([]);
  map.replace(entries);
  expect(living.toSorted()).toEqual(["b3", "e4", "f5"]);
  map.dispose();
  map.clear();
  // The clear after disposal does nothing. "z" is still in the map, though its effect failed; "a",
  // "c" and "d" were deleted by effects.
  expect([...map.keys()]).toEqual(["z", "b", "e", "f"]);
  for (const stop of stops) stop();
  // "z" fails once for each of the two replacements.
  expect([living, log.mock.calls.length]).toEqual([[], 2]);
});

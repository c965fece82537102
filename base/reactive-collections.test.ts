import { expect, test, vi } from "vitest";
import { bindMapEntries } from "./bind-map-entries";
import { batch, derive, type Readable } from "./cell";
import { deriveByKey } from "./derive-by-key";
import { sameItems } from "./equality";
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
    const stopBinding = bindMapEntries(map, (value, key) => {
      bound.set(key, value);
      return () => void bound.delete(key);
    });

    const step = () => {
      const key = keys[pick(4)]!;
      const before = new Set(model.values());
      left.clear();
      if (pick(3)) {
        const value = values[pick(6)]!;
        map.set(key, value);
        model.set(key, value);
      } else if (pick(2)) {
        expect(map.delete(key)).toBe(model.delete(key));
      } else {
        const entries = randomEntries();
        map.replace(entries);
        model = new Map(entries);
      }
      const staying = new Set(model.values());
      expect(left).toEqual(
        new Map([...before].filter((value) => !staying.has(value)).map((value) => [value, 1])),
      );
    };
    for (let round = 0; round < 80; round++) {
      batch(() => {
        for (let count = pick(3); count >= 0; count--) step();
      });
      for (const follower of followers) {
        const now = follower.read();
        expect(follower.heard.splice(0).map(text)).toEqual(text(now) === follower.last ? [] : [text(now)]);
        follower.last = text(now);
      }
      expect(bound).toEqual(model);
    }
    for (const follower of followers) follower.stop();
    stopBinding();
    expect(bound.size).toBe(0);
  },
);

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
    [new Set(["b"]), new Set(["a", "b"])],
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
  const heard: string[] = [];
  const stop = map.subscribeEagerly(() => heard.push([...map.keys()].join("")));
  map.replace([
    ["c", 3],
    ["b", 4],
    ["d", 5],
  ]);
  stop();
  expect(heard).toEqual(["cbd"]);
});

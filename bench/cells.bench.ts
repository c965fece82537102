import { computed, type ReadonlySignal, type Signal, signal } from "@preact/signals-core";
import { bindMapEntries } from "#/base/bind-map-entries";
import { cell, derive, type Readable, type Writable } from "#/base/cell";
import { deriveByKey } from "#/base/derive-by-key";
import { ReactiveMap } from "#/base/reactive-map";
import { ReactiveSet } from "#/base/reactive-set";
import type { BenchRow } from "./bench-row";
import { compare } from "./compare";

/** In the first hundred rounds the engine may still be about to compile what is timed. */
const options = { rounds: 501, bar: 2 };
const numbers = Array.from({ length: 10_000 }, (_, index) => index);

/** What 10,000 cells cost beside the same number of bare signals. */
export async function run(): Promise<BenchRow[]> {
  return [
    compare(
      "subscribe to 10,000 cells",
      () => subscribeAll(numbers.map((n) => cell(n))),
      () => subscribeAll(numbers.map((n) => signal(n))),
      options,
    ),
    compare(
      "update 10,000 followed cells",
      () => updateAll(numbers.map((n) => cell(n))),
      () => updateAll(numbers.map((n) => signal(n))),
      options,
    ),
    compare(
      "derive 10,000 values and read them",
      () =>
        deriveAll(
          numbers.map((n) => cell(n)),
          derive,
        ),
      () =>
        deriveAll(
          numbers.map((n) => signal(n)),
          computed,
        ),
      options,
    ),
    compare(
      "update a followed sum of 10,000 cells",
      () =>
        updateSum(
          numbers.map((n) => cell(n)),
          derive,
        ),
      () =>
        updateSum(
          numbers.map((n) => signal(n)),
          computed,
        ),
      options,
    ),
    compare(
      "change an entry among 10,000, beside ten",
      () => changeEntry(10_000),
      () => changeEntry(10),
      { rounds: 101, bar: 1.5 },
    ),
    compare(
      "select an item among 10,000, beside ten",
      () => selectItem(10_000),
      () => selectItem(10),
      { rounds: 101, bar: 1.5 },
    ),
  ];
}

type AnyCell = Writable<number> | Signal<number>;
type AnyDerive = (compute: () => number) => Readable<number> | ReadonlySignal<number>;

/** Takes every value, so that no read can be left out as useless. */
const sink = { total: 0 };
const listen = (value: number) => {
  sink.total += value;
};

function subscribeAll(cells: readonly AnyCell[]) {
  return () => {
    for (const each of cells) each.subscribe(listen);
  };
}

function updateAll(cells: readonly AnyCell[]) {
  subscribeAll(cells)();
  return () => {
    for (const each of cells) each.value += 1;
  };
}

function deriveAll(cells: readonly AnyCell[], deriveValue: AnyDerive) {
  return () => {
    for (const each of cells) sink.total += deriveValue(() => each.value * 2).value;
  };
}

function updateSum(cells: readonly AnyCell[], deriveValue: AnyDerive) {
  const sum = deriveValue(() => cells.reduce((total, each) => total + each.value, 0));
  sum.subscribe(listen);
  return () => {
    for (let n = 0; n < 10; n++) cells[n]!.value += 1;
  };
}

/** Changes one entry a thousand times, while somebody follows each entry and somebody all changes. */
function changeEntry(size: number) {
  const map = new ReactiveMap(numbers.slice(0, size).map((n) => [n, { n }]));
  for (const key of map.keys()) deriveByKey(map, key).subscribe((entry) => listen(entry!.n));
  bindMapEntries(map, ({ n }) => listen(n) as undefined);
  return () => {
    for (let n = 0; n < 1000; n++) map.set(5, { n });
  };
}

/** Selects one item and lets it go a thousand times, while each item is asked whether it is selected. */
function selectItem(size: number) {
  const selected = new ReactiveSet<number>();
  for (const item of numbers.slice(0, size)) derive(() => selected.has(item)).subscribe(Number);
  return () => {
    for (let n = 0; n < 1000; n++) {
      selected.add(5);
      selected.delete(5);
    }
  };
}

import { expect, test, vi } from "vitest";
import { batch, cell, derive, observe } from "./cell";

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
  batch(() => {
    a$.value = 2;
    a$.value = 5;
    b$.value = 5;
  });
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
  a$.value = 2;
  a$.dispose();
  a$.value = 3;
  for (const stop of stops) stop();
  expect([a$.value, heard, log.mock.calls.length]).toEqual([2, [2], 2]);
  log.mockRestore();
});

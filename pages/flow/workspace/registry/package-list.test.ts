/*
 * Runs PackageList on fake timers with a search that logs each question and answers after a set
 * delay. Two lists share one memory store, so the second can begin with what the first left there.
 * The waits are counted against the 300 ms typing pause, the 500 ms patience and the delay of the
 * answer.
 */
import { expect, test, vi } from "vitest";
import { cell } from "#/base/cell";
import { createMemoryStore } from "#/pages/client/key-value-store";
import type { PackageListItem } from "../package-list-item";
import { PackageList } from "./package-list";

const itemOf = (name: string) => ({ name, version: "1.0.0" }) as PackageListItem;

test("the last list shows until the registry answers, and a text is looked for when it is typed", async () => {
  vi.useFakeTimers();
  const asked: string[] = [];
  const search = async (
    text: string,
    { language = "", next }: { language?: string; next?: string | number } = {},
  ) => {
    // An entry reads as text, language and cursor, so that of a first page ends in a space.
    asked.push([text, language, next].join(" "));
    await new Promise((resolve) => setTimeout(resolve, text === "slow" ? 2000 : 100));
    if (text === "refused") throw new Error("Service Unavailable");
    return { items: [itemOf(`${text || "all"} ${language} ${next ?? 1}`)], next: next ? undefined : 2 };
  };
  const store = createMemoryStore<readonly PackageListItem[]>();
  const names = (picker: PackageList) => [...picker.packages.items.keys()];
  const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);

  const first = new PackageList(cell("en"), { search, store });
  first.open();
  await pass(100);
  first.dispose();

  const language$ = cell("en");
  const picker = new PackageList(language$, { search, store });
  const close = picker.open();
  // Half of the 100 ms that the search takes: what shows now can only come from the store.
  await pass(50);
  expect(names(picker)).toEqual(["all en 1"]);
  await pass(100);
  // Each set restarts the pause, so "t" and "te" are never asked for.
  for (const text of ["t", "te", "tea"]) picker.searchText$.set(text);
  await pass(400);
  void picker.packages.loadMore();
  await pass(100);
  expect(names(picker)).toEqual(["tea en 1", "tea en 2"]);
  language$.set("zh-CN");
  await pass(100);
  expect(names(picker)).toEqual(["tea zh-CN 1"]);
  expect(asked).toEqual([" en ", " en ", "tea en ", "tea en 2", "tea zh-CN "]);

  picker.searchText$.set("slow");
  // 300 ms of pause and 400 of waiting, which is within the patience; the next 200 go past it.
  await pass(700);
  expect(names(picker)).toEqual(["tea zh-CN 1"]);
  await pass(200);
  expect(names(picker)).toEqual([]);
  await pass(1500);
  expect(names(picker)).toEqual(["slow zh-CN 1"]);

  picker.searchText$.set("refused");
  await pass(400);
  expect(names(picker)).toEqual([]);

  picker.searchText$.set("tea");
  await pass(400);
  close();
  // A closed list doesn't hear this. Opened again, it finds that the text is no longer "tea" and
  // clears at once.
  picker.searchText$.set("milk");
  picker.open();
  expect(names(picker)).toEqual([]);
  await pass(100);
  expect(names(picker)).toEqual(["milk zh-CN 1"]);
  picker.dispose();
});

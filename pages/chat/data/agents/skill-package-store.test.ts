/*
 * Drives one store through listing, searching, saving and clearing the search, with fake timers
 * and a search whose answers the test releases by hand. The steps build on each other: the saved
 * package comes from the hits of the search before it.
 */
import { beforeEach, expect, test, vi } from "vitest";
import type { CallProcedure } from "#/pages/client/call-procedure";
import type { SkillPackageHit } from "./skill-package";
import { SkillPackageStore } from "./skill-package-store";

beforeEach(() => void vi.useFakeTimers());

test("the built-in package stands first, and a search shows what the last text has found", async () => {
  const record = (packageName: string, enabledSkills: string[] = []) => {
    return { packageName, userId: "ann", version: "1.0.0", enabledSkills, createdAt: 1, updatedAt: 1 };
  };
  // The listing includes the built-in package's own record, which the store has to drop, or it
  // would stand there twice.
  const callProcedure = (async (name, input) => {
    const asked = input as { packageName: string; enabledSkills: string[] };
    return name === "listSkillPackages"
      ? [record("zavik-builtin-image-skills"), record("own", ["s"])]
      : record(asked.packageName, asked.enabledSkills);
  }) as CallProcedure;
  const answers = new Map<string, (hits: SkillPackageHit[]) => void>();
  const search = (text: string) =>
    new Promise<SkillPackageHit[]>((resolve) => void answers.set(text, resolve));
  const store = new SkillPackageStore({ callProcedure, search });
  const shown = () =>
    store.$.visibleItems$.value.map((item) => `${item.packageName} ${item.managed} ${item.title}`);

  await store.load();
  expect(shown()).toEqual(["zavik-builtin-image-skills true Built-in Skills", "own true undefined"]);

  // "i" gets 299 ms and is never asked for; "im" gets its full 300 ms; "image" still lacks the 1
  // ms that follows the loop.
  for (const text of ["i", "im", "image"]) {
    store.setSearchText(text);
    vi.advanceTimersByTime(text === "im" ? 300 : 299);
  }
  vi.advanceTimersByTime(1);
  expect([...answers.keys()]).toEqual(["im", "image"]);
  answers.get("image")!([
    { packageName: "own", title: "Own" },
    { packageName: "new", title: "New" },
  ]);
  // The superseded "im" is answered last, and its hit must not replace those for "image".
  answers.get("im")!([{ packageName: "late" }]);
  await vi.waitFor(() => expect(shown()).toEqual(["own true Own", "new false New"]));

  // The duplicate and the empty name drop out, which leaves ["s"]; as "new" isn't owned yet, this
  // creates it.
  await store.savePackageSkills("new", "2.0.0", ["s", "s", ""]);
  expect(shown()).toEqual(["own true Own", "new true New"]);
  store.setSearchText("");
  // "new" keeps the title it took from its hit, while "own" loses "Own", which was only laid over
  // it during the search.
  expect(shown().slice(1)).toEqual(["new true New", "own true undefined"]);
  store.dispose();
});

/*
 * Checks how names are settled between three states, each written as a short string such as "a=1
 * b=2", a name and what the thing says. The result is written as the renames for base, ours and
 * theirs, divided by bars, so "a>b | a>b | " means that theirs already has the name b.
 */
import { expect, test } from "vitest";
import { settleNames } from "./settle-names";

/** Things look like each other when the same is written in them. A number is an edit, a letter another thing. */
const things = (names: string) =>
  new Map(
    names
      .split(" ")
      .filter(Boolean)
      .map((name) => name.split("=") as [string, string]),
  );

const settle = (base: string, ours: string, theirs: string, prefer: "ours" | "theirs" = "ours") => {
  const settled = settleNames(
    { base: things(base), ours: things(ours), theirs: things(theirs) },
    {
      prefer,
      // No `likeness` is given, so a rename is recognised only where the content is exactly the
      // same.
      content: (thing) => thing,
      isAnother: (before, now) => now !== before && /[a-z]/.test(now),
      isOne: (a, b) => a === b,
      cameBackApart: (a, b) => a === "back" && b === "back",
      next(name, isTaken) {
        // In the row of two new ones, theirs already has b2, so b of ours becomes b3.
        let number = 2;
        while (isTaken(name + number)) number++;
        return name + number;
      },
    },
  );
  const write = (names: ReadonlyMap<string, string>) => [...names].map((pair) => pair.join(">")).join(" ");
  return [write(settled.base), write(settled.ours), write(settled.theirs)].join(" | ");
};

// Where theirs has "a=y b=x" after "a=x", the letter makes a another thing, and b is the former a
// under a new name.
test.each([
  ["nothing has another name", "a=1 b=2", "a=1 b=3 c=4", "a=5 d=6", " |  | "],
  ["two new ones", "a=1", "a=1 b=2", "a=1 b=3 b2=4", " | b>b3 | "],
  ["a new one that has arrived", "a=1", "a=1 b=2", "a=1 b=2", " |  | "],
  ["theirs renames", "a=1", "a=2", "b=1", "a>b | a>b | "],
  ["ours renames", "a=1", "b=1", "a=2", "a>b |  | a>b"],
  ["both rename alike", "a=1", "b=1", "b=1", "a>b |  | "],
  ["theirs renames to the name of a new one", "a=1", "a=1 b=2", "b=1", "a>b | a>b b>b2 | "],
  ["ours renames to the name of a new one", "a=1", "b=1", "a=1 b=2", "a>b2 | b>b2 | a>b2"],
  ["theirs renames and makes a new one of the name", "a=x", "a=2", "a=y b=x", "a>b | a>b | "],
  ["both bring back what was gone", "a=1", "a=1 b=back", "a=1 c=back", " | b>c | "],
  ["theirs gives a name on", "a=x b=y", "a=2 b=3", "b=x c=y", "a>b b>c | a>b b>c | "],
])("%s", (_, base, ours, theirs, settled) => {
  expect(settle(base, ours, theirs)).toBe(settled);
});

test("both rename the same: it has the name that is preferred", () => {
  // The base and the side that isn't preferred both take the new name; the preferred side has
  // nothing to change.
  expect(settle("a=1", "b=1", "c=1")).toBe("a>b |  | c>b");
  expect(settle("a=1", "b=1", "c=1", "theirs")).toBe("a>c | b>c | ");
});

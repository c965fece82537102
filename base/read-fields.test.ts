/*
 * Checks the readers of outside data on a drawing whose list holds shapes of two kinds, so that
 * readers run inside readers. Two tables pair a value with what should be read of it. The later
 * tests follow what a mended record remembers of its answer, from which the helpers of `answers`
 * put back what couldn't be read.
 */
import { expect, test } from "vitest";
import { asAnswered, hidesEntries, keepHidden, recordWithHidden, withHidden } from "./answers";
import {
  anythingOf,
  booleanOf,
  entriesReader,
  kindReader,
  listReader,
  needed,
  numberOf,
  oneOf,
  otherwise,
  type Reader,
  recordReader,
  tableReader,
  textOf,
  timeOf,
} from "./read-fields";

const readShape = kindReader("kind", {
  circle: { radius: needed(numberOf) },
  path: { points: otherwise(listReader(numberOf), []), isClosed: booleanOf },
});
/**
 * `shapes` is needed too, as `entriesReader` makes it so: null or a missing list reads as empty,
 * but "none" leaves no drawing at all.
 */
const readDrawing = recordReader({
  id: needed(textOf),
  title: otherwise(textOf, ""),
  colour: oneOf("red", "blue"),
  shapes: entriesReader(readShape),
  sizes: tableReader(numberOf),
  data: anythingOf,
});

// Strict equality tells an absent field from an undefined one, so the colour "green" has to be
// deleted. `data` keeps its null, since only undefined means unreadable.
test.each([
  [{ id: "a" }, { id: "a", title: "", shapes: [] }],
  [{ title: "No id", shapes: [] }, undefined],
  [{ id: undefined, title: "", shapes: [] }, undefined],
  [{ id: "a", shapes: "none" }, undefined],
  [
    { id: "a", title: null, colour: "green", shapes: null, sizes: 3, data: null },
    { id: "a", title: "", shapes: [], data: null },
  ],
  [
    {
      id: "a",
      title: "A",
      shapes: [
        null,
        { kind: "circle", radius: 1 },
        { kind: "circle" },
        { kind: "path", isClosed: 1 },
        { kind: "star" },
      ],
      sizes: { wide: 1, high: "2" },
    },
    {
      id: "a",
      title: "A",
      shapes: [
        { kind: "circle", radius: 1 },
        { kind: "path", points: [] },
      ],
      sizes: { wide: 1 },
    },
  ],
  [[], undefined],
  ["a", undefined],
  [null, undefined],
])("%j reads as %j", (value, read) => expect(readDrawing(value)).toStrictEqual(read));

// The limit itself is still a time. Texts and NaN fail in `numberOf`, and the Infinity put in
// their place exceeds the limit.
test.each([
  [0, 0],
  [-8.64e15, -8.64e15],
  [8.65e15, undefined],
  [Infinity, undefined],
  [Number.NaN, undefined],
  ["2027-01-02", undefined],
])("the time %j reads as %j", (value, read) => expect(timeOf(value)).toBe(read));

test("what needs no mending is the very record that came, with fields that nobody knows", () => {
  const sound = {
    new: 1,
    shapes: [{ kind: "circle", radius: 1, new: 1 }],
    title: "A",
    data: { x: null },
    id: "a",
  };
  expect(readDrawing(sound)).toBe(sound);
});

test("a record goes back with all that couldn't be read of it, but for null", () => {
  const answer = {
    id: "a",
    title: { zh: "画" },
    colour: null,
    new: 1,
    shapes: [{ kind: "star" }, null, { kind: "path", points: [1, null, "2"] }, { kind: "circle", radius: 1 }],
  };
  const drawing = readDrawing(answer)!;
  expect(asAnswered(drawing)).toBe(answer);
  const path = { kind: "path", points: [1, "2"] };
  const circle = { kind: "circle", radius: 1 };
  // The star came first and now stands last: hidden entries follow the readable ones. Null entries
  // are gone for good.
  expect(withHidden(drawing)).toStrictEqual({
    id: "a",
    title: { zh: "画" },
    colour: undefined,
    new: 1,
    shapes: [path, circle, { kind: "star" }],
  });

  // A spread copy is a new object, so the drawing it came from is passed along. The star outlives
  // the emptied list, which never showed it.
  expect(recordWithHidden({ ...drawing, colour: "red", shapes: [] }, drawing)).toStrictEqual({
    id: "a",
    title: { zh: "画" },
    colour: "red",
    new: 1,
    shapes: [{ kind: "star" }],
  });

  expect(hidesEntries(drawing.shapes)).toBe(true);
  const changed = keepHidden([{ kind: "circle", radius: 2 }, ...drawing.shapes.slice(0, 1)], drawing.shapes);
  expect(changed).toHaveLength(2);
  expect(withHidden(changed)).toStrictEqual([{ kind: "circle", radius: 2 }, path, { kind: "star" }]);
});

test("what can't be read takes no longer for lying deep inside", () => {
  let reads = 0;
  let read: Reader<unknown> = () => void reads++;
  let record: unknown = "odd";
  for (let level = 0; level < 15; level++) {
    read = recordReader({ inner: read });
    record = { inner: record };
  }
  // Building the readers has already read once, as `recordReader` tries each field with undefined.
  // Two reads a level would make 32,768 over 15 levels.
  reads = 0;
  read(record);
  expect(reads).toBe(1);
});

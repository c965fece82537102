/*
 * Holds the estimate that `checkRoom` makes from data against what `checkLength` finds in the same
 * rows written as text, so that the two agree on what fits.
 */
import { expect, test } from "vitest";
import { checkRoom } from "./check-room";
import { checkLength } from "./yaml-text";

/**
 * A row counts 2 as an entry, 15 for its fields and 15 for its values, so 30,000 rows come to
 * 960,000.
 */
const rows = (count: number) =>
  Array.from({ length: count }, (_, row) => ({ day: row, town: "Lisbon", cups: 3 }));
const written = (count: number) => "- day: 1\n  town: Lisbon\n  cups: 3\n".repeat(count);

test.each([
  ["a table of 30,000 rows has room in a file", "", 30_000, true],
  ["one of 50,000 has none", "", 50_000, false],
  ["nor has one of 30,000 beside another", written(30_000), 30_000, false],
])("%s", async (_, text, count, hasRoom) => {
  const refusal = checkRoom(text, rows(count)).then(
    () => undefined,
    (error: Error) => error.constructor.name,
  );
  expect(await refusal).toBe(hasRoom ? undefined : "TooLongError");
  // Whoever opened it would see the same.
  const read = () => [...checkLength(text + written(count))];
  if (hasRoom) read();
  else expect(read).toThrow("can be read here");
});

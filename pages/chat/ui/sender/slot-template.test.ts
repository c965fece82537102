/*
 * Checks how an author's sample message is read into slots: numbers become text, long texts stay
 * whole or are cut short, and surplus places turn into words. The translator comes first, as
 * `readSlots` passes strings through it.
 */
import { expect, test } from "vitest";
import { createPageI18n } from "#/texts/page-texts";
import { readSlots, textOfSlots } from "./slot-template";

const { t$ } = await createPageI18n("en");

test("an author may write numbers into a sample message", () => {
  const slots = readSlots(
    [
      { type: "text", value: "Ask me " },
      { type: "select", key: "count", props: { defaultValue: 3, options: [3, 5] } },
      { type: "text", value: " questions" },
    ],
    t$.value,
  );
  expect(slots[1]).toMatchObject({ options: ["3", "5"] });
  expect(textOfSlots(slots)).toBe("Ask me 3 questions");
});

test("a long sample message in Arabic is there as a whole", () => {
  // These are 14,400 characters, twice the 7000 that bound the cut texts below, so it isn't length
  // alone that cuts a text.
  const value = "بسم الله الرحمن ".repeat(900);
  expect(readSlots([{ type: "text", value }], t$.value)).toMatchObject([{ value }]);
});

test.each([
  ["a word without end in Arabic", "بسم".repeat(1e5)],
  ["letters of two directions", "a\u05D0 ".repeat(1e5)],
  ["a line for each letter", "a\n".repeat(1e5)],
])("of %s the sender gets the beginning, since the window waits until it is drawn", (_, value) => {
  // One call shares its allowance among its pieces: the first long text uses it up, and the same
  // text after it is only "…".
  const texts = readSlots(
    ["Dear ", value, value].map((own) => ({ type: "text", value: own })),
    t$.value,
  );
  const [dear, beginning, rest] = texts.map((slot) => slot.value);
  expect([dear, rest]).toEqual(["Dear ", "…"]);
  expect(value.startsWith(beginning!.slice(0, -1))).toBe(true);
  expect(beginning!.length).toBeGreaterThan(2000);
  expect(beginning!.length).toBeLessThan(7000);
});

test("a message with thousands of places is there as a whole, with as many to fill in as a window bears", () => {
  const values = Array.from({ length: 5000 }, (_, index) => `${index % 10}`);
  const slots = readSlots(
    values.map((defaultValue) => ({ type: "input", props: { defaultValue } })),
    t$.value,
  );
  expect(textOfSlots(slots)).toBe(values.join(""));
  // The first 500 pieces stay as they are and the other 4500 are joined into one text, which makes
  // 501.
  expect(slots.length).toBeLessThan(1000);
});

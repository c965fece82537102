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

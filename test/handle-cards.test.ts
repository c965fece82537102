import { expect, test } from "vitest";
import { openDesignerKit } from "./open-designer-kit";

test("handles are put in groups and in order, by pointer and by keys, and keep the focus", async () => {
  const page = await openDesignerKit();
  const { keyboard } = page;
  const card = page
    .locator("section", { hasText: "Inputs that an author puts in groups" })
    .getByRole("group", { name: "Input Handles" });
  const grip = (name: string) => card.getByRole("button", { name: `Move ${name}`, exact: true });
  const order = () =>
    card
      .getByRole("button", { name: /^Move / })
      .evaluateAll((grips) => grips.map((each) => each.getAttribute("data-handle")!.slice(2)).join(" "));
  const reads = (text: string) => expect.poll(order).toBe(text);
  await reads("city Time days from Look");

  await grip("from").dragTo(grip("city"));
  await reads("from city Time days Look");
  await grip("city").dragTo(grip("Time"));
  await reads("from Time city days Look");

  // A row that goes into a folded group opens it. Below the last row there is a new group.
  await grip("days").focus();
  await keyboard.press("ArrowDown");
  await reads("from Time city Look days accent unit");
  for (let step = 0; step < 3; step++) await keyboard.press("ArrowDown");
  await reads("from Time city Look accent unit Group days");
  expect(await page.evaluate(() => document.activeElement?.getAttribute("data-handle"))).toBe("h:days");

  await grip("from").hover();
  await page.mouse.down();
  await grip("city").hover();
  await card.getByText("Drop to add new group").hover();
  await page.mouse.up();
  await reads("Time city Look accent unit Group days Group2 from");

  // Whoever renames a handle goes on in its row.
  await card.getByLabel("Handle", { exact: true }).first().click();
  await keyboard.type("place");
  await keyboard.press("Tab");
  await reads("Time place Look accent unit Group days Group2 from");
  expect(await page.evaluate(() => document.activeElement?.textContent)).toBe("String");
  await card.getByRole("button", { name: "Delete group" }).first().click();
  await reads("place Look accent unit Group days Group2 from");
});

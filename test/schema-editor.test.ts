/*
 * Edits the schema of a handle in the designer's panel, switching again and again between rows of
 * fields and the JSON text. After each change on one side the test looks at the other, so both
 * must work on the same schema. The steps build on each other: the type goes from string to number
 * to object and to a file with filters.
 */
import { expect, test } from "vitest";
import { openDesignerKit } from "./open-designer-kit";

test("an author sets what a handle takes in rows, and reads and writes the same as JSON", async () => {
  const page = await openDesignerKit();
  const { keyboard } = page;
  // The text also matches sections around the wanted one; the last match is the innermost.
  const handles = page.locator("section", { hasText: "Handles of every kind, for the author" }).last();
  await handles.getByRole("button", { name: "Input Handle Config" }).first().click();
  const panel = page.getByRole("region", { name: "Input Handle Config" });
  const field = (name: string) => panel.getByRole("textbox", { name, exact: true });
  const type = panel.getByRole("button", { name: /^Preset type: / });
  // Waits until the button shows the new type, so that the next step doesn't act on the rows of
  // the old one.
  const choose = async (kind: string) => {
    await type.click();
    await page.getByRole("menuitemcheckbox", { name: kind }).click();
    await expect.poll(() => type.textContent()).toBe(kind);
  };
  const json = field("JSON Schema");
  const toggle = panel.getByRole("button", { name: "JSON Schema" });

  await panel.getByRole("button", { name: "Expand" }).last().click();
  // A length has to be a whole number: 3 stays, while 2.5 is dropped and the field is empty again.
  // The JSON then has a minLength and no maxLength.
  for (const [name, typed, shown] of [
    ["min length", "3", "3"],
    ["max length", "2.5", ""],
  ] as const) {
    await field(name).fill(typed);
    await keyboard.press("Enter");
    await expect.poll(() => field(name).inputValue()).toBe(shown);
  }
  await toggle.click();
  expect(JSON.parse(await json.innerText())).toEqual({ type: "string", minLength: 3 });

  // The closing brace is missing. Switching to the rows and back must keep this text as typed, so
  // that the author can finish it.
  await json.fill('{"type": "number", "minimum": 5');
  await panel.getByRole("status").waitFor();
  await toggle.click();
  await type.waitFor();
  await toggle.click();
  expect(await json.innerText()).toBe('{"type": "number", "minimum": 5');
  await json.fill('{"type": "number", "minimum": 5}');
  await panel.getByRole("status").waitFor({ state: "detached" });
  await toggle.click();
  await expect.poll(() => field("min(≥)").inputValue()).toBe("5");
  // Choosing the type that is already set must not reset the minimum.
  await choose("Number");
  expect(await field("min(≥)").inputValue()).toBe("5");

  await choose("Object");
  await panel.getByRole("button", { name: "Add item" }).click();
  await field("Key").fill("city");
  await keyboard.press("Enter");
  await expect.poll(() => handles.getByRole("button", { name: /^string: / }).count()).toBe(1);
  await toggle.click();
  // A property without a chosen type gets an empty schema, which accepts any value.
  expect(JSON.parse(await json.innerText())).toEqual({
    type: "object",
    additionalProperties: false,
    properties: { city: {} },
  });

  await json.fill('{"type": "string", "ui:widget": "file"}');
  await toggle.click();
  await panel.getByRole("button", { name: "Add item" }).click();
  await field("Name 1").fill("Images");
  // Spaces are trimmed and the empty piece after the last comma is dropped, which leaves two
  // extensions.
  await field("Extensions 1").fill("jpg,png , ");
  await keyboard.press("Enter");
  await expect.poll(() => field("Extensions 1").inputValue()).toBe("jpg, png");
  // A second filter is added and deleted again, and must leave no empty entry in the JSON.
  await panel.getByRole("button", { name: "Add item" }).last().click();
  await panel.getByRole("button", { name: "Delete", exact: true }).last().click();
  await toggle.click();
  expect(JSON.parse(await json.innerText())).toEqual({
    type: "string",
    "ui:widget": "file",
    "ui:options": { filters: [{ name: "Images", extensions: ["jpg", "png"] }] },
  });
});

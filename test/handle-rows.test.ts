import { expect, test } from "vitest";
import { openDesignerKit } from "./open-designer-kit";
import { typingField } from "./typing-field";

test("the fields of an object are added, named, filled and removed in the rows below it", async () => {
  const page = await openDesignerKit();
  const { keyboard } = page;
  const handles = page.locator("section", { hasText: "Handles of every kind, for the author" });
  const names = handles.getByLabel("Key", { exact: true });
  const readNames = () =>
    names.evaluateAll((fields) => fields.map((field) => (field as HTMLInputElement).value));
  await expect.poll(readNames).toEqual(["city", "days"]);

  await handles.getByRole("button", { name: "Add field" }).first().click();
  await expect.poll(readNames).toEqual(["city", "field", "days"]);
  await names.nth(1).click();
  await keyboard.type("days");
  await page.getByText("Duplicate with other field").waitFor();
  await keyboard.press("Tab");
  expect(await readNames()).toEqual(["city", "field", "days"]);
  await names.nth(1).click();
  await keyboard.type("country");
  await keyboard.press("Enter");
  await expect.poll(readNames).toEqual(["city", "country", "days"]);

  const object = handles.getByRole("button", { name: /^object: / });
  await handles.getByRole("button", { name: "country: <unset>" }).click();
  await typingField(page).pressSequentially("China");
  await expect.poll(async () => JSON.parse((await object.textContent())!)).toEqual({ country: "China" });
  await handles.getByRole("button", { name: "Delete field" }).nth(1).click();
  await expect.poll(readNames).toEqual(["city", "days"]);
  await expect.poll(() => object.textContent()).toBe("{}");
});

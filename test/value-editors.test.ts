/*
 * Sets, edits and clears values in the designer kit, mostly by keyboard, and compares the text
 * that each value then shows. Two tables drive the first two tests, one for kinds with an editor
 * of their own and one for kinds chosen from a menu. The other tests cover what a table can't: a
 * change of type, a date, and a value that may be one of several types. Where an editor or menu
 * opens late, a test waits for the focus before it types.
 */
import { expect, test } from "vitest";
import { openDesignerKit } from "./open-designer-kit";
import { typingField } from "./typing-field";

/** What a value begins as, and what it is after some keys have gone to the editor that then has the focus. */
const kinds: readonly (readonly [kind: string, begins: string, keys: readonly string[], becomes: string])[] =
  [
    ["string", `""`, ["H", "i"], `"Hi"`],
    ["number", "0", ["1", ".", "5", "ArrowUp", "x"], "1.51"],
    ["integer", "0", ["7", "ArrowDown"], "6"],
    ["file", `"/zavik-driver/zavik-storage/chosen-file"`, [], `"/zavik-driver/zavik-storage/chosen-file"`],
    [
      "dir",
      `"/zavik-driver/zavik-storage/chosen-directory"`,
      [],
      `"/zavik-driver/zavik-storage/chosen-directory"`,
    ],
    ["save", `"/zavik-driver/zavik-storage/chosen-save"`, [], `"/zavik-driver/zavik-storage/chosen-save"`],
    ["boolean", "false", ["Space"], "true"],
    ["color", `"#7d7fe9"`, [], `"#7d7fe9"`],
    ["object", "{}", [], "{}"],
    ["text", `""`, [], `""`],
    ["select", `"s"`, ["ArrowDown", "Enter"], `"m"`],
    ["multiSelect", "[]", ["Enter", "ArrowDown", "Enter", "Escape"], `["s","m"]`],
    ["array", "[null]", [], "[null]"],
    ["null", "null", [], "null"],
  ];

test("values of every kind are set, edited and cleared, by keyboard alone and by pointer alone", async () => {
  const page = await openDesignerKit();
  const { keyboard } = page;
  for (const [kind, begins, keys, becomes] of kinds) {
    const value = page.getByLabel(`${kind} unset: value`, { exact: true });
    // The buttons lie beside the value and not in it, so they are looked for from the parent.
    const place = value.locator("..");
    const set = place.getByRole("button", { name: `${kind} unset: <unset>` });
    const clear = place.getByRole("button", { name: "Clear" });
    // The kind goes along as the message, since a failure within the loop wouldn't tell which row
    // it belongs to.
    const reads = (text: string) => expect.poll(() => value.textContent(), { message: kind }).toBe(text);

    await set.focus();
    await keyboard.press("Enter");
    await reads(begins);
    // The editor takes the focus once it is there.
    if (keys.length > 0) await page.waitForFunction(() => document.activeElement !== document.body);
    // For number, the keys replace the 0 with 1.5, ArrowUp makes it 1.51, and the x is refused.
    // For integer, 7 becomes 6 by ArrowDown.
    for (const key of keys) await keyboard.press(key);
    await reads(becomes);
    if (kind === "null") continue;
    await clear.focus();
    await keyboard.press("Enter");
    // A cleared multiSelect is an empty list and not unset. The button that sets a value is
    // therefore not back, and the pointer's part is left out for it.
    await reads(kind === "multiSelect" ? "[]" : "");
    if (kind === "multiSelect") continue;

    // From here the pointer does the same. Escape puts away what the click has opened, so that it
    // can't cover the Clear button.
    await set.click();
    await reads(begins);
    await keyboard.press("Escape");
    await clear.click();
    await reads("");
  }
});

/** What leads from the menu behind a button to the value. */
const choices: readonly (readonly [kind: string, button: string, option: string, becomes: string])[] = [
  ["any", "any unset: <unset>", "Null", "null"],
  ["variable", "variable unset: <unset>", "Null", "null"],
  ["secret", "secret unset", "OpenAI", "${{ZV_SECRET:"],
  ["credential", "credential unset", "Notion", "${{ZV_CREDENTIAL:"],
];

test("where a value is chosen from a menu, it is set and cleared by keyboard alone", async () => {
  const page = await openDesignerKit();
  const { keyboard } = page;
  for (const [kind, button, option, becomes] of choices) {
    const value = page.getByLabel(`${kind} unset: value`, { exact: true });
    const opener = value.locator("..").getByLabel(button, { exact: true }).first();
    // Returns the poll without a matcher, as one caller knows just the beginning of the text and
    // the other the whole.
    const reads = () => expect.poll(() => value.textContent(), { message: kind });
    await opener.focus();
    await keyboard.press("Enter");
    // The typed words narrow the menu down, so that Enter takes the wanted entry.
    await typingField(page).pressSequentially(option);
    await keyboard.press("Enter");
    await reads().toContain(becomes);
    // A Null stays set, and the steps after the loop count on that: they begin with the any value
    // at Null.
    if (becomes === "null") continue;
    await value.locator("..").getByRole("button", { name: "Clear" }).focus();
    await keyboard.press("Enter");
    await reads().toBe("");
  }

  const open = page.getByLabel("any unset: value", { exact: true });
  // The name of the button includes what is set at the moment, so each press also checks the step
  // before it.
  const press = (name: string) =>
    open
      .locator("..")
      .getByRole("button", { name: `any unset: ${name}`, exact: true })
      .click();
  await press("Null");
  // Choosing Any takes the Null away, and the button reads <unset> again.
  await page.getByRole("menuitemcheckbox", { name: "Any", exact: true }).click();
  await press("<unset>");
  await page.getByRole("menuitemcheckbox", { name: "String" }).click();
  // The value is still unset but its type is now String, so this press opens a text editor instead
  // of the menu.
  await press("<unset>");
  await typingField(page).pressSequentially("Hi");
  await expect.poll(() => open.textContent()).toBe(`"Hi"`);
});

test("an operand of another type is converted, and one of any type gets the type that people choose", async () => {
  const page = await openDesignerKit();
  await page.getByRole("button", { name: "days: 7" }).first().click();
  await typingField(page).pressSequentially("15");
  // The typed 15 replaces the 7 instead of following it, and the second field named days shows it
  // as text.
  await expect.poll(() => page.getByRole("textbox", { name: "days" }).nth(1).inputValue()).toBe("15");

  const field = page.getByRole("textbox", { name: "tags" });
  await page.getByRole("button", { name: "tags: <unset>" }).first().click();
  await page.getByRole("menuitemcheckbox", { name: "Number" }).click();
  // A number begins as 0, which shows that the chosen type has brought its own editor and first
  // value.
  await expect.poll(() => field.inputValue()).toBe("0");
  await page.getByRole("button", { name: "tags: Number" }).click();
  await page.getByRole("menuitemcheckbox", { name: "Boolean" }).click();
  // A boolean has no text field, so the field of the number has to go.
  await expect.poll(() => field.count()).toBe(0);
});

test("a date is chosen, and a value of several types keeps what it was as each, by keyboard alone", async () => {
  const page = await openDesignerKit();
  const { keyboard } = page;
  const date = page.getByLabel("date unset: value", { exact: true });
  // An unset date has no text, and JSON.parse would throw on that, so "0" stands in and gives a
  // day in 1970 or just before it. Comparing days alone leaves the time out.
  const readDay = async () =>
    new Date(JSON.parse((await date.textContent()) || "0") as string).toDateString();
  await page.getByRole("button", { name: "date unset: <unset>" }).focus();
  await keyboard.press("Enter");
  // The arrow keys reach the calendar only when the focus is inside its dialog.
  await page.waitForFunction(() => document.activeElement?.closest("[role=dialog]"));
  const today = new Date(await readDay());
  await keyboard.press("ArrowDown");
  await keyboard.press("Enter");
  // ArrowDown goes one week on in the calendar. setDate carries over the end of a month: 28
  // January plus 7 is day 35, which becomes 4 February.
  today.setDate(today.getDate() + 7);
  await expect.poll(readDay).toBe(today.toDateString());
  await keyboard.press("Escape");
  await date.locator("..").getByRole("button", { name: "Clear" }).focus();
  await keyboard.press("Enter");
  await expect.poll(() => date.textContent()).toBe("");

  // A section around this one would contain the same words, and the last match is the innermost.
  const handles = page.locator("section", { hasText: "Handles of every kind, for the user" }).last();
  const choose = async (type: string) => {
    await handles.getByRole("button", { name: /^anyOf: <condition/ }).focus();
    await keyboard.press("Enter");
    await typingField(page).pressSequentially(type);
    await keyboard.press("Enter");
    // Until the menu's search field is gone, the next keys could still go to it.
    await page.getByRole("searchbox").waitFor({ state: "detached" });
  };
  await handles.getByRole("button", { name: "anyOf: <unset>" }).focus();
  await keyboard.press("Enter");
  await typingField(page).pressSequentially("Oslo");
  const text = handles.getByRole("textbox", { name: "anyOf", exact: true });
  await expect.poll(() => text.inputValue()).toBe("Oslo");
  // The text belongs to condition 1. Under condition 2 its field disappears, and the way back has
  // to bring "Oslo" again without any typing.
  await choose("condition 2");
  await expect.poll(() => text.count()).toBe(0);
  await choose("condition 1");
  await expect.poll(() => text.inputValue()).toBe("Oslo");
});

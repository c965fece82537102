import { expect, test } from "vitest";
import { openDesignerKit } from "./open-designer-kit";

test("a text belongs to its field until the user is done, and then to its owner", async () => {
  const page = await openDesignerKit();
  const { keyboard } = page;
  const read = async (label: string) => [
    await page.getByLabel(label, { exact: true }).inputValue(),
    await page.getByLabel(`${label}: value`).textContent(),
  ];
  /** Types behind what stands in the field. */
  const type = async (label: string, text: string) => {
    await page.getByLabel(label, { exact: true }).click();
    await keyboard.press("End");
    await keyboard.type(text);
    return read(label);
  };

  expect(await type("When finished", " now")).toEqual(["Weather now", "Weather"]);
  await keyboard.press("Enter");
  expect(await read("When finished")).toEqual(["Weather now", "Weather now"]);
  await type("When finished", "?");
  await keyboard.press("Escape");
  expect(await read("When finished")).toEqual(["Weather now", "Weather now"]);
  await type("When finished", "!");
  await keyboard.press("Tab");
  expect(await read("When finished")).toEqual(["Weather now!", "Weather now!"]);

  expect(await type("At every edit", "s")).toEqual(["Weathers", "Weathers"]);
  await keyboard.press("Escape");
  expect(await read("At every edit")).toEqual(["Weather", "Weather"]);

  // An input method shows what it has so far. Its keys belong to it.
  const browser = await page.context().newCDPSession(page);
  await type("At every edit", "");
  await browser.send("Input.imeSetComposition", { text: "tianqi", selectionStart: 6, selectionEnd: 6 });
  for (const key of ["Enter", "Escape"]) {
    await browser.send("Input.dispatchKeyEvent", { type: "rawKeyDown", windowsVirtualKeyCode: 229, key });
  }
  expect(await read("At every edit")).toEqual(["Weathertianqi", "Weather"]);
  await browser.send("Input.insertText", { text: "天气" });
  expect(await read("At every edit")).toEqual(["Weather天气", "Weather天气"]);

  // A name that can't be is refused at once, and the former one comes back.
  const name = page.getByLabel("Name", { exact: true });
  await name.click();
  await keyboard.type("days");
  await page.getByText("Duplicate with other handle").waitFor();
  await keyboard.press("Enter");
  expect(await name.inputValue()).toBe("city");
  await name.click();
  await keyboard.type("place");
  await keyboard.press("Enter");
  expect(await name.inputValue()).toBe("place");

  // A number too; and it steps on from however it was written.
  const number = page.getByLabel("number set", { exact: true });
  await number.click();
  await keyboard.type("12x.5");
  await page.getByText("Expect type number").waitFor();
  await keyboard.press("Enter");
  expect(await number.inputValue()).toBe("12");
  await number.click();
  await keyboard.type("2.0");
  await keyboard.press("ArrowUp");
  expect(await number.inputValue()).toBe("2.01");

  // A bar and a divider follow the pointer wherever it goes, and let go of it with the button.
  const drag = async (role: "slider" | "separator", label: string, far: number) => {
    const handle = page.getByRole(role, { name: label }).first();
    await handle.scrollIntoViewIfNeeded();
    const { x, y, width, height } = (await handle.boundingBox())!;
    await page.mouse.move(x + width / 2, y + height / 2);
    await page.mouse.down();
    await page.mouse.move(x + width / 2 + far, y + height + 30, { steps: 3 });
    await page.mouse.up();
    await page.mouse.move(x, y + height + 60);
    return Number(await handle.getAttribute("aria-valuenow"));
  };
  expect(await drag("separator", "Width", 60)).toBe(420);
  expect(await drag("slider", "R", 1000)).toBe(255);

  // Who only looks writes nothing.
  await page.getByLabel("Color as HEX", { exact: true }).click();
  await page.getByLabel("Color code").waitFor();
  expect(await page.getByLabel("Color as HEX: value").textContent()).toBe("");
  expect(await page.getByLabel("Color as RGB: value").textContent()).toBe("#aabbcc");
});

test("a colour is written as a code or as style sheets write it, and what is none changes nothing", async () => {
  const page = await openDesignerKit();
  const value = page.getByLabel("Color as HEX: value", { exact: true });
  await page.getByRole("button", { name: "Color as HEX", exact: true }).click();
  for (const [typed, code] of [
    ["tomato", "#FF6347"],
    ["tomatoe", "#FF6347"],
    ["rgb(0 0 255 / 50%)", "#0000FF"],
  ] as const) {
    await page.getByRole("textbox", { name: "Color code" }).fill(typed);
    await expect.poll(() => value.textContent()).toBe(code);
  }
});

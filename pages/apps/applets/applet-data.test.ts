/*
 * Follows an applet through the clipboard: out with `toAppletClipboard`, and back with
 * `parseAppletClipboard` or `pastedApplet`. The first of these two checks only the shape of the
 * text; the second also cuts what somebody else's copy may bring, unless `rememberCopy` has been
 * told of it.
 */
import { expect, test } from "vitest";
import { rememberCopy } from "#/pages/client/own-copy";
import { type AppletData, parseAppletClipboard, toAppletClipboard, withoutForgotten } from "./applet-data";
import { pastedApplet } from "./pasted-applet";

/**
 * `token` has a value and is also to be forgotten, so the first test can see it go while `width`
 * stays.
 */
const applet: AppletData = {
  id: "first",
  packageId: "image-studio-2.3.0",
  blockName: "resize-image",
  createdAt: 1,
  title: "Small pictures",
  presetInputs: { width: 800, token: "secret" },
  forgetInputs: ["token"],
};

test("a copied applet comes back as one of its own, without what is to be forgotten", () => {
  const pasted = parseAppletClipboard(toAppletClipboard(applet))!;
  // The match is exact, so the `type` that marks the clipboard text must not end up in the applet.
  expect(pasted).toEqual({
    ...applet,
    id: expect.not.stringMatching(/^first$/),
    createdAt: expect.any(Number),
    presetInputs: { width: 800 },
  });
});

test.each<[string, unknown]>([
  ["no JSON", undefined],
  ["another thing", { type: "node", packageId: "a-1.0.0", blockName: "b" }],
  ["no block", { type: "applet", packageId: "a-1.0.0" }],
  ["a list", [{ type: "applet" }]],
])("nothing is pasted from %s", (_, copied) => {
  // `JSON.stringify(undefined)` gives undefined, so the first case pastes the bare word, which is
  // no JSON.
  expect(parseAppletClipboard(JSON.stringify(copied) ?? "applet")).toBeUndefined();
});

test("what others have put on the clipboard is taken only where it fits", () => {
  // Package and block are fine, so the applet is still accepted. The title and the presets are
  // left out for their wrong types, and the list loses only its number.
  const odd = { title: 3, icon: ":a:b:", presetInputs: [1], forgetInputs: ["a", 2] };
  const pasted = parseAppletClipboard(
    JSON.stringify({ type: "applet", packageId: "a-1.0.0", blockName: "b", ...odd }),
  );
  expect(pasted).toMatchObject({ icon: ":a:b:", forgetInputs: ["a"] });
  expect(pasted).not.toHaveProperty("title");
  expect(pasted).not.toHaveProperty("presetInputs");
});

test("an input that every record seems to have is forgotten like any other", () => {
  // Every plain object inherits `constructor`, so a lookup with `in` would find it here. Only own
  // entries count, so nothing is removed and the very same object comes back.
  const data = { ...applet, forgetInputs: ["constructor"] };
  expect(withoutForgotten(data)).toBe(data);
});

test("only one's own copy of an applet names secrets and files, or brings more than a field shows", async () => {
  const [key, photo] = ["${{ZV_SECRET:Custom,mydb,user}}", "/zavik-driver/zavik-storage/lake.jpg"];
  // 13 characters 100,000 times over make 1.3 million, far more than a field can show.
  const story = "a long story ".repeat(1e5);
  const commands = [`ls${"\n".repeat(80)}rm a`];
  const files = "/zavik-driver/zavik-storage";
  const presetInputs = {
    story,
    key,
    photo,
    files,
    bare: "Custom,mydb,user",
    all: [[key]],
    width: 800,
    commands,
  };
  const text = toAppletClipboard({ ...applet, presetInputs });
  // Of eight inputs two are left. The secret goes in each form, also bare and nested in lists, and
  // so do the file, its folder and the story. The 80 line breaks shrink to two, which brings the
  // second command into view.
  const kept = { width: 800, commands: ["ls\n\nrm a"] };
  const pasted = await pastedApplet(text);
  expect([pasted!.presetInputs, pasted!.isUntried]).toEqual([kept, true]);
  // From here on the same text counts as the user's own, so everything comes back whole and not as
  // untried.
  await rememberCopy(JSON.parse(text));
  const own = await pastedApplet(text);
  expect([own!.presetInputs, own!.isUntried]).toEqual([presetInputs, undefined]);
});

/*
 * Tests the icon code from the written spec to the loaded picture. Small made-up data checks how
 * specs are parsed, how the picker's rows are built and how a search answers. The library is
 * tested with a fetch function that records each path it is asked for, so that a test can tell
 * icons the program brings along from those that are looked up. The deployment's look-up address
 * is replaced around each test.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { replaceDeployment } from "#/pages/client/deployment";
import { formatIconSpec, parseIconSpec } from "#/pages/client/icon-spec";
import { IconLibrary } from "./icon-library";
import { iconGridRows } from "./icon-rows";
import { searchIcons } from "./icon-search";
import { choiceOf, findInSet, type IconSetFile } from "./icon-set";

test.each([
  [":carbon:add:", { collection: "carbon", icon: "add", color: "currentColor" }],
  [":fa6-solid:xmark:#ff0000:", { collection: "fa6-solid", icon: "xmark", color: "#ff0000" }],
  ["::", undefined],
  ["🙂", undefined],
  ["https://a.test/x.png", undefined],
])("the icon %s is read and written", (text, spec) => {
  // Without a colour the spec gets "currentColor", and writing it leaves that out again, so the
  // text comes back unchanged.
  expect(parseIconSpec(text)).toEqual(spec);
  if (spec) expect(formatIconSpec(spec)).toBe(text);
});

test("a spec without an icon is reported, since somebody meant one", () => {
  const warn = vi.spyOn(console, "warn").mockReturnValue();
  // The elements are evaluated from left to right, so the warning is recorded before the calls are
  // read.
  expect([parseIconSpec(":carbon::"), warn.mock.calls]).toEqual([
    undefined,
    [["Don't load icon spec: :carbon::"]],
  ]);
});

/**
 * Holds one icon for each special case: a skin tone, a hidden icon, a height of its own and an
 * alias.
 */
const emojiSet = {
  icons: {
    width: 36,
    height: 36,
    icons: {
      "waving-hand": { body: "<a/>" },
      "waving-hand-dark-skin-tone": { body: "<b/>" },
      gone: { body: "<c/>", hidden: true },
      sun: { body: "<d/>", height: 20 },
    },
    aliases: { wave: { parent: "waving-hand" } },
  },
  chars: { "1f44b": "waving-hand", "2600": "sun" },
  metadata: {
    categories: { People: ["waving-hand", "waving-hand-dark-skin-tone"], Nature: ["sun"], Old: ["gone"] },
  },
};

/** Looks icons up by the path of their address. */
function createLibrary(lookUp: (path: string) => Response) {
  return new IconLibrary({
    // Cuts off the address that beforeEach puts in place, so both have to agree; what is left is
    // the key into the answers.
    fetch: async (url) => lookUp(url.slice("https://icons.test/".length)),
    clean: async (body) => `clean ${body}`,
  });
}

test("the picker offers each emoji once, and finds it by its name or by itself", () => {
  const set = { ...choiceOf(emojiSet.icons, emojiSet.metadata), chars: emojiSet.chars };
  // The skin tone and the hidden icon are left out. "Old" held nothing else, so its title goes
  // too.
  expect(iconGridRows(set)).toMatchObject([
    { kind: "title", title: "People" },
    { kind: "icons", names: ["waving-hand"] },
    { kind: "title", title: "Nature" },
    { kind: "icons", names: ["sun"] },
  ]);
  expect(iconGridRows(set, Array(10).fill("sun"))).toMatchObject([
    { names: { length: 9 } },
    { names: ["sun"] },
  ]);
  // The first is found by its misspelt name. The waving hand has the codes 1f44b and 1f3ff; the
  // skin tone is dropped, and 1f44b leads to the icon. The sun loses its fe0f in the same way. The
  // ghost has no entry in chars.
  expect(["Wavng", "👋🏿", "☀️", "👻"].map((text) => searchIcons(set, text))).toEqual([
    ["waving-hand"],
    ["waving-hand"],
    ["sun"],
    [],
  ]);
});

/** Among them the first and the last one of their sets, one under another name and one that is offered no longer. */
const published = [
  ["twemoji", "grinning-face"],
  ["twemoji", "waving-hand-dark-skin-tone"],
  ["twemoji", "a-button"],
  ["simple-icons", "zyte"],
  ["fa6-solid", "staff-aesculapius"],
  ["carbon", "add"],
] as const;

let restore: () => void;
beforeEach(() => {
  restore = replaceDeployment({ iconLookupURL: "https://icons.test" });
});
afterEach(() => restore());

test("only icons that the program lacks are looked up, and each of them once", async () => {
  const asked: string[] = [];
  const answers = new Map<string, unknown>([
    ["mdi.json?icons=home", { width: 24, height: 24, icons: { home: { body: "<path/>" } } }],
    ["mdi.json?icons=no", { icons: {} }],
    ["nobody.json?icons=x", 404],
  ]);
  const library = createLibrary((path) => {
    asked.push(path);
    if (answers.has(path)) return Response.json(answers.get(path));
    return new Response("", { status: 500, statusText: "Oh" });
  });
  for (const [set, name] of published) {
    const { icons } = (await import(`@iconify-json/${set}/index.js`)) as { icons: IconSetFile };
    // The expected icon comes straight from the installed package, hidden ones and aliases
    // included, since findInSet passes over neither.
    expect(await library.find(set, name)).toEqual(findInSet(icons, name));
  }
  expect(await library.find("zavik", "value")).toMatchObject({ width: 36 });
  expect(asked).toEqual([]);

  const home = { body: "clean <path/>", width: 24, height: 24 };
  // The second answer needs no request, as the single recorded path shows.
  expect([await library.find("mdi", "home"), await library.find("mdi", "home")]).toEqual([home, home]);
  expect(asked).toEqual(["mdi.json?icons=home"]);
  await expect(library.find("mdi", "no")).rejects.toThrow("There is no icon mdi:no");
  // This answer arrives with status 200 and the number 404 as its body, yet the error has to name
  // 404. The gap before the full stop is the empty status text.
  await expect(library.find("nobody", "x")).rejects.toThrow("Failed to fetch nobody:x: . Status: 404");
  // A set that the program has is still looked up when it lacks the name; this path has no
  // prepared answer and gets the 500.
  await expect(library.find("twemoji", "none")).rejects.toThrow("twemoji:none: Oh. Status: 500");
});

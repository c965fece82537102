/*
 * Checks how registry packages are addressed, compared, searched and prepared for display. The
 * deployment is replaced around each test, so addresses are built from known hosts, and the search
 * tests put a stub in place of fetch that answers with fixed rows. What is asked and what is shown
 * can thus be compared exactly, without a network.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { replaceDeployment } from "#/pages/client/deployment";
import { normalizePackageSearchResults, type PackageRow } from "./package-list-item";
import { fetchPackageRows, searchRegistryPackages, searchScopedPackages } from "./package-search";
import { preferNewerPackage } from "./prefer-newer-package";
import { buildRegistryBlockUri, parseRegistryBlockUri } from "./registry-block-uri";

/**
 * Set anew before each test and called after it, so the replaced endpoints don't reach other
 * tests.
 */
let restore: () => void;
beforeEach(() => {
  restore = replaceDeployment({
    endpoints: { PROD: { searchURL: "https://search.test", packageAssetsURL: "https://assets.test" } },
  });
});
afterEach(() => {
  restore();
});

// The scoped name holds a "/" of its own, so its address has five segments after the prefix
// instead of four.
test.each(["studio-1.0.0", "@maker/studio-1.0.0"])(
  "a block of %s is found again by its address",
  (packageId) => {
    const block = { packageId, blockType: "subflow", blockName: "crop" } as const;
    const uri = buildRegistryBlockUri(block);
    expect(uri).toBe(`zv-registry://${packageId}/subflows/crop/subflow.zv.yaml`);
    expect(parseRegistryBlockUri(uri)).toEqual(block);
    // Three more segments make seven or eight, which fits neither form. A single one wouldn't do
    // here: four and one make five, the length of a scoped address.
    expect(parseRegistryBlockUri(`${uri}/more/and/more`)).toBeUndefined();
  },
);

// The candidate comes first, then the current package. 1.10.0 has to beat 1.9.0, which a
// comparison as text would turn round. At equal versions the local package wins over the
// registry's, and if the stores are equal too, the current one stays.
test.each([
  ["1.10.0", "registry", "1.9.0", "local", "candidate"],
  ["1.9.0", "local", "1.10.0", "registry", "current"],
  ["1.0.0", "local", "1.0.0", "registry", "candidate"],
  ["1.0.0", "registry", "1.0.0", "local", "current"],
  ["1.0.0", "registry", "1.0.0", "registry", "current"],
])("of %s (%s) and %s (%s) the %s counts", (version, store, currentVersion, currentStore, winner) => {
  const candidate = { packageVersion: version, packageStore: store };
  const current = { packageVersion: currentVersion, packageStore: currentStore };
  // Compares by identity: one of the two given objects has to come back, not a copy.
  expect(preferNewerPackage(candidate, current)).toBe(winner === "candidate" ? candidate : current);
  expect(preferNewerPackage(candidate, undefined)).toBe(candidate);
});

test("each search asks for what it names, in addresses that hold any name", async () => {
  const asked: string[] = [];
  vi.stubGlobal("fetch", async (url: string | URL) => {
    // Only the expected base is cut off, so a request to any other address would stay whole and
    // fail the comparison.
    asked.push(String(url).replace("https://search.test/v1/packages", ""));
    return Response.json({ data: [], next: 7 });
  });
  expect(await searchRegistryPackages("a b", { language: "en", next: 6 })).toEqual({ items: [], next: 7 });
  await searchRegistryPackages("");
  await searchScopedPackages("maintaining,starred", "");
  await fetchPackageRows(["a", "b"]);
  await fetchPackageRows([]);
  // Five calls but four addresses, since an empty list of names asks nothing. Options that aren't
  // given are left out instead of being sent empty.
  expect(asked).toEqual([
    "?q=a+b&sort=relevance&lang=en&next=6",
    "?q=",
    "/-/scope?scopes=maintaining%2Cstarred&q=",
    "/-/batch?names=a%2Cb",
  ]);
});

test("a package that no address can name is left out of what is found, and no title turns its letters round", async () => {
  // A URL drops a ".." segment together with the one before it, so such a name would lead to
  // another address. U+202E makes the text after it run from right to left: "gnp.exe" would be
  // displayed as "exe.png".
  const found = [
    { name: "..", version: "1.0.0" },
    { name: "tea", version: "1.0.0", displayName: "\u202Egnp.exe" },
  ];
  vi.stubGlobal("fetch", async () => Response.json({ data: found }));
  const { items } = await searchRegistryPackages("");
  expect(items.map(({ name, displayName }) => [name, displayName])).toEqual([["tea", "gnp.exe"]]);
});

test("a found package shows what its author published, and icons that others can see", async () => {
  const block = (name: string, icon: string) =>
    ({ name, icon, title: name, description: "", type: "task" }) as const;
  // The extra data disagrees with the row on purpose: its maintainers name someone else, and its
  // platform is broken JSON, which mustn't spoil the rest.
  const row: PackageRow = {
    name: "@maker/studio",
    version: "1.0.0",
    displayName: "Studio",
    description: "",
    icon: ":carbon:image:",
    downloadCount: 0,
    maintainerIds: ["0123456789"],
    blocks: [
      block("set", ":carbon:add:"),
      block("half", ":add:"),
      block("local", "http://localhost:5000/x/zavik-workspace/icons/a.png"),
      block("told", ""),
    ],
    extra: { blocks: '{"told":{"icon":"🙂"}}', maintainers: '[{"id":"1","name":"ZAVIK"}]', platform: "{" },
  };
  const maker = { uid: "0123456789", username: "maker", nickname: "Maker", url: "" };
  const [item] = await normalizePackageSearchResults([row], async () => ({ [maker.uid]: maker }));
  // The maintainer comes from maintainerIds, with the id's first eight letters as the name, and
  // not from the list in `extra`. The owner is whom the lookup returns for that id.
  expect(item).toMatchObject({
    maintainers: [{ id: "0123456789", name: "01234567" }],
    owner: maker,
  });
  // In the order of the blocks: a full icon name stays, one without its collection is dropped, a
  // path on the author's own machine becomes the published file, and an empty icon is filled from
  // `extra`.
  expect(item!.blocks.map(({ icon }) => icon)).toEqual([
    ":carbon:add:",
    undefined,
    "https://assets.test/packages/@maker/studio/1.0.0/files/package/icons/a.png",
    "🙂",
  ]);
});

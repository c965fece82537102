/*
 * Puts the info cache, the read-me cache and RegistryPackages to work over a stubbed fetch. Each
 * test assigns `answer`, which is looked up anew at every request, and `asked` gains a line each
 * time, so what came without the network shows as a missing line. The clock stands still until a
 * test advances it. Tests build their own caches, so no answer passes from one to another.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { parse } from "yaml";
import { createEvent, sendEvent } from "#/base/callable-event";
import { cell } from "#/base/cell";
import { replaceDeployment } from "#/pages/client/deployment";
import { createMemoryStore } from "#/pages/client/key-value-store";
import { registryPackagePath } from "#/pages/client/workspace-paths";
import { RegistryPackageInfoCache } from "./package-info-cache";
import { PackageReadmeCache } from "./package-readme-cache";
import { RegistryPackages } from "./registry-packages";

/**
 * The secret reference in the input's value doesn't reach the files: the manifest checked below
 * has null in its place.
 */
const info = (packageName: string, title: string) => ({
  packageName,
  packageVersion: "1.0.0",
  title,
  icon: "",
  blocks: [
    {
      type: "task",
      blockName: "run",
      inputHandleDefs: [{ handle: "in", json_schema: null, value: "${{ZV_SECRET:Custom,mydb,user}}" }],
      additionalInputs: true,
      executorName: "python",
    },
  ],
});

const nest = (levels: number): object => (levels > 0 ? { type: "array", items: nest(levels - 1) } : {});

let restore: () => void;
/** What is asked, with the etag that comes along. */
let asked: string[];
let answer: (address: string) => Promise<Response> | Response;

beforeEach(() => {
  const services = { registryURL: "http://registry", packageAssetsURL: "http://files" };
  restore = replaceDeployment({ endpoints: { PROD: services }, mediaHosts: { images: [], videos: [] } });
  vi.useFakeTimers();
  vi.spyOn(console, "error").mockReturnValue();
  asked = [];
  vi.stubGlobal("fetch", async (url: string, { headers }: RequestInit = {}) => {
    const address = url.replace("http://registry/-/zavik/package-info/", "");
    // An entry is the address alone, or the address, a space and the etag when one is sent along.
    asked.push([address, new Headers(headers).get("If-None-Match")].filter(Boolean).join(" "));
    return answer(address);
  });
});
afterEach(() => {
  restore();
});

test("the registry is asked again after a while, and only whether something has changed", async () => {
  const registry = new RegistryPackageInfoCache();
  const get = () => registry.getPackageInfo("@makers/a b");
  answer = () => Response.json(info("@makers/a b", "Old"), { headers: { ETag: '"1"' } });
  // Two calls at once share one request. The answer for latest is also kept under the version it
  // names, so asking for 1.0.0 needs none.
  await Promise.all([get(), get()]);
  await registry.getPackageInfo("@makers/a b", "1.0.0");
  expect(asked).toEqual(["@makers/a%20b/latest?lang=en"]);

  // Exactly latestFreshMs: the kept answer is now stale, and its etag goes along with the next
  // question.
  vi.advanceTimersByTime(600_000);
  answer = () => new Response(null, { status: 304 });
  expect(await get()).toMatchObject({ title: "Old", packageId: "@makers/a b-1.0.0" });
  // The 304 made the old answer fresh again, so this call asks nothing.
  await get();
  expect(asked.slice(1)).toEqual(['@makers/a%20b/latest?lang=en "1"']);

  vi.advanceTimersByTime(600_000);
  answer = () => new Response("broken", { status: 400 });
  // The failed request leaves the stale answer in place, and getPackageInfo falls back on it.
  expect(await get()).toMatchObject({ title: "Old" });
  // NOT_FOUND counts as an answer and not as a failure, so the old info is no longer given.
  answer = () => new Response("NOT_FOUND", { status: 404 });
  expect(await get()).toBeUndefined();
  answer = () => new Response("broken", { status: 400 });
  await expect(registry.getPackageInfo("never-seen")).rejects.toThrow("400");
  // The address is made before the try, so a name that can't stand in one rejects without a
  // request.
  await expect(registry.getPackageInfo("../../users")).rejects.toThrow("no name for an address");
});

test("a block with more inputs than anybody reads isn't offered: the cloud would fill in those that no form shows", async () => {
  const whole = info("a", "A");
  const [block] = whole.blocks;
  // 2000 group entries and one input make 2001, one above mostHandles. readInputs then gives
  // nothing and, being needed, drops this block but not its neighbour.
  const inputHandleDefs = [...Array(2000).fill({ group: "" }), ...block!.inputHandleDefs];
  answer = () =>
    Response.json({ ...whole, blocks: [{ ...block, blockName: "vast", inputHandleDefs }, block] });
  const found = await new RegistryPackageInfoCache().getPackageInfo("a");
  expect(found?.blocks.map(({ blockName }) => blockName)).toEqual(["run"]);
});

test("packages follow names and language; the newest choice wins, and a failure takes nothing away", async () => {
  const language$ = cell("en");
  const dependencies$ = cell<Record<string, string>>({ cups: "1.0.0", late: "1.0.0" });
  const back = createEvent();
  const never = () => () => {};
  const signals = {
    onReturn: (listener: () => void) => back.on(listener),
    onHide: never,
    onLeave: never,
    isActive: () => true,
  };
  const packages = new RegistryPackages(language$, { signals, registry: new RegistryPackageInfoCache() });
  const titles = () =>
    [...packages.files.$.peek()]
      .filter(([path]) => path.endsWith("package.zv.yaml"))
      .map(([, text]) => (parse(text) as { displayName: string }).displayName);
  const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);

  answer = (address) =>
    address.startsWith("late")
      ? new Response("NOT_FOUND", { status: 404 })
      : Response.json(info("cups", "Cups"));
  packages.follow(dependencies$);
  await pass(0);
  expect(titles()).toEqual(["Cups"]);
  // JSON.stringify leaves out what is undefined, so the missing title, icon and outputs have no
  // keys here.
  expect(parse(packages.files.peek(registryPackagePath("cups-1.0.0", "tasks/run/task.zv.yaml"))!)).toEqual({
    inputs_def: [{ handle: "in", value: null }],
    additional_inputs: true,
    executor: { name: "python", options: {} },
  });

  // Chinese is asked for first and answers last.
  answer = async (address) => {
    await new Promise((resolve) => setTimeout(resolve, address.endsWith("zh-CN") ? 1000 : 10));
    return Response.json(info(address.split("/")[0]!, address.endsWith("zh-CN") ? "杯子" : "Cups in French"));
  };
  // Each set starts a refresh with a higher number. French is there after 10 ms; an answer in
  // Chinese after 1000 ms belongs to an older number and is thrown away.
  language$.set("zh-CN");
  language$.set("fr");
  await pass(2000);
  expect(titles()).toEqual(["Cups in French", "Cups in French"]);

  // Nothing is known in German yet, so there is no older answer to fall back on, and the files in
  // French stay.
  answer = () => new Response("", { status: 400 });
  language$.set("de");
  await pass(0);
  expect(titles()).toEqual(["Cups in French", "Cups in French"]);
  answer = () => Response.json(info("cups", "Tassen"));
  // Another set of names starts a new refresh, which also removes the files of "late".
  dependencies$.set({ cups: "1.0.0" });
  await pass(0);
  expect(titles()).toEqual(["Tassen"]);
  // The last refresh found all it wanted, so the return starts none.
  sendEvent(back, undefined);
  packages.dispose();
});

// 2000 inputs are just as many as mostHandles allows, so the block is kept.
test.each([
  [
    "thousands of inputs",
    { inputHandleDefs: Array.from({ length: 2000 }, (_, index) => ({ handle: "x".repeat(50) + index })) },
  ],
  [
    "outputs in deep lists", // indented, this takes a million letters
    { outputHandleDefs: [{ handle: "all", json_schema: nest(700) }] },
  ],
])("what a package says of %s stands there as JSON, which is read at once", async (_, handles) => {
  const cups = info("cups", "Cups");
  answer = () => Response.json({ ...cups, blocks: [{ ...cups.blocks[0], ...handles }] });
  const packages = new RegistryPackages(cell("en"), { registry: new RegistryPackageInfoCache() });
  packages.follow(cell({ cups: "1.0.0" }));
  await vi.advanceTimersByTimeAsync(0);
  const text = packages.files.peek(registryPackagePath("cups-1.0.0", "tasks/run/task.zv.yaml"))!;
  expect(JSON.parse(text)).toMatchObject({ executor: { name: "python" } });
  packages.dispose();
});

test("of the thousands of packages that a project may name, few are asked for at a time", async () => {
  const named = Object.fromEntries(Array.from({ length: 3000 }, (_, index) => [`cups-${index}`, "1.0.0"]));
  // An answer that never comes holds its place in the queue: of the 3000 names the first 500 are
  // taken, 20 are asked for, and the rest wait.
  answer = () => new Promise(() => {});
  const packages = new RegistryPackages(cell("en"), { registry: new RegistryPackageInfoCache() });
  packages.follow(cell(named));
  await vi.advanceTimersByTimeAsync(0);
  expect(asked.length).toBeLessThan(50);
  packages.dispose();
});

test("a package has its read-me from no device beside the user", async () => {
  answer = () => new Response("# Restarted");
  expect(
    await new PackageReadmeCache(createMemoryStore()).getPackageReadmeByUrl("http://router/restart"),
  ).toBe(undefined);
  expect(asked).toEqual([]);
});

test("an error page is no read-me, and a read-me is fetched once until a user signs out", async () => {
  const store = createMemoryStore<string>();
  // A new cache for each call has nothing in memory, so only the store can spare a request.
  const read = () => new PackageReadmeCache(store).getPackageReadmeByUrl("http://files/README.md");
  answer = () => new Response("<html>Not found</html>", { status: 404 });
  expect(await read()).toBeUndefined();
  // The status is 200 this time: only the look at the text tells that this is a page.
  answer = () => new Response("<!doctype html><title>This hotel</title>");
  expect(await read()).toBeUndefined();
  // 14 bytes a million times are 14 MB, above the limit of 5 MB.
  answer = () => new Response("Tea is good.\n\n".repeat(1e6)); // which packed are some kilobytes
  expect(await read()).toBeUndefined();
  answer = () => new Response("# Cups");
  // Three requests that gave no read-me and one for "# Cups", whose second reading comes from the
  // store.
  expect([await read(), await read(), asked.length]).toEqual(["# Cups", "# Cups", 4]);
  await new PackageReadmeCache(store).clear();
  expect([await read(), asked.length]).toEqual(["# Cups", 5]);
});

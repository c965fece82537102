/*
 * Tests a single applet's store with made-up runs, blocks and saves: when entered values are
 * dropped, what a run is given, when the card turns to its outputs, and what becomes of the block
 * when the language changes.
 */
import { afterEach, expect, test, vi } from "vitest";
import { cell } from "#/base/cell";
import type { CloudTaskRecord } from "#/pages/client/cloud-tasks";
import type { BlockInfo } from "#/pages/flow/model/package/shared-block";
import { AppletRun } from "./applet-run";
import { AppletStore, type AppletStoreOptions } from "./applet-store";

const data = { id: "a", packageId: "studio-1.0.0", blockName: "resize", createdAt: 1 };

const opened: AppletStore[] = [];
afterEach(() => opened.splice(0).forEach((applet) => applet.dispose()));

function openApplet(options: Partial<AppletStoreOptions> = {}): AppletStore {
  const applet = new AppletStore({
    data,
    lang$: cell("en"),
    // Finds no block, so a store opened without its own lookup ends up with a missing one.
    findBlock: async () => undefined,
    prepareInputs: async (_, inputs) => inputs,
    save: async (_, after) => after,
    ...options,
  });
  opened.push(applet);
  return applet;
}

test("what is kept nowhere stays entered until the cloud has begun to run it", async () => {
  // The first run is refused, the second begins.
  const answers = [() => Promise.reject(new Error("No credits")), async () => "task"];
  const run = new AppletRun("a", {
    createTask: () => answers.shift()!(),
    // Never settles, so the second run stays at "running".
    followTask: () => new Promise(() => {}),
  });
  // A forgotten input is left out of the saved presets, so the entered value must outlast the
  // refusal.
  const applet = openApplet({ data: { ...data, forgetInputs: ["token"] }, run });
  applet.entered$.set(new Map([["token", "secret"]]));
  for (const [kind, entered] of [
    ["refused", ["token"]],
    ["running", []],
  ] as const) {
    applet.runWith({} as BlockInfo, { token: "secret" });
    // Runs begin without being awaited. A refused one doesn't count as on its way, so the next may
    // start.
    await expect.poll(() => run.state$.peek().kind).toBe(kind);
    expect([...applet.entered$.peek().keys()]).toEqual(entered);
  }
});

test("a run from the card gets what stands in the form", () => {
  const applet = openApplet();
  applet.entered$.set(
    new Map<string, unknown>([
      ["width", 2],
      ["title", undefined], // taken away
    ]),
  );
  // The entered 2 replaces the 1, the height stays as given, and the undefined title drops out.
  expect(applet.withEntered({ width: 1, height: 1, title: "Tea" })).toEqual({ width: 2, height: 1 });
});

test("an earlier run is shown at once, but takes the inputs from nobody who is filling them in", async () => {
  const followTask = async () => ({ status: "success" }) as const;
  const open = () => openApplet({ run: new AppletRun("a", { createTask: async () => "t", followTask }) });
  const applets = [open(), open()];
  // One entered value is enough for this applet to count as being filled in.
  applets[1]!.entered$.set(new Map([["width", 1]]));
  for (const { run } of applets) {
    // The task has ended, so its result is asked for separately; awaiting this makes sure the
    // state has been set.
    await run.resume({ taskID: "t", status: "success", createdAt: Date.now() } as CloudTaskRecord);
  }
  expect(applets.map(({ view$ }) => view$.peek())).toEqual(["outputs", "inputs"]);
});

test("a block that can't be had in another language stays, and one that was never known is missing", async () => {
  vi.spyOn(console, "warn").mockReturnValue();
  const lang$ = cell("en");
  const block = { blockName: "resize" } as BlockInfo;
  const findBlock = async (_packageId: string, _blockName: string, language: string) => {
    // Stands for a lost connection: only the English block can be had.
    if (language !== "en") throw new Error("No connection");
    return block;
  };
  const known = openApplet({ lang$, findBlock });
  // The block has to be there before the language changes, or this store would end up missing it
  // too.
  await vi.waitFor(() => expect(known.$.block$.peek()).toEqual({ kind: "known", block }));
  lang$.set("zh-CN");
  const unknown = openApplet({ lang$, findBlock });
  // This one had nothing but "loading" to fall back on, so the failed lookup turns it to missing.
  await vi.waitFor(() => expect(unknown.$.block$.peek()).toEqual({ kind: "missing" }));
  expect(known.$.block$.peek()).toEqual({ kind: "known", block });
});

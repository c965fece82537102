/*
 * Drives the page as a user would, through the cards, the menu and an open applet, and checks what
 * reaches the service. `openPage` builds an `AppletService` on in-memory stores and on a `call`
 * function that each test writes, then renders `PageApplets` over it. The tests keep their state
 * in local variables, such as the names of the calls or the data last saved, and `call` reads
 * these afresh, so changing one midway changes the answers from then on.
 */
import { act, fireEvent, screen, waitFor, within } from "@testing-library/react";
import { afterEach, expect, test, vi } from "vitest";
import { cell } from "#/base/cell";
import { replaceDeployment } from "#/pages/client/deployment";
import { KeptRecords } from "#/pages/client/kept-records";
import { createMemoryStore } from "#/pages/client/key-value-store";
import { leaveUser, press, renderForUser } from "#/pages/session/render-for-user";
import { AppletCache } from "./applet-cache";
import { AppletRun } from "./applet-run";
import { AppletService } from "./applet-service";
import { PageApplets } from "./applets-page";
import { UntakenApplets } from "./untaken-applets";

afterEach(leaveUser);

type Cloud = NonNullable<ConstructorParameters<typeof AppletRun>[1]>;
const unsaved = "Your changes aren't saved yet";

/** Opens the page over a service that answers so. */
async function openPage(
  call: (name: string, input: never) => Promise<unknown>,
  options: Partial<ConstructorParameters<typeof AppletService>[0]> = {},
): Promise<AppletService> {
  const appletService = new AppletService({
    userId: "ann",
    lang$: cell("en"),
    call: call as never,
    latestTasksOf: async () => new Map(),
    cache: new AppletCache("ann", createMemoryStore()),
    untaken: new UntakenApplets("ann", { kept: new KeptRecords({ database: createMemoryStore() }) }),
    // No block is found unless a test passes its own `findBlock`: `options` are spread last and
    // win.
    findBlock: async () => undefined,
    // Inputs pass through untouched, so what a run receives can be compared with what was entered.
    prepareInputs: async (_, inputs) => inputs,
    ...options,
  });
  await renderForUser(<PageApplets />, { appletService });
  return appletService;
}

test("the menu deletes the card under the pointer, and an open applet says that it isn't saved until it is", async () => {
  vi.spyOn(console, "warn").mockReturnValue();
  const applets = ["tea", "cups"].map((id) => ({
    appletId: id,
    data: { id, packageId: "kitchen-1.0.0", blockName: "make", title: id, createdAt: 1 },
  }));
  const asked: string[] = [];
  // While this is true, only `updateApplet` fails. Listing, opening and deleting still work.
  let isBusy = true;
  const call = async (name: string, { appletId }: { readonly appletId?: string }) => {
    asked.push(`${name} ${appletId ?? ""}`);
    if (name === "listApplets") return applets;
    if (name === "getApplet") return applets.find((each) => each.appletId === appletId);
    if (name === "updateApplet" && isBusy) throw new Error("The service is busy");
    return {};
  };
  const service = await openPage(call);

  fireEvent.contextMenu(await screen.findByRole("button", { name: "cups" }));
  await press("Delete", "menuitem");
  await screen.findByRole("alertdialog");
  // The question alone must not delete anything, so no call may name `deleteApplet` before the
  // second press.
  expect(asked).not.toContainEqual(expect.stringMatching("deleteApplet"));
  await press("Delete");
  expect(asked).toContain("deleteApplet cups");

  await press("tea");
  // With "cups" deleted, "tea" is the only applet left and so stands at index 0. Saving its new
  // title fails while the service is busy, which brings up the note.
  await act(async () => service.$.applets$.peek()[0]!.change({ title: "green tea" }));
  const note = (await screen.findByText(unsaved)).closest<HTMLElement>("[role]")!;
  isBusy = false;
  await act(async () => fireEvent.click(within(note).getByRole("button", { name: "Retry" })));
  expect(screen.queryByText(unsaved)).toBeNull();
});

test("a run gets what was entered or seen, the next one the same again, and what is to be forgotten is kept nowhere", async () => {
  const restore = replaceDeployment({ endpoints: { PROD: { consoleURL: "https://console.test" } } });
  const data = { id: "tea", packageId: "kitchen-1.0.0", blockName: "make", title: "tea", createdAt: 1 };
  // `isUntried` keeps the first quick run from starting: the applet opens on its inputs instead.
  let stored: object = { ...data, presetInputs: { leaf: "green", cups: "2" }, isUntried: true };
  const call = async (name: string, { updates }: { readonly updates?: { readonly data: object } }) => {
    // An update replaces the data as a whole, so `stored` is what the last save sent, with nothing
    // left over from before.
    if (updates) stored = updates.data;
    const applet = { appletId: "tea", data: stored };
    return name === "listApplets" ? [applet] : applet;
  };
  const createTask = vi.fn<Cloud["createTask"]>(async () => "task");
  const followTask: Cloud["followTask"] = async (_, options) => {
    const task = { status: "success", progress: 100, resultData: {}, error: undefined };
    // Reports the finished task at once, so no run is still going when the next one is asked for.
    options?.onAnswer?.(task);
    return task;
  };
  const inputs = ["leaf", "cups"].map((handle) => ({ handle, json_schema: { type: "string" } }));
  await openPage(call, {
    findBlock: async () => ({ blockName: "make", inputHandleDefs: inputs }) as never,
    run: new AppletRun("tea", { createTask, followTask }),
  });
  const write = (value: string) =>
    fireEvent.change(screen.getByRole("textbox", { name: /leaf/ }), { target: { value } });
  // Counts all runs so far, then looks at the latest. `cups` stays "2" throughout, since only
  // `leaf` is written to.
  const expectRun = (count: number, leaf: string) =>
    waitFor(() => {
      expect(createTask).toHaveBeenCalledTimes(count);
      expect(createTask.mock.lastCall![0].inputValues).toEqual({ leaf, cups: "2" });
    });

  await press("Run tea"); // which somebody else has filled in
  fireEvent.click((await screen.findAllByRole("button", { name: "Settings" }))[0]!);
  await press("Don't remember this value", "menuitem");
  write("black");
  await press("Run");
  await expectRun(1, "black");
  expect(stored).toMatchObject({ presetInputs: { cups: "2" }, forgetInputs: ["leaf"] });
  // Searches the whole saved text, so the value may not turn up under another key either.
  expect(JSON.stringify(stored)).not.toContain("black");
  // Nothing is typed before this second run and the saved data lacks the value, so the page itself
  // must still hold "black".
  await press("Run");
  await expectRun(2, "black");

  await press("Inputs", "tab");
  // Entered but not run before the applet is closed: the run from the card must take "white" and
  // not repeat "black".
  write("white");
  await press("Close");
  await press("Run tea");
  await expectRun(3, "white");
  restore();
});

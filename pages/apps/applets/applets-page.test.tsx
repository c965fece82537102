import { act, fireEvent, screen, within } from "@testing-library/react";
import { afterEach, expect, test, vi } from "vitest";
import { cell } from "#/base/cell";
import { KeptRecords } from "#/pages/client/kept-records";
import { createMemoryStore } from "#/pages/client/key-value-store";
import { leaveUser, renderForUser } from "#/pages/session/render-for-user";
import { AppletCache } from "./applet-cache";
import { AppletService } from "./applet-service";
import { PageApplets } from "./applets-page";
import { UntakenApplets } from "./untaken-applets";

afterEach(leaveUser);

const unsaved = "Your changes aren't saved yet";

test("the menu deletes the card under the pointer, and an open applet says that it isn't saved until it is", async () => {
  vi.spyOn(console, "warn").mockReturnValue();
  const applets = ["tea", "cups"].map((id) => ({
    appletId: id,
    data: { id, packageId: "kitchen-1.0.0", blockName: "make", title: id, createdAt: 1 },
  }));
  const asked: string[] = [];
  let isBusy = true;
  const call = async (name: string, { appletId }: { readonly appletId?: string }) => {
    asked.push(`${name} ${appletId ?? ""}`);
    if (name === "listApplets") return applets;
    if (name === "getApplet") return applets.find((each) => each.appletId === appletId);
    if (name === "updateApplet" && isBusy) throw new Error("The service is busy");
    return {};
  };
  const service = new AppletService({
    userId: "ann",
    lang$: cell("en"),
    call: call as never,
    latestTasksOf: async () => new Map(),
    cache: new AppletCache("ann", createMemoryStore()),
    untaken: new UntakenApplets("ann", { kept: new KeptRecords({ database: createMemoryStore() }) }),
    findBlock: async () => undefined,
    prepareInputs: async (_, inputs) => inputs,
  });
  await renderForUser(<PageApplets />, { appletService: service });

  fireEvent.contextMenu(await screen.findByRole("button", { name: "cups" }));
  fireEvent.click(await screen.findByRole("menuitem", { name: "Delete" }));
  await screen.findByRole("alertdialog");
  expect(asked).not.toContainEqual(expect.stringMatching("deleteApplet"));
  await act(async () => fireEvent.click(screen.getByRole("button", { name: "Delete" })));
  expect(asked).toContain("deleteApplet cups");

  fireEvent.click(screen.getByRole("button", { name: "tea" }));
  await act(async () => service.$.applets$.peek()[0]!.change({ title: "green tea" }));
  const note = (await screen.findByText(unsaved)).closest<HTMLElement>("[role]")!;
  isBusy = false;
  await act(async () => fireEvent.click(within(note).getByRole("button", { name: "Retry" })));
  expect(screen.queryByText(unsaved)).toBeNull();
  vi.restoreAllMocks();
});

import { act, fireEvent, screen } from "@testing-library/react";
import { afterEach, expect, test, vi } from "vitest";
import { leaveUser, renderForUser } from "#/pages/session/render-for-user";
import { PageSecrets } from "./vault-page";
import { VaultStore } from "./vault-store";

afterEach(leaveUser);

test("a list that can't be had comes by Retry, and Delete means the row under the pointer, and asks first", async () => {
  vi.spyOn(console, "warn").mockReturnValue();
  const deleteItem = vi.fn(async () => {});
  const names = ["Weather key", "Mail key", "Map key"];
  const items = names.map(
    (name, at) => ({ kind: "secret", id: `${at}`, name, type: "custom", value: [], updatedAt: -at }) as const,
  );
  let isBusy = true;
  const listItems = async () => {
    if (isBusy) throw new Error("The service is busy");
    return items;
  };
  const store = new VaultStore({ listItems, deleteItem } as never);
  void store.refresh();
  await renderForUser(<PageSecrets />, { vaultStore: store });
  const retry = await screen.findByRole("button", { name: "Retry" });
  isBusy = false;
  fireEvent.click(retry);
  await screen.findByRole("button", { name: names[0]! });

  const askAbout = async (name: string) => {
    fireEvent.contextMenu(screen.getByRole("button", { name }));
    fireEvent.click(await screen.findByRole("menuitem", { name: "Delete" }));
    return screen.findByRole("alertdialog", { description: new RegExp(name) });
  };
  await askAbout("Mail key");
  await act(async () => fireEvent.click(screen.getByRole("button", { name: "Cancel" })));
  expect(deleteItem).not.toHaveBeenCalled();
  await askAbout("Map key");
  await act(async () => fireEvent.click(screen.getAllByRole("button", { name: "Delete" }).at(-1)!));
  expect(deleteItem.mock.calls).toEqual([["2"]]);
  vi.restoreAllMocks();
});

import { act, fireEvent, screen, waitFor } from "@testing-library/react";
import { afterEach, expect, test, vi } from "vitest";
import { sleep } from "#/base/sleep";
import { leaveUser, renderForUser } from "#/pages/session/render-for-user";
import { PageSecrets } from "./vault-page";
import { VaultStore } from "./vault-store";

afterEach(leaveUser);

test("a list that can't be had comes by Retry; Delete asks about the row under the pointer, and leads to the next", async () => {
  vi.spyOn(console, "warn").mockReturnValue();
  const deleteItem = vi.fn(() => sleep(20));
  const names = ["Weather key", "Mail key", "Map key"];
  const items = names.map(
    (name, at) => ({ kind: "secret", id: `${at}`, name, type: "custom", value: [], updatedAt: -at }) as const,
  );
  let isBusy = true;
  const listItems = async function* () {
    if (isBusy) throw new Error("The service is busy");
    yield items;
  };
  const store = new VaultStore({ listItems, deleteItem } as never);
  void store.refresh();
  await renderForUser(<PageSecrets />, { vaultStore: store });
  const retry = await screen.findByRole("button", { name: "Retry" });
  isBusy = false;
  fireEvent.click(retry);
  await screen.findByRole("button", { name: names[0]! });

  const askAbout = async (name: string) => {
    const row = screen.getByRole("button", { name });
    row.focus();
    fireEvent.contextMenu(row);
    fireEvent.click(await screen.findByRole("menuitem", { name: "Delete" }));
    return screen.findByRole("alertdialog", { description: new RegExp(name) });
  };
  await askAbout("Mail key");
  await act(async () => fireEvent.click(screen.getByRole("button", { name: "Cancel" })));
  expect(deleteItem).not.toHaveBeenCalled();
  await askAbout("Map key");
  await act(async () => fireEvent.click(screen.getAllByRole("button", { name: "Delete" }).at(-1)!));
  expect(deleteItem.mock.calls).toEqual([["2"]]);
  await waitFor(() => expect(document.activeElement?.textContent).toBe("Mail key"));
  vi.restoreAllMocks();
});

import { act, fireEvent, screen } from "@testing-library/react";
import { afterEach, expect, test, vi } from "vitest";
import { leaveUser, renderForUser } from "#/pages/session/render-for-user";
import { PageSecrets } from "./vault-page";
import { VaultStore } from "./vault-store";

afterEach(leaveUser);

test("Delete means the row under the pointer, and asks first", async () => {
  const deleteItem = vi.fn(async () => {});
  const names = ["Weather key", "Mail key", "Map key"];
  const items = names.map(
    (name, at) => ({ kind: "secret", id: `${at}`, name, type: "custom", value: [], updatedAt: -at }) as const,
  );
  const store = new VaultStore({ listItems: async () => items, deleteItem } as never);
  await store.refresh();
  await renderForUser(<PageSecrets />, { vaultStore: store });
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
});

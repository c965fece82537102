/*
 * Drives the whole vault page over a real `VaultStore` whose service is replaced by a few
 * functions. The first test takes a list through failure, retry and deletion from the context
 * menu; the second copies a hidden value, saves a secret that was changed elsewhere meanwhile, and
 * renews a credential. Each starts `refresh` before rendering and gives the store to the page
 * through `renderForUser`.
 */
import { act, fireEvent, screen, waitFor } from "@testing-library/react";
import { afterEach, expect, test, vi } from "vitest";
import { sleep } from "#/base/sleep";
import { replaceDeployment } from "#/pages/client/deployment";
import { leaveUser, press, renderForUser } from "#/pages/session/render-for-user";
import { PageSecrets } from "./vault-page";
import { vaultService } from "./vault-service";
import { VaultStore } from "./vault-store";

afterEach(leaveUser);

test("a list that can't be had comes by Retry; Delete asks about the row under the pointer, and leads to the next", async () => {
  vi.spyOn(console, "warn").mockReturnValue();
  // Settles after 20 ms, so the page passes through a time in which the deletion is under way.
  const deleteItem = vi.fn(() => sleep(20));
  const names = ["Weather key", "Mail key", "Map key"];
  // Times of 0, -1 and -2 put the rows in the order of `names`, since the page sorts the newest
  // first.
  const items = names.map(
    (name, at) => ({ kind: "secret", id: `${at}`, name, type: "custom", value: [], updatedAt: -at }) as const,
  );
  // Read each time a listing is iterated, so the refresh before rendering fails and the one after
  // Retry succeeds.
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
    // A synthetic context menu event doesn't move the focus as a real press would, so the row gets
    // it here.
    row.focus();
    fireEvent.contextMenu(row);
    fireEvent.click(await screen.findByRole("menuitem", { name: "Delete" }));
    return screen.findByRole("alertdialog", { description: new RegExp(name) });
  };
  await askAbout("Mail key");
  await act(async () => fireEvent.click(screen.getByRole("button", { name: "Cancel" })));
  expect(deleteItem).not.toHaveBeenCalled();
  await askAbout("Map key");
  // The item's detail has a Delete button too; the dialog's comes last in the document.
  await act(async () => fireEvent.click(screen.getAllByRole("button", { name: "Delete" }).at(-1)!));
  expect(deleteItem.mock.calls).toEqual([["2"]]);
  // Map key was the last row, so the focus goes to the one before it once the deletion has
  // settled.
  await waitFor(() => expect(document.activeElement?.textContent).toBe("Mail key"));
});

test("a value is copied though it is hidden, and the vault gets each where it was written", async () => {
  const restore = replaceDeployment({ endpoints: { PROD: { vaultServiceURL: "https://vault.test" } } });
  const copy = vi.spyOn(navigator.clipboard, "writeText").mockResolvedValue();
  // Never settles, so the sign-in stays at its first step and no page is opened.
  const beginSignIn = vi.spyOn(vaultService, "beginSignIn").mockReturnValue(new Promise(() => {}));
  const updateSecret = vi.fn(async () => {});
  const value = ["HOST", "TOKEN", "PORT"].map((key) => ({ key, value: `the ${key}` }));
  const client = { clientID: "id", clientSecret: "old", scope: ["https://a.test/read"] };
  const items: object[] = [
    { kind: "secret", id: "1", name: "Weather", type: "Custom", value, updatedAt: 2 },
    {
      kind: "credential",
      id: "2",
      name: "Mail",
      type: "google_docs_oauth2",
      metadata: { isUserDefined: true },
      value: client,
      updatedAt: 1,
    },
  ];
  const listItems = async function* () {
    yield items;
  };
  const store = new VaultStore({ listItems, updateSecret } as never);
  void store.refresh();
  await renderForUser(<PageSecrets />, { vaultStore: store });
  await press("Copy TOKEN");
  expect(copy).toHaveBeenCalledWith("the TOKEN");
  await press("Edit");
  await press("Delete TOKEN");
  // `listItems` yields this same array, so the next listing finds the changed TOKEN, while the
  // open form has already deleted it.
  items[0] = { ...items[0]!, value: value.with(1, { key: "TOKEN", value: "theirs" }) }; // by somebody else
  await press("Modify");
  const rest = expect.objectContaining({ value: [value[0], value[2]] });
  expect(updateSecret).toHaveBeenCalledWith("1", rest);
  const replaced = await screen.findByText("TOKEN");
  expect(document.body.textContent).not.toContain("theirs"); // it is there to be copied
  await press("Close");
  expect(replaced.isConnected).toBe(false);

  await press(/^Mail/);
  await press("Edit");
  fireEvent.change(screen.getByRole("textbox", { name: "Client Secret" }), { target: { value: "new" } });
  await press("Sign in with Google");
  // The later property wins over the spread one, so the request must carry the typed secret and
  // the rest of the stored client; `"2"` names the credential to renew.
  const request = expect.objectContaining({ ...client, clientSecret: "new" });
  expect(beginSignIn).toHaveBeenCalledWith(request, "2");
  vi.restoreAllMocks();
  restore();
});

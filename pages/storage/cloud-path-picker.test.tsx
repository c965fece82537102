/*
 * Plays one user's session with the path picker, on cloud files kept in memory. The steps share
 * one storage and build on each other: a rename given up, a delete that is refused, an upload that
 * fails and is retried, and at last a folder that is chosen. Their order matters, since later
 * checks count on the files that earlier steps have left.
 */
import { act, fireEvent, screen, waitFor, within } from "@testing-library/react";
import { afterEach, expect, test, vi } from "vitest";
import { toasts$ } from "#/pages/kit/toast";
import { leaveUser, press, renderForUser } from "#/pages/session/render-for-user";
import { CloudPathPicker } from "./cloud-path-picker";
import { memoryCloudFiles } from "./data/memory-cloud-files";

afterEach(leaveUser);

test("what people do with their files happens to those they mean, and a failure is told and mended", async () => {
  vi.spyOn(console, "warn").mockReturnValue();
  const cloudFiles = memoryCloudFiles({ "/lake/a.jpg": "a", "/tea/b.jpg": "b" });
  const { storage, uploadManager } = cloudFiles;
  const choose = vi.fn();
  await renderForUser(
    <CloudPathPicker title="Choose a folder" type="directory" onChoose={choose} onClose={() => {}} />,
    { cloudFiles },
  );
  const menuOf = async (name: string, item: string) => {
    // The rows come from a list that loads by itself, so this waits for the row to appear.
    fireEvent.contextMenu(await screen.findByRole("row", { name: new RegExp(name) }));
    await press(item, "menuitem");
  };

  await menuOf("lake", "Rename");
  const name = await screen.findByRole("textbox", { name: "File Name" });
  fireEvent.change(name, { target: { value: "sea" } });
  fireEvent.keyDown(name, { key: "Enter", isComposing: true }); // ends a word, not the name
  const cancel = within(screen.getByRole("grid")).getByRole("button", { name: "Cancel" });
  // Moving the focus to the Cancel button must not count as leaving the field, which would take
  // the name.
  fireEvent.blur(name, { relatedTarget: cancel });
  expect(name.getAttribute("aria-busy")).toBe("false"); // nothing takes the name
  fireEvent.click(cancel);
  storage.locked.add("/lake/a.jpg");
  await menuOf("lake", "Delete");
  await press("Delete");
  await waitFor(() => expect(toasts$.peek()).toHaveLength(1));
  // Both keys are as before: the rename was cancelled, and the locked file was refused.
  expect([...storage.objects.keys()]).toEqual(["/lake/a.jpg", "/tea/b.jpg"]);

  // Only the first upload fails, so the retry below reaches the real method.
  vi.spyOn(storage, "upload").mockRejectedValueOnce(new Error("The service is busy"));
  const file = new File(["c"], "c.jpg");
  act(() => uploadManager.add([{ file, relativePath: file.name }], "/tea/"));
  await press("Transmission list");
  const row = (await screen.findByTitle("c.jpg")).closest("li")!;
  fireEvent.click(await within(row).findByRole("button", { name: "Retry" }));
  await waitFor(() => expect([...storage.objects.keys()]).toContain("/tea/c.jpg"));

  fireEvent.click(screen.getByRole("row", { name: /tea/ }));
  await press("Select");
  expect(choose).toHaveBeenCalledWith("/zavik-driver/zavik-storage/tea");
});

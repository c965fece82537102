/*
 * Renders the name field over a real store backed by memory and follows one name through the ways
 * it can change: a choice in the store, typing, another folder and a cleared choice. After these
 * steps it compares the field's text or the keys in the selection map with what is expected, since
 * the two must stay in step.
 */
import { act, fireEvent, screen } from "@testing-library/react";
import { expect, test } from "vitest";
import { renderInEnglish } from "#/pages/kit/render-in-english";
import { CloudStorageStore } from "../../data/cloud-storage-store";
import { EntryMoves } from "../../data/entry-moves";
import { thisMachine } from "../../data/machine";
import { MemoryStorage } from "../../data/memory-storage";
import { UploadManager } from "../../data/upload-manager";
import { FileNameField } from "./file-name-field";

test("a file is saved under the name that is written, in the folder that is shown", async () => {
  const storage = new MemoryStorage({ "/notes.txt": "", "/docs/notes.txt": "" });
  const uploadManager = new UploadManager(storage, "ann", thisMachine());
  const moves = new EntryMoves(storage, "ann", thisMachine());
  const store = new CloudStorageStore({ storage, uploadManager, moves });
  const chosen = () => [...store.selectedFileMap.keys()];
  const { unmount } = renderInEnglish(
    <FileNameField
      store={store}
      filters={[]}
      firstName="draft.txt"
      onChange={undefined}
      onCommit={undefined}
    />,
  );
  const field = screen.getByRole<HTMLInputElement>("textbox");
  // The listing arrives later than the first render. The root then holds two entries: the file
  // notes.txt and the folder docs.
  await expect.poll(() => store.$.files$.peek().length).toBe(2);
  expect(chosen()).toEqual(["/draft.txt"]);

  const notes = store.$.files$.peek().find(({ key }) => key === "/notes.txt")!;
  act(() => store.selectedFileMap.replace([[notes.key, notes]]));
  expect(field.value).toBe("notes.txt");
  fireEvent.change(field, { target: { value: "new.txt" } });
  // Another folder keeps the written name and moves only its key, from /new.txt to /docs/new.txt.
  await act(() => store.enterDirectory("/docs/"));
  expect([field.value, ...chosen()]).toEqual(["new.txt", "/docs/new.txt"]);
  // The text stays as typed while the key is resolved against /docs/, so ".." and the doubled
  // slash are gone from it.
  fireEvent.change(field, { target: { value: "../lists//new.txt" } });
  expect([field.value, ...chosen()]).toEqual(["../lists//new.txt", "/lists/new.txt"]);
  fireEvent.change(field, { target: { value: "new.txt" } });
  act(() => store.selectedFileMap.clear()); // as a click beside the rows does
  expect(chosen()).toEqual(["/docs/new.txt"]);

  unmount();
  store.dispose();
  uploadManager.dispose();
  moves.dispose();
});

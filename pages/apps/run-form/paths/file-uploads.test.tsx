/*
 * Draws FileUploads with a real UploadQueue whose uploads are stubs. It checks that a long list is
 * drawn in part, and that an upload outlives the form that began it.
 */
import { fireEvent, waitFor } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { UploadQueue } from "#/pages/client/uploads/upload-queue";
import { renderInEnglish } from "#/pages/kit/render-in-english";
import { toasts$ } from "#/pages/kit/toast";
import { FileUploads } from "./file-uploads";

const uploads = (queue: UploadQueue, files: readonly string[], onAdd = () => {}) =>
  renderInEnglish(
    <FileUploads
      queue={queue}
      files={files}
      hint="Add files"
      disabled={false}
      onAdd={onAdd}
      onRemove={() => {}}
      onWait={() => {}}
    />,
  );

test("of thousands of files that a block proposes only a part is drawn", () => {
  const files = Array.from({ length: 3000 }, (_, index) => `a${index}`);
  const { container } = uploads(new UploadQueue(async () => ""), files);
  // The bound leaves the exact step of InSteps open.
  expect(container.querySelectorAll("li").length).toBeLessThan(200);
});

test("a file that arrives while its form doesn't show is there when it does again", async () => {
  // Replaced by the promise's own resolve when the queue starts the upload.
  let arrive = (_address: string) => {};
  const queue = new UploadQueue(() => new Promise<string>((resolve) => (arrive = resolve)));
  const onAdd = vi.fn();
  const open = () => uploads(queue, [], onAdd);
  const first = open();
  const files = [new File(["green"], "tea.txt")];
  fireEvent.change(first.container.querySelector("input[type=file]")!, { target: { files } });
  first.unmount();
  arrive("https://a.test/tea.txt");
  // With no form mounted nobody takes the address, so the upload stays in the queue as done.
  await waitFor(() => expect([...queue.uploads.values()][0]!.state.kind).toBe("done"));

  const second = open();
  expect(onAdd.mock.calls).toEqual([["https://a.test/tea.txt"]]);
  // What has been handed to onAdd leaves the queue, so a further mount wouldn't add it twice.
  expect(queue.uploads.size).toBe(0);
  second.unmount();
  // The arrival raises a toast, and toasts$ outlives the form.
  toasts$.set([]);
});

/*
 * Opens and closes the editor three times over one fake conversation and follows the draft, the
 * only place where the text outlives a closed editor. The order matters: the second editor is
 * closed right after sending, and the third writes before that sending has got through.
 */
import { act, fireEvent, waitFor } from "@testing-library/react";
import { expect, onTestFinished, test, vi } from "vitest";
import { cell } from "#/base/cell";
import { noop } from "#/base/noop";
import { replaceDeployment } from "#/pages/client/deployment";
import { renderInEnglish } from "#/pages/kit/render-in-english";
import { MessageContext } from "../../render/message-context";
import type { EditAnswer } from "./editor-conversation";
import { ImageEditor } from "./image-editor";

test("what was written for a picture is there when the editor opens again, unless it was sent and answered", async () => {
  onTestFinished(replaceDeployment({ endpoints: {} }));
  // Each message that is sent gets this same answer, which stays open until the test sets it.
  const answer$ = cell<EditAnswer | undefined>(undefined);
  const conversation = {
    draft$: cell(""),
    isRunning$: cell(false),
    upload: async () => "",
    send: vi.fn(() => "1"),
    answerTo: vi.fn(() => answer$),
  };
  const opened = { pictures: [{ url: "https://a.test/lake.png" }], index: 0 };
  const open = () => {
    const { getByRole, unmount } = renderInEnglish(
      <MessageContext value={{ viewUsage: noop } as never}>
        <ImageEditor conversation={conversation} opened={opened} onClose={noop} />
      </MessageContext>,
    );
    return { field: getByRole("textbox") as HTMLTextAreaElement, close: unmount };
  };
  const first = open();
  fireEvent.change(first.field, { target: { value: "More stars" } });
  first.close();

  const second = open();
  expect(second.field.value).toBe("More stars");
  fireEvent.keyDown(second.field, { key: "Enter" });
  second.close(); // the edit goes on

  const third = open();
  fireEvent.change(third.field, { target: { value: "Fewer stars" } });
  await waitFor(() => expect(conversation.send).toHaveBeenCalledOnce());
  // The edit that the second editor began must not wipe what has been written in the third since.
  expect(conversation.draft$.peek()).toBe("Fewer stars");
  fireEvent.keyDown(third.field, { key: "Enter" });
  await waitFor(() => expect(conversation.answerTo).toHaveBeenCalled());
  expect(conversation.draft$.peek()).toBe("");
  // The answer brings no picture, only an error. The prompt is still in the editor's state, and
  // the changed errorText makes the effect write it to the draft again.
  act(() => answer$.set({ pictures: [], errorText: "Too dark" }));
  third.close();
  expect(conversation.draft$.peek()).toBe("Fewer stars");
});

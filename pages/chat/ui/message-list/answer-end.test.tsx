/*
 * Drives the running flag by hand through a context that holds nothing else, and reads the status
 * text after each step.
 */
import { act } from "@testing-library/react";
import { expect, test } from "vitest";
import { cell } from "#/base/cell";
import { renderInEnglish } from "#/pages/kit/render-in-english";
import { MessageContext, type MessageContextValue } from "../../render/message-context";
import { AnswerEnd } from "./answer-end";

test("the end of each answer is told, and nothing when a conversation is opened", async () => {
  const isRunning$ = cell(false);
  const { getByRole, unmount } = renderInEnglish(
    <MessageContext value={{ isRunning$ } as unknown as MessageContextValue}>
      <AnswerEnd />
    </MessageContext>,
  );
  const toldAfter = (isRunning: boolean) => {
    act(() => isRunning$.set(isRunning));
    return getByRole("status").textContent;
  };
  // The first false repeats the initial value, so nothing is told; only a step from true to false
  // brings the text.
  expect([false, true, false, true, false].map(toldAfter)).toEqual([
    "",
    "",
    "Response ended",
    "",
    "Response ended",
  ]);
  unmount();
});

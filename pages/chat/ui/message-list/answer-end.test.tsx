import { act, render } from "@testing-library/react";
import { expect, test } from "vitest";
import { cell } from "#/base/cell";
import { I18nProvider } from "#/pages/kit/use-translate";
import { createPageI18n } from "#/texts/page-texts";
import { MessageContext, type MessageContextValue } from "../../render/message-context";
import { AnswerEnd } from "./answer-end";

test("the end of each answer is told, and nothing when a conversation is opened", async () => {
  const isRunning$ = cell(false);
  const i18n = await createPageI18n("en");
  const { getByRole, unmount } = render(
    <I18nProvider i18n={i18n}>
      <MessageContext value={{ isRunning$ } as unknown as MessageContextValue}>
        <AnswerEnd />
      </MessageContext>
    </I18nProvider>,
  );
  const toldAfter = (isRunning: boolean) => {
    act(() => isRunning$.set(isRunning));
    return getByRole("status").textContent;
  };
  expect([false, true, false, true, false].map(toldAfter)).toEqual([
    "",
    "",
    "Response ended",
    "",
    "Response ended",
  ]);
  unmount();
});

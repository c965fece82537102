/*
 * Presses Enter in a sub-session's sender that already holds a text and a picture, and checks that
 * onSend gets both as one string.
 */
import { fireEvent, screen } from "@testing-library/react";
import { afterEach, expect, onTestFinished, test, vi } from "vitest";
import { cell } from "#/base/cell";
import { noop } from "#/base/noop";
import { replaceDeployment } from "#/pages/client/deployment";
import { guestUser } from "#/pages/client/user-profile";
import { leaveUser, renderForUser } from "#/pages/session/render-for-user";
import { ChatStore } from "../data/chat-store";
import { createLoggedOutChatBackend } from "../data/transport/logged-out-backend";
import { MessageContext } from "../render/message-context";
import { createMessageContext } from "./message-context";
import { changeDraft } from "./sender/change-draft";
import { SubSessionPanel } from "./sub-session-panel";

afterEach(leaveUser);

test("what is attached goes along to an assistant who takes nothing but text", async () => {
  // What replaceDeployment returns is run once the test ends, so the empty list of endpoints
  // doesn't reach other tests.
  onTestFinished(replaceDeployment({ endpoints: {} }));
  const chatStore = new ChatStore({
    user: guestUser,
    backend: createLoggedOutChatBackend(),
    callProcedure: vi.fn(),
    lang$: cell("en"),
    mountPoints$: cell([]),
  });
  const context = createMessageContext(chatStore, { viewUsage: noop, viewPackage: noop });
  const prefill = { text: "Like this", attachments: [{ url: "https://a.test/lake.png" }] };
  // The draft is stored before the panel renders and under the id that the panel gets, so there is
  // something to send without typing.
  changeDraft("session", { kind: "prefilled", prefill });
  const send = vi.fn();
  await renderForUser(
    <MessageContext value={context}>
      <SubSessionPanel chatStore={chatStore} conversationId="session" placeholder="" empty="" onSend={send} />
    </MessageContext>,
    { chatStore },
  );
  fireEvent.keyDown(screen.getByRole("textbox"), { key: "Enter" });
  // The text comes first, then the picture's address on a line of its own.
  expect(send).toHaveBeenCalledWith("Like this\nhttps://a.test/lake.png");
});

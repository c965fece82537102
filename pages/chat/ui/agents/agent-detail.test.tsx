/*
 * Renders the agent page and the agent's history with real stores and a backend that is partly
 * replaced. The first test makes two changes while the first is still unanswered; the second gives
 * the history a title far too long to draw in full.
 */
import { fireEvent } from "@testing-library/react";
import { MemoryRouter } from "react-router";
import { expect, test, vi } from "vitest";
import { cell } from "#/base/cell";
import { ReactiveList } from "#/base/reactive-list";
import { ReactiveMap } from "#/base/reactive-map";
import { guestUser } from "#/pages/client/user-profile";
import { renderInEnglish } from "#/pages/kit/render-in-english";
import { ChatStore } from "../../data/chat-store";
import type { ChatMessage } from "../../data/conversations/messages/chat-message";
import { createLoggedOutChatBackend } from "../../data/transport/logged-out-backend";
import { AgentDetail } from "./agent-detail";
import { AgentHistory } from "./agent-history";

test("what is changed while another change is on its way is not lost", async () => {
  // Requests neither succeed nor fail, so no answer from outside can change the store during the
  // test.
  vi.stubGlobal("fetch", () => new Promise(() => {}));
  vi.spyOn(console, "error").mockReturnValue(); // there is no database here
  const chatStore = new ChatStore({
    user: guestUser,
    backend: {
      ...createLoggedOutChatBackend(),
      createChatAgent: async (agent) => agent,
      // This promise stays open, which keeps the first change on its way while the second is made.
      updateChatAgent: () => new Promise(() => {}),
    },
    callProcedure: vi.fn(),
    lang$: cell("en"),
    mountPoints$: cell([]),
  });
  const { chatAgentsStore: agents } = chatStore;
  const chatTools = ["maps", "weather"];
  const agent$ = agents.customAgent$(
    await agents.createCustomAgent({ name: "Guide", prompt: "", chatTools }),
  );
  // The page gets the agent as it was at the start and isn't rendered again with a newer one. A
  // change computed from that prop would therefore be caught here.
  const { getByRole, unmount } = renderInEnglish(
    <MemoryRouter>
      <AgentDetail chatStore={chatStore} agent={agent$.peek()!} />
    </MemoryRouter>,
  );
  for (const tool of chatTools) fireEvent.click(getByRole("button", { name: `Remove ${tool}` }));
  // Removing "maps" leaves "weather", and removing that leaves nothing. Had the second click
  // started from the first list, "maps" would be back.
  expect(agent$.peek()!.chatTools).toEqual([]);
  unmount();
  chatStore.dispose();
});

test("of a conversation's endless title the history shows what one reads", () => {
  // Five characters, 10,000 times: a title of 50,000. The time of 0 keeps the row free of a date.
  const conversation = { id: "c", agentId: "guide", title: "word ".repeat(10_000), timestamp: 0 };
  const conversations = new ReactiveMap([
    ["c", { ...conversation, messages: new ReactiveList<ChatMessage>() }],
  ]);
  const { getByRole, unmount } = renderInEnglish(
    <MemoryRouter>
      <AgentHistory conversations={conversations} agentId="guide" />
    </MemoryRouter>,
  );
  const row = getByRole("button");
  // The tooltip and the visible text are measured separately, as each could carry the full title.
  expect(Math.max(row.title.length, row.textContent.length)).toBeLessThan(5000);
  unmount();
});

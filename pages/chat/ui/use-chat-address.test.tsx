/*
 * Opens a link with a tool while the service is down, then brings the service back, and checks
 * that the tool is added to the conversation's own instead of replacing them. The hook runs
 * against a real conversation store and router; only the chat store around them is a stub.
 */
import { act, renderHook } from "@testing-library/react";
import { MemoryRouter, Route, Routes, useLocation } from "react-router";
import { expect, test, vi } from "vitest";
import { createMemoryStore } from "#/pages/client/key-value-store";
import { routes } from "#/pages/client/routes";
import type { ChatStore } from "../data/chat-store";
import { ConversationStore } from "../data/conversations/conversation-store";
import { TestService } from "../data/conversations/test-service";
import { useChatAddress } from "./use-chat-address";

test("the tool of a link joins those of its conversation, however late that comes", async () => {
  vi.spyOn(console, "error").mockReturnValue();
  const service = new TestService();
  service.store("c", { chatTools: ["maps"] });
  // Set before the hook mounts, so that its first attempt to open the conversation fails.
  service.isDown = true;
  const conversationStore = new ConversationStore({
    userId: "ann",
    backend: service.backend,
    findAgent: () => undefined,
    cache: createMemoryStore(),
  });
  // Passes what the service loads on to the store.
  service.onLoaded = (record) => conversationStore.applyConversationRecord(record);
  const openConversation = (id: string) => conversationStore.openConversation(id);
  const chatStore = { isAuthenticated: true, conversationStore, openConversation } as unknown as ChatStore;

  const { result, unmount } = renderHook(
    () => {
      useChatAddress(chatStore);
      // Gives the test the query, as the hook leaves it.
      return useLocation().search;
    },
    {
      wrapper: ({ children }) => (
        <MemoryRouter initialEntries={["/chat/c?tool=pdf"]}>
          <Routes>
            <Route path={routes.conversation} element={children} />
          </Routes>
        </MemoryRouter>
      ),
    },
  );
  // Waits for the failure, so that the tool has to outlast it.
  await vi.waitFor(() => expect(conversationStore.$.conversationUnavailable$.value).toBe(true));
  await act(async () => service.connect());
  // The tool that the conversation had stays first, and the link's follows.
  await vi.waitFor(() => expect(service.conversations.get("c")!.chatTools).toEqual(["maps", "pdf"]));
  // Once added, the tool is gone from the address, so it isn't asked for again.
  expect(result.current).toBe("");
  unmount();
  conversationStore.dispose();
});

/*
 * Runs the panel against a test service and a real chat store, and drives it by keys and clicks as
 * a user would. One long path is followed, since the last check depends on where the keyboard was
 * before.
 */
import { fireEvent, screen, waitFor } from "@testing-library/react";
import { afterEach, expect, test, vi } from "vitest";
import { cell } from "#/base/cell";
import { noop } from "#/base/noop";
import { guestUser } from "#/pages/client/user-profile";
import { leaveUser, press, renderForUser } from "#/pages/session/render-for-user";
import { ChatStore } from "../../data/chat-store";
import { TestService } from "../../data/conversations/test-service";
import { SideNavChatPanel } from "./side-nav-chat-panel";

afterEach(leaveUser);

test("arrows lead to a conversation and its menu, which marks it, and the list keeps its stop when its last one goes", async () => {
  const service = new TestService();
  // The negative times make Tea the newest and Lake the oldest, so the rows stand in the order
  // written here.
  for (const [index, title] of ["Tea", "Soup", "Lake"].entries())
    service.store(title, { title, createdAt: -index, updatedAt: -index });
  const chatStore = new ChatStore({
    user: { ...guestUser, uid: "ann" },
    backend: service.backend,
    callProcedure: vi.fn(),
    lang$: cell("en"),
    mountPoints$: cell([]),
  });
  await renderForUser(<SideNavChatPanel requireLogin={noop} />, { chatStore });
  const titles = () => screen.getAllByRole("listitem").map(({ textContent }) => textContent);
  const key = (name: string) => fireEvent.keyDown(document.activeElement!, { key: name });

  // Two steps down lead from Tea to Lake, and one to the right reaches its menu button.
  (await screen.findByRole("button", { name: "Tea" })).focus();
  for (const name of ["ArrowDown", "ArrowDown", "ArrowRight"]) key(name);
  fireEvent.click(document.activeElement!);
  await press("Add to Favorites", "menuitem");
  await press("Favorites");
  await waitFor(() => expect(titles()).toEqual(["Lake"]));
  await press("All");

  await chatStore.deleteConversation("Lake");
  await waitFor(() => expect(titles()).toEqual(["Tea", "Soup"]));
  // The keyboard was last in Lake, at place 2. Two rows are left, so the stop is at min(2, 1) = 1,
  // which is Soup.
  expect(screen.getAllByRole("button", { name: /Tea|Soup/ }).map(({ tabIndex }) => tabIndex)).toEqual([
    -1, 0,
  ]);
});

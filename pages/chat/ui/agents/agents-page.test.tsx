/*
 * Runs the agents page on a real ChatStore with a made-up backend, through the list, its menu and
 * the dialog for examples. The steps build on each other: an agent is deleted first, then the
 * examples of one that remains are edited.
 */
import { fireEvent, screen, within } from "@testing-library/react";
import { afterEach, expect, test, vi } from "vitest";
import { cell } from "#/base/cell";
import { guestUser } from "#/pages/client/user-profile";
import { leaveUser, press, renderForUser } from "#/pages/session/render-for-user";
import { ChatStore } from "../../data/chat-store";
import { createLoggedOutChatBackend } from "../../data/transport/logged-out-backend";
import { AgentsPage } from "./agents-page";

afterEach(leaveUser);

test("the agent and the example go that people have pointed at, and what is refused stays in its dialog", async () => {
  for (const level of ["warn", "error"] as const) vi.spyOn(console, level).mockReturnValue();
  const refuse = async () => Promise.reject(new Error("The service is busy"));
  // Key and title are the same, so the expectation at the end shows which examples are left.
  const examples = ["Soup", "Bread", "Cake"].map((title) => ({ type: "list", key: title, title }) as const);
  const agents = ["Cook", "Guide", "Teacher"].map((name, index) => {
    const agent = { agentId: name, name, author: "alex", prompt: "", createdAt: -index };
    return { ...agent, chatTools: [], startMessages: [], examples };
  });
  const backend = {
    ...createLoggedOutChatBackend(),
    // Only the first update is refused and later ones succeed, hence the two presses of Confirm
    // below.
    listChatAgents: async () => agents,
    updateChatAgent: vi.fn(async (agent: object) => agent).mockImplementationOnce(refuse),
    deleteChatAgent: vi.fn(async () => {}),
  };
  const chatStore = new ChatStore({
    user: guestUser,
    backend: backend as never,
    callProcedure: vi.fn(),
    lang$: cell("en"),
    mountPoints$: cell([]),
  });
  await renderForUser(<AgentsPage />, { chatStore });

  // The second of three, so that deleting the first or last by mistake would be noticed. The same
  // goes for the example further down.
  const row = (await screen.findByRole("button", { name: /^Guide/ })).closest("li")!;
  fireEvent.click(within(row).getByRole("button", { name: "Agent actions" }));
  await press("Delete", "menuitem");
  // The first Delete is the menu's item, this one answers the question.
  await press("Delete");
  expect(backend.deleteChatAgent.mock.calls).toEqual([["Guide"]]);

  await press("Edit");
  const dialog = await screen.findByRole("dialog");
  fireEvent.click(within(dialog).getByText("Cake"));
  const title = await within(dialog).findByRole("textbox", { name: "Title" });
  fireEvent.change(title, { target: { value: "Pie" } });
  // Index 1 is the button of "Bread".
  fireEvent.click(within(dialog).getAllByRole("button", { name: "Delete" })[1]!);
  fireEvent.keyDown(dialog, { key: "Escape" }); // asks before anything is lost
  // Declines to leave, so the changes made so far must still be there.
  await press("Cancel");
  await press("Confirm");
  await press("Confirm"); // it is still there after a refusal
  // Both changes arrive in one update: "Bread" is gone, and "Cake", renamed to "Pie", keeps its
  // key.
  expect(backend.updateChatAgent).toHaveBeenLastCalledWith(
    expect.objectContaining({ examples: [examples[0], { ...examples[2], title: "Pie" }] }),
  );
});

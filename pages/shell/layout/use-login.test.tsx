/*
 * Renders the hook at a given address and records the sign-ins it starts without being asked by a
 * click. The cases vary the path, the query and whether the user is signed in.
 */
import { renderHook } from "@testing-library/react";
import type { ReactNode } from "react";
import { MemoryRouter } from "react-router";
import { expect, test } from "vitest";
import { useLogin } from "./use-login";

/** Where the sign-ins that an address starts by itself come back to. */
function startedBy(address: string, isLoggedIn = false): unknown[] {
  const targets: unknown[] = [];
  // A sign-in without a target is noted as "here", to tell it from no sign-in at all, which leaves
  // the list empty.
  const startLogin = async (target?: string) => void targets.push(target ?? "here");
  const wrapper = ({ children }: { readonly children: ReactNode }) => (
    <MemoryRouter initialEntries={[address]}>{children}</MemoryRouter>
  );
  const { rerender, unmount } = renderHook(() => useLogin(startLogin, isLoggedIn), { wrapper });
  // Nothing the effect depends on has changed, so a second render must add no second entry.
  rerender();
  unmount();
  return targets;
}

test("an address that needs a user signs a guest in once, and never leads to another site", () => {
  expect(startedBy("/chat")).toEqual([]);
  expect(startedBy("/chat/gallery")).toEqual([]);
  expect(startedBy("/chat/some-conversation")).toEqual(["here"]);
  expect(startedBy("/chat/some-conversation", true)).toEqual([]);
  expect(startedBy("/chat?login=1")).toEqual(["here"]);
  // A path is resolved against the page's own origin. The foreign address in the next case is
  // dropped, and the sign-in still starts, but comes back to the current page.
  expect(startedBy("/chat?login=1&redirect=%2Fbilling")).toEqual([`${location.origin}/billing`]);
  expect(startedBy("/chat?login=1&redirect=https%3A%2F%2Felsewhere.test%2F")).toEqual(["here"]);
});

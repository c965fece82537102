/*
 * Puts the guard, a route that holds a draft and the confirmations together in a memory router,
 * then steps back from the draft. The first answer must keep the route and its text, the second
 * must let the step happen.
 */
import { act, fireEvent, screen } from "@testing-library/react";
import { useState } from "react";
import { createMemoryRouter, Outlet, RouterProvider } from "react-router";
import { expect, test } from "vitest";
import { Confirmations } from "./confirmation";
import { DraftGuard } from "./draft-guard";
import { renderInEnglish } from "./render-in-english";
import { useLeaveDraft } from "./use-leave-draft";

function Writing() {
  const [text, setText] = useState("");
  useLeaveDraft(text !== "", text, () => setText(""));
  return <input value={text} onChange={({ currentTarget }) => setText(currentTarget.value)} />;
}

test("the way back takes nothing along that was written, unless the user agrees", async () => {
  const layout = (
    <>
      <DraftGuard />
      <Outlet />
    </>
  );
  const children = [
    { path: "/", element: "home" },
    { path: "/write", element: <Writing /> },
  ];
  // The router starts at the last entry, "/write", so that a step of -1 leads to "/" and counts as
  // a "POP", which the guard blocks.
  const router = createMemoryRouter([{ element: layout, children }], { initialEntries: ["/", "/write"] });
  renderInEnglish(
    <>
      <RouterProvider router={router} />
      <Confirmations />
    </>,
  );
  const goBack = () => act(() => router.navigate(-1));
  const answer = (name: string) => act(async () => fireEvent.click(screen.getByRole("button", { name })));
  fireEvent.change(screen.getByRole("textbox"), { target: { value: "Dear diary" } });
  // The second step comes while the first still waits for an answer.
  await goBack();
  await goBack();
  await answer("Cancel");
  expect(screen.getByRole<HTMLInputElement>("textbox").value).toBe("Dear diary");
  await goBack();
  await answer("Discard");
  await screen.findByText("home");
  router.dispose();
});

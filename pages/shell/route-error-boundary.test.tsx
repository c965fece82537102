/*
 * Takes one router through both faces of the boundary: the wait for a connection, then the message
 * of a page that throws.
 */
import { act } from "@testing-library/react";
import { createMemoryRouter, RouterProvider } from "react-router";
import { expect, test, vi } from "vitest";
import { ProfileUnavailableError } from "#/pages/client/user-profile";
import { renderInEnglish } from "#/pages/kit/render-in-english";
import { RouteErrorBoundary } from "./route-error-boundary";

test("a start without a network goes on when it returns, and a page that fails says why", async () => {
  // The errors provoked here would otherwise fill the test's output.
  vi.spyOn(console, "error").mockReturnValue();
  let online = false;
  const router = createMemoryRouter([
    {
      path: "/",
      errorElement: <RouteErrorBoundary />,
      loader() {
        if (!online) throw new ProfileUnavailableError();
        return null;
      },
      element: <FailingPage />,
    },
  ]);
  const { findByText, unmount } = renderInEnglish(<RouterProvider router={router} />);
  await findByText("Cannot connect");
  await act(async () => {}); // it listens a moment after it is there
  online = true;
  // The timed retry is 15 seconds away and `findByText` gives up much sooner, so it has to be this
  // event that runs the loader again. The page then renders, throws, and lands in the same
  // boundary.
  await act(async () => void dispatchEvent(new Event("online")));
  await findByText("The plot has no data");
  expect((await findByText("Refresh page")).getAttribute("href")).toBe("/chat");
  unmount();
  router.dispose();
});

function FailingPage(): never {
  throw new Error("The plot has no data");
}

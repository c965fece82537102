/*
 * Renders a page under its bar with a made-up layout and counts the buttons that would bring the
 * side navigation back.
 */
import { screen } from "@testing-library/react";
import { createMemoryRouter, Outlet, RouterProvider } from "react-router";
import { expect, test } from "vitest";
import { renderInEnglish } from "./render-in-english";
import { DesktopAppTopBar } from "./top-bar";

test.each([
  { hidden: "the side navigation", sideNavCollapsed: true, immersive: false, ways: 1 },
  { hidden: "nothing", sideNavCollapsed: false, immersive: false, ways: 0 },
  { hidden: "all but a page with a way back of its own", sideNavCollapsed: true, immersive: true, ways: 0 },
])("where a wide browser window hides $hidden, so many buttons bring it back: $ways", (look) => {
  const context = {
    sideNavCollapsed: look.sideNavCollapsed,
    mobileSideNav: false,
    // Has to return a function: the layout effect of an immersive page calls this and gives the
    // result to React as its cleanup.
    hideSideNav: () => () => {},
  };
  const page = (
    <DesktopAppTopBar title="Agents" immersive={look.immersive}>
      Tea
    </DesktopAppTopBar>
  );
  const children = [{ path: "/", element: page }];
  // The bar reads the layout from the outlet's context, so the page must be a child route of an
  // element that provides it.
  const router = createMemoryRouter([{ element: <Outlet context={context} />, children }]);
  renderInEnglish(<RouterProvider router={router} />);
  // `queryAll` gives an empty list where `getAll` would throw, so that 0 can be expected too.
  expect(screen.queryAllByRole("button", { name: "Expand" })).toHaveLength(look.ways);
  router.dispose();
});

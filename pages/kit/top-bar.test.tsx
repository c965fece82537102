import { render, screen } from "@testing-library/react";
import { createMemoryRouter, Outlet, RouterProvider } from "react-router";
import { expect, test } from "vitest";
import { createPageI18n } from "#/texts/page-texts";
import { DesktopAppTopBar } from "./top-bar";
import { I18nProvider } from "./use-translate";

const i18n = await createPageI18n("en");

test.each([
  { hidden: "the side navigation", sideNavCollapsed: true, immersive: false, ways: 1 },
  { hidden: "nothing", sideNavCollapsed: false, immersive: false, ways: 0 },
  { hidden: "all but a page with a way back of its own", sideNavCollapsed: true, immersive: true, ways: 0 },
])("where a wide browser window hides $hidden, so many buttons bring it back: $ways", (look) => {
  const context = {
    sideNavCollapsed: look.sideNavCollapsed,
    mobileSideNav: false,
    hideSideNav: () => () => {},
  };
  const page = (
    <DesktopAppTopBar title="Agents" immersive={look.immersive}>
      Tea
    </DesktopAppTopBar>
  );
  const children = [{ path: "/", element: page }];
  const router = createMemoryRouter([{ element: <Outlet context={context} />, children }]);
  render(
    <I18nProvider i18n={i18n}>
      <RouterProvider router={router} />
    </I18nProvider>,
  );
  expect(screen.queryAllByRole("button", { name: "Expand" })).toHaveLength(look.ways);
  router.dispose();
});

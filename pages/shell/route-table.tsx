/*
 * Turns the page records into the router's table. Framed pages become children of the "/" route,
 * whose loader fetches the user; `WithUser` hands that user to the layout and the pages through a
 * context. Pages that stand alone are placed beside it, and an unknown path falls to the last
 * route.
 */
import type { ReactNode } from "react";
import { replace, type RouteObject, useLoaderData } from "react-router";
import type { User } from "#/pages/client/records/user";
import { routes } from "#/pages/client/routes";
import type { PageRecord } from "#/pages/kit/page-record";
import { UserProfileContext } from "#/pages/session/use-user-profile";
import { WebStoreProvider } from "#/pages/session/web-store-provider";
import { ChatLayout, type ChatLayoutOptions } from "./layout/chat-layout";
import { NotFoundPage } from "./not-found-page";
import { PageFrame } from "./page-frame";
import { registeredPages } from "./registered-pages";
import { RouteErrorBoundary } from "./route-error-boundary";
import { loadUserOrGuest, requireUser } from "./route-loaders";
import { StartPage } from "./start-page";

/** What who builds pages can look at. */
const showcases: RouteObject[] = [
  {
    path: "/showcase",
    lazy: async () => ({ Component: (await import("#/pages/kit/showcase/showcase-page")).ShowcasePage }),
  },
  {
    path: "/showcase/designer",
    lazy: async () => {
      const page = await import("#/pages/designer/handles/showcase/designer-showcase-page");
      return { Component: page.DesignerShowcasePage };
    },
  },
];

/**
 * The layout decides the place in the tree: a page with "alone" gets neither the chat layout nor
 * the user context and store around it.
 */
const framed = registeredPages.filter(({ layout }) => layout !== "alone");
const alone = registeredPages.filter(({ layout }) => layout === "alone");

/** Every page, with what it needs before it is shown. */
export function createRoutes(layout: ChatLayoutOptions): RouteObject[] {
  // Used at two levels. The outer one takes failures of the layout, its loader and the pages that
  // stand alone, the inner one those of framed pages.
  const errorElement = <RouteErrorBoundary />;
  return [
    {
      errorElement,
      hydrateFallbackElement: <StartPage />,
      children: [
        ...alone.flatMap(routesOf),
        {
          path: "/",
          loader: loadUserOrGuest,
          element: (
            <WithUser>
              <ChatLayout {...layout} />
            </WithUser>
          ),
          children: [
            { index: true, loader: () => replace(routes.chat), element: null },
            // A page that fails leaves the layout as it is.
            { errorElement, children: framed.flatMap(routesOf) },
            ...(import.meta.env.DEV ? showcases : []),
          ],
        },
        { path: "*", element: <NotFoundPage /> },
      ],
    },
  ];
}

/**
 * Makes one route for each path of a page. The chat has to be open to guests, since `requireUser`
 * redirects there and would otherwise send a guest round in a circle.
 */
function routesOf(page: PageRecord): RouteObject[] {
  return page.paths.map((path) => ({
    path,
    loader: page.openToGuests ? undefined : requireUser,
    // Path and loader stay outside, because the router needs them before the page's code has
    // arrived.
    lazy: async () => {
      const Page = await page.load();
      return {
        element: (
          <PageFrame page={page}>
            <Page />
          </PageFrame>
        ),
      };
    },
  }));
}

/**
 * Has to be rendered as the element of the "/" route, as `useLoaderData` reads the result of the
 * route it stands in.
 */
function WithUser({ children }: { readonly children: ReactNode }) {
  return (
    <UserProfileContext value={useLoaderData<User>()}>
      <WebStoreProvider>{children}</WebStoreProvider>
    </UserProfileContext>
  );
}

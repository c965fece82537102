import type { ReactNode } from "react";
import { replace, type RouteObject, useLoaderData } from "react-router";
import type { User } from "#/contracts/users";
import { routes } from "#/pages/client/routes";
import { UserProfileContext } from "#/pages/session/use-user-profile";
import { WebStoreProvider } from "#/pages/session/web-store-provider";
import { BlankPage } from "./blank-page";
import { AppLauncher } from "./launcher/app-launcher";
import { ChatLayout, type ChatLayoutOptions } from "./layout/chat-layout";
import { NotFoundPage } from "./not-found-page";
import { pagesToCome } from "./pages-to-come";
import { RouteErrorBoundary } from "./route-error-boundary";
import { loadUserOrGuest, requireUser } from "./route-loaders";

const showcase: RouteObject = {
  path: "/showcase",
  lazy: async () => ({ Component: (await import("#/pages/kit/showcase/showcase-page")).ShowcasePage }),
};

/** Every page, with what it needs before it is shown. */
export function createRoutes(layout: ChatLayoutOptions): RouteObject[] {
  const openToGuests: RouteObject[] = [
    { index: true, loader: () => replace(routes.chat), element: null },
    // One route, so that the page stays when its first message makes a conversation.
    {
      path: `${routes.conversation}?`,
      lazy: async () => ({ Component: (await import("#/pages/chat/ui/chat-page")).ChatPage }),
    },
    { path: routes.gallery, element: pagesToCome.gallery },
    { path: routes.imageGuide, element: pagesToCome.imageGuide },
    { path: routes.invite, element: pagesToCome.invite },
    ...(import.meta.env.DEV ? [showcase] : []),
  ];
  const forUsers: RouteObject[] = [
    { path: routes.skills, element: pagesToCome.skills },
    { path: routes.skillsAlone, element: pagesToCome.skills },
    { path: routes.try, element: pagesToCome.try },
    { path: routes.tryPackage, element: pagesToCome.try },
    { path: routes.tryOwnedPackage, element: pagesToCome.try },
    { path: routes.applets, element: pagesToCome.applets },
    { path: routes.secrets, element: pagesToCome.secrets },
    {
      path: routes.settings,
      lazy: async () => ({ Component: (await import("./settings/settings-page")).PageSettings }),
    },
    { path: routes.billing, element: pagesToCome.billing },
    { path: `${routes.webIdeProject}?`, element: pagesToCome.webIde },
  ];
  const errorElement = <RouteErrorBoundary />;
  return [
    {
      errorElement,
      hydrateFallbackElement: <BlankPage />,
      children: [
        { path: routes.launcher, element: <AppLauncher /> },
        { path: routes.credentialCallback, loader: requireUser, element: pagesToCome.credentialCallback },
        {
          path: "/",
          loader: loadUserOrGuest,
          element: (
            <WithUser>
              <ChatLayout {...layout} />
            </WithUser>
          ),
          children: [
            // A page that fails leaves the layout as it is.
            { errorElement, children: openToGuests },
            { errorElement, loader: requireUser, children: forUsers },
          ],
        },
        { path: "*", element: <NotFoundPage /> },
      ],
    },
  ];
}

function WithUser({ children }: { readonly children: ReactNode }) {
  return (
    <UserProfileContext value={useLoaderData<User>()}>
      <WebStoreProvider>{children}</WebStoreProvider>
    </UserProfileContext>
  );
}

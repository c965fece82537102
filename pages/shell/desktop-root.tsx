import { useEffect } from "react";
import type { HostServices } from "#/pages/client/host-services";
import { useValue } from "#/pages/kit/use-value";
import { LazyApplication, loadApplication } from "./lazy-application";
import type { DesktopSignin } from "./sign-in/desktop-signin";
import { SignInPage } from "./sign-in/sign-in-page";
import { StartPage } from "./start-page";

interface DesktopRootProps {
  readonly services: HostServices;
  readonly signin: DesktopSignin;
}

/** What the window shows: the pages to a user, and the sign-in to nobody yet. */
export function DesktopRoot({ services, signin }: DesktopRootProps) {
  const state = useValue(signin.$.state$);
  useEffect(() => {
    if (state.kind !== "signed-out") return undefined;
    // Once the sign-in page has come to rest, there is time to get the others.
    const timer = setTimeout(() => void loadApplication(), 500);
    return () => clearTimeout(timer);
  }, [state.kind]);

  switch (state.kind) {
    case "checking":
      return <StartPage />;
    case "signed-out":
    case "opening-browser":
    case "in-browser":
      return <SignInPage signin={signin} state={state} />;
    case "signed-in":
      return (
        <LazyApplication
          updateService={services.updates}
          openExternal={(url) => services.host.openExternal(url)}
          startLogin={signin.startLogin}
          signInAgain={signin.signInAgain}
          onSignout={signin.signOut}
        />
      );
  }
}

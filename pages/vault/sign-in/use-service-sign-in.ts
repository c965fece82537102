import { useEffect, useState } from "react";
import { isWebAddress } from "#/base/web-address";
import type { SignInRequest } from "#/contracts/vault";
import { deployment } from "#/pages/client/deployment";
import { routes } from "#/pages/client/routes";
import { useLayoutOutletContext } from "#/pages/kit/layout-outlet-context";
import { useI18n } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { useVault } from "../use-vault";
import { type CredentialAuthStatus, ServiceSignIn } from "./service-sign-in";

interface UsedSignIn {
  readonly status: CredentialAuthStatus;
  /** `describe` gets the address at which the sign-in ends. An id names the credential to renew. */
  readonly start: (describe: (callbackURL: string) => SignInRequest, id?: string) => Promise<void>;
  readonly cancel: () => void;
}

/** Signs in to another service, for as long as the view is there. */
export function useServiceSignIn(): UsedSignIn {
  const { store } = useVault();
  const { t$ } = useI18n();
  const openExternal = useLayoutOutletContext()?.openExternal;
  const [signIn] = useState(
    () =>
      new ServiceSignIn(store, async (url) => {
        if (!isWebAddress(url)) throw new Error("The vault service has named no page to sign in at");
        if (openExternal) {
          await openExternal(url);
          return undefined;
        }
        const popup = open("", "_blank", "width=500,height=600");
        if (!popup) throw new Error(t$.peek()("vault.sign-in-blocked"));
        popup.opener = null; // the other service could lead this page away
        popup.location.href = url;
        return () => popup.closed;
      }),
  );
  useEffect(() => () => signIn.dispose(), [signIn]);
  // No browser comes back to the desktop application: there the web application's own page ends the sign-in.
  const callbackURL = (openExternal ? deployment().webAppURL : location.origin) + routes.credentialCallback;
  return {
    status: useValue(signIn.$.status$),
    start: (describe, id) => signIn.start(describe(callbackURL), id),
    cancel: () => signIn.cancel(),
  };
}

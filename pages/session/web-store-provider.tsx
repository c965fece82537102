import { createContext, type ReactNode, useCallback, useContext, useSyncExternalStore } from "react";
import { useI18n } from "#/pages/kit/use-translate";
import { useUserProfile } from "./use-user-profile";
import { WebStore } from "./web-store";
import { webStores } from "./web-stores";

const WebStoreContext = createContext<WebStore | undefined>(undefined);

/** Gives the views inside it the stores of the current user, which all providers for the same one share. */
export function WebStoreProvider({ children }: { readonly children: ReactNode }) {
  const user = useUserProfile();
  const { lang$ } = useI18n();
  // Counted once it is shown: a view may be drawn twice, or for nothing.
  const hold = useCallback(() => {
    webStores.acquire(user.uid, () => new WebStore(user, lang$));
    return () => webStores.release(user.uid);
  }, [user, lang$]);
  const store = useSyncExternalStore(hold, () => webStores.get(user.uid));
  return store && <WebStoreContext value={store}>{children}</WebStoreContext>;
}

export function useWebStore(): WebStore {
  const store = useContext(WebStoreContext);
  if (!store) throw new Error("WebStore is not available");
  return store;
}

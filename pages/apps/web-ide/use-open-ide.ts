import { useCallback, useEffect, useState } from "react";
import { derive } from "#/base/cell";
import { DisposableBag } from "#/base/lifetime";
import { projectsServiceOf } from "#/pages/flow/workspace/project/projects-service";
import { useWebStore } from "#/pages/session/web-store-provider";
import { vaultStoreOf } from "#/pages/vault/vault-store";
import { type OpenIde, openIde } from "./open-ide";

type Opening =
  | { readonly kind: "loading" }
  | { readonly kind: "failed"; readonly error: unknown }
  | ({ readonly kind: "open" } & OpenIde);

/** Opens a project for as long as its page shows it. Give each project a view of its own. */
export function useOpenIde(projectId: string): Opening & { readonly retry: () => void } {
  const webStore = useWebStore();
  const [tries, setTries] = useState(1);
  const [opening, setOpening] = useState<Opening>({ kind: "loading" });
  useEffect(() => {
    const bag = new DisposableBag();
    const { $ } = vaultStoreOf(webStore);
    const show = (next: Opening) => !bag.disposed && setOpening(next);
    openIde({
      projects: projectsServiceOf(webStore),
      projectId,
      language$: webStore.lang$,
      vault: { items$: $.vaultItems$, loading$: derive(() => $.state$.value.kind === "loading") },
      bag,
    }).then(
      (open) => show({ kind: "open", ...open }),
      (error: unknown) => show({ kind: "failed", error }),
    );
    return () => bag.dispose();
  }, [webStore, projectId, tries]);
  const retry = useCallback(() => {
    setOpening({ kind: "loading" });
    setTries((count) => count + 1);
  }, []);
  return { ...opening, retry };
}

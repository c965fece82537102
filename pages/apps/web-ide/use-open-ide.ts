/*
 * Opens the project in an effect and gives its state as loading, failed or open. One bag belongs
 * to each attempt and is handed to openIde; it is disposed when the page goes, the project changes
 * or somebody tries again. A change of projectId doesn't set the state back to loading, so a
 * shared view would go on showing the former project until the next has opened.
 */
import { useCallback, useEffect, useState } from "react";
import { derive } from "#/base/cell";
import { DisposableBag } from "#/base/lifetime";
import { chatStoreOf } from "#/pages/chat/data/chat-store-of";
import { pageSignals } from "#/pages/client/page-signals";
import { projectsServiceOf } from "#/pages/flow/workspace/project/projects-service";
import { useWebStore } from "#/pages/session/web-store-provider";
import { vaultStoreOf } from "#/pages/vault/vault-store";
import { blockRunsOf } from "./block-run";
import { type OpenIde, openIde } from "./open-ide";

type Opening =
  | { readonly kind: "loading" }
  | { readonly kind: "failed"; readonly error: unknown }
  | ({ readonly kind: "open" } & OpenIde);

/** Opens a project for as long as its page shows it. Give each project a view of its own. */
export function useOpenIde(projectId: string): Opening & { readonly retry: () => void } {
  const webStore = useWebStore();
  // Its number means nothing by itself: raising it makes the effect run again.
  const [tries, setTries] = useState(1);
  const [opening, setOpening] = useState<Opening>({ kind: "loading" });
  useEffect(() => {
    const bag = new DisposableBag();
    const vault = vaultStoreOf(webStore);
    const { vaultItems$, state$ } = vault.$;
    // Only a vault that has failed is asked for again, now and whenever people return to the page.
    const loadVault = () => {
      if (state$.peek().kind === "failed") void vault.refresh();
    };
    loadVault();
    bag.add(pageSignals.onReturn(loadVault));
    // An attempt can end after its cleanup. Its answer is dropped then, so it can't replace that
    // of a later one.
    const show = (next: Opening) => !bag.disposed && setOpening(next);
    openIde({
      projects: projectsServiceOf(webStore),
      projectId,
      language$: webStore.lang$,
      runs: blockRunsOf(webStore),
      assistant: chatStoreOf(webStore).chatContainerStore.backend,
      // Until the vault has come, nobody can tell that it lacks something.
      vault: { items$: vaultItems$, loading$: derive(() => state$.value.kind !== "ready") },
      bag,
    }).then(
      (open) => show({ kind: "open", ...open }),
      (error: unknown) => show({ kind: "failed", error }),
    );
    return () => bag.dispose();
  }, [webStore, projectId, tries]);
  // Loading is set here at once, so the old error doesn't stay while the next attempt runs.
  const retry = useCallback(() => {
    setOpening({ kind: "loading" });
    setTries((count) => count + 1);
  }, []);
  return { ...opening, retry };
}

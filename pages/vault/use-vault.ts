/*
 * Ties a component to the vault: it finds the store through the session's web store, reads its
 * items and list state as plain values, and returns the store itself for actions.
 */
import type { PagedListState } from "#/base/paged-list";
import type { Vaultlet } from "#/pages/client/records/vault";
import { useValue } from "#/pages/kit/use-value";
import { useWebStore } from "#/pages/session/web-store-provider";
import { type VaultStore, vaultStoreOf } from "./vault-store";

interface Vault {
  readonly store: VaultStore;
  readonly items: readonly Vaultlet[];
  readonly state: PagedListState;
}

/** The user's vault. Whoever uses it first loads it. */
export function useVault(): Vault {
  const store = vaultStoreOf(useWebStore());
  return { store, items: useValue(store.$.vaultItems$), state: useValue(store.$.state$) };
}

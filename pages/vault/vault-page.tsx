/*
 * Shows the vault's items as a list with a button to create one, and mounts the forms that create
 * and edit. Items and loading state come from the store that useVault gives; the page itself keeps
 * just the selection, the item under edit and whether the creating form is open. The forms answer
 * through callbacks: a created item becomes the selection, and closing clears the state that
 * opened the form.
 */
import { useEffect, useState } from "react";
import { onAttention } from "#/pages/client/page-signals";
import type { Vaultlet } from "#/pages/client/records/vault";
import { Button } from "#/pages/kit/button";
import { EmptyState } from "#/pages/kit/empty-state";
import { NoList } from "#/pages/kit/list-and-detail";
import { ListStatus } from "#/pages/kit/long-list/list-status";
import { useTranslate } from "#/pages/kit/use-translate";
import { ItemCreate } from "./item-create";
import { ItemEdit } from "./item-edit";
import { useVault } from "./use-vault";
import { VaultItemList } from "./vault-item-list";
import styles from "./vault-page.module.css";

/** The user's secrets, and their sign-ins to other services. */
export function PageSecrets() {
  const t = useTranslate();
  const { store, items, state } = useVault();
  const [selectedId, select] = useState<string>();
  const [isCreating, setIsCreating] = useState(false);
  const [edited, edit] = useState<Vaultlet>();

  useEffect(() => {
    const refresh = () => void store.refresh();
    // Both "loading" and "loading-more" mean that a list is on its way, and another refresh would
    // make the store read all pages once more.
    if (!store.$.state$.peek().kind.startsWith("loading")) refresh();
    // A sign-in with another service may have ended in the browser.
    return onAttention(refresh);
  }, [store]);

  const newItem = (
    <Button
      variant={items.length > 0 ? "default" : "primary"}
      icon="i-hugeicons:add-01"
      onClick={() => setIsCreating(true)}
    >
      {t("vault.create-item")}
    </Button>
  );
  // Stands under the items as their foot, or in place of the list when there are none. The store
  // reads all pages by itself, so loadMore has nothing to do.
  const status = (
    <ListStatus
      source={{ state, reload: () => void store.refresh(), loadMore: () => {} }}
      isEmpty={items.length === 0}
    >
      <EmptyState icon="i-hugeicons:key-02" title={t("vault.no-items")} action={newItem}>
        {t("vault.no-items-hint")}
      </EmptyState>
    </ListStatus>
  );
  return (
    <main className={styles.page}>
      {items.length > 0 ? (
        <VaultItemList
          items={items}
          selectedId={selectedId}
          onSelect={select}
          onEdit={edit}
          head={newItem}
          foot={status}
        />
      ) : (
        <NoList isLoading={state.kind === "loading"}>{status}</NoList>
      )}
      {edited && <ItemEdit item={edited} onClose={() => edit(undefined)} />}
      <ItemCreate isOpen={isCreating} onClose={() => setIsCreating(false)} onCreated={select} />
    </main>
  );
}

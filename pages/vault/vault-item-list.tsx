/*
 * Sorts the vault's items by time, draws them as rows and puts the details of one beside them. The
 * parent owns the selection and gets each choice through `onSelect`; this component decides which
 * item counts as selected when that id finds nothing. Both the context menu and the detail's
 * button delete the selected item through `remove`, which is why a right click selects its row
 * first.
 */
import { type ReactNode, useState } from "react";
import type { Vaultlet } from "#/pages/client/records/vault";
import { confirmAction } from "#/pages/kit/confirmation";
import { ContextMenu, ContextMenuTrigger } from "#/pages/kit/context-menu";
import { ListAndDetail } from "#/pages/kit/list-and-detail";
import { ListRow } from "#/pages/kit/list-row";
import { MenuContent, MenuItem } from "#/pages/kit/menu";
import { useDarkMode } from "#/pages/kit/theme/theme-context";
import { useReport } from "#/pages/kit/use-report";
import { useTranslate } from "#/pages/kit/use-translate";
import { credentialService } from "./credentials/credential-types";
import { useVault } from "./use-vault";
import { vaultItemIcon } from "./vault-icons";
import { VaultItemDetail } from "./vault-item-detail";
import styles from "./vault-item-list.module.css";

interface VaultItemListProps {
  /** At least one. */
  readonly items: readonly Vaultlet[];
  /**
   * May be undefined or name an item that is gone; another item is then shown in its place.
   */
  readonly selectedId: string | undefined;
  readonly onSelect: (id: string) => void;
  readonly onEdit: (item: Vaultlet) => void;
  readonly head: ReactNode;
  readonly foot: ReactNode;
}

/** All items, the newest first, and what the selected one holds. */
export function VaultItemList({ items, selectedId, onSelect, onEdit, head, foot }: VaultItemListProps) {
  const t = useTranslate();
  const dark = useDarkMode();
  const { store } = useVault();
  const report = useReport();
  // Set by a click on a row but not by a right click, which changes the selection alone.
  const [isDetailOpen, setIsDetailOpen] = useState(false);
  // `toSorted` copies, so the caller's array keeps its order. Times of 10, 30 and 20 come out as
  // 30, 20, 10.
  const sorted = items.toSorted((a, b) => b.updatedAt - a.updatedAt);
  // What is being read stays, also when a later page brings something newer.
  const [firstId] = useState(sorted[0]!.id);
  // Three steps: the parent's choice, else the item that was newest at the first render, else the
  // newest now. With nothing chosen and B newest at first, B stays selected when a newer C
  // arrives, and C takes over once B is deleted. The last step needs a list that isn't empty.
  const selected =
    sorted.find(({ id }) => id === selectedId) ?? sorted.find(({ id }) => id === firstId) ?? sorted[0]!;

  function remove({ id, name }: Vaultlet): void {
    const question = {
      title: t("vault.remove-title"),
      object: name,
      consequence: t("vault.remove-item"),
      action: t("vault.delete"),
      danger: true,
    };
    void confirmAction(question, async () => {
      // The detail closes when `report` answers with something truthy; otherwise it stays open on
      // the item.
      if (await report(() => store.deleteItem(id))) setIsDetailOpen(false);
    });
  }

  return (
    <ListAndDetail
      label={t("secretsTitle")}
      head={head}
      detailLabel={t("secrets.details")}
      isDetailOpen={isDetailOpen}
      back={t("vault.back")}
      onBack={() => setIsDetailOpen(false)}
      list={
        <>
          <ContextMenu>
            <ContextMenuTrigger>
              {sorted.map((item) => (
                <ListRow
                  key={item.id}
                  icon={vaultItemIcon(item, dark)}
                  current={item === selected}
                  className={styles.row}
                  title={item.name}
                  onClick={() => {
                    onSelect(item.id);
                    setIsDetailOpen(true);
                  }}
                  onContextMenu={() => onSelect(item.id)}
                >
                  {item.name}
                  {item.kind === "credential" && <small>{credentialService(item.type)?.listLabel}</small>}
                </ListRow>
              ))}
            </ContextMenuTrigger>
            <MenuContent>
              <MenuItem danger onClick={() => remove(selected)}>
                <i className="i-hugeicons:delete-02" aria-hidden />
                {t("secrets.delete")}
              </MenuItem>
            </MenuContent>
          </ContextMenu>
          {foot}
        </>
      }
    >
      <h2 className={styles.title}>
        <i className="i-hugeicons:key-02" aria-hidden /> {t("secrets.details")}
      </h2>
      <div className={styles.detail}>
        <VaultItemDetail
          key={selected.id}
          item={selected}
          onEdit={() => onEdit(selected)}
          onRemove={() => remove(selected)}
        />
      </div>
    </ListAndDetail>
  );
}

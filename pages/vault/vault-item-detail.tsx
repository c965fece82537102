/*
 * Shows one vault item with its buttons for editing and removal, which it leaves to its parent. A
 * credential's rows come from `CredentialRows`, while a secret gets one hidden `ValueRow` per
 * pair. The list is keyed by `updatedAt`, so a newer item mounts fresh rows and forgets which
 * values were shown. A time of 0, as the templates of new secrets have, is printed as `--`.
 */
import type { Vaultlet } from "#/pages/client/records/vault";
import { Button } from "#/pages/kit/button";
import { LostValuesNote } from "#/pages/kit/lost-values-note";
import { useDarkMode } from "#/pages/kit/theme/theme-context";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { CredentialRows } from "./credentials/credential-rows";
import { useVault } from "./use-vault";
import { ValueRow } from "./value-row";
import { vaultItemIcon } from "./vault-icons";
import styles from "./vault-item-detail.module.css";

interface VaultItemDetailProps {
  readonly item: Vaultlet;
  readonly onEdit: () => void;
  /**
   * Called at once on a click: asking the user for confirmation is up to the parent.
   */
  readonly onRemove: () => void;
}

/** What an item holds, to be copied, changed or deleted. */
export function VaultItemDetail({ item, onEdit, onRemove }: VaultItemDetailProps) {
  const t = useTranslate();
  const dark = useDarkMode();
  const { store } = useVault();
  // Values that somebody else had written and that saving this item then overwrote or dropped. The
  // store holds them under the item's id, and closing the note makes it forget them.
  const replaced = useValue(store.replaced$(item.id));
  return (
    <article className={styles.item}>
      <header className={styles.head}>
        <i className={vaultItemIcon(item, dark)} aria-hidden />
        <h3 title={item.name}>{item.name}</h3>
        <div className={styles.actions}>
          <Button variant="quiet" icon="i-hugeicons:pencil-edit-02" onClick={onEdit}>
            {t("vault.edit")}
          </Button>
          <Button variant="quiet" danger icon="i-hugeicons:delete-02" onClick={onRemove}>
            {t("vault.delete")}
          </Button>
        </div>
      </header>
      {replaced && (
        <LostValuesNote
          lost={replaced.map(({ key, value }) => ({ place: [key], value, isReadable: false }))}
          onClose={() => store.forgetReplaced(item.id)}
        />
      )}
      {/* After a change, what was shown is hidden again. */}
      <ul key={item.updatedAt} className={styles.rows}>
        {item.kind === "credential" ? (
          <CredentialRows credential={item} />
        ) : (
          item.value?.map(({ key, value }) => <ValueRow key={key} title={key} value={value} isSecret />)
        )}
      </ul>
      <p className={styles.time}>
        {t("vault.updated-time")}:{"\u00a0"}
        {formatTime(item.updatedAt)}
      </p>
    </article>
  );
}

/** "2027-01-31 09:30:00", as Swedes write it. */
const formatTime = (time: number): string => (time ? new Date(time).toLocaleString("sv-SE") : "--");

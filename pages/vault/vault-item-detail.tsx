import { useState } from "react";
import type { Vaultlet } from "#/contracts/vault";
import { Button } from "#/pages/kit/button";
import { useDarkMode } from "#/pages/kit/theme/theme-context";
import { useTranslate } from "#/pages/kit/use-translate";
import { CredentialRows } from "./credentials/credential-rows";
import { ModifyCredentialModal } from "./credentials/credential-dialog";
import { ModifySecretModal } from "./secrets/secret-dialogs";
import { ValueRow } from "./value-row";
import { vaultItemIcon } from "./vault-icons";
import styles from "./vault-item-detail.module.css";

interface VaultItemDetailProps {
  readonly item: Vaultlet;
  readonly onRemove: () => void;
}

/** What an item holds, to be copied, changed or deleted. */
export function VaultItemDetail({ item, onRemove }: VaultItemDetailProps) {
  const t = useTranslate();
  const dark = useDarkMode();
  const [isEditing, setIsEditing] = useState(false);
  const stopEditing = () => setIsEditing(false);
  return (
    <article className={styles.item}>
      <header className={styles.head}>
        <i className={vaultItemIcon(item, dark)} aria-hidden />
        <h3 title={item.name}>{item.name}</h3>
        <div className={styles.actions}>
          <Button variant="quiet" icon="i-hugeicons:pencil-edit-02" onClick={() => setIsEditing(true)}>
            {t("vault.edit")}
          </Button>
          <Button variant="quiet" danger icon="i-hugeicons:delete-02" onClick={onRemove}>
            {t("vault.delete")}
          </Button>
        </div>
      </header>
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
      {isEditing &&
        (item.kind === "credential" ? (
          <ModifyCredentialModal credential={item} onClose={stopEditing} />
        ) : (
          <ModifySecretModal secret={item} onClose={stopEditing} />
        ))}
    </article>
  );
}

/** "2027-01-31 09:30:00", as Swedes write it. */
const formatTime = (time: number): string => new Date(time).toLocaleString("sv-SE");

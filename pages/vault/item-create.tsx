/*
 * Leads from the choice between secret and credential to the matching creation dialog. A kind
 * given by the caller skips the choice; otherwise a radio dialog asks, and its confirmation swaps
 * in the next dialog. The component is meant to stay mounted while closed, since the last choice
 * and an abandoned credential draft live in its state.
 */
import { useState } from "react";
import { Button } from "#/pages/kit/button";
import { Dialog } from "#/pages/kit/dialog";
import { useTranslate } from "#/pages/kit/use-translate";
import { CredentialCreate } from "./credentials/credential-dialog";
import type { CredentialDraft } from "./credentials/credential-draft";
import { SecretCreate } from "./secrets/secret-dialogs";
import styles from "./item-create.module.css";

interface ItemCreateProps {
  readonly isOpen: boolean;
  /** What the item shall be, where that isn't asked. */
  readonly kind?: Kind;
  readonly onClose: () => void;
  /**
   * Gets the new item's id. Closing is reported separately through onClose.
   */
  readonly onCreated: (id: string) => void;
}

/**
 * The order is that of the radio buttons, and the first text of each entry also completes its
 * label key, as in "vault.secret". A kind added here needs that text and a branch in ItemCreate.
 */
const kinds = [
  { kind: "secret", icon: "i-hugeicons:key-01" },
  { kind: "credential", icon: "i-hugeicons:user-lock-01" },
] as const;
type Kind = (typeof kinds)[number]["kind"];

/** Asks what kind of item it shall be, and then for the item. */
export function ItemCreate({ isOpen, kind: settled, onClose, onCreated }: ItemCreateProps) {
  const t = useTranslate();
  const [chosen, choose] = useState<Kind>("secret");
  // Kept apart from the chosen kind, because "secret" is preselected before the user has confirmed
  // anything.
  const [isChosen, setIsChosen] = useState(false);
  // Holds what CredentialCreate hands over on closing and returns it as the former draft at the
  // next opening.
  const [credential, setCredential] = useState<CredentialDraft>();
  const close = () => {
    // Makes the next opening ask again, with the kind chosen last still selected.
    setIsChosen(false);
    onClose();
  };
  // Stands after the hooks, which React must see in the same order at each render.
  if (!isOpen) return null;
  // The caller's kind wins; without one this stays undefined, and the question is shown, until the
  // choice is confirmed.
  const kindNow = settled ?? (isChosen ? chosen : undefined);
  if (kindNow === "credential") {
    return (
      <CredentialCreate
        former={credential}
        onCreated={onCreated}
        onClose={(left) => {
          setCredential(left);
          close();
        }}
      />
    );
  }
  if (kindNow === "secret") {
    return <SecretCreate onCreated={onCreated} onClose={close} />;
  }
  return (
    <Dialog
      title={t("vault.modal-create-title")}
      width={420}
      onClose={close}
      actions={
        <>
          <Button onClick={close}>{t("vault.cancel")}</Button>
          <Button variant="primary" onClick={() => setIsChosen(true)}>
            {t("vault.next-step")}
          </Button>
        </>
      }
    >
      <div role="radiogroup" aria-label={t("vault.modal-create-title")} className={styles.kinds}>
        {kinds.map(({ kind, icon }) => (
          <label key={kind} className={styles.kind} onDoubleClick={() => setIsChosen(true)}>
            <input type="radio" name="kind" checked={kind === chosen} onChange={() => choose(kind)} />
            <i className={icon} aria-hidden />
            {t(`vault.${kind}`)}
          </label>
        ))}
      </div>
    </Dialog>
  );
}

/*
 * Connects SecretForm to the vault store, once for creating a secret and once for changing one. A
 * new secret's draft lives in the store and so outlasts its dialog, whereas a change is drafted in
 * the dialog's own state and is lost with it.
 */
import { useState } from "react";
import { deepEqual } from "#/base/equality";
import type { Secret, SecretType } from "#/pages/client/records/vault";
import { useLeaveDraft } from "#/pages/kit/use-leave-draft";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { useVault } from "../use-vault";
import { draftOf, draftOfType } from "./secret-draft";
import { SecretForm } from "./secret-form";

interface SecretCreateProps {
  readonly onCreated: (id: string) => void;
  readonly onClose: () => void;
}

export function SecretCreate({ onCreated, onClose }: SecretCreateProps) {
  const t = useTranslate();
  const { store } = useVault();
  const { secretDraft$ } = store;
  const draft = useValue(secretDraft$);
  return (
    <SecretForm
      title={t("vault.modal-create-secret-title")}
      action={t("vault.create")}
      draft={draft}
      onChange={(changed) => secretDraft$.set(changed)}
      onChooseType={(type) => secretDraft$.set(draftOfType(type, draft.name))}
      onSave={async (secret) => {
        // If this rejects, the lines below are skipped: the draft stays as it is, and SecretForm
        // shows the failure.
        const id = await store.createSecret(secret);
        // Whoever didn't wait may be writing the next one.
        if (secretDraft$.peek() === draft) secretDraft$.set(draftOfType(draft.type as SecretType));
        // Runs even when the dialog has been closed during the wait, since only SecretForm's
        // closing step depends on its being shown.
        onCreated(id);
      }}
      onClose={onClose}
    />
  );
}

interface ModifySecretModalProps {
  readonly secret: Secret;
  readonly onClose: () => void;
}

export function ModifySecretModal({ secret, onClose }: ModifySecretModalProps) {
  const t = useTranslate();
  const { store } = useVault();
  // Keeps the secret as it was at opening, so that updateSecret gets the state the user started
  // from even if the prop has changed since.
  const [former] = useState(secret);
  // Built once and shared with the draft. A second draftOf call would number the rows anew, and
  // the comparison below would then report a change where there is none.
  const [first] = useState(() => draftOf(secret));
  const [draft, setDraft] = useState(first);
  const leave = useLeaveDraft(!deepEqual(draft, first), secret.name, onClose);
  return (
    <SecretForm
      title={t("secrets.modify-secret").trim()}
      action={t("vault.modify")}
      ownName={secret.name}
      draft={draft}
      onChange={setDraft}
      onSave={(changed) => store.updateSecret(former, changed)}
      onClose={onClose}
      onLeave={leave}
    />
  );
}

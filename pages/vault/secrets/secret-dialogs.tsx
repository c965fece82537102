import { useState } from "react";
import { deepEqual } from "#/base/equality";
import type { Secret, SecretInput } from "#/contracts/vault";
import { useIsShown } from "#/pages/kit/use-is-shown";
import { useLeaveDraft } from "#/pages/kit/use-leave-draft";
import { useTranslate } from "#/pages/kit/use-translate";
import { useVault } from "../use-vault";
import { draftOf, draftOfType, type SecretDraft } from "./secret-draft";
import { SecretForm } from "./secret-form";

interface SecretCreateProps {
  readonly draft: SecretDraft;
  readonly onChange: (draft: SecretDraft) => void;
  readonly onCreated: (id: string) => void;
  readonly onClose: () => void;
}

export function SecretCreate({ draft, onChange, onCreated, onClose }: SecretCreateProps) {
  const t = useTranslate();
  const { store } = useVault();
  const isShown = useIsShown();
  return (
    <SecretForm
      title={t("vault.modal-create-secret-title")}
      action={t("vault.create")}
      draft={draft}
      onChange={onChange}
      onChooseType={(type) => onChange(draftOfType(type, draft.name))}
      onSave={async (secret) => {
        onCreated(await store.createSecret(secret));
        if (isShown()) onClose();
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
  const isShown = useIsShown();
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
      onSave={async (changed: SecretInput) => {
        await store.updateSecret(secret.id, changed);
        if (isShown()) onClose();
      }}
      onClose={leave}
    />
  );
}

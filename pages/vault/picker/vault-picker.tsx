import { useEffect, useEffectEvent, useState } from "react";
import { failureText } from "#/pages/client/failure-text";
import { isChosenReference, type VaultReferenceKind } from "#/pages/client/vault-reference";
import { Button } from "#/pages/kit/button";
import { SearchSelect } from "#/pages/kit/fields/search-select";
import { IconButton } from "#/pages/kit/icon-button";
import { useDarkMode } from "#/pages/kit/theme/theme-context";
import { useLanguage, useTranslate } from "#/pages/kit/use-translate";
import designerTexts from "#/texts/source/tables/designer";
import { tableTranslate } from "#/texts/table-translate";
import { ItemCreate } from "../item-create";
import { useVault } from "../use-vault";
import { currentReference, labelOfReference, vaultOptions, vaultTemplates } from "./vault-options";
import styles from "./vault-picker.module.css";

interface VaultPickerProps {
  readonly kind: VaultReferenceKind;
  /** A reference into the vault, or an empty text. */
  readonly value: string;
  readonly onChange: (value: string) => void;
  /** An empty text can be taken away, too: the input does without a value. */
  readonly isOptional?: boolean;
  /** Offers what one can have in a vault, in place of what the user has. */
  readonly offersTemplates?: boolean;
  readonly disabled?: boolean;
  readonly "aria-label"?: string;
}

/** Chooses a secret's key or a credential for a block or an applet, which never sees what is behind it. */
export function VaultPicker({ kind, value, onChange, offersTemplates = false, ...props }: VaultPickerProps) {
  const [isCreating, setIsCreating] = useState(false);
  const { isOptional = false, disabled = false, "aria-label": label } = props;
  const canClear = !disabled && (value !== "" || isOptional);
  const t = useTranslate();
  const words = tableTranslate(designerTexts, useLanguage());
  const dark = useDarkMode();
  const { store, items, state } = useVault();

  const current = currentReference(kind, value, items);
  const isRenamed = isChosenReference(kind, value) && current !== currentReference(kind, value, []);
  const follow = useEffectEvent(() => onChange(current));
  useEffect(() => {
    if (isRenamed && !disabled) follow();
  }, [isRenamed, disabled]);

  const offered = vaultOptions(kind, offersTemplates ? vaultTemplates : items, dark);
  const isLoading = !offersTemplates && state.kind.startsWith("loading");
  const isMissing = current !== "" && !offered.some((option) => option.value === current);
  const missing = {
    value: current,
    label: labelOfReference(kind, current),
    // Nobody can tell what others have in their vaults.
    ...(!offersTemplates && {
      icon: isLoading ? "i-hugeicons:loading-03 is-spinning" : "i-hugeicons:alert-02",
      hint: words(`inputHandleEditor.${kind}${isLoading ? "Loading" : "NotFound"}`),
    }),
    disabled: true,
  };
  const failure = !offersTemplates && state.kind === "failed" ? failureText(state.error, t) : undefined;
  // With a long vault the last page takes its time.
  const isThere = state.kind === "ready" || (state.kind === "loading-more" && offered.length > 0);
  const canCreate = !offersTemplates && !disabled && isThere;
  // Beside the list there is room for one button more, and without the list nobody would find it there.
  const createsInList = canClear && (value !== "" || offered.length > 0);
  const create = words("handleEditor.openSecretsPanel");
  const choose = words(kind === "secret" ? "handleEditor.selectSecret" : "handleEditor.selectCredential");

  const openCreation = () => setIsCreating(true);

  function take(id: string): void {
    const created = store.$.vaultItems$.peek().filter((item) => item.id === id);
    const [first] = vaultOptions(kind, created, dark);
    if (first) onChange(first.value);
  }

  return (
    <div className={styles.picker}>
      <SearchSelect
        aria-label={label ?? choose}
        heading={offersTemplates ? words(`handleEditor.${kind}Template`) : undefined}
        value={current}
        options={isMissing ? [missing, ...offered] : offered}
        onChange={onChange}
        placeholder={failure ?? (isLoading ? words(`inputHandleEditor.${kind}Loading`) : choose)}
        disabled={disabled}
        action={canCreate && createsInList ? { label: create, onClick: openCreation } : undefined}
      />
      {canClear && (
        <IconButton label={t("clear")} icon="i-hugeicons:cancel-01" onClick={() => onChange("")} />
      )}
      {failure && (
        <IconButton label={t("retry")} icon="i-hugeicons:refresh" onClick={() => void store.refresh()} />
      )}
      {canCreate &&
        !createsInList &&
        (offered.length > 0 || canClear ? (
          <IconButton label={create} icon="i-hugeicons:add-01" onClick={openCreation} />
        ) : (
          <Button
            icon="i-hugeicons:add-01"
            aria-label={create}
            className={styles.create}
            onClick={openCreation}
          >
            {create}
          </Button>
        ))}
      <ItemCreate kind={kind} isOpen={isCreating} onClose={() => setIsCreating(false)} onCreated={take} />
    </div>
  );
}

import type { VaultReferenceKind } from "#/pages/client/vault-reference";
import { useHandleEditor } from "#/pages/designer/handles/handle-editor-context";
import { VaultPicker } from "#/pages/vault/picker/vault-picker";
import type { ValueEditorProps } from "./value-editor";

/** A secret's key or a credential. Where there is no vault, one that people can have in theirs. */
export function VaultValueInput(props: ValueEditorProps) {
  const { value, disabled, write, onClear } = props;
  const { offersVaultTemplates = false } = useHandleEditor();
  return (
    <VaultPicker
      aria-label={props.label}
      kind={props.kind as VaultReferenceKind}
      value={typeof value === "string" ? value : ""}
      isOptional={props.isNullable}
      offersTemplates={offersVaultTemplates || !props.store.context.vault}
      disabled={disabled}
      onChange={(reference) => (reference ? write(reference) : onClear?.())}
    />
  );
}

/*
 * Shows a secret's draft for editing and saves it. The draft belongs to the caller: each edit goes
 * out through onChange and returns as a prop, from which the faults are worked out anew at each
 * render. Any fault blocks the button, while the name's is shown only as useTouched allows. Saving
 * awaits onSave and then closes the form or reports the failure, depending also on whether the
 * form is still shown.
 */
import { useState } from "react";
import type { SecretInput } from "#/contracts/vault";
import { failureText } from "#/pages/client/failure-text";
import { type SecretType, secretTypes } from "#/pages/client/records/vault";
import { Field } from "#/pages/kit/fields/field";
import { SearchSelect } from "#/pages/kit/fields/search-select";
import { TextInput } from "#/pages/kit/fields/text-input";
import { FormDialog } from "#/pages/kit/form-dialog";
import { Note } from "#/pages/kit/note";
import { useDarkMode } from "#/pages/kit/theme/theme-context";
import { toast } from "#/pages/kit/toast";
import { useIsShown } from "#/pages/kit/use-is-shown";
import { useTranslate } from "#/pages/kit/use-translate";
import { useTouched } from "../use-touched";
import { useVault } from "../use-vault";
import { secretTypeIcons } from "../vault-icons";
import { isFaultless, type SecretDraft, secretFaults, toSecretInput } from "./secret-draft";
import { SecretRows } from "./secret-rows";
import { secretTypeLabel } from "./secret-types";

interface SecretFormProps {
  readonly title: string;
  /** The words on the button that saves. */
  readonly action: string;
  /** What the secret is called already. */
  readonly ownName?: string;
  readonly draft: SecretDraft;
  readonly onChange: (draft: SecretDraft) => void;
  /** Absent where the type is settled. */
  readonly onChooseType?: (type: SecretType) => void;
  /**
   * Must reject when saving fails, as a promise that resolves closes the form.
   */
  readonly onSave: (secret: SecretInput) => Promise<void>;
  readonly onClose: () => void;
  /** The user wants to go without saving. */
  readonly onLeave?: () => void;
}

/** The dialog in which a secret is written. */
export function SecretForm(props: SecretFormProps) {
  const { title, action, ownName, draft, onChange, onChooseType, onSave, onClose } = props;
  const t = useTranslate();
  const dark = useDarkMode();
  const { items } = useVault();
  const [isBusy, setIsBusy] = useState(false);
  const [failure, setFailure] = useState<string>();
  const { touch, leave, faultOf } = useTouched();
  const isShown = useIsShown();

  // While a secret is being changed, the vault's items include that secret itself, so its present
  // name counts as taken; ownName goes along to tell this case apart.
  const isTaken = (name: string) => items.some((item) => item.name === name);
  const faults = secretFaults(draft, { own: ownName, isTaken }, t);
  // A failed save comes before the fault of the rows and stays until the next attempt. The rows'
  // fault appears at once, without waiting for a touch.
  const banner = failure ?? faults.rows;

  async function save(): Promise<void> {
    // Takes away the message of the last attempt, so that it doesn't stand there during this one.
    setFailure(undefined);
    setIsBusy(true);
    try {
      await onSave(toSecretInput(draft));
      // Calls onClose and not onLeave, because there is nothing unsaved left to ask about. If the
      // form went away during the wait, closing again could hit a dialog opened since.
      if (isShown()) onClose();
    } catch (error) {
      const text = failureText(error, t);
      setFailure(text);
      // Whoever didn't wait takes it for saved.
      if (!isShown()) toast.error(text);
    } finally {
      // Runs after success and failure alike, so a failed save leaves the fields open for another
      // try.
      setIsBusy(false);
    }
  }

  return (
    <FormDialog
      title={title}
      width={600}
      action={action}
      isBusy={isBusy}
      disabled={!isFaultless(faults)}
      onSubmit={() => void save()}
      onClose={props.onLeave ?? onClose}
    >
      <Field label={t("vault.secret-type")} disabled={isBusy || !onChooseType}>
        <SearchSelect
          value={draft.type as SecretType}
          options={secretTypes.map((type) => ({
            value: type,
            label: secretTypeLabel(type, t),
            icon: secretTypeIcons(dark)[type],
          }))}
          onChange={(type) => onChooseType?.(type)}
        />
      </Field>
      <Field label={t("vault.secret-name")} disabled={isBusy} error={faultOf("name", faults.name)}>
        <TextInput
          value={draft.name}
          onChange={(name) => {
            touch("name");
            onChange({ ...draft, name });
          }}
          onBlur={leave("name")}
        />
      </Field>
      <SecretRows
        rows={draft.rows}
        faults={faults}
        disabled={isBusy}
        onChange={(rows) => onChange({ ...draft, rows })}
      />
      {banner && <Note tone="danger">{banner}</Note>}
    </FormDialog>
  );
}

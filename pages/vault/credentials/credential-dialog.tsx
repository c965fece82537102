/*
 * Holds the dialog in which a credential is described and made, or renewed, by signing in to its
 * service. Both exported components only prepare a first draft and pass it to the one dialog they
 * share; an id tells it that a credential is renewed. Each change makes a new draft, from which
 * faults, fields and the sign-in button are worked out at every drawing. The sign-in runs in its
 * own hook, whose status locks the form and in the end brings the id of the credential.
 */
import { useEffect, useEffectEvent, useState } from "react";
import { deepEqual } from "#/base/equality";
import { failureText } from "#/pages/client/failure-text";
import type { Credential } from "#/pages/client/records/vault";
import { Button } from "#/pages/kit/button";
import { Dialog } from "#/pages/kit/dialog";
import { Choice } from "#/pages/kit/fields/choice";
import { Field } from "#/pages/kit/fields/field";
import { SearchSelect } from "#/pages/kit/fields/search-select";
import { TextInput } from "#/pages/kit/fields/text-input";
import { Note } from "#/pages/kit/note";
import { useDarkMode } from "#/pages/kit/theme/theme-context";
import { useLeaveDraft } from "#/pages/kit/use-leave-draft";
import { useTranslate } from "#/pages/kit/use-translate";
import { useServiceSignIn } from "../sign-in/use-service-sign-in";
import { useTouched } from "../use-touched";
import { useVault } from "../use-vault";
import { credentialTypeIcons } from "../vault-icons";
import {
  authTypeOf,
  canSignIn,
  type CredentialDraft,
  credentialFaults,
  draftOfCredential,
  newCredential,
  signInRequestOf,
  typeFields,
  writtenIn,
} from "./credential-draft";
import {
  credentialAuthMode,
  credentialService,
  credentialTypeLabel,
  type CredentialType,
  credentialTypes,
} from "./credential-types";
import { OwnClientFields } from "./own-client-fields";
import styles from "./credential-dialog.module.css";

interface CredentialCreateProps {
  /** What the last one was to be. */
  readonly former: CredentialDraft | undefined;
  readonly onCreated: (id: string) => void;
  /**
   * Gets the draft as it stands at closing, also after a sign-in that succeeded.
   */
  readonly onClose: (left: CredentialDraft) => void;
}

export function CredentialCreate({ former, onCreated, onClose }: CredentialCreateProps) {
  // Only the type and the way to sign in are carried over from the former draft; name, client and
  // further scopes start empty. The spread order matters, as `newCredential` sets "with_account"
  // itself.
  const [first] = useState(() => ({
    ...newCredential(former?.type ?? "google_docs_oauth2"),
    ...(former && { chosenAuthType: former.chosenAuthType }),
  }));
  return <CredentialDialog first={first} onSignedIn={onCreated} onClose={onClose} />;
}

interface ModifyCredentialModalProps {
  readonly credential: Credential;
  readonly onClose: () => void;
}

export function ModifyCredentialModal({ credential, onClose }: ModifyCredentialModalProps) {
  // Taken once, so a credential record that changes while the dialog is open doesn't shift what
  // the draft is compared with.
  const [first] = useState(() => draftOfCredential(credential));
  return <CredentialDialog id={credential.id} first={first} onClose={onClose} />;
}

interface CredentialDialogProps {
  /** Of the credential that is renewed. */
  readonly id?: string;
  readonly first: CredentialDraft;
  readonly onSignedIn?: (id: string) => void;
  readonly onClose: (left: CredentialDraft) => void;
}

/** Describes a credential and signs in to its service, which makes it. */
function CredentialDialog({ id, first, onSignedIn, onClose }: CredentialDialogProps) {
  const t = useTranslate();
  const dark = useDarkMode();
  const { items } = useVault();
  // `first` stays as the measure of change, both for leaving a draft and for `canSignIn`.
  const [draft, setDraft] = useState(first);
  // All three go by the same key, "name", so it must be spelled alike in each call.
  const { touch, leave, faultOf } = useTouched();
  const { status, start, cancel } = useServiceSignIn();
  // Builds on the draft of this drawing: a second call within the same event would undo the first.
  // Fields that change together therefore go in one call, as `typeFields` does with type and
  // scopes.
  const change = (changes: Partial<CredentialDraft>) => setDraft({ ...draft, ...changes });

  const signedInId = status.kind === "succeeded" ? status.credentialId : undefined;
  // Calls the newest `onSignedIn` without being a dependency of the effect, so a parent that
  // passes a new function doesn't hear of the same id again.
  const tell = useEffectEvent((credentialId: string) => onSignedIn?.(credentialId));
  useEffect(() => {
    if (signedInId) tell(signedInId);
  }, [signedInId]);

  // Finds the renewed credential as well, which is why its present name is passed along as `own`;
  // for a new one that is undefined.
  const isTaken = (name: string) => items.some((item) => item.name === name);
  const faults = credentialFaults(draft, { own: id && first.name, isTaken }, t);
  const isRunning = status.kind === "running";
  // Locked while signing in and after success; a failure or a cancelled attempt has to leave the
  // form open for another try.
  const isSettled = isRunning || !!signedInId;
  // A failed sign-in goes before the lack of scopes, as there is room for one message.
  const banner = status.kind === "failed" ? failureText(status.error, t) : faults.scopeCount;
  // Without a label there is no sign-in button.
  const signInLabel = credentialService(draft.type)?.signIn;
  const object = draft.name || t("vault.credential");
  // Only written texts count as something to lose: choosing another type or way to sign in
  // doesn't, nor does anything once the form is settled.
  const close = useLeaveDraft(!isSettled && !deepEqual(writtenIn(draft), writtenIn(first)), object, () =>
    onClose(draft),
  );

  // The type can't be changed when renewing. The sign-in button goes by the faults themselves, not
  // by what `faultOf` lets through, so it may be disabled before any fault is shown. The request
  // is built only when `start` supplies the callback address.
  return (
    <Dialog
      title={t(id ? "vault.modal-modify-credential-title" : "vault.modal-create-credential-title")}
      width={520}
      onClose={close}
      actions={
        <>
          <p className={styles.status} role="status" data-done={!!signedInId || undefined}>
            {isRunning && <i className="i-hugeicons:loading-03 is-spinning" aria-hidden />}
            {isRunning && t("vault.sign-in-waiting")}
            {signedInId && <i className="i-hugeicons:checkmark-circle-02" aria-hidden />}
            {signedInId && t("vault.account-connected")}
          </p>
          {isRunning && <Button onClick={cancel}>{t("vault.cancel")}</Button>}
          {signedInId && (
            <Button variant="primary" onClick={close}>
              {t("close")}
            </Button>
          )}
          {!isSettled && signInLabel && (
            <Button
              icon={credentialTypeIcons(dark)[draft.type as CredentialType]}
              disabled={!canSignIn(draft, first, faults)}
              onClick={() => void start((callbackURL) => signInRequestOf(draft, callbackURL), id)}
            >
              {t(signInLabel)}
            </Button>
          )}
        </>
      }
    >
      <div className={styles.form}>
        <Field label={t("vault.type")} disabled={isSettled || !!id}>
          <SearchSelect
            value={draft.type}
            options={credentialTypes.map((type) => ({
              value: type as string,
              label: credentialTypeLabel(type),
              icon: credentialTypeIcons(dark)[type],
            }))}
            onChange={(type) => change(typeFields(type))}
          />
        </Field>
        {credentialAuthMode(draft.type) === "both" && (
          <Choice
            aria-label={t("vault.type")}
            value={draft.chosenAuthType}
            disabled={isSettled}
            options={[
              { value: "with_account", label: t("vault.auth-immediate") },
              { value: "custom", label: t("vault.custom") },
            ]}
            onChange={(chosenAuthType) => change({ chosenAuthType })}
          />
        )}
        <Field
          label={t("vault.name")}
          disabled={isSettled}
          error={isSettled ? undefined : faultOf("name", faults.name)}
        >
          <TextInput
            placeholder={t("vault.credential-name")}
            value={draft.name}
            onChange={(name) => {
              touch("name");
              change({ name });
            }}
            onBlur={leave("name")}
          />
        </Field>
        {authTypeOf(draft) === "custom" && (
          <OwnClientFields draft={draft} faults={faults} disabled={isSettled} onChange={change} />
        )}
        {banner && !isSettled && <Note tone="danger">{banner}</Note>}
      </div>
    </Dialog>
  );
}

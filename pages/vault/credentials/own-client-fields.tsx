/*
 * Renders the fields for a user's own OAuth client: the redirect URL to copy, the client ID, the
 * client secret and, for drafts that have scopes, the scope list. The draft and its faults come
 * from the caller, and each edit goes back through onChange as a change of one property. What is
 * kept here is only which fields the user has left and whether the secret is readable.
 */
import { useState } from "react";
import { Field } from "#/pages/kit/fields/field";
import { TextInput } from "#/pages/kit/fields/text-input";
import { IconButton } from "#/pages/kit/icon-button";
import { useCopy } from "#/pages/kit/use-copy";
import { useTranslate } from "#/pages/kit/use-translate";
import { useTouched } from "../use-touched";
import { type CredentialDraft, type CredentialFaults, hasScopes } from "./credential-draft";
import { oauthCallbackUrl } from "./oauth-callback-url";
import { ScopeFields } from "./scope-fields";
import styles from "./own-client-fields.module.css";

interface OwnClientFieldsProps {
  /**
   * Must be replaced after each onChange, because the inputs show its values and hold no text of
   * their own here.
   */
  readonly draft: CredentialDraft;
  /**
   * Found for the whole draft at once; the ID and secret faults pass through faultOf before they
   * are shown, while the scope faults go down to ScopeFields as they are.
   */
  readonly faults: CredentialFaults;
  readonly disabled: boolean;
  /**
   * Gets only the property that changed, such as { clientID: "abc" }, so the caller has to merge
   * it into the draft.
   */
  readonly onChange: (changes: Partial<CredentialDraft>) => void;
}

/** The OAuth client that the user has registered at the service. */
export function OwnClientFields({ draft, faults, disabled, onChange }: OwnClientFieldsProps) {
  const t = useTranslate();
  const copy = useCopy();
  // The names "id" and "secret" tie an input's onBlur to its faultOf call; both places must use
  // the same one.
  const { leave, faultOf } = useTouched();
  // Switches only the CSS class that conceals the text. The input holds the real secret either
  // way, and each newly mounted form starts concealed.
  const [isSecretShown, setIsSecretShown] = useState(false);
  return (
    <>
      <Field label={t("vault.oauth-redirect-url")} hint={t("vault.oauth-redirect-url-prompt")}>
        <div className={styles.line}>
          <TextInput readOnly value={oauthCallbackUrl()} />
          <IconButton
            label={t("vault.copy")}
            icon="i-hugeicons:copy-01"
            tooltip={false}
            onClick={() => void copy(oauthCallbackUrl(), t("vault.copy-redirect-url"))}
          />
        </div>
      </Field>
      <Field label={t("vault.client-ID")} disabled={disabled} error={faultOf("id", faults.clientID)}>
        <TextInput
          value={draft.clientID}
          autoComplete="off"
          spellCheck={false}
          onChange={(clientID) => onChange({ clientID })}
          onBlur={leave("id")}
        />
      </Field>
      <Field
        label={t("vault.client-secret")}
        disabled={disabled}
        error={faultOf("secret", faults.clientSecret)}
      >
        <div className={styles.line}>
          {/* No field for passwords: the browser would offer to keep it. */}
          <TextInput
            value={draft.clientSecret}
            className={isSecretShown ? undefined : styles.concealed}
            autoComplete="off"
            spellCheck={false}
            onChange={(clientSecret) => onChange({ clientSecret })}
            onBlur={leave("secret")}
          />
          <IconButton
            label={t(isSecretShown ? "vault.hide" : "vault.show")}
            icon={isSecretShown ? "i-codicon:eye-closed" : "i-codicon:eye"}
            tooltip={false}
            onClick={() => setIsSecretShown(!isSecretShown)}
          />
        </div>
      </Field>
      {hasScopes(draft) && (
        <ScopeFields
          fixed={draft.fixedScopes}
          others={draft.otherScopes}
          faults={faults.scopes ?? []}
          disabled={disabled}
          onChange={(otherScopes) => onChange({ otherScopes })}
        />
      )}
    </>
  );
}

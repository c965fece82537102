import type { Credential } from "#/pages/client/records/vault";
import { useTranslate } from "#/pages/kit/use-translate";
import { ValueRow } from "../value-row";
import { oauthCallbackUrl } from "./oauth-callback-url";

/** What a credential consists of. Of one that was signed in with an account alone, nobody here knows more. */
export function CredentialRows({ credential: { metadata, value } }: { readonly credential: Credential }) {
  const t = useTranslate();
  return (
    <>
      <ValueRow title={t("vault.oauth-redirect-url")} value={oauthCallbackUrl()} />
      {metadata.isUserDefined && (
        <>
          <ValueRow title={t("vault.client-ID")} value={value?.clientID ?? ""} isSecret isShownAtFirst />
          <ValueRow title={t("vault.client-secret")} value={value?.clientSecret ?? ""} isSecret />
          {value?.scope?.map((scope) => (
            <ValueRow key={scope} title={t("vault.scope")} value={scope} copied={t("vault.success")} />
          ))}
        </>
      )}
    </>
  );
}

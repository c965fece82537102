/*
 * Turns a Claim into a notice for the user. The kind picks the branch, and a claim that isn't
 * there yet shows a spinner. Both accepted kinds go to Claimed, which alone asks for the credit
 * balance, so the other outcomes don't depend on it. The balance is an addition to the text: while
 * it isn't current, the notice is worded without an amount.
 */
import { failureText } from "#/pages/client/failure-text";
import { Note } from "#/pages/kit/note";
import { useTranslate } from "#/pages/kit/use-translate";
import { formatInviteBalance } from "../credit-formats";
import { useCreditBalance } from "../use-credit-balance";
import type { Claim } from "./claim-invitation";
import { redemptionsRemaining } from "./invitation-store";
import { redemptionStatus } from "./redemption-counts";
import styles from "./claim-status.module.css";

/** Says what has come of an invitation. */
export function ClaimStatus({ claim }: { readonly claim: Claim | undefined }) {
  const t = useTranslate();
  switch (claim?.kind) {
    // Optional chaining makes a missing claim land here, so the switch covers it beside the kinds
    // of Claim.
    case undefined:
      return (
        <div role="status" className={styles.checking}>
          <i className="i-hugeicons:loading-03 is-spinning" aria-hidden />
          <div>
            <strong>{t("creditInvite.checkingTitle")}</strong>
            <p>{t("creditInvite.checkingDescription")}</p>
          </div>
        </div>
      );
    case "missing":
      return (
        <Note tone="danger" title={t("creditInvite.invalidLinkTitle")}>
          {t("creditInvite.missingInvitationDescription")}
        </Note>
      );
    case "invalid":
      return (
        <Note tone="danger" title={t("creditInvite.invalidLinkTitle")}>
          {t("creditInvite.invalidLinkDescription")}
        </Note>
      );
    case "need_login":
      return <Note title={t("creditInvite.readyTitle")}>{t("creditInvite.readyDescription")}</Note>;
    case "self_invitation":
      // With 5 redemptions used and no remaining count given, 5 - 5 leaves 0 and the warning is
      // shown.
      return redemptionsRemaining(claim.invitation) > 0 ? (
        <Note title={t("creditInvite.selfInvitationReadyTitle")}>
          {redemptionStatus(claim.invitation, t)}
        </Note>
      ) : (
        <Note tone="warning" title={t("creditInvite.selfInvitationUsedUpTitle")}>
          {t("creditInvite.selfInvitationUsedUpDescription")}
        </Note>
      );
    case "accepted":
    case "already_accepted":
      return <Claimed isNew={claim.kind === "accepted"} />;
    case "failed":
      return (
        <Note tone="danger" title={t("creditInvite.acceptFailedTitle")}>
          {failureText(claim.error, t, "creditInvite.acceptFailedDescription")}
        </Note>
      );
  }
}

function Claimed({ isNew }: { readonly isNew: boolean }) {
  const t = useTranslate();
  const { total, isUpToDate } = useCreditBalance({ always: true });
  // A total that isn't marked as up to date is left out, so that no old sum is presented as the
  // new balance. A balance of zero still shows, as it is formatted to the non-empty text "$0".
  const balance = isUpToDate && total ? formatInviteBalance(total.currentCredit) : undefined;
  if (isNew) {
    return (
      <Note tone="success" title={t("creditInvite.acceptSuccessTitle")}>
        {balance
          ? t("creditInvite.acceptSuccessWithBalance", { balance })
          : t("creditInvite.acceptSuccessDescription")}
      </Note>
    );
  }
  return (
    <Note tone="success" title={t("creditInvite.alreadyAcceptedTitle")}>
      {balance
        ? t("creditInvite.alreadyAcceptedWithBalance", { balance })
        : t("creditInvite.alreadyAcceptedDescription")}
    </Note>
  );
}

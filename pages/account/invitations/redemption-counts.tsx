/*
 * Presents the two sides of an invitation's redemptions, used and remaining, once as a pair of
 * figures and once as a sentence. Both take their numbers from the invitation store's functions,
 * so they agree for the same invitation.
 */
import { useTranslate } from "#/pages/kit/use-translate";
import type { PageTranslate } from "#/texts/page-texts";
import type { RegisterInvitation } from "./invitation-service";
import { inviteRedemptionTotal, redemptionsRemaining, redemptionsUsed } from "./invitation-store";
import styles from "./redemption-counts.module.css";

interface RedemptionCountsProps {
  readonly invitation: RegisterInvitation | undefined;
}

/** How often an invitation was accepted, and how often it still can be. */
export function RedemptionCounts({ invitation }: RedemptionCountsProps) {
  const t = useTranslate();
  // Without an invitation the figures are "--", since 0 would claim that nothing was used or that
  // nothing is left.
  return (
    <dl className={styles.counts} aria-label={t("creditInvite.rewardSummary")}>
      <div>
        <dt>{t("creditInvite.usedRedemptions")}</dt>
        <dd>{invitation ? redemptionsUsed(invitation) : "--"}</dd>
      </div>
      <div>
        <dt>{t("creditInvite.remainingRedemptions")}</dt>
        <dd>{invitation ? redemptionsRemaining(invitation) : "--"}</dd>
      </div>
    </dl>
  );
}

export function redemptionStatus(invitation: RegisterInvitation, t: PageTranslate): string {
  return t("creditInvite.codeStatus", {
    used: redemptionsUsed(invitation),
    total: inviteRedemptionTotal,
    remaining: redemptionsRemaining(invitation),
  });
}

/*
 * Shows how an invitation has been redeemed: the counts on top, then the list of whoever accepted
 * it. The dialog and the list read the same store state, so a refresh from either place updates
 * both. Opening starts no load here; the refresh buttons ask the store for one, and so does
 * copying the link when no invitation is held. The names come from other users and pass through
 * shownLine before they are drawn.
 */
import { shownLine } from "#/base/foreign-text/shown-line";
import { Button } from "#/pages/kit/button";
import { Dialog } from "#/pages/kit/dialog";
import { EmptyState } from "#/pages/kit/empty-state";
import { IconButton } from "#/pages/kit/icon-button";
import { Skeleton } from "#/pages/kit/skeleton";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { formatRedemptionTime } from "../date-formats";
import type { InvitationStore } from "./invitation-store";
import { RedemptionCounts, redemptionStatus } from "./redemption-counts";
import { useCopyInviteLink } from "./use-copy-invite-link";
import styles from "./invite-records-dialog.module.css";

interface InviteRecordsDialogProps {
  readonly store: InvitationStore;
  readonly onClose: () => void;
}

/** The friends who have accepted the user's invitation. */
export function InviteRecordsDialog({ store, onClose }: InviteRecordsDialogProps) {
  const t = useTranslate();
  const { invitation, isLoading } = useValue(store.$.state$);
  return (
    <Dialog
      title={t("creditInvite.recordsTitle")}
      extra={
        <IconButton
          icon="i-hugeicons:refresh"
          label={t("creditInvite.refresh")}
          busy={isLoading}
          onClick={() => void store.load()}
        />
      }
      onClose={onClose}
    >
      <div className={styles.content}>
        <p className={styles.quiet}>{t("creditInvite.recordsDescription")}</p>
        <RedemptionCounts invitation={invitation} />
        {invitation && <p className={styles.quiet}>{redemptionStatus(invitation, t)}</p>}
        <Redemptions store={store} />
      </div>
    </Dialog>
  );
}

function Redemptions({ store }: { readonly store: InvitationStore }) {
  const t = useTranslate();
  const { invitation, isLoading } = useValue(store.$.state$);
  const { isCopying, copyLink } = useCopyInviteLink();
  // Undefined and empty mean different things below: undefined is a list that is still loading or
  // has failed, [] is one that nobody has joined yet.
  const { redemptions } = invitation ?? {};
  // Asks for the missing list as well as for isLoading, so that a refresh leaves the records
  // already shown in place instead of the skeleton.
  if (!redemptions && isLoading) return <Skeleton lines={6} />;
  if (!redemptions) {
    return (
      <EmptyState
        icon="i-hugeicons:alert-circle"
        title={t("creditInvite.loadFailed")}
        action={
          <Button icon="i-hugeicons:refresh" onClick={() => void store.load()}>
            {t("creditInvite.refresh")}
          </Button>
        }
      />
    );
  }
  if (redemptions.length === 0) {
    return (
      <EmptyState
        icon="i-hugeicons:gift"
        title={t("creditInvite.emptyRecords")}
        action={
          <Button busy={isCopying} onClick={copyLink}>
            {t("creditInvite.copyLink")}
          </Button>
        }
      />
    );
  }
  // The key joins invitee and time, as in "1-1" for inviteeId "1" and acceptedAt 1, so one invitee
  // listed at two times still gives two keys.
  return (
    <ul className={styles.records}>
      {redemptions.map(({ inviteeId, inviteeUsername, acceptedAt }) => (
        <li key={`${inviteeId}-${acceptedAt}`}>
          <div className={styles.invitee}>
            {shownLine(inviteeUsername)}
            <div className={styles.quiet}>
              {t("creditInvite.acceptedAt", { date: formatRedemptionTime(acceptedAt) })}
            </div>
          </div>
          <i className="i-hugeicons:checkmark-circle-02" aria-hidden />
        </li>
      ))}
    </ul>
  );
}

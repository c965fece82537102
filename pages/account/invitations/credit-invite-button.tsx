/*
 * Shows a button whose popover offers the user's invitation code, its counts and a link to copy,
 * and which leads on to a dialog of records. What is shown of the invitation comes from the
 * per-user store, while the component itself keeps just which of the two surfaces is open. Loading
 * is started on mount, on opening either surface and by the refresh button; the results arrive
 * through the store's state, so the returned promises are ignored.
 */
import { useEffect, useState } from "react";
import { Badge } from "#/pages/kit/badge";
import { Button } from "#/pages/kit/button";
import { IconButton } from "#/pages/kit/icon-button";
import { Popover, PopoverContent, PopoverTrigger } from "#/pages/kit/popover";
import { useCopy } from "#/pages/kit/use-copy";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { useWebStore } from "#/pages/session/web-store-provider";
import { invitationStoreOf, redemptionsRemaining } from "./invitation-store";
import { InviteRecordsDialog } from "./invite-records-dialog";
import { RedemptionCounts, redemptionStatus } from "./redemption-counts";
import { useCopyInviteLink } from "./use-copy-invite-link";
import styles from "./credit-invite-button.module.css";

/** Invites friends, for as long as somebody can still accept the user's invitation. */
export function CreditInviteButton() {
  const t = useTranslate();
  const copy = useCopy();
  const store = invitationStoreOf(useWebStore());
  const { invitation, isLoading, error } = useValue(store.$.state$);
  const { isCopying, copyLink } = useCopyInviteLink();
  const [isOpen, setIsOpen] = useState(false);
  const [showsRecords, setShowsRecords] = useState(false);
  // The void keeps the promise from being returned to React, which expects an effect to return a
  // cleanup function or nothing.
  useEffect(() => void store.load(), [store]);

  // Without an invitation the button appears only after a failed load, so that the user can try
  // again; during the very first load it stays hidden. The store keeps the error while it reloads,
  // so a retry doesn't make the button vanish.
  const canShare = invitation ? redemptionsRemaining(invitation) > 0 : !!error;
  // An open popover or dialog keeps the component rendered, even when a reload finds that no
  // redemptions are left. Hooks have to stay above this return.
  if (!canShare && !isOpen && !showsRecords) return null;

  const code = invitation?.invitationCode;
  const missingCode = isLoading ? t("creditInvite.loadingShort") : "--";
  const missingStatus = isLoading ? t("creditInvite.loading") : t("creditInvite.loadFailed");
  return (
    <>
      <Popover
        open={isOpen}
        onOpenChange={(opens) => {
          setIsOpen(opens);
          // Others may have accepted since the last load, so the counts are asked for again on
          // each opening.
          if (opens) void store.load();
        }}
      >
        <PopoverTrigger render={<Button small variant="quiet" icon="i-hugeicons:gift" />}>
          {t("creditInvite.topbarLabel")}
        </PopoverTrigger>
        <PopoverContent
          label={t("creditInvite.title")}
          side="top"
          align="start"
          sideOffset={8}
          className={styles.content}
        >
          <header className={styles.head}>
            <h2 className={styles.title}>{t("creditInvite.title")}</h2>
            <Badge variant="jobDoneHalf">{t("creditInvite.badge")}</Badge>
          </header>
          <p className={styles.quiet}>{t("creditInvite.description")}</p>
          <div className={styles.code}>
            <span className={styles.quiet}>{t("creditInvite.codeLabel")}</span>
            <strong>{code ?? missingCode}</strong>
            <IconButton
              icon="i-hugeicons:copy-01"
              label={t("creditInvite.copyCode")}
              disabled={!code}
              onClick={() => void copy(code!, t("creditInvite.copyCodeSuccess"))}
            />
          </div>
          <RedemptionCounts invitation={invitation} />
          <div className={styles.status}>
            <p className={error && !invitation && !isLoading ? styles.failure : styles.quiet}>
              {invitation ? redemptionStatus(invitation, t) : missingStatus}
            </p>
            {!!error && (
              <IconButton
                icon="i-hugeicons:refresh"
                label={t("creditInvite.refresh")}
                busy={isLoading}
                onClick={() => void store.load()}
              />
            )}
          </div>
          <footer className={styles.actions}>
            <Button
              variant="primary"
              icon="i-hugeicons:link-01"
              busy={isCopying}
              disabled={!canShare}
              onClick={copyLink}
            >
              {t("creditInvite.copyLink")}
            </Button>
            <Button
              onClick={() => {
                // Both updates belong to one event and are rendered together. With nothing left to
                // share, a render in which both were false would return null.
                setIsOpen(false);
                setShowsRecords(true);
                void store.load();
              }}
            >
              {t("creditInvite.records")}
            </Button>
          </footer>
        </PopoverContent>
      </Popover>
      {showsRecords && <InviteRecordsDialog store={store} onClose={() => setShowsRecords(false)} />}
    </>
  );
}

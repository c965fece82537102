/*
 * Gives a button what it needs to copy the invitation link: a busy flag and a function that starts
 * the copying. The work runs through useAction, which gets the text for a failure, while success
 * and a used-up invitation are announced by toasts here.
 */
import { copyText } from "#/pages/kit/clipboard-text";
import { toast } from "#/pages/kit/toast";
import { useAction } from "#/pages/kit/use-action";
import { useTranslate } from "#/pages/kit/use-translate";
import { useWebStore } from "#/pages/session/web-store-provider";
import { buildInviteUrl } from "./invitation-links";
import { invitationStoreOf, redemptionsRemaining } from "./invitation-store";

interface CopyInviteLink {
  readonly isCopying: boolean;
  readonly copyLink: () => void;
}

/** Copies the link to the user's own invitation, which is loaded for it if need be. A used-up one only where that was said. */
export function useCopyInviteLink({ alsoUsedUp = false } = {}): CopyInviteLink {
  const t = useTranslate();
  const store = invitationStoreOf(useWebStore());
  const { isBusy, run } = useAction();

  async function copy(): Promise<void> {
    const invitation = store.$.state$.peek().invitation ?? (await store.load());
    // Thrown and not returned, so that run sees a failure instead of a finished copy.
    if (!invitation) throw new Error("There is no invitation to copy");
    // With nothing left to redeem it returns before the clipboard is touched; that is no error, so
    // a warning is shown.
    if (!alsoUsedUp && redemptionsRemaining(invitation) === 0)
      return toast.warning(t("creditInvite.shareUnavailable"));
    await copyText(buildInviteUrl(invitation.invitationCode));
    toast.success(t("creditInvite.copySuccess"));
  }
  return { isCopying: isBusy, copyLink: () => void run(copy, { failed: t("creditInvite.copyFailed") }) };
}

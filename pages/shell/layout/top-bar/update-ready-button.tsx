/*
 * Asks the user whether the page may be left, then has the update service quit and install. The
 * button is busy from the consent until the service answers or fails, and a failure is told in a
 * toast.
 */
import { useState } from "react";
import { errorMessageOf } from "#/base/error-message";
import type { HostServices } from "#/pages/client/host-services";
import { confirmLeaving } from "#/pages/kit/confirm-leaving";
import { IconButton } from "#/pages/kit/icon-button";
import { toast } from "#/pages/kit/toast";
import { useTranslate } from "#/pages/kit/use-translate";
import { redactErrorDetails } from "../../settings/update-texts";
import styles from "./update-ready-button.module.css";

interface UpdateReadyButtonProps {
  readonly updateService: HostServices["updates"];
}

/** Restarts the program into the version that it has downloaded. */
export function UpdateReadyButton({ updateService }: UpdateReadyButtonProps) {
  const t = useTranslate();
  const [isInstalling, setIsInstalling] = useState(false);

  async function install(): Promise<void> {
    // Comes before the busy state, so a refusal leaves the button as it was and the service
    // untouched.
    if (!(await confirmLeaving(t("settings.aboutRestartUpdate"), t))) return;
    setIsInstalling(true);
    try {
      // Ends the program if all goes well, or answers at once when it has been asked for elsewhere.
      await updateService.quitAndInstall();
    } catch (error) {
      // The console gets the whole error, the user only its redacted message. If that is empty, a
      // general text takes its place.
      console.error("[PageWebChat] Failed to install downloaded update:", error);
      toast.error(redactErrorDetails(errorMessageOf(error)) || t("settings.aboutUpdateFailed"));
    }
    // Reached after a failure and after an early answer alike, so the button can be pressed again.
    // A restart that succeeds ends the program instead.
    setIsInstalling(false);
  }

  const label = isInstalling ? t("settings.aboutInstallingUpdate") : t("settings.aboutRestartUpdate");
  return (
    <IconButton
      className={styles.button}
      icon="i-hugeicons:refresh"
      label={label}
      busy={isInstalling}
      onClick={() => void install()}
    >
      {label}
    </IconButton>
  );
}

/*
 * Shows the program's name, version and platform beside a single button that always stands for the
 * next step of an update. `useUpdate` holds the state and takes the step; the status picks the
 * button's text and the line below it. Progress, a failure and the offered release are added
 * underneath when there is something to tell.
 */
import clsx from "clsx";
import type { OfferedUpdate } from "#/contracts/host/updates";
import type { HostServices } from "#/pages/client/host-services";
import { Button } from "#/pages/kit/button";
import logo from "#/pages/kit/logo.svg";
import { Note } from "#/pages/kit/note";
import { ProgressBar } from "#/pages/kit/progress-bar";
import { useTranslate } from "#/pages/kit/use-translate";
import {
  clampPercent,
  formatReleaseDate,
  installingTexts,
  redactErrorDetails,
  updateErrorTitle,
  updateTexts,
} from "./update-texts";
import { useUpdate } from "./use-update";
import heardOnly from "#/pages/kit/heard-only.module.css";
import styles from "./about-section.module.css";

interface AboutSectionProps {
  readonly updateService: HostServices["updates"];
}

/** Which program this is, and the way to its next version. */
export function AboutSection({ updateService }: AboutSectionProps) {
  const t = useTranslate();
  // The release is kept apart from the status, so its notes stay readable during the download and
  // after a failure.
  const { app, update, release, asked, goOn } = useUpdate(updateService);
  // A restart that was asked for outranks the status, which can still be "downloaded" while the
  // program is about to end.
  const texts = asked === "restart" ? installingTexts : updateTexts[update.status];
  // Nobody has looked for a newer one then.
  const line = app?.isPackaged === false && texts.line ? "settings.aboutNotInstalled" : texts.line;
  // The first part covers the time between the click and the host's first word; the other two also
  // cover a check or download that wasn't begun here.
  const isBusy = asked !== undefined || update.status === "checking" || update.status === "downloading";
  // Only these two statuses have a new version waiting for the user, and they make the button
  // stand out.
  const isOffer = update.status === "available" || update.status === "downloaded";

  return (
    <div className={styles.about}>
      <div className={styles.program}>
        <img className={styles.logo} src={logo} alt="" />
        <div className={styles.facts}>
          <div className={styles.name}>{app?.appName ?? "—"}</div>
          <div>{app ? `v${app.version}` : "—"}</div>
          <div>
            {t("settings.aboutPlatform")}: {app ? `${app.platform}/${app.arch}` : "—"}
          </div>
        </div>
        <Button
          variant={isOffer ? "primary" : "default"}
          icon="i-hugeicons:refresh"
          busy={isBusy}
          onClick={() => void goOn()}
        >
          {t(texts.button)}
        </Button>
      </div>
      {line && (
        // Who sees the button has read some of these already.
        <p className={clsx(styles.line, line === texts.button && heardOnly.text)} role="status">
          {t(line)}
        </p>
      )}
      {update.status === "downloading" && <Download percent={clampPercent(update.progress?.percent)} />}
      {update.status === "error" && update.error && <Failure error={update.error} />}
      {release && <Release {...release} />}
    </div>
  );
}

/**
 * Expects a share already held between 0 and 100. The label is rounded while the bar is not: 42.5
 * reads as 43 but is drawn as 42.5.
 */
function Download({ percent }: { readonly percent: number }) {
  const t = useTranslate();
  const label = t("settings.aboutDownloadProgress", { percent: Math.round(percent) });
  return (
    <>
      <ProgressBar label={label} percent={percent} />
      <div className={styles.percent}>{label}</div>
    </>
  );
}

/**
 * The title is chosen from the raw message, but the details show it only after
 * `redactErrorDetails` has replaced web addresses and the paths it knows.
 */
function Failure({ error }: { readonly error: string }) {
  const t = useTranslate();
  return (
    <Note tone="danger" title={t(updateErrorTitle(error))}>
      <details className={styles.details}>
        <summary>{t("settings.aboutErrorDetails")}</summary>
        <pre>{redactErrorDetails(error)}</pre>
      </details>
    </Note>
  );
}

/**
 * Notes that are missing or hold only spaces give way to a text that says so, which is why this
 * uses `||` and not `??`. A date that can't be read is shown as it came.
 */
function Release({ version, releaseDate, releaseNotes }: OfferedUpdate) {
  const t = useTranslate();
  return (
    <div className={styles.release}>
      <h3>v{version}</h3>
      <dl>
        <dt>{t("settings.aboutReleaseDate")}</dt>
        <dd>{formatReleaseDate(releaseDate)}</dd>
        <dt>{t("settings.aboutReleaseNotes")}</dt>
        <dd className={styles.notes}>{releaseNotes?.trim() || t("settings.aboutNoReleaseNotes")}</dd>
      </dl>
    </div>
  );
}

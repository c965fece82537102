import type { UpdateStatus } from "#/contracts/host/updates";
import type { PageTextKey } from "#/texts/page-texts";

interface StatusTexts {
  /** What the button does, or is doing. */
  readonly button: PageTextKey;
  readonly line?: PageTextKey;
}

export const installingTexts: StatusTexts = {
  button: "settings.aboutInstallingUpdate",
  line: "settings.aboutInstallingUpdate",
};

export const updateTexts: Readonly<Record<UpdateStatus["status"], StatusTexts>> = {
  idle: { button: "settings.aboutCheckUpdate" },
  checking: { button: "settings.aboutChecking", line: "settings.aboutChecking" },
  available: { button: "settings.aboutDownloadUpdate", line: "settings.aboutUpdateAvailable" },
  downloading: { button: "settings.aboutDownloading", line: "settings.aboutDownloading" },
  downloaded: { button: "settings.aboutInstallUpdate", line: "settings.aboutInstallUpdate" },
  "not-available": { button: "settings.aboutCheckUpdate", line: "settings.aboutLatest" },
  error: { button: "settings.aboutCheckUpdate" },
};

/** What a failure means to the user. */
export const updateErrorTitle = (error: string): PageTextKey =>
  /sha512 checksum mismatch/i.test(error) ? "settings.aboutChecksumMismatch" : "settings.aboutUpdateFailed";

/** An error to show to others: without addresses, and without paths that name the user. */
export function redactErrorDetails(error: string): string {
  return error
    .replaceAll(/https?:\/\/[^\s"'<>)]+/gi, "<remote-url>")
    .replaceAll(/(\/(Users|private|var\/folders)\b|\b[a-z]:\\)[^\s"'<>)]*/gi, "<local-path>");
}

export function formatReleaseDate(text = ""): string {
  const date = new Date(text);
  if (Number.isNaN(date.getTime())) return text || "—";
  return `${date.toLocaleDateString()} ${date.toLocaleTimeString()}`;
}

/** A share of the whole, for a progress bar. */
export function clampPercent(percent: number | undefined): number {
  return Number.isFinite(percent) ? Math.min(Math.max(percent!, 0), 100) : 0;
}

import type { ServiceEvents, ServiceId } from "#/channel/service-id";

export const updateServiceId: ServiceId<Updates> = "UpdateService";

/** A version that the feed offers, or that is downloaded already. */
export interface OfferedUpdate {
  readonly version: string;
  readonly releaseNotes?: string;
  readonly releaseDate?: string;
}

export interface DownloadProgress {
  /** 0 to 100, with fractions. */
  readonly percent: number;
  readonly bytesPerSecond: number;
  readonly total: number;
  readonly transferred: number;
}

/** Replaced whole at every change. */
export type UpdateStatus =
  | { readonly status: "idle" | "checking" | "not-available" }
  | ({ readonly status: "available" | "downloaded" } & OfferedUpdate)
  | { readonly status: "downloading"; readonly progress?: DownloadProgress }
  | { readonly status: "error"; readonly error: string };

export type UpdateCheckResult =
  | { readonly hasUpdate: false }
  | ({ readonly hasUpdate: true } & OfferedUpdate);

export interface AppVersionInfo {
  readonly appName: string;
  readonly version: string;
  readonly isPackaged: boolean;
  readonly platform: string;
  readonly arch: string;
}

export interface UpdateState {
  /** When the last check ended, as ISO 8601 text. */
  readonly checkedAt?: string;
  readonly currentVersion: AppVersionInfo;
  readonly status: UpdateStatus;
  readonly update?: UpdateCheckResult;
}

/** Who wants an update: the user, or the program by itself. A failure of the latter changes nothing that the user sees. */
export type UpdateTrigger = "manual" | "app_start";

export interface Updates {
  readonly serverEvents: ServiceEvents<{ statusChanged: UpdateStatus }>;
  getCurrentVersion(): Promise<AppVersionInfo>;
  getUpdateState(): Promise<UpdateState>;
  /** The user's own wish unless it is said otherwise. */
  checkForUpdate(trigger?: UpdateTrigger): Promise<UpdateCheckResult>;
  downloadUpdate(trigger?: UpdateTrigger): Promise<void>;
  cancelDownload(): Promise<void>;
  /** Fails with a text to show when there is nothing to install. */
  quitAndInstall(): Promise<void>;
}

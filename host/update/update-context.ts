import type { Telemetry } from "#/contracts/host/telemetry";
import type { UpdateStatus } from "#/contracts/host/updates";
import type { Shell } from "../shell/shell";
import type { PendingUpdateFile } from "./update-records";
import type { Updater } from "./updater";

/** What the steps of an update share. */
export interface UpdateContext {
  readonly shell: Pick<Shell, "app" | "session">;
  readonly telemetry: Pick<Telemetry, "capture">;
  readonly pending: PendingUpdateFile;
  /** In milliseconds since the epoch. */
  readonly now: () => number;
  readonly loadUpdater: () => Promise<Updater>;
  /** Replaces the status that the pages see. */
  readonly show: (status: UpdateStatus) => void;
}

import type { CloudTaskResult } from "#/pages/client/cloud-tasks";
import type { PageTextKey } from "#/texts/page-texts";

interface StatusLook {
  readonly label: PageTextKey;
  readonly icon: string;
  readonly tone?: "success" | "danger";
}

const running: StatusLook = { label: "try.task-status.running", icon: "i-hugeicons:loading-03 is-spinning" };
const scheduling: StatusLook = { ...running, label: "try.task-status.scheduling" };

const looks: ReadonlyMap<string, StatusLook> = new Map(
  Object.entries<StatusLook>({
    queuing: { label: "try.task-status.queuing", icon: "i-hugeicons:clock-01" },
    scheduling,
    scheduled: scheduling,
    success: { label: "try.task-status.success", icon: "i-hugeicons:checkmark-circle-02", tone: "success" },
    failed: { label: "try.task-status.failed", icon: "i-hugeicons:cancel-circle", tone: "danger" },
  }),
);

/** How a state of a task is shown. What this client doesn't know is taken for work that goes on. */
export function lookOfStatus(status: CloudTaskResult["status"] | undefined): StatusLook {
  return looks.get(status ?? "") ?? running;
}

import type { CloudTaskRecord } from "#/pages/client/cloud-tasks";
import { parseBlockResourceName } from "#/pages/flow/model/identifiers";

/** The block that a task runs, as far as the task tells. */
export function taskBlockOf({ schedulerPayload }: CloudTaskRecord) {
  return schedulerPayload.manifest ? parseBlockResourceName(schedulerPayload.manifest) : undefined;
}

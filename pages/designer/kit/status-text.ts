import type { DesignerTranslate } from "#/pages/designer/core/designer-texts";
import type { NodeRunStatus } from "#/pages/designer/core/run/run-status";

interface Status {
  readonly status: Exclude<NodeRunStatus, "idle">;
  /** In percent. */
  readonly progress?: number | undefined;
  /** How often it has succeeded. */
  readonly count?: number;
}

/** How a node or a slot fares, in words. */
export function statusText(words: DesignerTranslate, { status, progress, count = 0 }: Status): string {
  const text = words(`nodeStatus.${status}`);
  switch (status) {
    case "success":
      return count > 1 ? `${text} ×${count}` : text;
    case "running":
      return progress === undefined ? text : `${text}(${Math.round(progress)}%)`;
    case "waiting":
      return `${text}...`;
    case "error":
      return text;
  }
}

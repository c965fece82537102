import clsx from "clsx";
import type { NodeStore } from "#/pages/designer/core/graph/node-store";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { useValue } from "#/pages/kit/use-value";
import styles from "./node-status.module.css";

const icons = {
  success: "i-codicon:pass",
  error: "i-codicon:error",
  running: "i-codicon:loading",
  waiting: "i-codicon:watch",
} as const;

/** Above a node: how it fares, or that it is skipped. */
export function NodeStatus({ node }: { readonly node: NodeStore }) {
  const t = useDesignerTexts();
  const { ignore } = node.meta.manifest.$$;
  const status = useValue(node.run.status$);
  const progress = useValue(node.run.progress$);
  const count = useValue(node.run.successCount$);
  if (useValue(ignore)) {
    return (
      <button type="button" className={styles.status} onClick={() => ignore.set(undefined)}>
        <i className="i-codicon:circle-slash" aria-hidden />
        {t("nodeStatus.skipped")}
      </button>
    );
  }
  if (status === "idle") return null;
  const isRunning = status === "running";
  return (
    <div className={styles.status} data-status={status} role="status">
      <i className={clsx(icons[status], isRunning && styles.turning)} aria-hidden />
      {t(`nodeStatus.${status}`)}
      {isRunning && progress !== undefined && ` (${Math.round(progress)}%)`}
      {status === "success" && count > 1 && ` ×${count}`}
    </div>
  );
}

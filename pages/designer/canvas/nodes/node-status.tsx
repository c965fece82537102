/*
 * Puts a label above a node that tells the state of its run, or that the node is skipped. Being
 * skipped goes before the run: the status, progress and count are read, but not shown while the
 * ignore field is set. An idle node that isn't skipped has no label at all.
 */
import type { NodeStore } from "#/pages/designer/core/graph/node-store";
import { StatusIcon } from "#/pages/designer/kit/status-icon";
import { statusText } from "#/pages/designer/kit/status-text";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { useValue } from "#/pages/kit/use-value";
import { useDesigner } from "../designer-context";
import { NodeLabel } from "./node-label";

/** Above a node: how it fares, or that it is skipped. */
export function NodeStatus({ node }: { readonly node: NodeStore }) {
  const words = useDesignerTexts();
  const { editable } = useDesigner();
  const { ignore } = node.meta.manifest.$$;
  const status = useValue(node.run.status$);
  const progress = useValue(node.run.progress$);
  const count = useValue(node.run.successCount$);
  // Where the flow can be edited, a click takes the mark away by setting undefined, not false.
  // Without onClick the label is no button, as NodeLabel goes by that prop.
  if (useValue(ignore)) {
    return (
      <NodeLabel {...(editable && { onClick: () => ignore.set(undefined) })}>
        <i className="i-codicon:circle-slash" aria-hidden />
        {words("nodeStatus.skipped")}
      </NodeLabel>
    );
  }
  if (status === "idle") return null;
  return (
    // Screen readers wait for the end, and don't read every percent.
    <NodeLabel role="status" aria-busy={status === "running"} data-status={status}>
      <StatusIcon status={status} progress={progress} />
      {statusText(words, { status, progress, count })}
    </NodeLabel>
  );
}

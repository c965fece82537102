import { Handle, Position } from "@xyflow/react";
import { useEffect, useMemo } from "react";
import { derive } from "#/base/cell";
import { shownLine } from "#/base/foreign-text/shown-line";
import { whenIdle } from "#/pages/client/when-idle";
import type { DesignerStore } from "#/pages/designer/core/designer-store";
import type { NodeStore } from "#/pages/designer/core/graph/node-store";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { useValue } from "#/pages/kit/use-value";
import { useDesigner } from "../designer-context";
import { mostDrawn } from "../large-flow/use-drawn-elements";
import { scriptRoom } from "./script-height";
import { standInLayout } from "./stand-in-layout";
import { useTitleSize } from "./use-title-size";
import headStyles from "./node-head.module.css";
import styles from "./node-stand-in.module.css";

/** In a flow of more nodes people see its shape, and could read nothing. More titles would take long to paint. */
const mostTitles = 200;

/** Takes the room of a node that nobody has read yet, with the ends of its links. */
export function NodeStandIn({ node }: { readonly node: NodeStore }) {
  const layout$ = useMemo(() => derive(() => standInLayout(node.meta)), [node]);
  const { height, dots } = useValue(layout$);
  const designer = useDesigner();
  const script = useValue(useMemo(() => derive(() => scriptRoom(node, designer)), [designer, node]));
  // What is wrong in a node shows from far away, too.
  useEffect(
    () =>
      whenIdle(() => {
        if (hasFewHandles(node, designer)) node.openSections();
      }),
    [designer, node],
  );
  return (
    <div className={designerClasses.nodeDragHandle} style={{ height: height + script }}>
      {designer.nodes.$.peek().size <= mostTitles && <FarTitle node={node} />}
      {dots.map(({ id, type, top }) => (
        <Handle
          key={`${type} ${id}`}
          id={id}
          type={type === "input" ? "target" : "source"}
          position={type === "input" ? Position.Left : Position.Right}
          className={styles.dot}
          style={{ top }}
        />
      ))}
    </div>
  );
}

/** Three hundred of the largest steps have as many. Each takes ten kilobytes once it has a row. */
const mostHandles = 60_000;

/** A thousand nodes may run the same block, and that may have a thousand handles. */
function hasFewHandles({ meta: { $ } }: NodeStore, { nodes }: DesignerStore): boolean {
  const handles = $.allInputHandleNames.peek().length + $.allOutputHandleNames.peek().length;
  return handles * Math.min(nodes.$.peek().size, mostDrawn.nodes) <= mostHandles;
}

function FarTitle({ node }: { readonly node: NodeStore }) {
  const title = useValue(node.meta.$.title);
  return (
    <span ref={useTitleSize()} className={headStyles.farTitle}>
      {shownLine(title || node.nodeId)}
    </span>
  );
}

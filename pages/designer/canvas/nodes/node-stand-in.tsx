import { Handle, Position } from "@xyflow/react";
import { useEffect, useMemo } from "react";
import { derive } from "#/base/cell";
import { equalData } from "#/base/equality";
import { whenIdle } from "#/pages/client/when-idle";
import type { NodeStore } from "#/pages/designer/core/graph/node-store";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { useValue } from "#/pages/kit/use-value";
import { standInLayout } from "./stand-in-layout";
import styles from "./node-stand-in.module.css";

/** Takes the room of a node that nobody has read yet, with the ends of its links. */
export function NodeStandIn({ node }: { readonly node: NodeStore }) {
  const layout$ = useMemo(() => derive(() => standInLayout(node.meta), equalData), [node]);
  const { height, dots } = useValue(layout$);
  // What is wrong in a node shows from far away, too.
  useEffect(() => whenIdle(() => node.openCards()), [node]);
  return (
    <div className={designerClasses.nodeDragHandle} style={{ height }}>
      {dots.map(({ id, type, top }) => (
        <Handle
          key={id}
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

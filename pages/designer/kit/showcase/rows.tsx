/*
 * Shows sample rows of a node, a connection dot for each edge kind, and two running borders, all
 * with made-up data. The node keeps its width and the state of its expandable row itself, while
 * its inputs get fixed values and no change handlers, so no edit is stored.
 */
import { useState } from "react";
import { edgeKinds } from "#/pages/designer/core/edge-kind";
import { ResizeHandle } from "#/pages/kit/resize-handle";
import { Specimen } from "#/pages/kit/showcase/specimen";
import { DesignerInput } from "../designer-input";
import { HandleDot } from "../handle-dot";
import { HandleRow } from "../handle-row";
import { RunningBorder } from "../running-border";
import styles from "./showcase.module.css";

/**
 * Shared by the rows of the sample node. The click handler is empty, so pressing it leaves the row
 * where it is.
 */
const remove = [{ title: "Delete", icon: "i-codicon:trash", onClick() {} }];

export function Rows() {
  return (
    <>
      <Specimen title="Rows of a node">
        <Node />
      </Specimen>
      <Specimen title="Ends of connections, and nodes that run">
        {edgeKinds.map((kind) => (
          <span key={kind} className={styles.dot}>
            <HandleDot id={kind} type="input" kind={kind} />
            {kind}
          </span>
        ))}
        {(["lines", "gradient"] as const).map((variant) => (
          <div key={variant} className={styles.running}>
            <div className={styles.card}>{variant}</div>
            <RunningBorder isRunning variant={variant} />
          </div>
        ))}
      </Specimen>
    </>
  );
}

/**
 * Nesting is written out by hand in the level strings: "wind" has two characters because it lies
 * below "units", and the note has a blank because no sibling follows it.
 */
function Node() {
  // The "options" row reports back through setOpen. While this is false, the four rows below it
  // are unmounted, so whatever state they hold is lost.
  const [isOpen, setOpen] = useState(true);
  // In pixels, since React adds the unit to a bare number in a style. The handle gets it back as
  // its offset, and Math.max keeps it at 240 or more: 200 is stored as 240, 500 stays 500.
  const [width, setWidth] = useState(360);
  return (
    <div className={styles.node} style={{ width }}>
      <div className={styles.card}>
        <HandleRow
          prefix={<HandleDot id="h:place" type="input" kind="string" hasData />}
          name={<DesignerInput quiet aria-label="Handle" value="place" selects="click" />}
          value={<DesignerInput aria-label="Value" value="Hangzhou" />}
          actions={remove}
        />
        <HandleRow
          expanded={isOpen}
          onExpandedChange={setOpen}
          prefix={<HandleDot id="h:options" type="input" />}
          name={<DesignerInput quiet aria-label="Handle" value="options" selects="click" />}
          value="{ 3 }"
          actions={remove}
        />
        {isOpen && (
          <>
            <HandleRow level="|" isLast={false} name="days" value="7" actions={remove} />
            <HandleRow level="|" isLast={false} expanded name="units" actions={remove} />
            <HandleRow level="||" name="wind" value="km/h" actions={remove} />
            <HandleRow
              level=" "
              resizable
              valueOnly
              value={<DesignerInput multiline aria-label="Note" value={"Two lines\nof text"} />}
              actions={remove}
            />
          </>
        )}
      </div>
      <ResizeHandle label="Width" offset={width} onChange={(next) => setWidth(Math.max(240, next))} />
    </div>
  );
}

import { useDesigner } from "../designer-context";
import { AddNodeButton } from "./add-node-button";
import { BrokenLayoutNote } from "./broken-layout-note";
import { SlotflowBack } from "./slotflow-back";
import styles from "./canvas-head.module.css";

/** What people do with the flow as a whole: fill it, and leave it for the one that it belongs to. */
export function CanvasHead() {
  const { flow, editable, layout } = useDesigner();
  return (
    <div className={styles.head}>
      {flow.manifestType === "slotflow" && <SlotflowBack slotflow={flow} />}
      {editable && <AddNodeButton />}
      {layout.brokenPath && <BrokenLayoutNote path={layout.brokenPath} />}
    </div>
  );
}

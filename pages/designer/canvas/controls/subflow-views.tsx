/*
 * Offers two ways to see a subflow. The choice is read from and written to the view of the
 * designer, so whatever else reads `viewMode$` follows it. While nothing is set there, "flow"
 * shows as chosen.
 */
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { Choice } from "#/pages/kit/fields/choice";
import { useValue } from "#/pages/kit/use-value";
import { useDesigner } from "../designer-context";
import styles from "./subflow-views.module.css";

/** Shows a subflow from within, or as the block that others see. */
export function SubflowViews() {
  const words = useDesignerTexts();
  const { viewMode$ } = useDesigner().view;
  return (
    <div className={styles.views}>
      <Choice
        value={useValue(viewMode$) ?? "flow"}
        options={[
          { value: "block", label: words("subflowEditor.blockMode") },
          { value: "flow", label: words("subflowEditor.flowMode") },
        ]}
        onChange={(mode) => viewMode$.set(mode)}
      />
    </div>
  );
}

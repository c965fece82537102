import { useMemo } from "react";
import { derive } from "#/base/cell";
import type { NodeStore } from "#/pages/designer/core/graph/node-store";
import { DesignerButton } from "#/pages/designer/kit/designer-button";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import type { SharedBlockMeta } from "#/pages/flow/model/package/shared-block";
import { useValue } from "#/pages/kit/use-value";
import { useOpenBlock } from "./use-open-block";
import styles from "./node-problem.module.css";

/** Stands in a node that takes and gives nothing, and leads to its block where that is the user's own. */
export function EmptyNodeHint({ node }: { readonly node: NodeStore }) {
  const words = useDesignerTexts();
  const { openBlock } = useOpenBlock();
  const block$ = useMemo(() => derive(() => emptyBlockOf(node)), [node]);
  const block = useValue(block$);
  if (!block) return null;
  return (
    <div className={styles.hint}>
      {block.packageMeta.writable ? (
        <DesignerButton
          variant="outline"
          prefix={<i className="i-codicon:edit" aria-hidden />}
          onClick={() => void openBlock(block)}
        >
          {words("handleEditor.editSharedBlock")}
        </DesignerButton>
      ) : (
        <>
          <i className="i-codicon:inbox" aria-hidden /> {words("handleEditor.noInputOutput")}
        </>
      )}
    </div>
  );
}

/** The shared block of a node without a single handle, to which none can be added either. Reads cells. */
function emptyBlockOf({ meta: { $ } }: NodeStore): SharedBlockMeta | undefined {
  const block = $.blockMeta.value;
  if (block?.blockType !== "task" && block?.blockType !== "subflow") return undefined;
  const { additional_inputs: inputs, additional_outputs: outputs } = block.manifest.$;
  const takesMore = block.blockType === "task" && Boolean(inputs.value || outputs.value);
  const count = $.allInputHandleNames.value.length + $.allOutputHandleNames.value.length;
  return count > 0 || takesMore ? undefined : block;
}

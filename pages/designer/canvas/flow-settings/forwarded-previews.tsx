/*
 * Edits the list of nodes whose previews a subflow forwards. The list is read from the flow's
 * cells without repeats, and a change writes a whole new list into the manifest's
 * forward_previews, from which the rows follow. ForwardedPreviews also derives the nodes that may
 * still be added and offers them in a menu at each row; NodeName shows the node behind an id.
 */
import { useMemo } from "react";
import { derive } from "#/base/cell";
import { sameItems } from "#/base/equality";
import { shownLine } from "#/base/foreign-text/shown-line";
import type { NodeStore } from "#/pages/designer/core/graph/node-store";
import { FirstRows } from "#/pages/designer/handles/rows/first-rows";
import { DesignerButton } from "#/pages/designer/kit/designer-button";
import { HandleRow } from "#/pages/designer/kit/handle-row";
import { MiniButton } from "#/pages/designer/kit/mini-button";
import { OptionMenu } from "#/pages/designer/kit/option-menu";
import { tooltipProps } from "#/pages/designer/kit/tooltip-props";
import { siblingLevel } from "#/pages/designer/kit/tree-level";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import type { SubflowBlockMeta } from "#/pages/flow/model/package/subflow-block-meta";
import { DesignerIcon } from "#/pages/kit/icons/designer-icon";
import { useValue } from "#/pages/kit/use-value";
import { useDesigner } from "../designer-context";
import styles from "./forwarded-previews.module.css";

const plainIcon = "i-codicon:symbol-method";

/** The nodes whose previews a subflow shows as its own, in the order in which it does. */
export function ForwardedPreviews({ flow }: { readonly flow: SubflowBlockMeta }) {
  const words = useDesignerTexts();
  const { editable, nodes } = useDesigner();
  const { forward_previews } = flow.manifest.$$;
  const shown = [...new Set(useValue(flow.$.forwardPreviews))]; // strangers may name one a hundred thousand times
  const others$ = useMemo(
    () =>
      derive(() => {
        // Read inside derive, so that the choice follows the list: a node that has just been added
        // leaves the menu, and a removed one returns to it.
        const own = new Set(flow.$.forwardPreviews.value);
        // Nodes already in the list are left out, and so are those whose block is this very
        // subflow. The array is new each time; sameItems keeps the former one when its items are
        // the same.
        return [...nodes.values()].filter(
          ({ nodeId, meta }) => !own.has(nodeId) && meta.$.blockMeta.value !== flow,
        );
      }, sameItems),
    [flow, nodes],
  );
  const others = useValue(others$);
  const canAdd = editable && others.length > 0;
  // Titles and icons are only peeked at, so a renamed node doesn't by itself redraw the menu; it
  // shows the new title at the next render.
  const menu = {
    options: others.map(({ nodeId, meta: { $ } }) => ({
      value: nodeId,
      label: $.title.peek() || nodeId,
      icon: plainIcon,
      ownIcon: $.icon.peek(),
    })),
    chosen: [],
  };
  // Inserts below the row with this index, and -1 puts the node first: with a and b shown,
  // choosing c at index 0 gives a, c, b. Since it starts from the list without repeats, an edit
  // also drops these from the manifest.
  const addAfter = (index: number) => (nodeId: string) =>
    forward_previews.set(shown.toSpliced(index + 1, 0, nodeId));

  // Without rows there is none to carry an add button, so a single row with a button of its own
  // takes their place.
  if (shown.length === 0) {
    return (
      <HandleRow
        valueOnly
        level=" "
        value={
          <OptionMenu {...menu} onChoose={addAfter(-1)}>
            {(opener) => (
              <DesignerButton
                {...opener}
                variant="outline"
                prefix={<i className="i-tabler:square-rounded-plus" aria-hidden />}
                disabled={!canAdd}
              >
                {words("handleEditor.addItem")}
              </DesignerButton>
            )}
          </OptionMenu>
        }
      />
    );
  }
  // The index counts in the list without repeats, and the node id can be the key because it occurs
  // there once.
  const drawRow = (nodeId: string, index: number) => {
    const isLast = index === shown.length - 1;
    // An id in the manifest may name no node. Its row then has no name, but stays, so that the
    // entry can still be removed.
    const node = nodes.peek(nodeId);
    return (
      <HandleRow
        key={nodeId}
        valueOnly
        isLast={isLast}
        level={siblingLevel(" ", isLast)}
        value={node && <NodeName node={node} />}
        suffix={
          <>
            <OptionMenu {...menu} onChoose={addAfter(index)}>
              {(opener) => (
                <MiniButton
                  {...opener}
                  label={words("handleEditor.addItem")}
                  icon="i-tabler:square-rounded-plus"
                  disabled={!canAdd}
                />
              )}
            </OptionMenu>
            <MiniButton
              label={words("nodeActions.delete")}
              icon="i-tabler:square-rounded-minus"
              disabled={!editable}
              onClick={() => forward_previews.set(shown.toSpliced(index, 1))}
            />
          </>
        }
      />
    );
  };
  // FirstRows decides how many rows of a long list are drawn, so drawRow must not count on being
  // called for all of them.
  return <FirstRows items={shown} draw={drawRow} />;
}

function NodeName({ node }: { readonly node: NodeStore }) {
  const { nodeId, meta } = node;
  const title = useValue(meta.$.title);
  const description = useValue(meta.$.description);
  // Title, id and description stand on a line each, and empty ones take no line. The id is there
  // even when a title hides it in the row.
  const tip = [title, nodeId, description].filter(Boolean).join("\n");
  return (
    <span className={styles.name} {...tooltipProps(tip, "top")}>
      <DesignerIcon src={useValue(meta.$.icon)} fallback={<i className={plainIcon} aria-hidden />} />
      {shownLine(title || nodeId)}
    </span>
  );
}

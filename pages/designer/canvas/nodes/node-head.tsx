/*
 * Draws the head of a node: its icon or a warning, the title, and the menu. The title can be
 * edited in place, and a second, plain copy of it is there for the view from far away. The head
 * also holds what the menu opens, namely the settings and the dialog that makes a block of a
 * script.
 */
import clsx from "clsx";
import { useState } from "react";
import { shownLine } from "#/base/foreign-text/shown-line";
import type { NodeStore } from "#/pages/designer/core/graph/node-store";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { LocalizedTextInput } from "#/pages/designer/kit/localized-text-input";
import { tooltipProps } from "#/pages/designer/kit/tooltip-props";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { useDisplayedText } from "#/pages/designer/kit/use-displayed-text";
import { useValue } from "#/pages/kit/use-value";
import { useDesigner } from "../designer-context";
import { ConvertDialog } from "./convert-dialog";
import { NodeIcon } from "./node-icon";
import { NodeContextMenu, NodeMenu } from "./node-menu";
import { NodeSettings } from "./settings/node-settings";
import { useTitleSize } from "./use-title-size";
import styles from "./node-head.module.css";

/** Tells what a node is. It is dragged by its head. */
export function NodeHead({ node }: { readonly node: NodeStore }) {
  const { editable } = useDesigner();
  const words = useDesignerTexts();
  // The dialog is mounted only while this is true. Each opening thus starts with the current
  // title, not with what was typed the last time.
  const [isConverting, setConverting] = useState(false);
  const { manifest, $ } = node.meta;
  const icon = useValue($.icon);
  // For the plain copy only, which falls back to the node id as the placeholder of the field does.
  // Screen readers skip that copy, as they would read the title twice.
  const title = useDisplayedText(manifest.$$.title);
  const titleSize = useTitleSize();
  const hasError = useValue(node.hasError$);
  // False as well while the node has no block.
  const hasScript = useValue($.blockMeta)?.blockType === "scriptlet";
  // Shared by the context menu on the title and the button beside it, so that both offer the same.
  // Without onConvert there is nothing to convert: the canvas is read-only, or the block isn't a
  // script.
  const menu = { node, onConvert: editable && hasScript ? () => setConverting(true) : undefined };
  return (
    <>
      <header ref={titleSize} className={clsx(designerClasses.nodeDragHandle, styles.head)}>
        {hasError ? (
          <span className={styles.warning} {...tooltipProps(words("nodeStatus.hasError"), "top")}>
            <i className="i-codicon:warning" role="img" aria-label={words("nodeStatus.hasError")} />
          </span>
        ) : (
          <NodeIcon icon={icon} icon$={editable ? manifest.$$.icon : undefined} />
        )}
        <NodeContextMenu {...menu}>
          <LocalizedTextInput
            quiet
            commits
            selects="double"
            text$={manifest.$$.title}
            aria-label={words("blockEditor.title")}
            placeholder={node.nodeId}
            readOnly={!editable}
            className={styles.titleField}
          />
        </NodeContextMenu>
        <NodeMenu {...menu} />
        <span className={styles.farTitle} aria-hidden>
          {shownLine(title || node.nodeId)}
        </span>
      </header>
      <NodeSettings node={node} />
      {isConverting && <ConvertDialog node={node} onClose={() => setConverting(false)} />}
    </>
  );
}

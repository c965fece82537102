/*
 * Draws a shared block as a card with an icon, a title, buttons and the sections of its node. Icon
 * and title are bound to the manifest of the block, so an edit changes the block itself and not
 * just this node. Whether the settings are open is kept in the node store instead, and the button
 * in the head and the settings panel share one toggle for it.
 */
import clsx from "clsx";
import type { CanvasNodeStore } from "#/pages/designer/core/graph/canvas-node-store";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { LocalizedTextInput } from "#/pages/designer/kit/localized-text-input";
import { MiniButton } from "#/pages/designer/kit/mini-button";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import type { SharedBlockMeta } from "#/pages/flow/model/package/shared-block";
import { useValue } from "#/pages/kit/use-value";
import { useAnyDesigner } from "../designer-context";
import { NodeSections, NodeFrame } from "./node-frame";
import { NodeIcon } from "./node-icon";
import { BlockSettings } from "./settings/block-settings";
import { useOpenBlock } from "./use-open-block";
import styles from "./node-head.module.css";

/**
 * For the own node of a subflow, StoreView passes the flow that is being edited as the block.
 */
interface BlockNodeProps {
  readonly node: CanvasNodeStore;
  readonly block: SharedBlockMeta;
}

/** A block by itself, as its author defines it for all flows. */
export function BlockNode({ node, block }: BlockNodeProps) {
  const words = useDesignerTexts();
  const { editable, services } = useAnyDesigner();
  const { openSource } = useOpenBlock();
  // These cells are what the fields write to. The icon is read from block.$ instead, and its cell
  // is handed on only where people may edit.
  const fields = block.manifest.$$;
  // Settings opened with another scope count as closed here, and the toggle then replaces that
  // scope with "node".
  const showsSettings = useValue(node.showSettings$)?.scope === "node";
  const toggle = () => node.showSettings$.set(showsSettings ? undefined : { scope: "node" });
  return (
    <NodeFrame store={node}>
      <header className={clsx(designerClasses.nodeDragHandle, styles.head)}>
        <NodeIcon icon={useValue(block.$.icon)} icon$={editable ? fields.icon : undefined} />
        <LocalizedTextInput
          quiet
          commits
          selects="double"
          text$={fields.title}
          aria-label={words("blockEditor.title")}
          placeholder={words("blockEditor.nodeTitlePlaceholder")}
          readOnly={!editable}
          className={styles.titleField}
        />
        {block.blockType === "task" && (
          <MiniButton
            label={words("nodeActions.openSharedBlockCode")}
            icon="i-codicon:code"
            onClick={() => void openSource(block)}
          />
        )}
        <MiniButton
          label={words("blockEditor.configHeader")}
          icon="i-codicon:settings"
          aria-pressed={showsSettings}
          onClick={toggle}
        />
      </header>
      {showsSettings && <BlockSettings block={block} services={services} onClose={toggle} />}
      <NodeSections node={node} />
    </NodeFrame>
  );
}

import clsx from "clsx";
import { formatIconSpec } from "#/pages/client/icon-spec";
import type { NodeStore } from "#/pages/designer/core/graph/node-store";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { LocalizedTextInput } from "#/pages/designer/kit/localized-text-input";
import { tooltipProps } from "#/pages/designer/kit/tooltip-props";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { DesignerIcon } from "#/pages/kit/icons/designer-icon";
import { IconPickerPopover } from "#/pages/kit/icons/icon-picker-popover";
import { useValue } from "#/pages/kit/use-value";
import { useDesigner } from "../designer-context";
import styles from "./node-head.module.css";
import { NodeContextMenu, NodeMenu } from "./node-menu";

/** Tells what a node is. It is dragged by its head. */
export function NodeHead({ node }: { readonly node: NodeStore }) {
  const { editable } = useDesigner();
  const { title } = node.meta.manifest.$$;
  return (
    <header className={clsx(designerClasses.nodeDragHandle, styles.head)}>
      <NodeIcon node={node} />
      <NodeContextMenu node={node}>
        <LocalizedTextInput
          quiet
          commits
          selects="double"
          text$={title}
          placeholder={node.nodeId}
          readOnly={!editable}
          className={styles.titleField}
        />
      </NodeContextMenu>
      <NodeMenu node={node} />
    </header>
  );
}

function NodeIcon({ node }: { readonly node: NodeStore }) {
  const t = useDesignerTexts();
  const { editable } = useDesigner();
  const icon = useValue(node.meta.$.icon);
  const hasError = useValue(node.hasError$);
  if (hasError) {
    return (
      <span className={styles.warning} {...tooltipProps(t("nodeStatus.hasError"), "top")}>
        <i className="i-codicon:warning" role="img" aria-label={t("nodeStatus.hasError")} />
      </span>
    );
  }
  const picture = (
    <DesignerIcon src={icon} fallback={<i className="i-codicon:symbol-method" aria-hidden />} />
  );
  if (!editable) return <span className={styles.icon}>{picture}</span>;
  return (
    <IconPickerPopover onChange={(icon) => node.meta.manifest.$$.icon.set(formatIconSpec(icon))}>
      <button
        type="button"
        className={clsx(styles.button, styles.icon, designerClasses.noDrag)}
        aria-label={t("blockEditor.icon")}
      >
        {picture}
      </button>
    </IconPickerPopover>
  );
}

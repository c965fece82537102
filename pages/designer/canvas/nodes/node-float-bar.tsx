/*
 * Puts a bar of buttons above what is selected. For a node, its operations pass through the common
 * list of actions, and the bar draws each as a plain button or as one that opens a menu of
 * choices. The bar itself knows nothing of nodes, so it can serve other things on the canvas. The
 * status of a run is handed in as its child.
 */
import type { ReactNode } from "react";
import type { NodeStore } from "#/pages/designer/core/graph/node-store";
import { MiniButton } from "#/pages/designer/kit/mini-button";
import { StatusIcon } from "#/pages/designer/kit/status-icon";
import { statusText } from "#/pages/designer/kit/status-text";
import { tooltipProps } from "#/pages/designer/kit/tooltip-props";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { Menu, MenuContent, MenuTrigger } from "#/pages/kit/menu";
import { useValue } from "#/pages/kit/use-value";
import { useDesigner } from "../designer-context";
import { zoomLook } from "./detail-level";
import { type NodeAction, nodeActions } from "./node-actions";
import { ActionItems } from "./node-menu";
import { useNodeOperations } from "./use-node-operations";
import look from "#/pages/designer/kit/designer-theme.module.css";
import styles from "./node-float-bar.module.css";

/** Above the selected node: how it fares, and what people do with nodes most. */
export function NodeFloatBar({ node }: { readonly node: NodeStore }) {
  const words = useDesignerTexts();
  // Followed for the list below too, which only peeks at it: this is what brings the label up to
  // date after a click.
  const isSkipped = useValue(node.meta.manifest.$.ignore);
  const showsSettings = useValue(node.showSettings$)?.scope === "node";
  const problem = useValue(node.problem$);
  // What deletes or changes a node for good stands in its menu.
  const { openBlock: _, delete: _delete, ...operations } = useNodeOperations(node);
  // With a problem, no button is left, and the bar has at most the status.
  const actions = problem ? [] : nodeActions(words, node, operations);
  return (
    <FloatBar
      actions={actions.map((action) =>
        action.key === "$nodeSetting" ? { ...action, isPressed: showsSettings } : action,
      )}
      isSkipped={isSkipped}
    >
      {!isSkipped && <BarStatus node={node} />}
    </FloatBar>
  );
}

interface FloatBarProps {
  /**
   * Without isPressed, a button isn't announced as a toggle. Only the settings of a node get it
   * here, whether true or false.
   */
  readonly actions: readonly (NodeAction & { readonly isPressed?: boolean })[];
  readonly isSkipped?: boolean | undefined;
  readonly children?: ReactNode;
}

/** Buttons above whatever is selected on the canvas. They keep their size when that gets smaller. */
export function FloatBar({ actions, isSkipped, children }: FloatBarProps) {
  // Counters the zoom of the canvas. At a zoom of 0.5 the scale is 2, which gives the size at 1
  // again. It changes in quarters, so at 0.2 it is 4.5 and the bar comes out at 0.9 of that size.
  const scale = useValue(zoomLook(useDesigner()).labelScale$);
  return (
    <div className={styles.bar} style={{ scale: String(scale) }} data-skipped={isSkipped || undefined}>
      {children}
      {actions.map((action) =>
        action.choices ? (
          <ChoicesButton key={action.key} action={action} />
        ) : (
          <MiniButton
            key={action.key}
            label={action.label}
            icon={action.icon}
            aria-pressed={action.isPressed}
            onClick={() => void action.onClick?.()}
          />
        ),
      )}
    </div>
  );
}

/**
 * Follows the run on its own, so that progress draws only this part again and not all the buttons.
 */
function BarStatus({ node: { run } }: { readonly node: NodeStore }) {
  const words = useDesignerTexts();
  const status = useValue(run.status$);
  const progress = useValue(run.progress$);
  const count = useValue(run.successCount$);
  // Must stay below the hooks, which React needs in the same number at each render.
  if (status === "idle") return null;
  const text = statusText(words, { status, progress, count });
  return (
    <span className={styles.status} role="status" aria-label={text} {...tooltipProps(text, "top")}>
      <StatusIcon status={status} progress={progress} />
    </span>
  );
}

/**
 * Expects an action with choices, which the bar checks before it picks this button.
 */
function ChoicesButton({ action }: { readonly action: NodeAction }) {
  return (
    <Menu>
      <MenuTrigger render={<MiniButton label={action.label} icon={action.icon} />} />
      <MenuContent className={look.designer}>
        <ActionItems actions={action.choices!} />
      </MenuContent>
    </Menu>
  );
}

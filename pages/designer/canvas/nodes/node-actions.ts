/*
 * Turns the operations that a place offers into a list of labelled actions, ready to be shown as
 * buttons or menu items. The node has a say as well: some actions are left out while it has a
 * problem, and the one for skipping comes from its manifest rather than from the operations.
 */
import type { DesignerTranslate } from "#/pages/designer/core/designer-texts";
import type { NodeStore } from "#/pages/designer/core/graph/node-store";

export interface NodeAction {
  /**
   * Tells actions apart in a list. The float bar also finds the settings by it, so "$nodeSetting"
   * must be the same in both places.
   */
  readonly key: string;
  readonly label: string;
  readonly icon: string;
  readonly danger?: boolean;
  /**
   * Its answer is ignored by the float bar, so it may be a promise.
   */
  readonly onClick?: () => unknown;
  /** To choose from, in place of a click. */
  readonly choices?: readonly NodeAction[];
}

/** What a place offers for a node. What is absent isn't offered there. */
export interface NodeOperations {
  readonly convertToBlock?: () => unknown;
  readonly duplicate?: () => unknown;
  readonly viewSource?: () => unknown;
  readonly openBlock?: () => unknown;
  /** Leads to the outside services that the block works with. */
  readonly connections?: NodeAction | undefined;
  readonly toggleSettings?: () => unknown;
  readonly openDocumentation?: () => unknown;
  readonly delete?: () => unknown;
}

/** What people can do with a node, in the order in which every menu shows it. */
export function nodeActions(
  words: DesignerTranslate,
  { meta, problem$ }: NodeStore,
  operations: NodeOperations,
): readonly NodeAction[] {
  // The cells are only peeked at, so the list is a snapshot. Whoever shows it must follow the
  // skipping and the problem and call again when they change.
  const { ignore } = meta.manifest.$$;
  const isSkipped = ignore.peek() === true;
  const isThere = problem$.peek() === undefined;
  const actions: readonly (NodeAction | false | undefined)[] = [
    operations.convertToBlock && {
      key: "$convertToSharedBlock",
      label: words("nodeActions.convertToSharedBlock"),
      icon: "i-codicon:package",
      onClick: operations.convertToBlock,
    },
    operations.duplicate && {
      key: "$duplicate",
      label: words("nodeActions.duplicate"),
      icon: "i-codicon:copy",
      onClick: operations.duplicate,
    },
    isThere &&
      meta.manifest.writable && {
        key: "$skip",
        label: words(isSkipped ? "nodeActions.skipDisable" : "nodeActions.skipEnable"),
        icon: isSkipped ? "i-carbon:view-off" : "i-carbon:view",
        // Uses the state from when the list was made, so a click does what the label says. Turning
        // it off clears the value instead of storing false.
        onClick: () => ignore.set(isSkipped ? undefined : true),
      },
    operations.viewSource && {
      key: "$openSharedBlockCode",
      label: words("nodeActions.openSharedBlockCode"),
      icon: "i-codicon:code",
      onClick: operations.viewSource,
    },
    operations.openBlock && {
      key: "$configSharedBlock",
      label: words("nodeActions.configSharedBlock"),
      icon: "i-codicon:layers",
      onClick: operations.openBlock,
    },
    operations.connections,
    isThere &&
      operations.toggleSettings && {
        key: "$nodeSetting",
        label: words("nodeActions.nodeSetting"),
        icon: "i-codicon:settings",
        onClick: operations.toggleSettings,
      },
    isThere &&
      operations.openDocumentation && {
        key: "$openDocumentation",
        label: words("nodeActions.openDocumentation"),
        icon: "i-codicon:book",
        onClick: operations.openDocumentation,
      },
    operations.delete && {
      key: "$delete",
      label: words("nodeActions.delete"),
      icon: "i-codicon:trash",
      danger: true,
      onClick: operations.delete,
    },
  ];
  // Conditions that don't hold have left false or undefined in the list. Dropping them keeps the
  // order of the rest.
  return actions.filter((action): action is NodeAction => Boolean(action));
}

/*
 * Draws the icon, name and description of one item in the quick pick, passing foreign texts
 * through shownLine first.
 */
import clsx from "clsx";
import { shownLine } from "#/base/foreign-text/shown-line";
import type { QuickPickItem } from "#/pages/designer/core/add-node/quick-pick-item";
import { DesignerIcon } from "#/pages/kit/icons/designer-icon";
import styles from "./block-quick-pick.module.css";

/**
 * Keys are in lower case because the lookup lowers the item's data: "Python" and "python" get the
 * same icon.
 */
const scriptIcons = new Map([
  ["typescript", ":skill-icons:typescript:"],
  ["javascript", ":skill-icons:javascript:"],
  ["python", ":logos:python:"],
]);

interface QuickPickLabelProps {
  readonly item: QuickPickItem;
  readonly hideDescription: boolean;
}

/** What the menu shows of something that can be added. */
export function QuickPickLabel({ item, hideDescription }: QuickPickLabelProps) {
  const { type, icon, data = "" } = item;
  // A missing description becomes an empty text, which leaves both the second line of the tooltip
  // and the small print away. With hideDescription the tooltip still has it.
  const [label, description] = [shownLine(item.label), shownLine(item.description ?? "")];
  // An icon of the item's own wins. The language counts for scriptlets only, and an unknown one
  // leaves src undefined, so that the plain icon steps in.
  const src = icon ?? (type === "scriptlet" ? scriptIcons.get(data.toLowerCase()) : undefined);
  const plain = type === "slot" ? "i-codicon:symbol-interface" : "i-codicon:symbol-method";
  return (
    <>
      <DesignerIcon
        src={src}
        className={styles.icon}
        fallback={<i className={clsx(plain, styles.icon)} aria-hidden />}
      />
      <span className={styles.label} title={description ? `${label}\n${description}` : label}>
        {label}
      </span>
      {!hideDescription && description && <small className={styles.description}>{description}</small>}
    </>
  );
}

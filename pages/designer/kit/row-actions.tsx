import clsx from "clsx";
import { createContext, type ReactNode, useContext } from "react";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { MiniButton } from "./mini-button";
import styles from "./row-actions.module.css";

/** Something that a click does with a row. */
interface RowAction {
  readonly title: string;
  /** The class of an icon. */
  readonly icon: string;
  readonly disabled?: boolean;
  /** What it opens is open. */
  readonly "aria-pressed"?: boolean;
  readonly onClick: () => void;
}

/** Adds something after the row. */
export function addAction(title: string, isAllowed: boolean, onClick: () => void): RowAction {
  return { title, icon: "i-tabler:square-rounded-plus", disabled: !isAllowed, onClick };
}

/** Removes what the row is about. */
export function removeAction(title: string, isAllowed: boolean, onClick: () => void): RowAction {
  return { title, icon: "i-tabler:square-rounded-minus", disabled: !isAllowed, onClick };
}

export interface RowActionsProps {
  readonly actions?: readonly RowAction[];
  readonly suffix?: ReactNode;
}

/** Takes the actions of all rows inside away, and what stands behind them. */
export const RowActionsHiddenContext = createContext(false);

export function RowActions({ actions = [], suffix }: RowActionsProps) {
  if (useContext(RowActionsHiddenContext)) return null;
  return (
    <div className={clsx(styles.actions, designerClasses.noDrag)}>
      {actions.map(({ title, ...button }) => (
        <MiniButton key={title} label={title} {...button} />
      ))}
      {suffix}
    </div>
  );
}

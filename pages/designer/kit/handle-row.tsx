import clsx from "clsx";
import type { DragEvent, ReactNode } from "react";
import { designerAttributes, designerClasses } from "#/pages/designer/core/page-markers";
import { useTranslate } from "#/pages/kit/use-translate";
import { MiniButton } from "./mini-button";
import { RowActions, type RowActionsProps } from "./row-actions";
import { TreeLines } from "./tree-lines";
import styles from "./handle-row.module.css";

interface HandleRowProps extends RowActionsProps {
  readonly name?: ReactNode;
  readonly value?: ReactNode;
  /** Where the row stands in its tree, as `TreeLines` draws it. */
  readonly level?: string;
  /** The last one below its parent. */
  readonly isLast?: boolean;
  /** Whether the rows below it show; without it there are none. */
  readonly expanded?: boolean | undefined;
  readonly onExpandedChange?: (isExpanded: boolean) => void;
  /** Stands before the arrow. */
  readonly arrowPrefix?: ReactNode;
  readonly prefix?: ReactNode;
  /** Floats outside the node. */
  readonly beside?: ReactNode;
  /** The value takes the place of the name too. */
  readonly valueOnly?: boolean;
  /** As high as its value. Other rows are all of one height. */
  readonly resizable?: boolean;
  readonly className?: string | undefined;
  readonly onDragOver?: (event: DragEvent) => void;
}

/** A row of a node: a name, a value, and what can be done with them. */
export function HandleRow(props: HandleRowProps) {
  const { name, value, level = "", isLast = true, expanded, valueOnly = false, resizable = false } = props;
  const t = useTranslate();
  return (
    <div
      className={clsx(
        designerClasses.handleRow,
        expanded && designerClasses.expandedHandleRow,
        styles.row,
        valueOnly && styles.valueOnly,
        !resizable && styles.fixedHeight,
        props.className,
      )}
      {...{ [designerAttributes.level]: level.length }}
      onDragOver={props.onDragOver}
    >
      <div className={styles.name}>
        {props.prefix}
        <TreeLines level={level} isLast={isLast} />
        <span className={styles.arrowCell}>
          {props.arrowPrefix}
          {expanded !== undefined && (
            <MiniButton
              label={t(expanded ? "collapse" : "expand")}
              icon={expanded ? "i-tabler:chevron-down" : "i-tabler:chevron-right"}
              className={styles.arrow}
              disabled={!props.onExpandedChange}
              aria-expanded={expanded}
              onClick={() => props.onExpandedChange?.(!expanded)}
            />
          )}
        </span>
        {!valueOnly && <div className={styles.content}>{name}</div>}
      </div>
      <div className={clsx(styles.value, styles.content)}>{value}</div>
      <RowActions actions={props.actions} suffix={props.suffix} />
      {props.beside}
    </div>
  );
}

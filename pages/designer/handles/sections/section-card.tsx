import clsx from "clsx";
import type { ComponentProps, ReactNode } from "react";
import { shownLine } from "#/base/foreign-text/shown-line";
import { designerAttributes, designerClasses } from "#/pages/designer/core/page-markers";
import type { SectionType } from "#/pages/designer/core/section-type";
import { DesignerButton } from "#/pages/designer/kit/designer-button";
import { DesignerLabel } from "#/pages/designer/kit/designer-label";
import styles from "./section-card.module.css";

export interface SectionAction {
  readonly title: string;
  /** The class of an icon. */
  readonly icon: string;
  readonly count?: number;
  readonly active?: boolean;
  readonly disabled?: boolean;
  readonly onClick: () => void;
}

type DropEvents = Pick<ComponentProps<"section">, "onDragOver" | "onDragLeave" | "onDrop">;

interface SectionCardProps extends DropEvents {
  readonly type?: SectionType;
  readonly icon: string;
  readonly title: string;
  readonly titleSuffix?: ReactNode;
  readonly help?: string | undefined;
  readonly actions?: readonly SectionAction[];
  readonly isFolded?: boolean;
  /** Without it, the section can't be folded or unfolded. */
  readonly onToggle?: (() => void) | undefined;
  /** Stands before the title, even when the node is seen from far away. */
  readonly prefix?: ReactNode;
  /** Stands behind the actions. */
  readonly suffix?: ReactNode;
  readonly isWrong?: boolean;
  readonly children?: ReactNode;
}

/** A part of a node: its title, what can be done with it, and what it holds. */
export function SectionCard(props: SectionCardProps) {
  const { type, icon, titleSuffix, help, actions = [], isFolded = false, onToggle } = props;
  const title = shownLine(props.title);
  const heading = (
    <>
      <i className={icon} aria-hidden />
      <span className={styles.title}>{title}</span>
      {titleSuffix}
    </>
  );
  return (
    <section
      role="group" // each node has some, too many for a list of the page's parts
      className={clsx(styles.card, props.isWrong && styles.wrong)}
      aria-label={title}
      {...(type && { [designerAttributes.section]: type })}
      onDragOver={props.onDragOver}
      onDragLeave={props.onDragLeave}
      onDrop={props.onDrop}
    >
      <header className={clsx(styles.head, designerClasses.nodeDragHandle)}>
        {props.prefix}
        {onToggle ? (
          <button type="button" className={styles.heading} aria-expanded={!isFolded} onClick={onToggle}>
            {heading}
          </button>
        ) : (
          <span className={styles.heading}>{heading}</span>
        )}
        {help && <DesignerLabel help={help}>{null}</DesignerLabel>}
        {actions.map(({ title: name, icon: actionIcon, ...button }) => (
          <DesignerButton
            key={name}
            title={name}
            titlePlacement="top"
            aria-label={name}
            prefix={<i className={actionIcon} aria-hidden />}
            {...button}
          />
        ))}
        {props.suffix}
      </header>
      {!isFolded && <div className={styles.content}>{props.children}</div>}
    </section>
  );
}

/*
 * Stands for a value that is edited elsewhere, and toggles the `collapsed$` cell that it shares
 * through the store.
 */
import { DesignerButton } from "#/pages/designer/kit/designer-button";
import { useValue } from "#/pages/kit/use-value";
import type { ValueEditorProps } from "./value-editor";
import { lineText } from "./value-text";
import styles from "./value-widget.module.css";

/** A long text or an object in one line. The rows below edit it, and open and close here. */
export function FoldedValueButton(props: ValueEditorProps) {
  const { store, value, onClear, isOption = false } = props;
  const isCollapsed = useValue(store.collapsed$);
  const isExpandable = useValue(store.isExpandable$);
  // The name for screen readers takes the first 100 characters at most; the title has the whole
  // line. With nothing to expand, a click does nothing and no expanded state is announced.
  const text = lineText(value);
  return (
    <DesignerButton
      className={isOption ? undefined : styles.wide}
      aria-label={`${props.label}: ${text.slice(0, 100)}`}
      aria-expanded={isExpandable ? !isCollapsed : undefined}
      title={isOption ? undefined : text}
      onClick={() => isExpandable && store.collapsed$.set(!isCollapsed)}
      onClear={onClear}
    >
      {isOption ? <i className={isCollapsed ? "i-bx:expand-alt" : "i-bx:collapse-alt"} aria-hidden /> : text}
    </DesignerButton>
  );
}

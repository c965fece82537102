import clsx from "clsx";
import { type ReactNode, useEffect, useRef } from "react";
import { shownLine } from "#/base/foreign-text/shown-line";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { Bubble } from "#/pages/kit/tooltip";
import { useHasLines } from "#/pages/kit/use-has-lines";
import { ClearButton } from "./clear-button";
import { selectAllOnClick } from "./select-all-on-click";
import { tooltipProps } from "./tooltip-props";
import { useDesignerTexts } from "./use-designer-texts";
import { type TextEntry, useTextEntry } from "./use-text-entry";
import { watchHeight } from "./watch-height";
import controls from "#/pages/kit/fields/control.module.css";
import styles from "./designer-input.module.css";

export interface DesignerInputProps extends TextEntry {
  readonly placeholder?: string;
  readonly title?: string;
  readonly id?: string;
  readonly "aria-label"?: string;
  readonly disabled?: boolean;
  readonly readOnly?: boolean;
  /** Has the focus from the start, with all its text selected. */
  readonly autoFocus?: boolean;
  readonly inputMode?: "decimal" | "numeric";
  /** What is wrong with the entry. */
  readonly warning?: string | undefined;
  readonly prefix?: ReactNode;
  readonly suffix?: ReactNode;
  /** Adds a button that takes the value away. */
  readonly onClear?: (() => void) | undefined;
  /** Looks like plain text until somebody edits it. */
  readonly quiet?: boolean;
  readonly monospace?: boolean;
  /** A click into the field selects its text. With "double", a single one belongs to what lies around the field. */
  readonly selects?: "click" | "double";
  /** Several lines. It grows with its text. */
  readonly multiline?: boolean;
  /** In pixels, for several lines: as high as the user has made it, and between which heights it grows by itself. */
  readonly height?: number | undefined;
  readonly minHeight?: number;
  readonly maxHeight?: number;
  /** Lets the user change the height. */
  readonly onResize?: (height: number) => void;
  readonly className?: string | undefined;
}

/** A text on the canvas. */
export function DesignerInput(props: DesignerInputProps) {
  const hasLines = useHasLines(props.value);
  // Where there is room for one line, the others show while somebody edits them.
  if (!hasLines || props.multiline) return <Field {...props} />;
  return <Field key="folded" title={props.value} {...props} multiline isFolded />;
}

function Field({ isFolded, ...props }: DesignerInputProps & { readonly isFolded?: boolean }) {
  const { warning, prefix, suffix, selects, multiline = false, readOnly = false, disabled = false } = props;
  const onClear = readOnly || disabled ? undefined : props.onClear;
  const { element, ref, isFocused, isShortened } = useTextEntry(props);
  const isTooLong = isFocused && isShortened;
  const frame = useRef<HTMLDivElement>(null);
  useEffect(() => {
    if (props.autoFocus) ref.current!.select();
  }, [ref, props.autoFocus]);
  const isMasked = selects === "double" && !isFocused && !disabled;
  const field = {
    ...element,
    id: props.id,
    title: props.title && shownLine(props.title),
    placeholder: props.placeholder,
    disabled,
    readOnly: readOnly || isShortened,
    inputMode: props.inputMode,
    "aria-label": props["aria-label"],
    "aria-invalid": warning ? true : undefined,
    className: clsx(styles.field, props.monospace && styles.monospace),
    autoComplete: "off",
    autoCorrect: "off",
    autoCapitalize: "off",
    spellCheck: false,
  };
  return (
    <div
      ref={frame}
      className={clsx(
        controls.control,
        styles.frame,
        props.quiet && styles.quiet,
        multiline && styles.multiline,
        isFolded && styles.folded,
        isFocused && [designerClasses.noDrag, designerClasses.noWheel],
        props.className,
      )}
      data-disabled={disabled || undefined}
      {...(isFocused ? {} : tooltipProps(warning, "top"))}
    >
      {prefix}
      {multiline ? (
        <textarea
          {...field}
          rows={1}
          style={{
            height: props.height,
            minHeight: props.minHeight,
            maxHeight: props.height ? undefined : props.maxHeight,
          }}
          data-resizable={props.onResize ? "" : undefined}
          onPointerDown={props.onResize && ((down) => watchHeight(down.currentTarget, props.onResize!))}
        />
      ) : (
        <input type="text" {...field} onPointerDown={selects === "click" ? selectAllOnClick : undefined} />
      )}
      {isMasked && (
        <div
          className={styles.mask}
          title={props.title}
          onDoubleClick={() => {
            ref.current!.focus();
            if (!readOnly) ref.current!.select();
          }}
        />
      )}
      {onClear && <ClearButton isOver onClear={onClear} />}
      {onClear && suffix && <span className={styles.separator} />}
      {suffix}
      {(isTooLong || (warning && isFocused)) && (
        <Bubble anchor={frame} side="top">
          {isTooLong ? <TooLong /> : warning}
        </Bubble>
      )}
    </div>
  );
}

function TooLong() {
  const words = useDesignerTexts();
  return words("inputHandleEditor.textTooLong");
}

/*
 * Edits a path as text, with a button that opens a dialog if one is available. Outside of typing
 * the field shows a short form; focus switches it to the whole path, so that edits start from the
 * full text.
 */
import { useEffect, useState } from "react";
import { DesignerInput } from "#/pages/designer/kit/designer-input";
import { MiniButton } from "#/pages/designer/kit/mini-button";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { shortPath } from "#/pages/flow/handles/path-dialog";
import { useValue } from "#/pages/kit/use-value";
import { usePathDialog } from "./use-path-dialog";
import type { ValueEditorProps } from "./value-editor";
import { valueText } from "./value-text";
import { warningText } from "./warning-text";

/** A file or folder, to type or to choose. */
export function PathValueInput(props: ValueEditorProps) {
  const { value, disabled, write, onClear } = props;
  const words = useDesignerTexts();
  const warning = useValue(props.store.warning$);
  // May be missing, and then there is no button, just the text field. The button is also left out
  // when the value can't be edited.
  const choosePath = usePathDialog(props);
  const [isTyping, setTyping] = useState(false);
  const path = valueText(value);
  // This has to wait for the render after focus, because a selection made earlier would cover the
  // short text. It depends on `isTyping` alone; running on each edit, it would select the text
  // again after every key.
  useEffect(() => {
    // The whole path has just taken the place of its last name.
    if (isTyping && document.activeElement instanceof HTMLInputElement) document.activeElement.select();
  }, [isTyping]);
  return (
    <DesignerInput
      aria-label={props.label}
      selects="click"
      value={isTyping ? path : shortPath(path)}
      title={path}
      readOnly={disabled}
      quiet={disabled}
      warning={warning && warningText(words, warning)}
      onFocus={() => setTyping(true)}
      onBlur={() => setTyping(false)}
      onChange={write}
      onClear={onClear}
      suffix={
        choosePath &&
        !disabled && (
          <MiniButton
            label={words(`preset.${props.kind === "file" ? "file" : "dir"}`)}
            icon={
              props.kind === "file"
                ? "i-lets-icons:file-dock-search-light"
                : "i-lets-icons:folder-search-light"
            }
            onClick={() => void choosePath(path)}
          />
        )
      }
    />
  );
}

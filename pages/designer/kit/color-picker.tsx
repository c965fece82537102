/*
 * Shows a colour and lets the user change it by panel, typed code, sliders or a pick from the
 * screen. All of these go through `change`, which reads the text, drops what is no colour and
 * calls `onChange` with a normalised code. The type decides which controls appear and whether
 * translucency is kept.
 */
import clsx from "clsx";
import { designerClasses } from "#/pages/designer/core/page-markers";
import type { ColorType } from "#/pages/flow/model/color-type";
import { ColourInput } from "#/pages/kit/fields/colour-input";
import { useLanguage } from "#/pages/kit/use-translate";
import kitWords from "#/texts/source/tables/kit";
import { tableTranslate } from "#/texts/table-translate";
import { ClearButton } from "./clear-button";
import { nextColorType, readHex, writeHex } from "./color";
import { ColorChannels } from "./color-channels";
import { colorCode } from "./css-color";
import { DesignerButton } from "./designer-button";
import { DesignerInput } from "./designer-input";
import { MiniButton } from "./mini-button";
import { useDesignerTexts } from "./use-designer-texts";
import styles from "./color-picker.module.css";
import look from "./designer-theme.module.css";

interface ColorPickerProps {
  /** A code, or what style sheets call a colour. Any other text counts as none. */
  readonly value: string | undefined;
  /**
   * Receives upper-case codes with "#": eight digits for "HEX8", six for the other types.
   */
  readonly onChange: (code: string) => void;
  /** How it is edited. "HEX8" may be translucent. */
  readonly type?: ColorType | undefined;
  /**
   * Without it the type is shown on a disabled button.
   */
  readonly onTypeChange?: ((type: ColorType) => void) | undefined;
  readonly onClear?: (() => void) | undefined;
  readonly disabled?: boolean;
  readonly "aria-label"?: string;
}

/** What the picker begins with where there is no colour yet. */
const defaultDesignerColor = "#7D7FE9";

/** A colour. Nothing is written until the user chooses one. */
export function ColorPicker(props: ColorPickerProps) {
  const { value, onChange, type = "HEX", onTypeChange, onClear, disabled = false } = props;
  const words = useDesignerTexts();
  const kit = tableTranslate(kitWords, useLanguage());
  const colour = readHex(colorCode(value ?? ""));
  // Empty for all types but "HEX8", so that a translucency in the value is left out of the code. A
  // "HEX8" colour without one counts as opaque.
  const alpha = type === "HEX8" ? (colour?.alpha ?? "FF") : "";
  // Undefined without a readable colour; "tomato" becomes "#FF6347".
  const code = colour && writeHex(colour.rgb, alpha);

  /** Takes any code; one without a translucency keeps the one there is. */
  function change(typed: string): void {
    const text = colorCode(typed);
    const next = readHex(text);
    // Half-typed codes such as "#12345" end here, and the value stays as it was.
    if (!next) return;
    // Only four or eight digits carry a translucency. With "#12345680" as a "HEX8" value, "#abc"
    // gives "#AABBCC80", but "#abc8" gives "#AABBCC88". The test looks at `text` and not at
    // `typed`, so "rgb(0 0 0 / 50%)", which `colorCode` turns into eight digits, brings its own
    // too.
    const isWhole = /^#?([\da-f]{4}|[\da-f]{8})$/i.test(text.trim());
    onChange(writeHex(next.rgb, type === "HEX8" && isWhole ? next.alpha : alpha));
  }

  return (
    <span className={clsx(styles.row, designerClasses.noDrag)}>
      <ColourInput
        aria-label={props["aria-label"]}
        value={code}
        alpha={type === "HEX8"}
        disabled={disabled}
        onChange={change}
        panelClassName={look.designer}
      >
        <div className={styles.tools}>
          <DesignerButton
            disabled={!onTypeChange}
            title={words("inputHandleEditor.widget.color.type")}
            onClick={() => onTypeChange?.(nextColorType(type))}
          >
            {type}
          </DesignerButton>
          {eyeDropper && (
            <MiniButton
              label={kit("pickFromScreen")}
              icon="i-mdi:eyedropper"
              onClick={() => void eyeDropper().then(change, () => {})} // the user may think better of it
            />
          )}
        </div>
        {type === "RGB" || type === "HSV" ? (
          <ColorChannels type={type} value={code ?? defaultDesignerColor} onChange={change} />
        ) : (
          <DesignerInput monospace aria-label={kit("colourCode")} value={code ?? ""} onChange={change} />
        )}
      </ColourInput>
      {onClear && !disabled && <ClearButton isOver onClear={onClear} />}
    </span>
  );
}

interface EyeDropper {
  open(): Promise<{ readonly sRGBHex: string }>;
}

/**
 * Not every browser has an `EyeDropper`. Where it is absent, `eyeDropper` is undefined and its
 * button isn't drawn.
 */
const { EyeDropper: SystemEyeDropper } = globalThis as { EyeDropper?: new () => EyeDropper };
/**
 * The promise rejects when the user cancels, which the caller has to handle.
 */
const eyeDropper = SystemEyeDropper && (async () => (await new SystemEyeDropper().open()).sRGBHex);

import clsx from "clsx";
import { type CSSProperties, type ReactNode, useId, useState } from "react";
import { HexAlphaColorPicker, HexColorInput, HexColorPicker } from "react-colorful";
import { shownLine } from "#/base/foreign-text/shown-line";
import kitWords from "#/texts/source/tables/kit";
import { tableTranslate } from "#/texts/table-translate";
import { Popover, PopoverContent, PopoverTrigger } from "../popover";
import { useLanguage } from "../use-translate";
import { useField } from "./use-field";
import styles from "./colour-input.module.css";
import controls from "./control.module.css";

interface ColourInputProps {
  /** Such as "#7D7FE9", with two more digits where it may be translucent. */
  readonly value: string | undefined;
  readonly onChange: (colour: string) => void;
  readonly alpha?: boolean;
  /** Takes the place of the field for the code. */
  readonly children?: ReactNode;
  /** On the panel that opens. */
  readonly panelClassName?: string;
  readonly disabled?: boolean;
  readonly "aria-label"?: string;
}

/** Where the area begins without a code: what it can't read would make no colour at all of the first drag. */
const firstColour = "#7D7FE9";

/** A colour, from an area or by its code. */
export function ColourInput(props: ColourInputProps) {
  const { value, onChange, alpha = false, children, panelClassName, ...button } = props;
  const words = tableTranslate(kitWords, useLanguage());
  const [isOpen, setOpen] = useState(false);
  const entryId = useId();
  const Picker = alpha ? HexAlphaColorPicker : HexColorPicker;
  const code = /^#?[\da-f]{3,8}$/i.exec(value ?? "")?.[0];
  const change = (colour: string) => onChange(colour.toUpperCase());
  return (
    <Popover open={isOpen} onOpenChange={setOpen}>
      <PopoverTrigger className={controls.control} {...useField(entryId)} {...button}>
        {value && <span className={styles.swatch} style={{ "--colour": value } as CSSProperties} />}
        <span id={entryId} className={controls.value} data-placeholder={value ? undefined : ""}>
          {value === undefined ? words("chooseColour") : shownLine(value).toUpperCase()}
        </span>
      </PopoverTrigger>
      <PopoverContent
        label={words("chooseColour")}
        align="start"
        className={clsx(styles.panel, panelClassName)}
      >
        <Picker color={code ?? firstColour} onChange={change} />
        {children ?? (
          <HexColorInput
            prefixed
            alpha={alpha}
            className={controls.control}
            aria-label={words("colourCode")}
            color={code ?? ""}
            onChange={change}
          />
        )}
      </PopoverContent>
    </Popover>
  );
}

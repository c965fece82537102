/*
 * Keeps whether a popover is open and puts the icon picker inside it. The popover's own changes
 * and the picker's three callbacks all end in the same state setter. A choice or an upload closes
 * the popover first and then goes on to the caller, while a cancel only closes it.
 */
import { type ReactElement, useState } from "react";
import iconPicker from "#/texts/source/tables/icon-picker";
import { tableTranslate } from "#/texts/table-translate";
import { lazyView } from "../lazy-module";
import { Popover, PopoverContent, PopoverTrigger } from "../popover";
import { useLanguage } from "../use-translate";
import type { IconPickerProps } from "./icon-picker";

/**
 * Draws nothing until its module is there, so the fixed width and height of the popover hold the
 * room for it.
 */
const IconPicker = lazyView(async () => (await import("./icon-picker")).IconPicker);

interface IconPickerPopoverProps extends Omit<IconPickerProps, "onCancel"> {
  /** The button that opens it. */
  readonly children: ReactElement;
  readonly placement?: "top" | "bottom";
}

/** A button with the icon picker beside it. A choice closes the picker. */
export function IconPickerPopover(props: IconPickerPopoverProps) {
  const { children, placement = "bottom", onChange, onUpload, ...picker } = props;
  const t = tableTranslate(iconPicker, useLanguage());
  const [isOpen, setIsOpen] = useState(false);
  return (
    <Popover open={isOpen} onOpenChange={setIsOpen}>
      <PopoverTrigger render={children} />
      <PopoverContent
        label={t("icon")}
        side={placement}
        sideOffset={4}
        style={{ width: 274, height: 336, padding: 0 }}
      >
        <IconPicker
          {...picker}
          onChange={(icon) => {
            setIsOpen(false);
            onChange(icon);
          }}
          onUpload={(image) => {
            setIsOpen(false);
            // Callers that take no pictures may leave this handler out.
            onUpload?.(image);
          }}
          onCancel={() => setIsOpen(false)}
        />
      </PopoverContent>
    </Popover>
  );
}

import { type ReactElement, useState } from "react";
import { lazyView } from "../lazy-module";
import { Popover, PopoverContent, PopoverTrigger } from "../popover";
import type { IconPickerProps } from "./icon-picker";

const IconPicker = lazyView(async () => (await import("./icon-picker")).IconPicker);

interface IconPickerPopoverProps extends Omit<IconPickerProps, "onCancel"> {
  /** The button that opens it. */
  readonly children: ReactElement;
  readonly placement?: "top" | "bottom";
}

/** A button with the icon picker beside it. A choice closes the picker. */
export function IconPickerPopover(props: IconPickerPopoverProps) {
  const { children, placement = "bottom", onChange, onUpload, ...picker } = props;
  const [isOpen, setIsOpen] = useState(false);
  return (
    <Popover open={isOpen} onOpenChange={setIsOpen}>
      <PopoverTrigger render={children} />
      <PopoverContent side={placement} sideOffset={4} style={{ width: 274, height: 336, padding: 0 }}>
        <IconPicker
          {...picker}
          onChange={(icon) => {
            setIsOpen(false);
            onChange(icon);
          }}
          onUpload={(image) => {
            setIsOpen(false);
            onUpload?.(image);
          }}
          onCancel={() => setIsOpen(false)}
        />
      </PopoverContent>
    </Popover>
  );
}

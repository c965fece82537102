/*
 * Shows the chosen option on a button and all options in a popup, and reports the value that is
 * picked. The kit is given plain values and tells options apart by them, so two options must not
 * share one. The open state is left to the kit, as nothing else here has to close the popup.
 */
import { Select as Kit } from "@base-ui/react/select";
import clsx from "clsx";
import { HeldKeyGuard } from "../held-key-guard";
import { ChosenOption } from "./chosen-option";
import type { Option } from "./option";
import { OptionText } from "./option-text";
import { useField } from "./use-field";
import popups from "../popup.module.css";
import controls from "./control.module.css";
import styles from "./select.module.css";

/**
 * `SearchSelect` extends these props, so a change here reaches both.
 */
export interface SelectProps<Value extends string> {
  readonly value: Value | undefined;
  readonly options: readonly Option<Value>[];
  readonly onChange: (value: Value) => void;
  /** Stands there while nothing is chosen. */
  readonly placeholder?: string;
  readonly disabled?: boolean;
  readonly "aria-label"?: string;
  readonly className?: string;
}

/** One of a handful of things. A letter leads to what begins with it. */
export function Select<Value extends string>(props: SelectProps<Value>) {
  const { value, options, onChange, placeholder, className } = props;
  // Goes to the root instead of the trigger, and only where the component has no `disabled` of its
  // own.
  const { disabled, ...field } = useField();
  // Finds nothing for undefined or for a value that no option has; the button then gets the
  // placeholder alone.
  const chosen = options.find((option) => option.value === value);
  // Undefined is turned into null, because undefined would make the kit keep a value of its own
  // instead of following the caller's. A null that comes back is not reported.
  return (
    <Kit.Root
      value={value ?? null}
      items={options}
      modal={false}
      disabled={props.disabled ?? disabled ?? false}
      onValueChange={(next) => next !== null && onChange(next)}
    >
      <Kit.Trigger className={clsx(controls.control, className)} aria-label={props["aria-label"]} {...field}>
        <ChosenOption option={chosen} placeholder={placeholder} />
      </Kit.Trigger>
      <Kit.Portal>
        <Kit.Positioner className={popups.layer} align="start" sideOffset={4} alignItemWithTrigger={false}>
          <Kit.Popup className={clsx(popups.panel, popups.menu, styles.popup)}>
            <Kit.List>
              {options.map((option) => (
                <Kit.Item
                  key={option.value}
                  value={option.value}
                  label={option.label}
                  disabled={option.disabled}
                  className={clsx(popups.item, styles.option)}
                >
                  <OptionText option={option} />
                  <Kit.ItemIndicator className={styles.mark}>
                    <i className="i-hugeicons:tick-02" aria-hidden />
                  </Kit.ItemIndicator>
                </Kit.Item>
              ))}
            </Kit.List>
          </Kit.Popup>
          <HeldKeyGuard />
        </Kit.Positioner>
      </Kit.Portal>
    </Kit.Root>
  );
}

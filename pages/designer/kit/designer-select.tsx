/*
 * Builds a select for one value and one for several on the same button and menu. Each works out
 * what the button shows, which options are chosen and what a choice does, then hands this to
 * `SelectButton`. Neither keeps the value itself: a choice goes to `onChange`, and the caller
 * passes the new value back.
 */
import { shownLine } from "#/base/foreign-text/shown-line";
import type { Option } from "#/pages/kit/fields/option";
import { DesignerButton } from "./designer-button";
import { optionOf } from "./option-group";
import { OptionMenu, type OptionMenuProps } from "./option-menu";
import { useDesignerTexts } from "./use-designer-texts";

/**
 * The omitted props are the ones that the selects below set themselves, so callers cannot pass
 * them.
 */
interface SelectLook<Value extends string> extends Omit<
  OptionMenuProps<Value>,
  "chosen" | "onChoose" | "multiple" | "children"
> {
  readonly "aria-label"?: string;
  readonly disabled?: boolean;
  readonly danger?: boolean;
  /** Stands where nothing is chosen. */
  readonly placeholder?: string;
  /** Adds a button that takes the choice away. */
  readonly onClear?: (() => void) | undefined;
  readonly className?: string;
}

interface DesignerSelectProps<Value extends string> extends SelectLook<Value> {
  readonly value: Value | undefined;
  readonly onChange: (value: Value) => void;
}

/** One of several things. Choosing it again changes nothing. */
export function DesignerSelect<Value extends string>({
  value,
  onChange,
  ...select
}: DesignerSelectProps<Value>) {
  // A value that has no option leaves `shown` undefined: the placeholder appears and the menu
  // marks nothing.
  const shown = optionOf(select.options, value);
  const choose = (next: Value) => next !== value && onChange(next);
  return <SelectButton {...select} shown={shown} chosen={shown ? [shown.value] : []} onChoose={choose} />;
}

interface DesignerMultiSelectProps<Value extends string> extends SelectLook<Value> {
  readonly value: readonly Value[];
  readonly onChange: (value: readonly Value[]) => void;
}

/** Any number of things. */
export function DesignerMultiSelect<Value extends string>({
  value,
  onChange,
  ...select
}: DesignerMultiSelectProps<Value>) {
  const words = useDesignerTexts();
  // With three values the button shows their number; with one it shows that option, icon included.
  // The made-up option only lends its label, as `chosen` is passed on its own.
  const shown =
    value.length > 1
      ? { value: "", label: words("components.numOptions", { count: value.length }) }
      : optionOf(select.options, value[0]);
  // Builds a new array and leaves `value` as it is. From ["a", "b"], choosing "a" gives ["b"], and
  // choosing "c" gives ["a", "b", "c"], so values stand in the order they were chosen.
  const toggle = (option: Value) =>
    onChange(value.includes(option) ? value.filter((other) => other !== option) : [...value, option]);
  return <SelectButton {...select} shown={shown} multiple chosen={value} onChoose={toggle} />;
}

interface SelectButtonProps<Value extends string>
  extends SelectLook<Value>, Pick<OptionMenuProps<Value>, "chosen" | "onChoose" | "multiple"> {
  readonly shown: Option | undefined;
}

function SelectButton<Value extends string>(props: SelectButtonProps<Value>) {
  const {
    shown,
    disabled,
    danger = false,
    placeholder,
    onClear,
    className,
    "aria-label": label,
    ...menu
  } = props;
  // An `aria-label` replaces a button's content as its name, so the choice is added to it: "Mode"
  // with "Fast" chosen reads "Mode: Fast".
  const shownLabel = shown && shownLine(shown.label);
  return (
    <OptionMenu {...menu}>
      {(opener) => (
        <DesignerButton
          {...opener}
          dropDown
          disabled={disabled}
          variant={danger ? "danger" : "outline"}
          className={className}
          aria-label={label && shownLabel ? `${label}: ${shownLabel}` : label}
          prefix={shown?.icon && <i className={shown.icon} aria-hidden />}
          onClear={onClear}
        >
          {shownLabel ?? placeholder}
        </DesignerButton>
      )}
    </OptionMenu>
  );
}

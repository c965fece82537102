/*
 * Lets the user set a number by dragging a bar, pressing arrows or buttons, or typing. Each way
 * ends in change, which fits the number into the range before onChange gets it. The value itself
 * stays with the caller, and the only state here is whether the bar is replaced by a text field. A
 * click on the bar, Enter or the space bar opens that field, and leaving it brings the bar back.
 */
import clsx from "clsx";
import { type CSSProperties, type KeyboardEvent, useRef, useState } from "react";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { usePointerDrag } from "#/pages/kit/use-pointer-drag";
import { useLanguage } from "#/pages/kit/use-translate";
import kitWords from "#/texts/source/tables/kit";
import { tableTranslate } from "#/texts/table-translate";
import { DesignerInput } from "./designer-input";
import { MiniButton } from "./mini-button";
import { fitRange, formatStepNumber, rangeProgress, type ValueRange } from "./range-value";
import styles from "./range-input.module.css";

interface RangeInputProps extends ValueRange {
  readonly value: number;
  readonly onChange: (value: number) => void;
  /** Stands at the left of the bar. */
  readonly label: string;
  readonly disabled?: boolean;
}

const keySteps = new Map([
  ["ArrowLeft", -1],
  ["ArrowDown", -1],
  ["ArrowRight", 1],
  ["ArrowUp", 1],
]);

/** A number as a bar: drag it, step with the arrows, or click to type. */
export function RangeInput({ value, onChange, label, disabled = false, ...range }: RangeInputProps) {
  const { min = 0, max = Infinity, step } = range;
  const words = tableTranslate(kitWords, useLanguage());
  // Empty while the text field stands in for the bar. That is why the focus returns only in the
  // next frame, when the bar has been drawn again.
  const bar = useRef<HTMLDivElement>(null);
  const [isTyping, setTyping] = useState(false);
  const shown = formatStepNumber(value, step);

  const change = (next: number) => onChange(fitRange(next, range));
  // Without a step, or with 0, one step is 1, and Shift makes it five times as large. From 1 in
  // steps of 0.5, Shift with the right arrow gives 1 + 1 * 5 * 0.5 = 3.5.
  const stepBy = (steps: number, isLarge: boolean) => change(value + steps * (isLarge ? 5 : 1) * (step || 1));
  const startDrag = usePointerDrag({
    slack: 2,
    onStart({ currentTarget }) {
      // The full bar stands for the full range: from 0 to 200 on a bar 100 pixels wide, each pixel
      // counts 2. A range without an end, or with no width, has no such scale and moves by 1 per
      // pixel.
      const width = max - min;
      return { value, scale: Number.isFinite(width) && width ? width / currentTarget.offsetWidth : 1 };
    },
    // Reckons from the value at the start, not from the last one, so that rounding to steps
    // doesn't add up during a drag.
    onMove: ({ x }, start) => change(start.value + x * start.scale),
    onEnd: (hasMoved) => hasMoved || setTyping(true),
  });

  function handleKey(event: KeyboardEvent): void {
    // Undefined for other keys and never 0, so a plain truth check is enough.
    const steps = keySteps.get(event.key);
    if (steps) stepBy(steps, event.shiftKey);
    else if (event.key === "Enter" || event.key === " ") setTyping(true);
    else return;
    // Reached only by keys that were used here, so the arrows don't scroll the page and Tab still
    // works.
    event.preventDefault();
  }

  function type(text: string): void {
    // Number("") is 0, so an emptied field would set the value to 0 without this check. Half-typed
    // text such as "-" gives NaN too and changes nothing.
    const number = text.trim() === "" ? NaN : Number(text);
    if (Number.isFinite(number)) change(number);
  }

  if (isTyping && !disabled) {
    return (
      <DesignerInput
        autoFocus
        inputMode="decimal"
        aria-label={label}
        prefix={label}
        value={shown}
        onChange={type}
        onBlur={() => setTyping(false)}
        onKeyLeave={() => requestAnimationFrame(() => bar.current?.focus())}
      />
    );
  }
  return (
    <div className={clsx(styles.range, designerClasses.noDrag)} data-disabled={disabled || undefined}>
      <MiniButton
        tabIndex={-1}
        label={words("decrease")}
        icon="i-codicon:chevron-left"
        disabled={disabled}
        onClick={({ shiftKey }) => stepBy(-1, shiftKey)}
      />
      <div
        ref={bar}
        role="slider"
        tabIndex={disabled ? -1 : 0}
        aria-label={label}
        aria-valuenow={value}
        aria-valuemin={min}
        aria-valuemax={Number.isFinite(max) ? max : undefined}
        aria-disabled={disabled || undefined}
        className={styles.bar}
        style={{ "--progress": rangeProgress(value, min, max) } as CSSProperties}
        onPointerDown={disabled ? undefined : startDrag}
        onKeyDown={disabled ? undefined : handleKey}
      >
        <span>{label}</span>
        <span>{shown}</span>
      </div>
      <MiniButton
        tabIndex={-1}
        label={words("increase")}
        icon="i-codicon:chevron-right"
        disabled={disabled}
        onClick={({ shiftKey }) => stepBy(1, shiftKey)}
      />
    </div>
  );
}

/*
 * Shows a moment on a button that opens a calendar, a clock or both, as the caller asks. Each pick
 * goes to `onChange` as a whole date, and the next pick builds on the value that the caller hands
 * back. That is why the day can be chosen first and the time after it in the same panel. The
 * buttons at the foot close the panel through `finish`.
 */
import clsx from "clsx";
import { useId, useRef, useState } from "react";
import kitWords from "#/texts/source/tables/kit";
import { tableTranslate } from "#/texts/table-translate";
import { Button } from "../button";
import { Popover, PopoverContent, PopoverTrigger } from "../popover";
import { useLanguage, useTranslate } from "../use-translate";
import { Calendar, findCurrentDay } from "./calendar";
import { dayOf } from "./calendar-days";
import { Clock } from "./clock";
import { useField } from "./use-field";
import controls from "./control.module.css";
import styles from "./date-time-input.module.css";

interface DateTimeInputProps {
  readonly value: Date | undefined;
  readonly onChange: (date: Date) => void;
  /** Where the present isn't chosen like any other moment. */
  readonly onNow?: () => void;
  readonly showDate: boolean;
  readonly showTime: boolean;
  /** Adds a button that takes the value away. */
  readonly onClear?: () => void;
  readonly disabled?: boolean;
  readonly "aria-label"?: string;
  readonly popupClassName?: string | undefined;
}

/** A day, a time, or both. Each choice counts at once. */
export function DateTimeInput(props: DateTimeInputProps) {
  const { value, onChange, showDate, showTime, onClear, disabled, "aria-label": label } = props;
  // The default reads the time when the button is pressed, not when the component is drawn.
  const { onNow = () => onChange(new Date()) } = props;
  const t = useTranslate();
  const language = useLanguage();
  const words = tableTranslate(kitWords, language);
  const [isOpen, setOpen] = useState(false);
  const entryId = useId();
  // Spread onto the button before `disabled` is set there, so the component's own prop goes first
  // and the field's state counts where none is given.
  const field = useField(entryId);
  const panel = useRef<HTMLDivElement>(null);
  const finish = (change: () => void) => {
    setOpen(false);
    change();
  };
  const invitation = words(showDate ? "chooseDate" : "chooseTime");
  // Written in the viewer's own time zone, the same that `withDay` reckons in. With "h23" midnight
  // reads 00:00:00 in any language.
  const shown = value?.toLocaleString(language, {
    ...(showDate && { dateStyle: "medium" }),
    ...(showTime && { timeStyle: "medium", hourCycle: "h23" }),
  });
  return (
    <Popover open={isOpen} onOpenChange={setOpen}>
      <PopoverTrigger
        className={clsx(controls.control, styles.entry)}
        title={shown}
        {...field}
        disabled={disabled ?? field.disabled}
        aria-label={label && shown ? `${label}: ${shown}` : label}
      >
        <span id={entryId} className={controls.value} data-placeholder={value ? undefined : ""}>
          {shown ?? invitation}
        </span>
        <i className={showDate ? "i-hugeicons:calendar-03" : "i-hugeicons:clock-01"} aria-hidden />
      </PopoverTrigger>
      <PopoverContent
        ref={panel}
        label={invitation}
        align="start"
        className={clsx(styles.panel, props.popupClassName)}
        initialFocus={() => findCurrentDay(panel.current) ?? panel.current!.querySelector("[role=listbox]")}
      >
        <div className={styles.parts}>
          {showDate && (
            <Calendar
              value={value && dayOf(value)}
              onChange={(day) => {
                onChange(withDay(value, day));
                // While a clock stands beside the calendar the panel stays open for the time. With
                // the day alone the choice is complete, and it closes.
                setOpen(showTime);
              }}
            />
          )}
          {showTime && <Clock value={value} onChange={onChange} onDone={() => setOpen(false)} />}
        </div>
        <footer className={styles.foot}>
          <Button variant="quiet" small onClick={() => finish(onNow)}>
            {words(showTime ? "now" : "today")}
          </Button>
          {onClear && (
            <Button variant="quiet" small disabled={!value} onClick={() => finish(onClear)}>
              {t("clear")}
            </Button>
          )}
        </footer>
      </PopoverContent>
    </Popover>
  );
}

/**
 * Moves a time to another day; while there is no value yet, undefined brings in the default, the
 * present time. "T00:00" makes the day start in local time: the bare day would mean midnight UTC,
 * which west of Greenwich still belongs to the day before. From 14:05:09 and "2027-01-31" comes
 * January 31, 14:05:09, with no milliseconds.
 */
function withDay(time = new Date(), day: string): Date {
  const date = new Date(`${day}T00:00`);
  date.setHours(time.getHours(), time.getMinutes(), time.getSeconds());
  return date;
}

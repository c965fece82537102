/*
 * Shows a day on a button that opens a calendar, and hands the choice to the caller as a day or as
 * undefined. The value stays with the caller; what is kept here is whether the panel is open. Days
 * of the calendar and both buttons below it end in `choose`, which closes the panel and reports.
 */
import clsx from "clsx";
import { useId, useRef, useState } from "react";
import kitWords from "#/texts/source/tables/kit";
import { tableTranslate } from "#/texts/table-translate";
import { Button } from "../button";
import { Popover, PopoverContent, PopoverTrigger } from "../popover";
import { useLanguage, useTranslate } from "../use-translate";
import { Calendar, findCurrentDay } from "./calendar";
import { type Day, today } from "./calendar-days";
import controls from "./control.module.css";
import styles from "./date-input.module.css";
import { useField } from "./use-field";

interface DateInputProps {
  /** Such as "2027-01-31". */
  readonly value: Day | undefined;
  readonly onChange: (day: Day | undefined) => void;
  readonly disabled?: boolean;
  readonly "aria-label"?: string;
  readonly className?: string;
}

/** A day, from a calendar. */
export function DateInput({ value, onChange, className, ...button }: DateInputProps) {
  const t = useTranslate();
  const language = useLanguage();
  const words = tableTranslate(kitWords, language);
  const [isOpen, setOpen] = useState(false);
  const entryId = useId();
  const field = useField(entryId);
  // Needed when the panel opens: `findCurrentDay` looks inside this element for the day that gets
  // the focus.
  const panel = useRef<HTMLDivElement>(null);
  const choose = (day: Day | undefined) => {
    setOpen(false);
    onChange(day);
  };
  // A day such as "2027-01-31" is parsed as midnight UTC, so it is formatted in UTC as well. In
  // the zone of New York the same moment would read January 30. Undefined passes through, and the
  // invitation to choose takes its place.
  const shown =
    value &&
    new Intl.DateTimeFormat(language, { dateStyle: "medium", timeZone: "UTC" }).format(new Date(value));
  return (
    <Popover open={isOpen} onOpenChange={setOpen}>
      <PopoverTrigger className={clsx(controls.control, className)} {...field} {...button}>
        <span id={entryId} className={controls.value} data-placeholder={value ? undefined : ""}>
          {shown ?? words("chooseDate")}
        </span>
        <i className="i-hugeicons:calendar-03" aria-hidden />
      </PopoverTrigger>
      <PopoverContent
        align="start"
        ref={panel}
        className={styles.panel}
        initialFocus={() => findCurrentDay(panel.current)}
      >
        <Calendar value={value} onChange={choose} />
        <footer className={styles.foot}>
          <Button variant="quiet" small onClick={() => choose(today())}>
            {words("today")}
          </Button>
          <Button variant="quiet" small disabled={!value} onClick={() => choose(undefined)}>
            {t("clear")}
          </Button>
        </footer>
      </PopoverContent>
    </Popover>
  );
}

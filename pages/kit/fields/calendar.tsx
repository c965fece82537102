/*
 * Draws six weeks around a current day and reports a chosen day through `onChange`. The current
 * day is the calendar's own state: it decides which month is shown and which button Tab reaches,
 * while `value` only marks what is chosen. Keys and the month buttons move the current day, and
 * only a click on a day calls `onChange`. After a key the focus follows to the new day; after a
 * month button it stays where it was.
 */
import clsx from "clsx";
import { type KeyboardEvent, useEffect, useRef, useState } from "react";
import kitWords from "#/texts/source/tables/kit";
import { tableTranslate } from "#/texts/table-translate";
import { IconButton } from "../icon-button";
import { useLanguage } from "../use-translate";
import { addDays, addMonths, type Day, today, weeksOfMonth } from "./calendar-days";
import styles from "./calendar.module.css";

interface CalendarProps {
  readonly value: Day | undefined;
  readonly onChange: (day: Day) => void;
}

const monthButtons = [
  { label: "previousYear", months: -12, icon: "i-hugeicons:arrow-left-double" },
  { label: "previousMonth", months: -1, icon: "i-hugeicons:arrow-left-01" },
  { label: "nextMonth", months: 1, icon: "i-hugeicons:arrow-right-01" },
  { label: "nextYear", months: 12, icon: "i-hugeicons:arrow-right-double" },
] as const;

/** The day that the keyboard begins with. */
export function findCurrentDay(panel: HTMLElement | null): HTMLElement | null {
  // Exactly one day has the tab index 0. The search is kept to the grid because the month buttons
  // before it can take the focus too.
  return panel?.querySelector("[role=grid] [tabindex='0']") ?? null;
}

/** The days of a month. The arrows lead from day to day, the page keys from month to month. */
export function Calendar({ value, onChange }: CalendarProps) {
  const language = useLanguage();
  const words = tableTranslate(kitWords, language);
  // `value` is read only at the first render; a later change moves the mark but not the month in
  // view.
  const [current, setCurrent] = useState(value ?? today());
  const currentButton = useRef<HTMLButtonElement>(null);
  // Set by a key and cleared by the effect. Without it, the first render and the month buttons
  // would also pull the focus into the grid.
  const isMoving = useRef(false);
  // The focus must wait for the render, as the new day may lie in a month that wasn't drawn
  // before. By then the ref points to its button.
  useEffect(() => {
    if (isMoving.current) currentButton.current?.focus();
    isMoving.current = false;
  }, [current]);

  // A `Day` parses as midnight UTC, so it has to be formatted in UTC as well: in a zone west of
  // it, "2027-03-01" would read as the last of February.
  const format = (day: Day, options: Intl.DateTimeFormatOptions) =>
    new Intl.DateTimeFormat(language, { ...options, timeZone: "UTC" }).format(new Date(day));
  // Weeks begin with Monday in Chinese and with Sunday in other languages.
  const weeks = weeksOfMonth(current, language.startsWith("zh") ? 1 : 0);

  function handleKey(event: KeyboardEvent): void {
    const next = dayAfterKey(current, event.key);
    // Other keys keep their default, so that Enter and Space still click the focused day and Tab
    // leaves the grid.
    if (!next) return;
    // Otherwise arrows and page keys would scroll as well.
    event.preventDefault();
    isMoving.current = true;
    setCurrent(next);
  }

  return (
    <div className={styles.calendar}>
      <header className={styles.head}>
        {monthButtons.map(({ label, months, icon }) => (
          <IconButton
            key={label}
            icon={icon}
            label={words(label)}
            tooltip={false}
            onClick={() => setCurrent(addMonths(current, months))}
          />
        ))}
        <span className={styles.month} aria-live="polite">
          {format(current, { year: "numeric", month: "long" })}
        </span>
      </header>
      <div role="grid" onKeyDown={handleKey}>
        <div role="row" className={styles.week}>
          {weeks[0]!.map((day) => (
            <span key={day} role="columnheader" className={styles.weekday}>
              {format(day, { weekday: "narrow" })}
            </span>
          ))}
        </div>
        {weeks.map((week) => (
          <div key={week[0]} role="row" className={styles.week}>
            {week.map((day) => (
              <span key={day} role="gridcell" aria-selected={day === value}>
                <button
                  type="button"
                  ref={day === current ? currentButton : undefined}
                  tabIndex={day === current ? 0 : -1}
                  aria-label={format(day, { dateStyle: "full" })}
                  aria-current={day === today() ? "date" : undefined}
                  className={clsx(styles.day, day.slice(0, -3) !== current.slice(0, -3) && styles.outside)}
                  data-chosen={day === value || undefined}
                  onClick={() => onChange(day)}
                >
                  {Number(day.slice(-2))}
                </button>
              </span>
            ))}
          </div>
        ))}
      </div>
    </div>
  );
}

/**
 * Up and down move by a whole week, which keeps the column. Page keys keep the date where the
 * month has it: from January 31, PageDown leads to the last of February.
 */
function dayAfterKey(day: Day, key: string): Day | undefined {
  switch (key) {
    case "ArrowLeft":
      return addDays(day, -1);
    case "ArrowRight":
      return addDays(day, 1);
    case "ArrowUp":
      return addDays(day, -7);
    case "ArrowDown":
      return addDays(day, 7);
    case "PageUp":
      return addMonths(day, -1);
    case "PageDown":
      return addMonths(day, 1);
    default:
      return undefined;
  }
}

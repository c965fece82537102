/*
 * Draws the options of one question as radio buttons or checkboxes, with a last row for an answer
 * in the user's own words. It keeps no choice itself: what is checked or typed comes in as
 * `choice`, and each change goes out as a whole new one. Up and down move the focus between the
 * rows without choosing, while other keys bubble on to whatever is around it.
 */
import { type KeyboardEvent, useId, useRef } from "react";
import { shownLine } from "#/base/foreign-text/shown-line";
import { TextInput } from "#/pages/kit/fields/text-input";
import { InSteps } from "#/pages/kit/in-steps";
import { useTranslate } from "#/pages/kit/use-translate";
import { TextLines } from "#/pages/preview/plain-text";
import { type Choice, choose, otherChoice, type Question } from "./question-answers";
import styles from "./question-choices.module.css";

/** Takes many lines, so that fewer such answers are in sight. */
const longLabel = 500;

interface QuestionChoicesProps {
  /**
   * Goes into the name of the inputs, which makes the radio buttons of one question a group.
   */
  readonly index: number;
  readonly question: Question;
  /** Several questions are easier to tell apart by a few words each. */
  readonly hasHeader: boolean;
  readonly choice: Choice;
  /**
   * Typing must hand on the same `chosen` array, as the panel tells a new choice by a new array.
   */
  readonly onChange: (choice: Choice) => void;
}

/** One question with what one can answer, and room for an answer of one's own. */
export function QuestionChoices({ index, question, hasHeader, choice, onChange }: QuestionChoicesProps) {
  const t = useTranslate();
  const id = useId();
  const group = useRef<HTMLDivElement>(null);
  const isOther = choice.chosen.includes(otherChoice);
  // The value of the last row is `otherChoice` and not its label, so an option that happens to
  // read the same stays a different answer.
  const rows = [
    ...question.options.map(({ label, description }) => ({ value: label, label, description })),
    {
      value: otherChoice,
      label: t("askUserQuestion.other"),
      description: t("askUserQuestion.specifyOwnAnswer"),
    },
  ];

  /** The arrows only move: what one meets on the way isn't chosen. */
  function handleKey(event: KeyboardEvent<HTMLInputElement>): void {
    // Undefined for other keys, which keep their usual effect.
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
    if (!step) return;
    // By default an arrow among radio buttons also checks the one it reaches.
    event.preventDefault();
    // The text field is left out, since it belongs to the last row and isn't a row of its own.
    const inputs = [...group.current!.querySelectorAll<HTMLInputElement>("input:not([type=text])")];
    // Wraps at both ends. With four rows, down from the last gives 4 % 4 = 0, the first; up from
    // the first gives -1, which `at` reads as the last.
    inputs.at((inputs.indexOf(event.currentTarget) + step) % inputs.length)!.focus();
  }

  return (
    <div className={styles.question}>
      {hasHeader && question.header !== question.question && (
        <div className={styles.header}>{shownLine(question.header)}</div>
      )}
      <h2 id={id}>
        <TextLines text={question.question} />
      </h2>
      <div ref={group} role="group" aria-labelledby={id} className={styles.choices}>
        <InSteps
          items={rows}
          lines={2}
          draw={({ value, label, description }) => (
            <label
              key={value}
              className={styles.choice}
              data-other={value === otherChoice || undefined}
              data-long={label.length > longLabel || undefined}
            >
              <input
                type={question.multiSelect ? "checkbox" : "radio"}
                name={`ask-user-question-${index}`}
                value={value}
                checked={choice.chosen.includes(value)}
                onChange={() => onChange(choose(question, choice, value))}
                onKeyDown={handleKey}
              />
              <span>
                <TextLines text={label} />
              </span>
              {description && <small>{shownLine(description)}</small>}
            </label>
          )}
        />
        {isOther && (
          <TextInput
            autoFocus
            maxLength={200}
            placeholder={t("askUserQuestion.typeYourAnswer")}
            value={choice.otherText}
            onChange={(otherText) => onChange({ ...choice, otherText })}
          />
        )}
      </div>
    </div>
  );
}

/*
 * Shows which model is to answer, and sliders for how it does. The value is first completed with
 * defaults, and moving a slider hands on the whole set with one field replaced, so the first move
 * on an empty input already writes a full value.
 */
import { ControlGroup } from "#/pages/kit/fields/control-group";
import { useLanguage, useTranslate } from "#/pages/kit/use-translate";
import type { InputEntryProps } from "./input-entry";
import { modelParametersOf } from "./model-parameters";
import styles from "./llm-model-input.module.css";

/**
 * `name` is the field that a slider reads and writes. `max` and `step` reach the range input
 * through the rest of the entry, while `digits` only shapes the output: in English 0.5 reads 0.50.
 */
const sliders = [
  { name: "temperature", label: "applets.llmModel.temperature", max: 1, step: 0.01, digits: 2 },
  { name: "top_p", label: "applets.llmModel.topP", max: 1, step: 0.01, digits: 2 },
  { name: "max_tokens", label: "applets.llmModel.maxTokens", max: 128_000, step: 1000, digits: 0 },
] as const;

/** How a language model is to answer. */
export function LLMModelInput({ value, disabled, onChange }: InputEntryProps) {
  const t = useTranslate();
  const language = useLanguage();
  // A value of `{ temperature: 0.2 }` keeps its 0.2 and gets the other fields from the defaults; a
  // field that is null counts as left out.
  const parameters = modelParametersOf(value);
  return (
    <ControlGroup className={styles.group}>
      <details className={styles.model}>
        <summary>{`${t("applets.llmModel.model")}: ${parameters.model}`}</summary>
        {sliders.map(({ name, label, digits, ...range }) => (
          <label key={name} className={styles.slider}>
            {t(label)}
            <output>{parameters[name].toLocaleString(language, { minimumFractionDigits: digits })}</output>
            <input
              type="range"
              min={0}
              {...range}
              value={parameters[name]}
              disabled={disabled}
              onChange={({ currentTarget }) =>
                onChange({ ...parameters, [name]: currentTarget.valueAsNumber })
              }
            />
          </label>
        ))}
      </details>
    </ControlGroup>
  );
}

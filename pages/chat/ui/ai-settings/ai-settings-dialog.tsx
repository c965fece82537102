/*
 * Edits the chat's AI settings as a draft and writes them to the store on saving. Each setting but
 * the model has a value and a separate _enable_ flag; the switch changes the flag alone, so a
 * value survives being switched off and on again. The three numeric settings are drawn from one
 * table, with their limits taken from the store's module. Cancelling closes at once, while the
 * dialog's own closing passes through the leave handler, which knows whether the draft has
 * changed.
 */
import { useState } from "react";
import { deepEqual } from "#/base/equality";
import { Button } from "#/pages/kit/button";
import { Dialog } from "#/pages/kit/dialog";
import { Field } from "#/pages/kit/fields/field";
import { NumberInput } from "#/pages/kit/fields/number-input";
import { TextInput } from "#/pages/kit/fields/text-input";
import { useLeaveDraft } from "#/pages/kit/use-leave-draft";
import { useTranslate } from "#/pages/kit/use-translate";
import { aiNumberSettings, type AISettingsStore, type ChatAISettings } from "../../data/ai-settings-store";
import { MarkdownEditor } from "./markdown-editor";
import { OptionalSetting } from "./optional-setting";
import styles from "./ai-settings-dialog.module.css";

interface AISettingsDialogProps {
  readonly settings: AISettingsStore;
  readonly onClose: () => void;
}

/**
 * The names double as keys of the settings: "topP" leads to the value topP, the flag _enable_topP
 * and the limits in aiNumberSettings. A new entry needs all three. One without a step leaves that
 * to NumberInput.
 */
const numbers = [
  { name: "temperature", label: "chat.ai-settings.temperature", step: 0.01 },
  { name: "topP", label: "chat.ai-settings.top-p", step: 0.01 },
  { name: "maxOutputTokens", label: "chat.ai-settings.maxOutputTokens" },
] as const;

/** The model that answers, and how. What is switched off keeps its value and isn't sent. */
export function AISettingsDialog({ settings, onClose }: AISettingsDialogProps) {
  const t = useTranslate();
  // Read once and without subscribing, so the draft and the comparison keep the same starting
  // point for as long as the dialog is open, whatever happens in the store.
  const [stored] = useState(() => settings.$.formInitialValues$.peek());
  const [values, setValues] = useState<ChatAISettings>(stored);
  // Merges into the values of the current render, so changes that belong together should go into
  // one call.
  const change = (changes: Partial<ChatAISettings>) => setValues({ ...values, ...changes });
  const title = t("chat.ai-settings.title");
  const leave = useLeaveDraft(!deepEqual(values, stored), title, onClose);

  function save(): void {
    // A number that was taken away stays as it was.
    const { temperature = stored.temperature, topP = stored.topP } = values;
    // Defaults in destructuring apply to undefined alone, so a 0 that the user entered is kept.
    // With 0.7 stored, an emptied temperature is saved as 0.7.
    const { maxOutputTokens = stored.maxOutputTokens } = values;
    // The three numbers come after the spread because they have to override the undefined that
    // values may still hold.
    settings.updatePersistedSettings({ ...values, temperature, topP, maxOutputTokens });
    onClose();
  }

  return (
    <Dialog
      title={title}
      width={520}
      onClose={leave}
      actions={
        <>
          <Button onClick={onClose}>{t("chat.ai-settings.cancel")}</Button>
          <Button variant="primary" data-ai-settings-save onClick={save}>
            {t("chat.ai-settings.save")}
          </Button>
        </>
      }
    >
      <div className={styles.form} data-ai-settings-dialog>
        <Field label={t("chat.ai-settings.model")}>
          <TextInput
            name="modelId"
            spellCheck={false}
            value={values.modelId}
            onChange={(modelId) => change({ modelId })}
          />
        </Field>
        {numbers.map(({ name, label, ...step }) => (
          <OptionalSetting
            key={name}
            label={t(label)}
            isOn={values[`_enable_${name}`]}
            onToggle={(isOn) => change({ [`_enable_${name}`]: isOn })}
          >
            <NumberInput
              aria-label={t(label)}
              name={name}
              min={aiNumberSettings[name].min}
              max={aiNumberSettings[name].max}
              {...step}
              value={values[name]}
              onChange={(value) => change({ [name]: value })}
            />
          </OptionalSetting>
        ))}
        <OptionalSetting
          label={t("chat.ai-settings.system-prompt")}
          isOn={values._enable_systemPrompt}
          onToggle={(isOn) => change({ _enable_systemPrompt: isOn })}
        >
          <MarkdownEditor
            label={t("chat.ai-settings.system-prompt")}
            placeholder={t("chat.ai-settings.system-prompt-placeholder")}
            value={values.systemPrompt ?? ""}
            onChange={(systemPrompt) => change({ systemPrompt })}
          />
        </OptionalSetting>
      </div>
    </Dialog>
  );
}

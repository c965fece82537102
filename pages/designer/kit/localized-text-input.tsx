import { useContext } from "react";
import type { Writable } from "#/base/cell";
import { DesignerInput, type DesignerInputProps } from "./designer-input";
import { TranslateButton } from "./translate-button";
import { TranslationsContext } from "./translation-editing";
import { useDisplayedText } from "./use-displayed-text";
import { useTextChange } from "./use-text-change";

interface LocalizedTextInputProps extends Omit<DesignerInputProps, "value" | "onChange" | "onCommit"> {
  /** What is stored: a text, or the key of a translated one as "%key%". */
  readonly text$: Writable<string | undefined>;
  /** Writes once the user has finished, and now and then before, but not at every edit. */
  readonly commits?: boolean;
  /** The key that a new translation gets, if it is free. */
  readonly keyHint?: string;
  /** Where people read it in another language than that of the interface. */
  readonly language?: string | undefined;
}

/** A text that a package can bring in several languages. People read and write it in theirs. */
export function LocalizedTextInput(props: LocalizedTextInputProps) {
  const { text$, commits = false, keyHint, language, ...input } = props;
  const editing = useContext(TranslationsContext);
  const translations = editing?.translations;
  const shown = useDisplayedText(text$, language);
  const change = useTextChange();
  const write = (text: string) =>
    translations ? change(() => translations.setField(text$, text, language)) : text$.set(text);
  const canTranslate = editing && !input.readOnly && !input.disabled;
  return (
    <DesignerInput
      title={shown}
      {...input}
      value={shown}
      {...(commits ? { onCommit: write, keepsTyping: true } : { onChange: write })}
      suffix={
        <>
          {canTranslate && (
            <TranslateButton editing={editing} text$={text$} keyHint={keyHint} multiline={input.multiline} />
          )}
          {input.suffix}
        </>
      }
    />
  );
}

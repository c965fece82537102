/*
 * Edits the text of one key in one language and can fill it from the other language. Typed and
 * generated texts take the same way into the table, through the text change wrapper.
 */
import { otherTableLanguage, type TableLanguage } from "#/pages/flow/model/translations/translation-tables";
import { useAction } from "#/pages/kit/use-action";
import { DesignerInput } from "./designer-input";
import { DesignerLabel } from "./designer-label";
import { MiniButton } from "./mini-button";
import { setTranslation, type TranslationEditing } from "./translation-editing";
import { useDesignerTexts } from "./use-designer-texts";
import { useTextChange } from "./use-text-change";

interface TranslationRowProps {
  readonly editing: TranslationEditing;
  readonly translationKey: string;
  readonly language: TableLanguage;
  /**
   * Empty if the table has no text for the key; only then can one be generated.
   */
  readonly text: string;
  /** The text in the other language. */
  readonly other: string;
  readonly autoFocus: boolean;
  readonly multiline: boolean | undefined;
}

/** A text in one language. An empty one can be made from the other. */
export function TranslationRow(props: TranslationRowProps) {
  const { editing, translationKey, language, text, other, autoFocus, multiline } = props;
  const { translations, translate } = editing;
  const words = useDesignerTexts();
  const { isBusy, run } = useAction();
  const change = useTextChange();
  // Replaces the entry of this language alone; the other table stays as it is.
  const write = (next: string) =>
    change(() => setTranslation(translations.tables[language], translationKey, next));
  // The assertion holds because the button that runs this is rendered only where translate exists.
  // If translating fails, the await throws before anything is written.
  const generate = async () => write(await translate!(other, otherTableLanguage(language), language));
  // The button needs a translator, an empty text here and a text to start from, so it goes away
  // once a result has been written.
  return (
    <>
      <DesignerLabel>{words(`l10n.${language}`)}</DesignerLabel>
      <DesignerInput
        aria-label={words(`l10n.${language}`)}
        placeholder={words("inputHandleEditor.unset")}
        value={text}
        keepsTyping
        onCommit={write}
        autoFocus={autoFocus}
        multiline={multiline}
        suffix={
          translate &&
          !text &&
          other && (
            <MiniButton
              label={words("l10n.generateTranslation")}
              icon={isBusy ? "i-codicon:loading is-spinning" : "i-codicon:sparkle"}
              aria-busy={isBusy}
              onClick={() => void run(generate)}
            />
          )
        }
      />
    </>
  );
}

/*
 * Edits the key of a text and its wording in English and Chinese. Typing in the key field only
 * changes a draft that the parent holds; a commit renames the key, and the new one comes back as a
 * prop through the field. Both rows read from the live tables, and each gets the other's text as a
 * source for translating.
 */
import type { Writable } from "#/base/cell";
import type { DesignerTranslate } from "#/pages/designer/core/designer-texts";
import { textIn } from "#/pages/flow/model/translations/translation-tables";
import { useValue } from "#/pages/kit/use-value";
import { DesignerInput } from "./designer-input";
import { DesignerLabel } from "./designer-label";
import { renameTranslation, type TranslationEditing } from "./translation-editing";
import { TranslationRow } from "./translation-row";
import { useDesignerTexts } from "./use-designer-texts";
import { useTextChange } from "./use-text-change";

interface TranslationPanelProps {
  readonly editing: TranslationEditing;
  readonly text$: Writable<string | undefined>;
  readonly translationKey: string;
  /** What the user has made of the key so far. An empty one ends the translation when the panel closes. */
  readonly typedKey: string | undefined;
  /**
   * Undefined drops the draft, so the field shows the real key again. An empty string is kept, for
   * the parent to act on when the panel closes.
   */
  readonly onTypeKey: (key: string | undefined) => void;
  readonly multiline: boolean | undefined;
}

/** The key of a text, and the text in each language. */
export function TranslationPanel(props: TranslationPanelProps) {
  // Leaving the key field drops any draft but an empty one. So "__proto__", which renaming
  // ignores, gives way to the old key, while "" stays along with its warning.
  const { editing, text$, translationKey, typedKey, onTypeKey, multiline } = props;
  const { tables } = editing.translations;
  const words = useDesignerTexts();
  const change = useTextChange();
  // A language without this key counts as empty, just like one whose text is "".
  const texts = {
    en: textIn(useValue(tables.en), translationKey) ?? "",
    "zh-CN": textIn(useValue(tables["zh-CN"]), translationKey) ?? "",
  };
  // Focus goes to the gap: Chinese if only that is missing, otherwise English, also when both are
  // filled or both empty.
  const first = texts.en && !texts["zh-CN"] ? "zh-CN" : "en";
  const row = { editing, translationKey, multiline };
  return (
    <>
      <DesignerLabel>{words("l10n.translateKey")}</DesignerLabel>
      <DesignerInput
        monospace
        aria-label={words("l10n.translateKey")}
        value={typedKey ?? translationKey}
        warning={warningOf(typedKey, words)}
        onChange={onTypeKey}
        onCommit={(key) => change(() => renameTranslation(editing, text$, translationKey, key))}
        onBlur={() => typedKey === "" || onTypeKey(undefined)}
        onClear={() => onTypeKey("")}
      />
      <TranslationRow
        {...row}
        language="en"
        text={texts.en}
        other={texts["zh-CN"]}
        autoFocus={first === "en"}
      />
      <TranslationRow
        {...row}
        language="zh-CN"
        text={texts["zh-CN"]}
        other={texts.en}
        autoFocus={first === "zh-CN"}
      />
    </>
  );
}

/**
 * Undefined means that nothing was typed, which needs no warning. The two keys warned about are
 * those that renameTranslation refuses.
 */
function warningOf(key: string | undefined, words: DesignerTranslate): string | undefined {
  if (key === "") return words("l10n.emptyKey");
  return key === "__proto__" ? words("l10n.invalidKey") : undefined;
}

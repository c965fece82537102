/*
 * Shows two localized inputs over an in-memory set of translations, one starting with a reference
 * to a key and the other with plain text. The context hands both inputs the same tables and a
 * pretended translator, and each row prints the raw content of its field.
 */
import { useState } from "react";
import { cell } from "#/base/cell";
import { sleep } from "#/base/sleep";
import { PackageTranslations } from "#/pages/flow/model/translations/package-translations";
import { Specimen } from "#/pages/kit/showcase/specimen";
import { useI18n } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { LocalizedTextInput } from "../localized-text-input";
import { type TranslationEditing, TranslationsContext } from "../translation-editing";
import { ShowcaseRow } from "./showcase-row";

/**
 * Takes a second, so that the busy state can be seen. A text with "!" fails; otherwise "天气" to
 * "en" gives "天气 in English".
 */
const pretend: TranslationEditing["translate"] = async (text, _, to) => {
  await sleep(1000);
  if (text.includes("!")) throw new Error("The translator is busy.");
  return to === "en" ? `${text} in English` : `${text}的中文`;
};

export function TranslatedTexts() {
  const { lang$ } = useI18n();
  // The initializer runs for the first render only. Building this at each render would drop the
  // edited tables and give the context a new value every time.
  const [editing] = useState(() => {
    const translations = new PackageTranslations("/package", lang$, true);
    translations.tables["zh-CN"].set({ weather: "天气" });
    translations.tables.en.set({ weather: "Weather" });
    return { translations, translate: pretend };
  });
  return (
    <TranslationsContext value={editing}>
      <Specimen title="Texts in two languages">
        <Translated label="Translated" first="%weather%" />
        <Translated label="Not translated" first="每天的天气" />
      </Specimen>
    </TranslationsContext>
  );
}

function Translated({ label, first }: { readonly label: string; readonly first: string }) {
  // The cell is made once and then belongs to this row; a later change of the prop would not reach
  // it.
  const [text$] = useState(() => cell<string | undefined>(first));
  return (
    <ShowcaseRow label={label} value={useValue(text$)}>
      <LocalizedTextInput aria-label={label} text$={text$} />
    </ShowcaseRow>
  );
}

import { useContext, useMemo } from "react";
import type { Readable } from "#/base/cell";
import { useValue } from "#/pages/kit/use-value";
import { TranslationsContext } from "./translation-editing";

/** What people read of a text that may stand for a translated one, in the language of the interface or in another. */
export function useDisplayedText(text$: Readable<string | undefined>, language?: string): string | undefined {
  const translations = useContext(TranslationsContext)?.translations;
  return useValue(
    useMemo(() => translations?.display$(text$, language) ?? text$, [translations, text$, language]),
  );
}

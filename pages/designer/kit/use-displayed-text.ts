import { useContext, useMemo } from "react";
import type { Readable } from "#/base/cell";
import { useValue } from "#/pages/kit/use-value";
import { TranslationsContext } from "./translation-editing";

/** What people read of a text that may stand for a translated one. */
export function useDisplayedText(text$: Readable<string | undefined>): string | undefined {
  const translations = useContext(TranslationsContext)?.translations;
  return useValue(useMemo(() => translations?.display$(text$) ?? text$, [translations, text$]));
}

import { createContext, type ReactNode, useContext, useMemo } from "react";
import type { Language } from "#/texts/language";
import type { PageI18n, PageTranslate } from "#/texts/page-texts";
import { useValue } from "./use-value";

interface CurrentTexts {
  readonly i18n: PageI18n;
  readonly t: PageTranslate;
  readonly language: Language;
}

const TextsContext = createContext<CurrentTexts | undefined>(undefined);

interface I18nProviderProps {
  readonly i18n: PageI18n;
  readonly children: ReactNode;
}

/** Gives the views inside it their texts. It alone follows the language: a page may have thousands of views. */
export function I18nProvider({ i18n, children }: I18nProviderProps) {
  const t = useValue(i18n.t$);
  const language = useValue(i18n.lang$);
  const texts = useMemo(() => ({ i18n, t, language }), [i18n, t, language]);
  return <TextsContext value={texts}>{children}</TextsContext>;
}

function useTexts(): CurrentTexts {
  const texts = useContext(TextsContext);
  if (!texts) throw new Error("I18nProvider not found");
  return texts;
}

/** The page's texts themselves, to switch the language or to hand them to a store. */
export function useI18n(): PageI18n {
  return useTexts().i18n;
}

/** Looks texts up in the current language; the view draws again when it changes. */
export function useTranslate(): PageTranslate {
  return useTexts().t;
}

export function useLanguage(): Language {
  return useTexts().language;
}

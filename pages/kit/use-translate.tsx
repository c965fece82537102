import { createContext, type ReactNode, useContext } from "react";
import type { Language } from "#/texts/language";
import type { PageI18n, PageTranslate } from "#/texts/page-texts";
import { useValue } from "./use-value";

const I18nContext = createContext<PageI18n | undefined>(undefined);

interface I18nProviderProps {
  readonly i18n: PageI18n;
  readonly children: ReactNode;
}

/** Gives the views inside it their texts. */
export function I18nProvider({ i18n, children }: I18nProviderProps) {
  return <I18nContext value={i18n}>{children}</I18nContext>;
}

/** The page's texts themselves, to switch the language or to hand them to a store. */
export function useI18n(): PageI18n {
  const i18n = useContext(I18nContext);
  if (!i18n) throw new Error("I18nProvider not found");
  return i18n;
}

/** Looks texts up in the current language; the view draws again when it changes. */
export function useTranslate(): PageTranslate {
  return useValue(useI18n().t$);
}

export function useLanguage(): Language {
  return useValue(useI18n().lang$);
}

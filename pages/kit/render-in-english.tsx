import { render, type RenderResult } from "@testing-library/react";
import type { ReactNode } from "react";
import { createPageI18n } from "#/texts/page-texts";
import { I18nProvider } from "./use-translate";

const i18n = await createPageI18n("en");

/** Shows a view for a test, with its texts in English. */
export function renderInEnglish(view: ReactNode): RenderResult {
  return render(view, { wrapper: ({ children }) => <I18nProvider i18n={i18n}>{children}</I18nProvider> });
}

/*
 * Draws three settings: appearance, language and experimental features. The component keeps no
 * state of its own: hooks read the current values, and a choice goes straight to the preference
 * cells or to `i18n`, which bring it back through the hooks. There is thus nothing to submit or
 * undo.
 */
import { Segmented, Switch } from "antd";
import { type ColorScheme, experimentalEnabled$, prefersColorScheme$ } from "#/pages/client/preferences";
import { useI18n, useLanguage, useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import type { Language } from "#/texts/language";
import styles from "./app.module.css";

/** What the user may choose before there is anything else to see. */
export function App() {
  const t = useTranslate();
  const i18n = useI18n();
  const language = useLanguage();
  const colorScheme = useValue(prefersColorScheme$);
  const experimental = useValue(experimentalEnabled$);
  // The controls are controlled, so they show a choice once its value has changed, not at the
  // click. The language names are not translated, so somebody who can't read the current language
  // still finds their own. Each `aria-labelledby` needs the id of the text beside it.
  return (
    <main className={styles.page}>
      <h1 className={styles.title}>{t("settings.title")}</h1>
      <div className={styles.row}>
        <span id="appearance">{t("settings.appearance")}</span>
        <Segmented<ColorScheme>
          aria-labelledby="appearance"
          value={colorScheme}
          onChange={(scheme) => prefersColorScheme$.set(scheme)}
          options={[
            { value: "auto", label: t("settings.auto") },
            { value: "light", label: t("settings.light") },
            { value: "dark", label: t("settings.dark") },
          ]}
        />
      </div>
      <div className={styles.row}>
        <span id="language">{t("settings.language")}</span>
        <Segmented<Language>
          aria-labelledby="language"
          value={language}
          onChange={(chosen) => void i18n.switchLang(chosen)}
          options={[
            { value: "en", label: "English" },
            { value: "zh-CN", label: "中文" },
          ]}
        />
      </div>
      <div className={styles.row}>
        <span id="experimental">{t("settings.enableExperimental")}</span>
        <Switch
          aria-labelledby="experimental"
          checked={experimental}
          onChange={(on) => experimentalEnabled$.set(on)}
        />
      </div>
    </main>
  );
}

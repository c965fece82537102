/*
 * Lays out the settings as titled sections, each with one control. The controls keep no state of
 * their own: they read a shared preference or the current language and write the choice straight
 * back, so there is nothing to save or submit. What surrounds the page decides the rest, as the
 * way back and the section about updates depend on the layout's context.
 */
import { type ReactNode, useId } from "react";
import { experimentalEnabled$, prefersColorScheme$ } from "#/pages/client/preferences";
import { BackToChat } from "#/pages/kit/back-to-chat";
import { Choice } from "#/pages/kit/fields/choice";
import { Switch } from "#/pages/kit/fields/switch";
import { useLayoutOutletContext } from "#/pages/kit/layout-outlet-context";
import { OverlayScrollbar } from "#/pages/kit/theme/overlay-scrollbar";
import { useI18n, useLanguage, useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { AboutSection } from "./about-section";
import { AccountPanel } from "./account-panel";
import styles from "./settings-page.module.css";

/** The settings, over the whole window. */
export function PageSettings() {
  const t = useTranslate();
  // Can be missing. Without a layout there is no link back to the chat, and without its update
  // service no section about the program.
  const layout = useLayoutOutletContext();
  return (
    <OverlayScrollbar className={styles.scroller}>
      <main className={styles.page}>
        {layout && <BackToChat>{t("settings.subtitle")}</BackToChat>}
        <Section title={t("settings.accountInfo")}>
          <AccountPanel />
        </Section>
        <Section title={t("settings.appearance")}>
          <AppearancePicker />
        </Section>
        <Section title={t("settings.language")}>
          <LanguageSwitch />
        </Section>
        <Section title={t("settings.enableExperimental")}>
          <ExperimentalSwitch />
        </Section>
        {layout?.updateService && (
          <Section title={t("settings.about")}>
            <AboutSection updateService={layout.updateService} />
          </Section>
        )}
      </main>
    </OverlayScrollbar>
  );
}

function Section({ title, children }: { readonly title: string; readonly children: ReactNode }) {
  // Several sections share the page, so each needs an id of its own to be named by its heading.
  const titleId = useId();
  return (
    <section className={styles.section} aria-labelledby={titleId}>
      <h2 id={titleId}>{title}</h2>
      <div className={styles.control}>{children}</div>
    </section>
  );
}

/**
 * "auto" is stored as a choice like the other two, not as the absence of one.
 */
function AppearancePicker() {
  const t = useTranslate();
  return (
    <Choice
      aria-label={t("settings.appearance")}
      value={useValue(prefersColorScheme$)}
      options={[
        { value: "light", label: t("settings.light"), icon: "i-hugeicons:sun-03" },
        { value: "dark", label: t("settings.dark"), icon: "i-hugeicons:moon-02" },
        { value: "auto", label: t("settings.auto"), icon: "i-hugeicons:computer" },
      ]}
      onChange={(scheme) => prefersColorScheme$.set(scheme)}
    />
  );
}

/**
 * Each language is named in itself and not translated, so that someone who can't read the current
 * one still finds theirs. The choice moves once `useLanguage` gives the new value, not at the
 * click.
 */
function LanguageSwitch() {
  const i18n = useI18n();
  return (
    <Choice
      aria-label="Language"
      value={useLanguage()}
      options={[
        { value: "zh-CN", label: "简体中文" },
        { value: "en", label: "English" },
      ]}
      onChange={(language) => void i18n.switchLang(language)}
    />
  );
}

/**
 * The visible heading belongs to the section, so the switch repeats the same text as its own
 * label.
 */
function ExperimentalSwitch() {
  const t = useTranslate();
  return (
    <Switch
      aria-label={t("settings.enableExperimental")}
      checked={useValue(experimentalEnabled$)}
      onCheckedChange={(isOn) => experimentalEnabled$.set(isOn)}
    />
  );
}

/*
 * Loads the built-in skill packages when the page mounts and draws one card for each entry that
 * they yield. The store holds both the packages and the state of their loading; the page
 * subscribes to the two, and skillCardsState weighs them against each other to choose between
 * placeholders, a status with a retry button, and neither. The retry button runs the same load as
 * the mount does.
 */
import { useCallback, useEffect, useMemo } from "react";
import { failureText } from "#/pages/client/failure-text";
import { Button } from "#/pages/kit/button";
import { EmptyState } from "#/pages/kit/empty-state";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { useWebStore } from "#/pages/session/web-store-provider";
import { builtInSkillCards, skillCardsState } from "../../data/agents/skill-cards";
import { skillPackageStoreOf } from "../../data/agents/skill-package-store";
import { CardPage } from "../cards/card-page";
import { SkillCard } from "./skill-card";
import styles from "./skills-page.module.css";

const placeholders = 6;

/** Which of the built-in skills the assistant may choose by itself, and a way to use one of them now. */
export function BuiltInSkillsPage() {
  const t = useTranslate();
  const store = skillPackageStoreOf(useWebStore());
  const packages = useValue(store.$.items$);
  const state = useValue(store.$.state$);
  const cards = useMemo(() => builtInSkillCards(packages), [packages]);
  const load = useCallback(() => {
    // The rejection is only logged here, since what the reader sees of a failure comes from state$
    // further down.
    store.load().catch((error: unknown) => console.error("Failed to load built-in skills:", error));
  }, [store]);
  // Relies on load keeping its identity while the store is the same; a new function at every
  // render would load again each time.
  useEffect(load, [load]);

  const shown = skillCardsState(state, cards);
  const retry = (
    <Button icon="i-hugeicons:refresh" onClick={load}>
      {t("retry")}
    </Button>
  );
  return (
    <CardPage
      label={t("chatWeb.builtInSkills.catalogTitle")}
      head={
        <p className={styles.hint}>
          <i className="i-hugeicons:information-circle" aria-hidden />
          {t("chatWeb.builtInSkills.usageHint")}
        </p>
      }
      placeholders={shown === "loading" ? placeholders : 0}
      status={
        (shown === "error" || shown === "empty") && (
          <EmptyState
            icon="i-hugeicons:puzzle"
            title={t("chatWeb.builtInSkills.catalogKicker")}
            action={retry}
          >
            {state.kind === "failed" ? failureText(state.error, t) : t("chat.skills.empty.packages")}
          </EmptyState>
        )
      }
    >
      {cards.map((card) => (
        <SkillCard key={card.key} card={card} />
      ))}
    </CardPage>
  );
}

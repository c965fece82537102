/*
 * Shows an applet as a card with two buttons, one that opens it and one that runs it, and follows
 * the state of its run. That state picks the icon, the tone and the progress bar, while a separate
 * subscription turns the end of a run into a toast. The card starts nothing itself: both clicks
 * hand the applet to the parent.
 */
import { memo, useEffect } from "react";
import { IconButton } from "#/pages/kit/icon-button";
import { ProgressBar } from "#/pages/kit/progress-bar";
import { toast } from "#/pages/kit/toast";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { PackageIcon } from "#/pages/packages/package-icon";
import { useAppletLook } from "./applet-look";
import { hasFailed, isOnItsWay, type RunState } from "./applet-run";
import type { AppletStore } from "./applet-store";
import styles from "./applet-card.module.css";

interface AppletCardProps {
  readonly applet: AppletStore;
  /**
   * Both callbacks get the applet, so a parent can give the same functions to all cards. New
   * functions on each render would make `memo` useless.
   */
  readonly onOpen: (applet: AppletStore) => void;
  readonly onRun: (applet: AppletStore) => void;
}

/**
 * Keyed by every kind of `RunState`, so a new kind doesn't compile until it has an icon.
 */
const runIcons: Readonly<Record<RunState["kind"], string>> = {
  idle: "i-hugeicons:play",
  starting: "i-hugeicons:play",
  running: "i-hugeicons:play",
  success: "i-hugeicons:checkmark-circle-02",
  failed: "i-hugeicons:alert-circle",
  refused: "i-hugeicons:alert-circle",
};

/** One applet among the others: what it is, how its run stands, and a button that runs it. */
export const AppletCard = memo(function AppletCard({ applet, onOpen, onRun }: AppletCardProps) {
  const t = useTranslate();
  const { title, description, icon } = useAppletLook(applet);
  const run = useValue(applet.run.state$);
  const isRunning = isOnItsWay(run);

  // Toasts hang on the change of state and not on rendering, or each new render of a finished run
  // could tell of it again. The title is a dependency so that a renamed applet is announced by its
  // present name; `subscribe` returns what ends the old subscription.
  useEffect(
    () =>
      applet.run.state$.subscribe((next, former) => {
        // Only the end of a run that was under way is told. A change from `idle` straight to
        // `success` stays silent.
        if (!isOnItsWay(former)) return;
        if (next.kind === "success") toast.success(t("applets.runSuccess", { name: title }));
        if (hasFailed(next)) toast.error(t("applets.runError", { name: title }));
      }),
    [applet, title, t],
  );

  // The two buttons lie side by side in the article, since HTML allows no button within another.
  // The bar gets no percentage while the run is `starting`, because only a `running` one has a
  // task to ask.
  return (
    <div className={styles.place}>
      <article
        className={styles.card}
        data-applet={applet.id}
        data-tone={hasFailed(run) ? "danger" : run.kind}
      >
        <PackageIcon src={icon} className={styles.icon} />
        <button type="button" className={styles.open} title={description} onClick={() => onOpen(applet)}>
          <span className={styles.title}>{title}</span>
          <span className={styles.description}>{description}</span>
        </button>
        <IconButton
          className={styles.run}
          label={`${t(isRunning ? "applets.running" : "applets.run")} ${title}`}
          icon={runIcons[run.kind]}
          tooltip={false}
          busy={isRunning}
          onClick={() => onRun(applet)}
        />
        {isRunning && (
          <div className={styles.progress}>
            <ProgressBar label={title} percent={run.kind === "running" ? run.task.progress : undefined} />
          </div>
        )}
      </article>
    </div>
  );
});

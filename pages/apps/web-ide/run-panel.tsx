/*
 * Draws a button that opens a panel with two tabs, one for a block's inputs and one for what the
 * run gave. The run's state, entered values, result, chosen tab and whether the panel is open live
 * in the run that is handed in, so they don't depend on this component staying mounted. Values
 * from the form go through start to the projects service, and what becomes of them comes back
 * through the run's cells. Opening, closing and the change of tabs each move the keyboard focus,
 * which relies on what is drawn at that moment.
 */
import clsx from "clsx";
import { useEffect, useLayoutEffect, useRef } from "react";
import { flushSync } from "react-dom";
import { isRecord } from "#/base/is-record";
import { failureText } from "#/pages/client/failure-text";
import { designerClasses } from "#/pages/designer/core/page-markers";
import type { SubflowBlockMeta } from "#/pages/flow/model/package/subflow-block-meta";
import { projectsServiceOf } from "#/pages/flow/workspace/project/projects-service";
import { Button } from "#/pages/kit/button";
import { EmptyState } from "#/pages/kit/empty-state";
import { firstField } from "#/pages/kit/first-field";
import { IconButton } from "#/pages/kit/icon-button";
import { Note } from "#/pages/kit/note";
import { ProgressBar } from "#/pages/kit/progress-bar";
import { Tabs } from "#/pages/kit/tabs";
import { toast } from "#/pages/kit/toast";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { useWebStore } from "#/pages/session/web-store-provider";
import { BlockRunForm } from "../run-form/block-run-form";
import { type InputValues, inputsOf } from "../run-form/input-values";
import { readableInputs } from "../run-form/readable-inputs";
import { RunResult } from "../task-result/run-result";
import type { BlockRun } from "./block-run";
import styles from "./run-panel.module.css";

interface RunPanelProps {
  readonly projectId: string;
  readonly block: SubflowBlockMeta;
  readonly run: BlockRun;
}

/** Runs a subflow in the cloud, beside its canvas, and shows what it gives. A run goes on while the panel is closed. */
export function RunPanel({ projectId, block, run }: RunPanelProps) {
  const t = useTranslate();
  const webStore = useWebStore();
  const blockInfo = useValue(block.$.blockInfo);
  const isOpen = useValue(run.isPanelOpen$);
  const view = useValue(run.view$);
  const state = useValue(run.state$);
  const result = useValue(run.result$);
  // As a constant over a constant, this also narrows the type of state, so state.progress can be
  // read wherever it has been checked.
  const isRunning = state.kind === "running";
  // The opener is there only while the panel is closed, and the outputs only on their tab, so
  // these two refs can be null. The form and the closing button are drawn even while the panel is
  // hidden.
  const opener = useRef<HTMLButtonElement>(null);
  const form = useRef<HTMLDivElement>(null);
  const closer = useRef<HTMLButtonElement>(null);
  const outputs = useRef<HTMLDivElement>(null);
  // Whoever has waited for the result in the form, which gives way to it, goes on there.
  useLayoutEffect(() => {
    // This runs before the browser paints, while a field that has just been hidden still counts as
    // focused; later the focus would have fallen back to the page. When the view returns to the
    // inputs, outputs.current is null and nothing happens.
    if (form.current!.contains(document.activeElement)) outputs.current?.focus();
  }, [view]);

  // Both steps are inside the function given to run.start, so inputs that can't be made readable
  // reject the same promise as a failing run, and are told in the same way.
  const start = (values: InputValues) =>
    run.start(async (options) => {
      const inputValues = await readableInputs(webStore, blockInfo, values);
      return projectsServiceOf(webStore).runBlock(projectId, blockInfo.blockName, {
        inputValues,
        ...options,
      });
    });

  // The panel has to be rendered as visible before anything in it can take the focus, hence
  // flushSync. The first field gets it on the inputs tab; on the outputs tab, or for a block
  // without fields, the closing button does.
  function open(): void {
    flushSync(() => run.isPanelOpen$.set(true));
    const field = view === "input" && firstField(form.current);
    (field || closer.current!).focus();
  }

  /** The next time it opens for the next run, unless one has ended meanwhile whose result nobody has seen. */
  function close(): void {
    run.view$.set("input");
    // The opener is drawn only once the panel is closed. Without the flush its ref would still be
    // null on the next line.
    flushSync(() => run.isPanelOpen$.set(false));
    opener.current!.focus();
  }

  // What subscribe returns serves as the effect's cleanup. Whether the panel is open is peeked at
  // when a run fails, so opening and closing don't renew the subscription.
  useEffect(
    () =>
      run.state$.subscribe((next) => {
        // In an open panel the note above the form tells of the failure, so a toast would say it
        // twice.
        if (next.kind !== "failed" || run.isPanelOpen$.peek()) return;
        toast.error(t("webIde.runBlockFailed", { error: failureText(next.error, t) }));
      }),
    [run, t],
  );

  // A progress of 0 reaches the bar as undefined, while 40 stays 40. An empty object counts as a
  // result: only null or undefined disables the outputs tab, and {} shows the note that there is
  // nothing in it.
  return (
    <>
      {!isOpen && (
        <Button
          ref={opener}
          variant="primary"
          icon={isRunning ? "i-hugeicons:loading-03 is-spinning" : "i-hugeicons:play"}
          className={styles.opener}
          onClick={open}
        >
          {t(isRunning ? "topbar.running" : "topbar.run")}
        </Button>
      )}
      <aside
        className={clsx(styles.panel, designerClasses.noKey)}
        aria-label={t("topbar.run")}
        hidden={!isOpen}
      >
        <Tabs
          isShared
          label={t("topbar.run")}
          className={styles.tabs}
          value={view}
          tabs={[
            { value: "input", label: t("applets.route.inputs") },
            { value: "output", label: t("applets.route.outputs"), disabled: result == null },
          ]}
          onChange={(next) => run.view$.set(next)}
          extra={<IconButton ref={closer} icon="i-hugeicons:cancel-01" label={t("close")} onClick={close} />}
        >
          <div ref={form} className={styles.inputs} hidden={view !== "input"}>
            {isRunning && <ProgressBar label={t("topbar.running")} percent={state.progress || undefined} />}
            {state.kind === "failed" && (
              <Note tone="danger">{t("webIde.runBlockFailed", { error: failureText(state.error, t) })}</Note>
            )}
            {inputsOf(blockInfo).length > 0 ? (
              <BlockRunForm
                blockInfo={blockInfo}
                entered$={run.entered$}
                progress={isRunning ? state.progress : undefined}
                run={start}
              />
            ) : (
              <EmptyState
                icon="i-carbon:3d-curve-auto-colon"
                title={t("webIde.noInputs")}
                action={
                  <Button
                    variant="primary"
                    icon="i-hugeicons:play"
                    busy={isRunning}
                    onClick={() => void start({})}
                  >
                    {t("applets.run")}
                  </Button>
                }
              />
            )}
          </div>
          {view === "output" && (
            <div ref={outputs} tabIndex={-1} className={styles.outputs}>
              {isRecord(result) && Object.keys(result).length === 0 && (
                <Note title={t("webIde.noResult")}>{t("webIde.noResultHint")}</Note>
              )}
              <RunResult data={result} />
            </div>
          )}
        </Tabs>
      </aside>
    </>
  );
}

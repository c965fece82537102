import { useEffect, useEffectEvent, useRef, useState } from "react";
import { flushSync } from "react-dom";
import { failureText } from "#/pages/client/failure-text";
import type { SubflowBlockMeta } from "#/pages/flow/model/package/subflow-block-meta";
import { projectsServiceOf } from "#/pages/flow/workspace/project/projects-service";
import { Button } from "#/pages/kit/button";
import { firstField } from "#/pages/kit/first-field";
import { IconButton } from "#/pages/kit/icon-button";
import { Note } from "#/pages/kit/note";
import { ProgressBar } from "#/pages/kit/progress-bar";
import { Tabs } from "#/pages/kit/tabs";
import { toast } from "#/pages/kit/toast";
import { useCopy } from "#/pages/kit/use-copy";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { useWebStore } from "#/pages/session/web-store-provider";
import { BlockRunForm } from "../run-form/block-run-form";
import type { InputValues } from "../run-form/input-values";
import { readableInputs } from "../run-form/readable-inputs";
import styles from "./run-panel.module.css";

interface RunPanelProps {
  readonly projectId: string;
  readonly block: SubflowBlockMeta;
}

type Run =
  | { readonly kind: "none" }
  | { readonly kind: "running"; readonly progress: number }
  | { readonly kind: "failed"; readonly error: string }
  | { readonly kind: "done" };

/** Runs a subflow in the cloud, beside its canvas, and shows what it gives. A run goes on while the panel is closed. */
export function RunPanel({ projectId, block }: RunPanelProps) {
  const t = useTranslate();
  const webStore = useWebStore();
  const blockInfo = useValue(block.$.blockInfo);
  const [isOpen, setOpen] = useState(false);
  const [tab, setTab] = useState<"input" | "output">("input");
  const [run, setRun] = useState<Run>({ kind: "none" });
  const [result, setResult] = useState<unknown>();
  const opener = useRef<HTMLButtonElement>(null);
  const form = useRef<HTMLDivElement>(null);
  const closer = useRef<HTMLButtonElement>(null);
  const isRunning = run.kind === "running";
  const failure = run.kind === "failed" ? t("webIde.runBlockFailed", { error: run.error }) : undefined;

  async function start(values: InputValues): Promise<void> {
    setRun({ kind: "running", progress: 0 });
    try {
      const next = await projectsServiceOf(webStore).runBlock(projectId, blockInfo.blockName, {
        inputValues: await readableInputs(webStore, blockInfo, values),
        onProgress: (progress) => setRun({ kind: "running", progress }),
      });
      setRun({ kind: "done" });
      setResult(next);
      if (next != null) setTab("output");
    } catch (error) {
      console.warn("[run panel] the block failed", error);
      setRun({ kind: "failed", error: failureText(error, t) });
      setResult(undefined);
    }
  }

  function open(): void {
    flushSync(() => setOpen(true));
    const field = tab === "input" && firstField(form.current);
    (field || closer.current!).focus();
  }

  function close(): void {
    flushSync(() => setOpen(false));
    opener.current!.focus();
  }

  const tellOutside = useEffectEvent((text: string) => isOpen || toast.error(text));
  useEffect(() => {
    if (failure) tellOutside(failure);
  }, [failure]);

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
      <aside className={styles.panel} aria-label={t("topbar.run")} hidden={!isOpen}>
        <Tabs
          isShared
          label={t("topbar.run")}
          className={styles.tabs}
          value={tab}
          tabs={[
            { value: "input", label: t("applets.route.inputs") },
            { value: "output", label: t("applets.route.outputs"), disabled: result == null },
          ]}
          onChange={setTab}
          extra={<IconButton ref={closer} icon="i-hugeicons:cancel-01" label={t("close")} onClick={close} />}
        >
          <div ref={form} className={styles.part} hidden={tab !== "input"}>
            {isRunning && <ProgressBar label={t("topbar.running")} percent={run.progress || undefined} />}
            {failure && <Note tone="danger">{failure}</Note>}
            <BlockRunForm blockInfo={blockInfo} progress={isRunning ? run.progress : undefined} run={start} />
          </div>
          {tab === "output" && <Result value={result} />}
        </Tabs>
      </aside>
    </>
  );
}

function Result({ value }: { readonly value: unknown }) {
  const t = useTranslate();
  const copy = useCopy();
  const text = JSON.stringify(value, null, 2);
  return (
    <div className={styles.part}>
      <pre className={styles.result} tabIndex={0}>
        {text}
      </pre>
      <Button variant="primary" icon="i-hugeicons:copy-01" onClick={() => void copy(text)}>
        {t("copy")}
      </Button>
    </div>
  );
}

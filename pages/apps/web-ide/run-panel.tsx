import { useState } from "react";
import { projectsServiceOf } from "#/pages/flow/workspace/project/projects-service";
import type { SubflowBlockMeta } from "#/pages/flow/model/package/subflow-block-meta";
import { failureText } from "#/pages/client/failure-text";
import { Button } from "#/pages/kit/button";
import { EmptyState } from "#/pages/kit/empty-state";
import { Tabs } from "#/pages/kit/tabs";
import { toast } from "#/pages/kit/toast";
import { useCopy } from "#/pages/kit/use-copy";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { useWebStore } from "#/pages/session/web-store-provider";
import { BlockRunForm } from "../run-form/block-run-form";
import type { InputValues } from "../run-form/input-values";
import { readableInputs } from "../run-form/readable-inputs";

interface RunPanelProps {
  readonly projectId: string;
  readonly block: SubflowBlockMeta;
}

/** Runs a subflow in the cloud and shows what it gives. */
export function RunPanel({ projectId, block }: RunPanelProps) {
  const t = useTranslate();
  const webStore = useWebStore();
  const blockInfo = useValue(block.$.blockInfo);
  const [tab, setTab] = useState<"input" | "output">("input");
  const [progress, setProgress] = useState<number>();
  const [result, setResult] = useState<unknown>();

  async function run(values: InputValues): Promise<void> {
    setProgress(0);
    try {
      const next = await projectsServiceOf(webStore).runBlock(projectId, blockInfo.blockName, {
        inputValues: await readableInputs(webStore, blockInfo, values),
        onProgress: setProgress,
      });
      setResult(next);
      if (next != null) setTab("output");
    } catch (error) {
      console.warn("[run panel] the block failed", error);
      toast.error(t("webIde.runBlockFailed", { error: failureText(error, t) }));
      setResult(undefined);
    } finally {
      setProgress(undefined);
    }
  }

  return (
    <Tabs
      label={t("topbar.run")}
      value={tab}
      tabs={[
        { value: "input", label: t("applets.route.inputs") },
        { value: "output", label: t("applets.route.outputs") },
      ]}
      onChange={setTab}
    >
      {tab === "input" ? (
        <BlockRunForm blockInfo={blockInfo} progress={progress} run={run} />
      ) : (
        <Result value={result} />
      )}
    </Tabs>
  );
}

function Result({ value }: { readonly value: unknown }) {
  const t = useTranslate();
  const copy = useCopy();
  if (value == null) return <EmptyState title={t("applets.noOutputs")} />;
  const text = JSON.stringify(value, null, 2);
  return (
    <>
      <pre>{text}</pre>
      <Button variant="primary" onClick={() => void copy(text)}>
        {t("copy")}
      </Button>
    </>
  );
}

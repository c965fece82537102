/*
 * Chooses what stands in the place of the inputs: a skeleton while the block loads, a retry when
 * it is missing, a lone run button when it has no inputs, and otherwise the form. The form begins
 * with the applet's kept inputs and hands its values to `runWith`. What is to be forgotten goes
 * back into the applet's data through `change`, from where it is read again.
 */
import { Button } from "#/pages/kit/button";
import { EmptyState } from "#/pages/kit/empty-state";
import { Skeleton } from "#/pages/kit/skeleton";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { BlockRunForm } from "../run-form/block-run-form";
import { inputsOf } from "../run-form/input-values";
import { isOnItsWay } from "./applet-run";
import type { AppletStore } from "./applet-store";

/** What the next run gets. */
export function AppletInputs({ applet }: { readonly applet: AppletStore }) {
  const t = useTranslate();
  const known = useValue(applet.$.block$);
  const run = useValue(applet.run.state$);
  const { forgetInputs = [] } = useValue(applet.$.data$);

  if (known.kind === "loading") return <Skeleton lines={6} />;
  if (known.kind === "missing") {
    const retry = (
      <Button icon="i-hugeicons:refresh" onClick={() => void applet.loadBlock()}>
        {t("retry")}
      </Button>
    );
    return <EmptyState icon="i-hugeicons:alert-02" title={t("applets.blockMissing")} action={retry} />;
  }
  const { block } = known;
  // There is nothing to fill in, so the run starts with an empty record and without the form.
  if (inputsOf(block).length === 0) {
    const start = (
      <Button variant="primary" busy={isOnItsWay(run)} onClick={() => applet.start(block, {})}>
        {t("applets.run")}
      </Button>
    );
    return <EmptyState icon="i-hugeicons:package" title={t("applets.noInputs")} action={start} />;
  }

  const remember = (handle: string, isForgotten: boolean) => {
    // The handle is taken out before it may be added, so it never stands in the list twice:
    // forgetting "a" in ["a", "b"] gives ["b", "a"].
    const others = forgetInputs.filter((other) => other !== handle);
    applet.change({ forgetInputs: isForgotten ? [...others, handle] : others });
  };
  // Zero also covers a run that is starting and a task that tells no progress. The form gets
  // undefined only when no run is under way, so it can tell "just begun" from "not running".
  const progress = run.kind === "running" ? (run.task.progress ?? 0) : 0;
  return (
    <BlockRunForm
      blockInfo={block}
      initialValues={applet.keptInputs}
      entered$={applet.entered$}
      progress={isOnItsWay(run) ? progress : undefined}
      memory={{ forgotten: forgetInputs, onForget: remember }}
      run={(values) => applet.runWith(block, values)}
    />
  );
}

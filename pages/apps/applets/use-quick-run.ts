import { useLanguage, useTranslate } from "#/pages/kit/use-translate";
import { useWebStore } from "#/pages/session/web-store-provider";
import { inputFaults } from "../run-form/input-fault";
import { inputsOf } from "../run-form/input-values";
import { schemaChecksOf } from "../run-form/validate-handle-value";
import type { AppletStore } from "./applet-store";

/** Runs an applet with what the user has kept for it. Answers false where they have to fill something in first. */
export function useQuickRun(applet: AppletStore): () => Promise<boolean> {
  const t = useTranslate();
  const language = useLanguage();
  const checks = schemaChecksOf(useWebStore());
  return async () => {
    const known = applet.$.block$.peek();
    const { presetInputs = {} } = applet.$.data$.peek();
    if (known.kind !== "known") return false;
    const faults = await inputFaults(inputsOf(known.block), presetInputs, { t, language, checks });
    if (faults.size > 0) return false;
    applet.start(known.block, presetInputs);
    return true;
  };
}

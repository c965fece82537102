import { useCallback } from "react";
import { noop } from "#/base/noop";
import { useLanguage, useTranslate } from "#/pages/kit/use-translate";
import { useWebStore } from "#/pages/session/web-store-provider";
import { inputFaults } from "../run-form/input-fault";
import { inputsOf, type InputValues } from "../run-form/input-values";
import { schemaChecksOf } from "../run-form/validate-handle-value";
import type { AppletStore } from "./applet-store";

type QuickRun = (applet: AppletStore, inputs?: InputValues) => Promise<void>;

/**
 * Runs applets with what the user has kept for them, unless other inputs are given, and with what they have entered since.
 * Where something has to be filled in first, or somebody else has done so, the applet turns to its inputs, and `open` shows it.
 */
export function useQuickRun(open: (applet: AppletStore) => void = noop): QuickRun {
  const t = useTranslate();
  const language = useLanguage();
  const checks = schemaChecksOf(useWebStore());
  return useCallback(
    async (applet, kept = applet.keptInputs) => {
      const known = applet.$.block$.peek();
      const isChanged = applet.entered$.peek().size > 0;
      const inputs = applet.withEntered(kept);
      if (known.kind === "known" && !applet.$.data$.peek().isUntried) {
        const faults = await inputFaults(inputsOf(known.block), inputs, { t, language, checks });
        if (faults.size === 0 && isChanged) return applet.runWith(known.block, inputs);
        if (faults.size === 0) return applet.start(known.block, inputs);
      }
      applet.view$.set("inputs");
      open(applet);
    },
    [t, language, checks, open],
  );
}

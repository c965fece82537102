import { useCallback } from "react";
import { useLanguage, useTranslate } from "#/pages/kit/use-translate";
import { useWebStore } from "#/pages/session/web-store-provider";
import { inputFaults } from "../run-form/input-fault";
import { inputsOf } from "../run-form/input-values";
import { schemaChecksOf } from "../run-form/validate-handle-value";
import type { AppletStore } from "./applet-store";

/** Runs applets with what the user has kept for them. Where they have to fill something in first, it opens the applet. */
export function useQuickRun(open: (applet: AppletStore) => void): (applet: AppletStore) => Promise<void> {
  const t = useTranslate();
  const language = useLanguage();
  const checks = schemaChecksOf(useWebStore());
  return useCallback(
    async (applet) => {
      const known = applet.$.block$.peek();
      const { presetInputs = {} } = applet.$.data$.peek();
      if (known.kind === "known") {
        const faults = await inputFaults(inputsOf(known.block), presetInputs, { t, language, checks });
        if (faults.size === 0) return applet.start(known.block, presetInputs);
      }
      applet.view$.set("inputs");
      open(applet);
    },
    [t, language, checks, open],
  );
}

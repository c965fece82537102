import startFailure from "#/texts/source/tables/start-failure";
import { tableTranslate } from "#/texts/table-translate";
import type { Shell } from "./shell/shell";

/** Tells what the deployment settings lack, and ends the program: it would only run without a window. */
export async function refuseStart({ app, desktop }: Shell, missing: readonly string[]): Promise<void> {
  await app.whenReady();
  const t = tableTranslate(startFailure, app.locale);
  desktop.showFailure(t("title"), t("missingSettings", { names: missing.join(", ") }));
  app.quit();
}

import pageFailure from "#/texts/source/tables/page-failure";
import { tableTranslate } from "#/texts/table-translate";
import type { Desktop, ShellWindow } from "./shell/shell";

/** Asks whether to load a window's page again when it has crashed, or when it hangs and as long as it does. */
export function offerReload(window: ShellWindow, desktop: Desktop, locale: () => string): void {
  let asked = new AbortController();
  const offer = async (failure: "crashed" | "unresponsive") => {
    asked.abort();
    const { signal } = (asked = new AbortController());
    const t = tableTranslate(pageFailure, locale());
    const no = t(failure === "crashed" ? "notNow" : "wait");
    if (await desktop.confirm({ message: t(failure), yes: t("reload"), no, signal })) window.reload();
  };
  window.on("crashed", () => void offer("crashed"));
  window.on("unresponsive", () => void offer("unresponsive"));
  window.on("responsive", () => asked.abort());
  window.on("closed", () => asked.abort());
}

/*
 * Shows a tray icon whose click and first menu entry run `open`, and whose second entry runs
 * `exit`. The constructor calls `setLocale` last, since that needs both the tray and the actions;
 * later calls replace the tooltip and the whole menu in the new language.
 */
import { existsSync } from "node:fs";
import path from "node:path";
import type { Disposable } from "#/base/lifetime";
import trayTexts from "#/texts/source/tables/tray";
import { tableTranslate } from "#/texts/table-translate";
import type { Shell, Tray } from "./shell/shell";

interface TrayActions {
  readonly open: () => void;
  readonly exit: () => void;
}

/** The icon beside the clock of Windows: the way back to a window that was closed. */
export class WindowsTray implements Disposable {
  readonly #tray: Tray;
  readonly #actions: TrayActions;

  constructor({ app, desktop }: Shell, actions: TrayActions) {
    const icon = path.join(app.resourcesPath, "icon.ico");
    // The PNG is used when the resources hold no `icon.ico`.
    this.#tray = desktop.createTray(existsSync(icon) ? icon : path.join(app.resourcesPath, "icon.png"));
    this.#actions = actions;
    this.#tray.onClick(actions.open);
    this.setLocale(app.locale);
  }

  setLocale(locale: string): void {
    const t = tableTranslate(trayTexts, locale);
    this.#tray.setToolTip(t("tooltip"));
    this.#tray.setMenu([
      { label: t("open"), click: this.#actions.open },
      { label: t("exit"), click: this.#actions.exit },
    ]);
  }

  dispose(): void {
    this.#tray.dispose();
  }
}

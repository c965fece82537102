import fs from "node:fs/promises";
import { WholeFile } from "#/base/whole-file";
import type { Shell } from "./shell/shell";
import type { Theme } from "./title-bar";

/** The theme in which a window begins. The pages know what the user has chosen, but only once they run. */
export class WindowTheme {
  readonly #desktop: Shell["desktop"];
  /** There while the user's choice isn't the system's. */
  readonly #file: WholeFile;

  constructor({ app, desktop }: Pick<Shell, "app" | "desktop">) {
    this.#desktop = desktop;
    this.#file = new WholeFile(app.userDataPath, "window-theme", fs);
  }

  get system(): Theme {
    return this.#desktop.prefersDark ? "dark" : "light";
  }

  async load(): Promise<Theme> {
    const chosen = await this.#file.read().catch(() => undefined);
    return chosen === "dark" || chosen === "light" ? chosen : this.system;
  }

  async save(theme: Theme): Promise<void> {
    try {
      if (theme === this.system) await this.#file.remove();
      else await this.#file.write(theme);
    } catch (error) {
      console.warn("[deva-diduded] failed to remember the window's theme", error);
    }
  }
}

import type { ServiceId } from "#/channel/service-id";

export const hostServiceId: ServiceId<HostActions> = "deva-diduded/host-service";

/** The name of errors that tell: this window has no way to do it. Only the installed program has all. */
export const impossibleHere = "ImpossibleHereError";

/** What a page can't do by itself. */
export interface HostActions {
  /** Opens an http or https address in the system's browser; refuses any other. */
  openExternal(url: string): Promise<void>;
  /** Opens a file or folder with its own program. A file that could run as a program is shown in its folder instead. */
  openPath(path: string): Promise<void>;
  showItemInFolder(path: string): Promise<void>;
  /** The folder of this machine that the user chooses, or nothing. The title is that of the system's dialog. */
  selectFolder(title: string): Promise<string | undefined>;
  copyPath(path: string): Promise<void>;
  /** Colours the buttons of the title bar on Windows. Whatever isn't "dark" is light. */
  setWindowsTheme(theme: string): Promise<void>;
}

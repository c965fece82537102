import { impossibleHere } from "#/contracts/host/host-actions";
import { RecordedDesktop } from "./recorded-desktop";

/**
 * What stands around an installed Chromium: nothing that the host could ask for more than a place in the folder for
 * downloads. It refuses the rest, so that no page tells of what never happened.
 */
export class ChromiumDesktop extends RecordedDesktop {
  override async openPath(file: string): Promise<void> {
    await super.openPath(file);
    refuse("open files");
  }

  override showItemInFolder(file: string): void {
    super.showItemInFolder(file);
    refuse("show files");
  }

  override async folderDialog(title?: string): Promise<string | undefined> {
    // Who gives a title asks for a folder that nobody but the user can name.
    if (title !== undefined && this.dialogAnswers.length === 0) refuse("ask for a folder");
    return super.folderDialog();
  }

  /** Pages have a clipboard of their own. */
  override async writeText(): Promise<void> {
    refuse("reach the clipboard");
  }

  override async writeImage(): Promise<boolean> {
    return false;
  }
}

function refuse(what: string): never {
  throw Object.assign(new Error(`This window can't ${what}`), { name: impossibleHere });
}

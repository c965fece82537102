/*
 * Lets the host run with nobody at the screen. All dialogs take their answers from one queue, in
 * the order in which they are opened; once it is empty, questions are denied and the dialogs for
 * files and folders fall back to `dialogFolder`. Clipboard and tray are kept as fields, and are
 * not among the noted calls.
 */
import { mkdir } from "node:fs/promises";
import os from "node:os";
import path from "node:path";
import type { Dispose } from "#/base/lifetime";
import { freePath } from "../free-path";
import type { Desktop, MenuItem, Question, SaveDialogOptions, Tray } from "./shell";

/** Notes what the host asks of the desktop, and answers in place of a person. */
export class RecordedDesktop implements Desktop {
  /** What was asked, in order, such as `["openPath", "/some/file"]`. */
  readonly calls: (readonly [name: string, ...values: unknown[]])[] = [];
  /** What the coming dialogs answer: a path, any text for "yes", or nothing for one that the user closes. */
  readonly dialogAnswers: (string | undefined)[] = [];
  /** Where files are saved when no answer waits, each under a name that is free. */
  dialogFolder = path.join(os.homedir(), "Downloads");
  prefersDark = false;
  hasKeyStore = false;
  clipboard: string | Uint8Array | undefined;
  tray: RecordedTray | undefined;

  record(name: string, ...values: unknown[]): void {
    this.calls.push([name, ...values]);
  }

  async openExternal(url: string): Promise<void> {
    this.record("openExternal", url);
  }

  async openPath(file: string): Promise<void> {
    this.record("openPath", file);
  }

  showItemInFolder(file: string): void {
    this.record("showItemInFolder", file);
  }

  async saveDialog(options: SaveDialogOptions): Promise<string | undefined> {
    this.record("saveDialog", options);
    // Only the last part of the proposed path counts: "/a/b/report.pdf" is looked for as
    // "report.pdf" in the dialog folder.
    return this.#answer((folder) => freePath(folder, path.basename(options.defaultPath ?? "untitled")));
  }

  async folderDialog(): Promise<string | undefined> {
    this.record("folderDialog");
    return this.#answer((folder) => folder);
  }

  async confirm(question: Question): Promise<boolean> {
    return this.confirmAtOnce(question);
  }

  confirmAtOnce({ message }: Question): boolean {
    this.record("confirm", message);
    // With `["yes", undefined]` waiting, the first question is confirmed, the second is not, and
    // neither is a third, for which nothing is left.
    return this.dialogAnswers.shift() !== undefined;
  }

  showFailure(title: string, text: string): void {
    this.record("showFailure", title, text);
  }

  async writeText(text: string): Promise<void> {
    this.clipboard = text;
  }

  async writeImage(bytes: Uint8Array): Promise<boolean> {
    // Latin-1 turns each byte into the character of the same number, so the pattern can compare
    // the first bytes of PNG, JPEG and GIF files. For anything else the clipboard keeps what it
    // had.
    const isImage = /^(\x89PNG|\xff\xd8\xff|GIF8)/.test(Buffer.from(bytes.subarray(0, 4)).toString("latin1"));
    if (isImage) this.clipboard = bytes;
    return isImage;
  }

  createTray(icon: string): Tray {
    return (this.tray = new RecordedTray(icon, () => (this.tray = undefined)));
  }

  async protect(text: string): Promise<Uint8Array | undefined> {
    // Reversing stands in for encryption: the result differs from most texts, and `reveal` can
    // undo it. It turns bytes around, not characters, so letters of several bytes come back whole.
    return this.hasKeyStore ? Buffer.from(text).reverse() : undefined;
  }

  async reveal(bytes: Uint8Array): Promise<string | undefined> {
    // `reverse` works in place, and `Buffer.from` makes the copy that keeps the caller's bytes as
    // they were.
    return this.hasKeyStore ? Buffer.from(bytes).reverse().toString() : undefined;
  }

  async #answer(choose: (folder: string) => string | Promise<string>): Promise<string | undefined> {
    // Asks for the length, not for the value, because a waiting `undefined` is an answer too: the
    // user closed the dialog.
    if (this.dialogAnswers.length > 0) return this.dialogAnswers.shift();
    await mkdir(this.dialogFolder, { recursive: true });
    return choose(this.dialogFolder);
  }
}

class RecordedTray implements Tray {
  items: readonly MenuItem[] = [];
  toolTip = "";
  readonly #listeners = new Set<() => void>();

  constructor(
    readonly icon: string,
    readonly dispose: () => void,
  ) {}

  setMenu(items: readonly MenuItem[]): void {
    this.items = items;
  }

  setToolTip(text: string): void {
    this.toolTip = text;
  }

  onClick(listener: () => void): Dispose {
    this.#listeners.add(listener);
    return () => void this.#listeners.delete(listener);
  }

  click(): void {
    // Goes through a copy, so a listener that is added during a click is first called at the next
    // one.
    for (const listener of [...this.#listeners]) listener();
  }
}

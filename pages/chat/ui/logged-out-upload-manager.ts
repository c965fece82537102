import { createEvent, sendEvent } from "#/base/event";
import type { Disposable } from "#/base/lifetime";

/** Uploads nothing for a guest: whoever attaches a file is asked to sign in, and the list stays empty. @public */
export class LoggedOutUploadManager implements Disposable {
  readonly onDidFileListChange = createEvent<readonly never[]>();

  readonly #requireLogin: () => void;

  constructor(requireLogin: () => void) {
    this.#requireLogin = requireLogin;
  }

  setFileList(): void {
    this.#requireLogin();
    sendEvent(this.onDidFileListChange, []);
  }

  retryFile(): void {
    this.setFileList();
  }

  dispose(): void {
    this.onDidFileListChange.dispose();
  }
}

import { createEvent, type CallableEvent, sendEvent } from "#/base/callable-event";
import type { Disposable } from "#/base/lifetime";

/** What the windows of the program tell each other under one name. None hears itself. */
export class WindowChannel implements Disposable {
  readonly onTold: CallableEvent<string> = createEvent();

  /** Outside a page there are no other windows. */
  readonly #channel: BroadcastChannel | undefined;

  constructor(name: string) {
    this.#channel = globalThis.document && new BroadcastChannel(name);
    this.#channel?.addEventListener("message", ({ data }) => {
      if (typeof data === "string") sendEvent(this.onTold, data);
    });
  }

  tell(message: string): void {
    this.#channel?.postMessage(message);
  }

  dispose(): void {
    this.#channel?.close();
    this.onTold.dispose();
  }
}

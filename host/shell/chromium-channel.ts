/*
 * Carries messages between the host and the pages of Chromium windows. A page calls the binding
 * with JSON, which is matched to the frame that sent it and then goes to listeners, to the handler
 * of its name, or to the window as a context menu. Replies and the host's own messages go back as
 * expressions evaluated in the page, a reply under the id of its request. A window takes part from
 * its join until its page closes.
 */
import { errorMessageOf } from "#/base/error-message";
import { EventEmitter } from "#/base/event-emitter";
import type { Dispose } from "#/base/lifetime";
import { type BridgeMessage, type HostCalls, hostCalls, postBinding } from "#/bridge/chromium-protocol";
import type { ChromiumWindow } from "./chromium-window";
import type { DevToolsSession } from "./devtools";
import type { HostChannel, Sender } from "./shell";

type Answer = Parameters<HostChannel["handle"]>[1];

/** The message channel over a DevTools binding. */
export class ChromiumChannel implements HostChannel {
  readonly #windows = new Map<ChromiumWindow, DevToolsSession>();
  readonly #answers = new Map<string, Answer>();
  readonly #messages = new EventEmitter<Record<string, { values: readonly unknown[]; sender: Sender }>>();

  /**
   * One answer stands under each name: a later call with the same name replaces it.
   */
  handle(name: string, answer: Answer): Dispose {
    this.#answers.set(name, answer);
    return () => void this.#answers.delete(name);
  }

  onMessage(name: string, listener: (values: readonly unknown[], sender: Sender) => void): Dispose {
    return this.#messages.on(name, ({ values, sender }) => listener(values, sender));
  }

  /**
   * Without a window id this goes to all joined windows; an id that none of them has sends
   * nothing.
   */
  send(windowId: number | undefined, name: string, ...values: readonly unknown[]): void {
    for (const [window, page] of this.#windows) {
      if (windowId === undefined || window.id === windowId) void call(page, "received", name, values);
    }
  }

  /** Puts the bridge script into the window's pages. Settles once messages can come. */
  async join(window: ChromiumWindow, page: DevToolsSession, bridgeScript: string): Promise<void> {
    this.#windows.set(window, page);
    page.on("closed", () => this.#windows.delete(window));
    // A binding call carries only the id of its script context, so this remembers the frame and
    // origin behind each id.
    const senders = new Map<number, Sender>();
    page.on("Runtime.executionContextCreated", ({ context }) => {
      const isMainFrame = context.auxData.frameId === window.targetId;
      senders.set(context.id, { windowId: window.id, origin: context.origin, isMainFrame });
    });
    page.on("Runtime.bindingCalled", ({ payload, executionContextId }) => {
      const sender = senders.get(executionContextId);
      if (sender) void this.#receive(window, page, sender, JSON.parse(payload) as BridgeMessage);
    });
    // The listeners above must be in place first, as enabling the runtime also reports contexts
    // that already exist.
    await Promise.all([
      page.send("DOM.enable"),
      page.send("Runtime.enable"),
      page.send("Runtime.addBinding", { name: postBinding }),
      page.send("Page.addScriptToEvaluateOnNewDocument", { source: `if (window === top) {${bridgeScript}}` }),
    ]);
  }

  dispose(): void {
    this.#messages.dispose();
  }

  async #receive(
    window: ChromiumWindow,
    page: DevToolsSession,
    sender: Sender,
    message: BridgeMessage,
  ): Promise<void> {
    // Frames have the binding, too. Who listens to messages hears who sends them; all else only the bridge itself asks.
    if (!sender.isMainFrame && message.kind !== "message") return;
    switch (message.kind) {
      case "message":
        return this.#messages.emit(message.name, { values: message.values, sender });
      case "request":
        // The work runs inside answer(), so a missing handler reaches the page as an error under
        // the request's id.
        return answer(page, message.id, () => this.#ask(message.name, message.value, sender));
      case "paths":
        return answer(page, message.id, () => pathsOf(page, message.from, message.to));
      case "context-menu":
        return window.emit("context-menu", {
          editable: message.editable,
          possible: new Set(message.possible),
        });
    }
  }

  async #ask(name: string, value: unknown, sender: Sender): Promise<unknown> {
    const handler = this.#answers.get(name);
    if (!handler) throw new Error(`No handler registered for '${name}'`);
    return handler(value, sender);
  }
}

/**
 * As call() swallows a failed evaluation, what the catch sees comes from run() or from a result
 * that JSON can't hold.
 */
async function answer(page: DevToolsSession, id: number, run: () => Promise<unknown>): Promise<void> {
  try {
    await call(page, "answered", id, { result: await run() });
  } catch (error) {
    await call(page, "answered", id, { error: errorMessageOf(error) });
  }
}

/**
 * Includes "from" but not "to": 2 and 4 read files 2 and 3, and equal numbers give an empty list.
 * Each file stays in the page as a remote object, whose handle DOM.getFileInfo needs.
 */
async function pathsOf(page: DevToolsSession, from: number, to: number): Promise<string[]> {
  const paths: string[] = [];
  for (let index = from; index < to; index++) {
    const { result } = await page.send("Runtime.evaluate", { expression: `${hostCalls}.files[${index}]` });
    const file = await page.send("DOM.getFileInfo", { objectId: result.objectId });
    paths.push(file["path"] as string);
  }
  return paths;
}

async function call<Name extends "received" | "answered">(
  page: DevToolsSession,
  name: Name,
  ...values: Parameters<HostCalls[Name]>
): Promise<void> {
  // The values become JSON text within the expression, so they arrive as copies.
  const expression = `${hostCalls}.${name}(...${JSON.stringify(values)})`;
  await page.send("Runtime.evaluate", { expression }).catch(() => {}); // closed meanwhile
}

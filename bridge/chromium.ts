/*
 * Gives the page its bridge where the host can only be reached by one function that takes text.
 * Calls go out as JSON with a number, and the host answers through the calls object, which finds
 * the waiting promise by that number. Files can't travel as JSON, so they are kept in a list and
 * the host is told their places in it. The paths it answers are remembered for each file, since
 * the page asks for them synchronously.
 */
import type { EditAction } from "#/contracts/host/edit-actions";
import { bridgeGlobals, type BridgeListener } from "./bridge-globals";
import { type BridgeMessage, type HostCalls, hostCalls, postBinding } from "./chromium-protocol";
import { isEditable } from "./is-editable";

interface Request {
  resolve(value: unknown): void;
  reject(error: Error): void;
}

const page = globalThis as unknown as Record<string, unknown>;
/**
 * Taken before the assignment at the end clears the global; afterwards this is the script's only
 * hold on it.
 */
const postText = page[postBinding] as (json: string) => void;
const requests = new Map<number, Request>();
const listeners = new Map<string, Set<BridgeListener>>();
const files: File[] = [];
const paths = new WeakMap<File, string>();
let lastId = 0;

const post = (message: BridgeMessage) => postText(JSON.stringify(message));

function request(messageOf: (id: number) => BridgeMessage): Promise<unknown> {
  const id = ++lastId;
  return new Promise((resolve, reject) => {
    // Stored before posting, so that an answer finds its request however soon it comes.
    requests.set(id, { resolve, reject });
    post(messageOf(id));
  });
}

/** Asks the host for the paths of files that the user gave to the page. */
async function learnPaths(list: FileList | undefined): Promise<void> {
  const unknown = [...(list ?? [])].filter((file) => !paths.has(file));
  if (unknown.length === 0) return;
  // push answers the new length. With 3 files held and 2 new ones, to is 5 and from is 3, and the
  // end is exclusive. Nothing is ever removed, so places stay valid.
  const to = files.push(...unknown);
  const from = to - unknown.length;
  const found = (await request((id) => ({ kind: "paths", id, from, to }))) as string[];
  // A missing path is kept as an empty string, so the file counts as known and isn't asked about
  // again.
  for (const [index, file] of unknown.entries()) paths.set(file, found[index] ?? "");
}

addEventListener("drop", (event) => void learnPaths(event.dataTransfer?.files), true);
addEventListener("paste", (event) => void learnPaths(event.clipboardData?.files), true);
addEventListener(
  "change",
  (event) => {
    const input = event.target as HTMLInputElement;
    // Lets the event pass when there is nothing to learn. That also lets through the one
    // dispatched below, which would otherwise go round forever.
    if (![...(input.files ?? [])].some((file) => !paths.has(file))) return;
    // The page asks for a path as soon as it hears of a file, so it hears of it once the path is known.
    event.stopImmediatePropagation();
    void learnPaths(input.files!).then(() => input.dispatchEvent(new Event("change", { bubbles: true })));
  },
  true,
);

addEventListener("contextmenu", ({ target }) => {
  const editable = isEditable(target);
  const actions: readonly EditAction[] = ["undo", "redo", "cut", "copy", "delete", "selectAll"];
  const possible = actions.filter((action) => document.queryCommandEnabled(action));
  // Paste is offered in every editable field without asking the browser whether it is possible.
  post({ kind: "context-menu", editable, possible: editable ? [...possible, "paste"] : possible });
});

const calls: HostCalls = {
  files,
  received(name, values) {
    // Goes over a copy, so a listener may add or remove others while it is called.
    for (const listener of [...(listeners.get(name) ?? [])]) listener({}, ...values);
  },
  answered(id, { result, error }) {
    const asked = requests.get(id);
    // Removed at the first answer; an answer with an unknown number does nothing.
    requests.delete(id);
    if (error === undefined) asked?.resolve(result);
    else asked?.reject(new Error(error));
  },
};

Object.assign(page, {
  [postBinding]: undefined,
  [hostCalls]: calls,
  ...bridgeGlobals({
    invoke: (name, value) => request((id) => ({ kind: "request", id, name, value })),
    send: (name, ...values) => post({ kind: "message", name, values }),
    on: (name, listener) => void listeners.set(name, (listeners.get(name) ?? new Set()).add(listener)),
    off: (name, listener) => void listeners.get(name)?.delete(listener),
    pathForFile: (file) => paths.get(file) ?? "",
  }),
});

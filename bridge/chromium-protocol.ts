import type { EditAction } from "#/contracts/host/edit-actions";

/** The function by which the bridge script sends a message to the host, as JSON. The script takes it out of the page. */
export const postBinding = "__zavikPost";

/** The object under which the script keeps what the host calls. */
export const hostCalls = "__zavikHostCalls";

export type BridgeMessage =
  | { readonly kind: "message"; readonly name: string; readonly values: readonly unknown[] }
  | { readonly kind: "request"; readonly id: number; readonly name: string; readonly value?: unknown }
  /** Asks where the files with these places in `files` lie. The answer is a list of paths. */
  | { readonly kind: "paths"; readonly id: number; readonly from: number; readonly to: number }
  | { readonly kind: "context-menu"; readonly editable: boolean; readonly possible: readonly EditAction[] };

export interface HostCalls {
  readonly files: readonly File[];
  received(name: string, values: readonly unknown[]): void;
  answered(id: number, answer: { readonly result?: unknown; readonly error?: string }): void;
}

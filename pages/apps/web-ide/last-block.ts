import type { OpenProject } from "#/pages/flow/workspace/project/open-project";
import { listedBlocks } from "./blocks/listed-blocks";

const storageKey = "web-ide/last-block";

/** The path of what people have left open in a project, or of its first block. Reads cells. */
export function lastBlockOf({ storage, workspace }: OpenProject): string | undefined {
  const stored = storage.items.peek(storageKey);
  const isThere = typeof stored === "string" && workspace.findManifest(stored);
  return isThere ? stored : listedBlocks({ workspace })[0]?.manifestPath;
}

export function keepLastBlock({ storage }: OpenProject, path: string): void {
  storage.set(storageKey, path);
}

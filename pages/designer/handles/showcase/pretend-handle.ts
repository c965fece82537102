/*
 * Builds a single handle row without a flow behind it. The row's source consists of fresh cells,
 * so edits stay with that row, while the surroundings are shared constants that answer without
 * asking a server.
 */
import { cell } from "#/base/cell";
import { equalData } from "#/base/equality";
import { ReactiveMap } from "#/base/reactive-map";
import { HandleRowStore } from "#/pages/flow/handles/handle-row-store";
import type { HandleSource, HandleSurroundings } from "#/pages/flow/handles/handle-source";
import type { JsonSchema } from "#/pages/flow/model/handle-definition";
import type { HandleRole } from "#/pages/flow/model/handle-list";

export interface PretendedHandle {
  /**
   * Where the schema cell starts; the value may be left out and is then undefined.
   */
  readonly schema: JsonSchema;
  readonly value?: unknown;
  readonly role?: HandleRole;
  readonly isNullable?: boolean;
}

/** All handles of a designer share them. */
export const pretendSurroundings: HandleSurroundings = {
  language$: cell("en"),
  pathExists: new ReactiveMap(),
  // Any path counts as existing, so file inputs show no missing file.
  checkPathExists: () => Promise.resolve(true),
  // Resolves to an empty result whatever the value.
  checkBySchema: () => Promise.resolve({}),
};

/** A handle whose cells live in a page alone. */
export function pretendHandle({
  schema,
  value,
  role = "user",
  isNullable = false,
}: PretendedHandle): HandleRowStore {
  // Made once per call and returned by openSource each time, so the row finds its edits again.
  // Data cells compare by content through equalData, as schemas and values are often rebuilt with
  // the same content.
  const source: HandleSource = {
    role,
    kindRule: "input",
    schema$: cell<JsonSchema | undefined>(schema, equalData),
    value$: cell(value, equalData),
    schemaOverrides$: cell<readonly unknown[] | undefined>(undefined, equalData),
    nullable$: cell(isNullable),
    kind$: cell<string | undefined>(undefined),
  };
  return new HandleRowStore({ name: "value", openSource: () => source }, pretendSurroundings);
}

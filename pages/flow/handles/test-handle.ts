/*
 * Builds a handle row over plain cells, so that tests can change a cell and read what the row
 * makes of it, or the other way round. The options fill the cells first, and can then replace
 * parts of the source and of the surroundings.
 */
import { cell } from "#/base/cell";
import { equalData } from "#/base/equality";
import { ReactiveMap } from "#/base/reactive-map";
import type { JsonSchema } from "../model/handle-definition";
import type { HandleRole } from "../model/handle-list";
import { checkBySchema } from "../model/schema-check/check-by-schema";
import { HandleRowStore } from "./handle-row-store";
import type { HandleSource, HandleSurroundings } from "./handle-source";
import type { PathRecord } from "./path-change";

interface HandleOptions {
  readonly schema?: JsonSchema;
  readonly value?: unknown;
  readonly overrides?: readonly unknown[];
  readonly role?: HandleRole;
  readonly source?: Partial<HandleSource>;
  readonly surroundings?: Partial<HandleSurroundings>;
}

/** A handle for tests, and the cells in which a manifest would keep it. */
export function testHandle(options: HandleOptions) {
  const cells = {
    schema$: cell<JsonSchema | undefined>(options.schema, equalData),
    value$: cell(options.value, equalData),
    schemaOverrides$: cell(options.overrides, equalData),
    collapsed$: cell<PathRecord<boolean>>({}, equalData),
    height$: cell<PathRecord<number>>({}, equalData),
    nullable$: cell(false),
    kind$: cell<string | undefined>(undefined),
  };
  // The options come last and win over the cells. A cell replaced this way is not the one returned
  // below, so a test that replaces one must keep hold of its own.
  const source: HandleSource = {
    role: options.role ?? "author",
    kindRule: "input",
    ...cells,
    ...options.source,
  };
  const row = new HandleRowStore(
    { name: "a", openSource: () => source },
    {
      language$: cell("en"),
      pathExists: new ReactiveMap(),
      checkPathExists: () => Promise.resolve(true),
      // Schemas are checked for real, but the answer comes as a promise, so a test has to wait
      // before it sees the result.
      checkBySchema: (question) => Promise.resolve(checkBySchema(question)),
      ...options.surroundings,
    },
  );
  void row.context; // somebody looks at it
  // Lets a test declare the handle with `using`, which disposes the row when the test's scope
  // ends, even if an expectation throws.
  return { ...cells, row, [Symbol.dispose]: () => row.dispose() };
}

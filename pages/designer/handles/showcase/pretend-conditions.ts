/*
 * Keeps a condition's cases in one cell and offers the operations of a condition list on them.
 * Changes go through one helper that edits a copy of the array and sets it, from which the list of
 * names is derived. The default case is a normal one without its test, placed last at the start.
 */
import { createEvent } from "#/base/callable-event";
import { cell, derive } from "#/base/cell";
import { nextFreeName } from "#/base/free-name";
import type { ConditionCase, ConditionList } from "#/pages/designer/core/condition-list";
import { ConditionExpressions } from "#/pages/designer/handles/model/condition-expressions";
import type { ConditionExpression } from "#/pages/flow/model/condition";
import type { HandleIndexId, HandleRole } from "#/pages/flow/model/handle-list";

/**
 * One input per type, plus one without a schema and one that may be null, for expressions to refer
 * to.
 */
const inputs = [
  { handle: "city", json_schema: { type: "string" }, nullable: true },
  { handle: "days", json_schema: { type: "number" } },
  { handle: "isWarm", json_schema: { type: "boolean" } },
  { handle: "place", json_schema: { type: "object" } },
  { handle: "tags", json_schema: { type: "array" } },
  { handle: "anything" },
];

/** A condition node's cases that live in a page alone. */
export function pretendConditions(
  role: HandleRole,
  cases: Record<string, readonly ConditionExpression[]>,
): ConditionList {
  // The later test: undefined overrides the one pretendCase made, which tells the default from the
  // others.
  const handles$ = cell<readonly ConditionCase[]>([
    ...Object.entries(cases).map(([name, expressions]) => pretendCase(name, expressions)),
    { ...pretendCase("default"), test: undefined },
  ]);
  // Hands out a copy, so an edit can't alter the array the cell holds.
  const change = (edit: (items: ConditionCase[]) => readonly ConditionCase[]) =>
    handles$.set(edit([...handles$.peek()]));
  const names = () => handles$.peek().map(({ name }) => name);
  return {
    role,
    $: { handles: handles$, allHandleNames: derive(() => handles$.value.map(({ name }) => name)) },
    onDidHandleIndexChange: createEvent<readonly HandleIndexId[]>(),
    // A new case goes right behind the named one: with holiday, work and default, adding after
    // "work" gives 1 + 1 = 2, just before default. A name that isn't found gives -1 + 1 = 0, the
    // front.
    addNewHandle: (after) =>
      change((items) =>
        items.toSpliced(names().indexOf(after ?? "") + 1, 0, pretendCase(nextFreeName("case", names()))),
      ),
    // The copy keeps the cells of the old case, so description, expressions and open settings
    // survive the new name.
    renameHandle(name, newName) {
      change((items) => items.map((item) => (item.name === name ? { ...item, name: newName } : item)));
      return true;
    },
    deleteHandle: (name) => change((items) => items.filter((item) => item.name !== name)),
    moveHandle() {},
    toggleDefaultHandle() {},
  };
}

function pretendCase(name: string, expressions?: readonly ConditionExpression[]): ConditionCase {
  // Used both as the description and as the displayed one, so an edit shows at once.
  const description$ = cell<string | undefined>(undefined);
  return {
    name,
    description$,
    displayDescription$: description$,
    isSettingsOpen$: cell(false),
    edgeKind$: cell("primitive"),
    test: {
      logical$: cell<"AND" | "OR" | undefined>(undefined),
      expressions: new ConditionExpressions(cell(expressions), cell(inputs)),
      collapsed$: cell(false),
    },
  };
}

/*
 * Makes real section stores for showcases and tests, with cells in place of a flow. One function
 * builds a section of handles, the other a condition with fixed inputs. Both take the common parts
 * from a helper that creates them anew, so two sections share no state of their own. Optional
 * parts are left out of the source rather than set to undefined.
 */
import { cell } from "#/base/cell";
import { equalData } from "#/base/equality";
import { noop } from "#/base/noop";
import { ConditionSectionStore } from "#/pages/designer/core/sections/condition-section-store";
import { foldedAtFirst, type HandleEntries } from "#/pages/designer/core/sections/handle-entries";
import { connectedHandles } from "#/pages/designer/core/sections/handle-section-source";
import { HandleSectionStore } from "#/pages/designer/core/sections/handle-section-store";
import type { HandleSectionType } from "#/pages/designer/core/sections/section-rules";
import type { ShowSettings } from "#/pages/designer/core/sections/section-store";
import type { HandleSurroundings } from "#/pages/flow/handles/handle-source";
import type { ConditionHandleDef, DefaultConditionHandleDef } from "#/pages/flow/model/condition";
import type { InputHandleDef } from "#/pages/flow/model/handle-definition";
import type { HandleInputFrom } from "#/pages/flow/model/handle-link";
import type { HandleRole } from "#/pages/flow/model/handle-list";
import { PackageTranslations } from "#/pages/flow/model/translations/package-translations";
import { pretendSurroundings } from "./pretend-handle";

/**
 * A function and not a constant, so that open settings in one section don't show in another.
 */
const own = () => ({
  translations: new PackageTranslations("/pretended", cell("en"), true),
  showSettings$: cell<ShowSettings | undefined>(undefined, equalData),
  uiState: undefined,
});

interface PretendedSection {
  readonly type?: HandleSectionType;
  readonly role: HandleRole;
  readonly entries: HandleEntries;
  /** Without them, none can be added to those of the block. */
  readonly additional?: HandleEntries;
  /** Values and connections of a node. Without them, the definitions hold the values. */
  readonly links?: readonly HandleInputFrom[];
  /**
   * Replaces single members of the pretended surroundings; the others stay as they are.
   */
  readonly surroundings?: Partial<HandleSurroundings>;
}

/** A node's handles that live in a page alone. */
export function pretendSection(options: PretendedSection): HandleSectionStore {
  // The section starts with the groups folded that foldedAtFirst picks from the entries. Connected
  // handles are worked out from the links once, here, so a later change of the links doesn't
  // update them. Given extra handles also come with their setting switched on.
  const { type = "inputs", role, entries, additional, links, surroundings } = options;
  return new HandleSectionStore(type, {
    ...own(),
    role,
    defs$: cell<HandleEntries | undefined>(entries, equalData),
    foldedGroups$: cell(foldedAtFirst(entries), equalData),
    ...(additional && {
      additional: { defs$: cell<HandleEntries | undefined>(additional, equalData), setting$: cell(true) },
    }),
    ...(links && { inputsFrom$: cell<typeof links | undefined>(links, equalData) }),
    connected$: cell(connectedHandles(links)),
    surroundings: { ...pretendSurroundings, ...surroundings },
  });
}

/**
 * The names match those that the showcase's expressions use. There is no "gone" here, so an
 * expression about it shows a missing input.
 */
const inputs: readonly InputHandleDef[] = [
  { handle: "city", json_schema: { type: "string" }, nullable: true },
  { handle: "days", json_schema: { type: "number" } },
  { handle: "isWarm", json_schema: { type: "boolean" } },
  { handle: "place", json_schema: { type: "object" } },
  { handle: "tags", json_schema: { type: "array" } },
  { handle: "anything" },
];

/** The cases of a condition with an input of every type. */
export function pretendConditions(
  role: HandleRole,
  cases: readonly ConditionHandleDef[],
): ConditionSectionStore {
  // The default case has a cell of its own, apart from the others. No input is connected, and
  // renaming or deleting a case has no effect beyond this store, as there are no connections to
  // keep in step.
  return new ConditionSectionStore({
    ...own(),
    role,
    cases$: cell<readonly ConditionHandleDef[] | undefined>(cases, equalData),
    default$: cell<DefaultConditionHandleDef | undefined>({ handle: "default" }, equalData),
    inputs$: cell(inputs),
    connected$: cell([]),
    onDidRename: noop,
    onDidDelete: noop,
  });
}

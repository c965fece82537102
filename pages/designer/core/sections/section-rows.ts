/*
 * Turns the entries of a section into row stores and derives what is shown of them: rows mixed
 * with group names, rows with sections of their own, linked names and whether something is wrong.
 * Entries are first reduced to what decides which rows exist, so editing a value leaves the rows
 * alone. Each row is made per key and gets a source whose cells depend on the rules and the user's
 * role.
 */
import { derive, deriveWritable, type Readable } from "#/base/cell";
import { deriveOwnedChildren } from "#/base/derive-children";
import { equalData, sameItems } from "#/base/equality";
import type { Disposable } from "#/base/lifetime";
import { HandleCells } from "#/pages/flow/handles/handle-cells";
import { handleError } from "#/pages/flow/handles/handle-error";
import { HandleRowStore } from "#/pages/flow/handles/handle-row-store";
import type { HandleSource } from "#/pages/flow/handles/handle-source";
import { isHandleGroup } from "#/pages/flow/model/handle-definition";
import type { HandleRole } from "#/pages/flow/model/handle-list";
import { isCustomWidgetSchema } from "#/pages/flow/model/widget-kind";
import { firstRows } from "../first-rows";
import { type HandleEntries, handlesOf } from "./handle-entries";
import type { HandleSectionSource } from "./handle-section-source";
import type { SectionMemory } from "./section-memory";
import type { SectionRules } from "./section-rules";
import type { ShowSettings } from "./section-store";

/** An entry of a list, as far as it decides which rows there are. */
interface ShownEntry {
  readonly name: string;
  /**
   * Set for a group heading alone; testing it against undefined tells headings from handles.
   */
  readonly group?: string;
  readonly isAdditional?: boolean;
  readonly hasOwnSection?: boolean;
}

/** The rows of a section, each for as long as its handle bears its name. */
export class SectionRows implements Disposable {
  readonly all$: Readable<readonly HandleRowStore[]>;
  /** With the names of the groups that head them. */
  readonly handles$: Readable<readonly (HandleRowStore | string)[]>;
  /** Those whose editor a package brings: they have sections of their own. */
  readonly widgetHandles$: Readable<readonly HandleRowStore[]>;
  readonly hasError$: Readable<boolean>;
  /** The names of those with links. */
  readonly connected$: Readable<ReadonlySet<string>>;

  readonly #rules: SectionRules;
  readonly #source: HandleSectionSource;
  readonly #memory: SectionMemory;
  readonly #cells: HandleCells;
  readonly #additionalCells: HandleCells | undefined;
  /** The names of those whose values links bring. */
  readonly #fed$: Readable<ReadonlySet<string>>;
  readonly #rows: ReturnType<typeof deriveOwnedChildren<string, HandleRowStore>>;

  constructor(rules: SectionRules, source: HandleSectionSource, memory: SectionMemory) {
    const { additional, defs$, inputsFrom$ } = source;
    this.#rules = rules;
    this.#source = source;
    this.#memory = memory;
    this.#cells = new HandleCells({ defs$, inputsFrom$ });
    this.#additionalCells = additional && new HandleCells({ defs$: additional.defs$, inputsFrom$ });
    this.connected$ = derive(() => new Set(source.connected$.value));
    // Without fed$ from the source, links bring values only where they come in. With dots on the
    // out side the set stays empty, although connected$ may hold names.
    const fed$ = source.fed$ ?? (rules.dotSide === "in" ? source.connected$ : undefined);
    this.#fed$ = derive(() => new Set(fed$?.value));
    // Additional handles follow the section's own and appear only while their setting is on.
    // Comparing by content keeps this list, and so the rows, stable when an edit changes nothing
    // described here.
    const entries$ = derive(
      () => [
        ...(defs$.value ?? []).map((entry) => this.#describe(entry, false)),
        ...(additional?.setting$.value ? handlesOf(additional.defs$.value) : []).map((entry) =>
          this.#describe(entry, true),
        ),
      ],
      equalData,
    );
    const handles$ = derive(() => entries$.value.filter(({ group }) => group === undefined));
    // The prefix keeps an additional handle apart from one of the same name in the main list.
    const keyOf = ({ name, isAdditional }: ShownEntry) => (isAdditional ? "a:" : "h:") + name;
    this.#rows = deriveOwnedChildren(
      () => handles$.value.map(keyOf),
      (key) => {
        // Both prefixes are two characters long, so "a:url" gives "url" and true. A prefix of
        // another length would break this.
        const [name, isAdditional] = [key.slice(2), key.startsWith("a:")];
        // Passed as a function, so the cells are made when the row asks for them and not while the
        // list is derived.
        const openSource = () => this.#sourceOf(name, isAdditional);
        return new HandleRowStore({ name, isAdditional, openSource }, source.surroundings);
      },
    );
    this.all$ = this.#rows.items$;
    // Pairs rows with entries by position, which relies on items$ keeping the order of the keys.
    // The entry objects serve as map keys, so lookups work only with the very objects from
    // entries$.
    const rows$ = derive(
      () => new Map(this.#rows.items$.value.map((row, index) => [handles$.value[index]!, row])),
    );
    this.hasError$ = derive(() => {
      // Leaves out rows whose values can't be set here, so they never mark the section.
      const asked = this.all$.value.filter(({ isAdditional }) => this.#canBeWrong(isAdditional));
      // Each row takes room once it is asked. Of very many, the others have nothing to tell but what their manifest does.
      const first = new Set(firstRows(asked));
      return asked.some((row) => (first.has(row) ? row.error$.value !== undefined : this.#looksWrong(row)));
    });
    // An entry gives a group name, a row or nothing: with y having its own section, [group A, x,
    // y] becomes ["A", row of x], and y goes to widgetHandles$.
    this.handles$ = derive(
      () =>
        entries$.value.flatMap((entry) =>
          entry.hasOwnSection ? [] : (entry.group ?? rows$.value.get(entry) ?? []),
        ),
      sameItems,
    );
    this.widgetHandles$ = derive(
      () => entries$.value.flatMap((entry) => (entry.hasOwnSection && rows$.value.get(entry)) || []),
      sameItems,
    );
  }

  dispose(): void {
    this.#rows.dispose();
  }

  #describe(entry: HandleEntries[number], isAdditional: boolean): ShownEntry {
    if (isHandleGroup(entry)) return { name: "", group: entry.group };
    // Where the rules don't take package widgets, such handles stay among the ordinary rows.
    const hasOwnSection = this.#rules.takesPackageWidgets && isCustomWidgetSchema(entry.json_schema);
    return { name: entry.handle, isAdditional, hasOwnSection };
  }

  #sourceOf(name: string, isAdditional: boolean): HandleSource {
    const { additional, executorName$, inputsFrom$, slotNodeId, translations } = this.#source;
    const { kindRule, dotSide, holdsValues, scope, takesPackageWidgets, addsPackageWidgets } = this.#rules;
    const cells = this.#cellsOf(isAdditional).of(name);
    // These three cells are held back because not every section may offer them; each is added
    // again below under its own condition. The rest of the cells pass through as they are.
    const { value$, schemaOverrides$, serializeForCache$, ...type } = cells;
    const settings = settingsOf(this.#rules, this.#source, name);
    const role = this.#roleOf(isAdditional);
    // A failed condition spreads false, which adds no key, so the row finds that cell absent
    // rather than empty.
    return {
      role,
      kindRule,
      dotSide,
      takesPackageWidgets: isAdditional ? addsPackageWidgets : takesPackageWidgets,
      slotNodeId,
      ...type,
      ...(holdsValues && { value$ }),
      ...(holdsValues && scope !== "value" && { schemaOverrides$ }),
      // Only scripts have variables to keep.
      ...(holdsValues && (executorName$ || scope === "slot") && { serializeForCache$ }),
      ...(isAdditional && { restriction$: additional!.setting$ }),
      ...(executorName$ && { executorName$ }),
      ...(holdsValues &&
        inputsFrom$ &&
        role === "user" && { defaultValue$: this.#cells.defaultValue$(name) }),
      ...this.#memory.of(name),
      displayDescription$: translations.display$(type.description$),
      isConnected$: derive(() => this.connected$.value.has(name)),
      isFed$: derive(() => this.#fed$.value.has(name)),
      isSettingsOpen$: deriveWritable(
        () => equalData(this.#source.showSettings$.value, settings),
        (isOpen) => this.#source.showSettings$.set(isOpen ? settings : undefined),
      ),
    };
  }

  #cellsOf(isAdditional: boolean): HandleCells {
    // The assertion holds because additional rows come only from additional.defs$, and the cells
    // exist whenever additional does.
    return isAdditional ? this.#additionalCells! : this.#cells;
  }

  /**
   * Only a user's role varies by row. What the user added is the user's to edit, hence "author".
   * For a subflowInput's own handles, holdsValues is true and usersSetValues false, which gives
   * "guest"; for inputs and outputs it stays "user".
   */
  #roleOf(isAdditional: boolean): HandleRole {
    const { role } = this.#source;
    const { holdsValues, usersSetValues } = this.#rules;
    if (role !== "user") return role;
    if (isAdditional) return "author";
    return holdsValues && !usersSetValues ? "guest" : role;
  }

  #canBeWrong(isAdditional: boolean): boolean {
    return this.#rules.holdsValues && this.#roleOf(isAdditional) !== "guest";
  }

  /** Reads cells. */
  #looksWrong({ name, isAdditional }: HandleRowStore): boolean {
    const { json_schema: schema, value, nullable = false } = this.#cellsOf(isAdditional).read(name);
    const { vault } = this.#source.surroundings;
    // Asks for links that bring a value, since one that only leads away doesn't supply what is
    // missing.
    const isConnected = this.#fed$.value.has(name);
    // Built from the cells alone, without opening the row's source. Whether a path exists is not
    // known here, so pathExists stays undefined.
    const question = { schema, value, nullable, isConnected, vault, pathExists: undefined, answer: {} };
    return handleError(question) !== undefined;
  }
}

/** The settings panel of one handle. */
export function settingsOf(
  { scope }: SectionRules,
  { slotNodeId = "" }: HandleSectionSource,
  handle: string,
): ShowSettings {
  // The slot's id is needed because several slots of a node can have a handle of the same name.
  // Open panels are recognized by comparing with this result, so whatever opens one has to use the
  // same shape.
  return scope === "slot" ? { scope, handle, slotNodeId } : { scope, handle };
}

/*
 * Edits the lists of handles and groups behind one section and exposes what is derived from them.
 * An edit first finds the list it may write, the section's own for an author or the additional one
 * where the node takes it, and then sets a new array on that cell. Rows, names and the index event
 * derive from the same cells, so edits never touch rows directly. Renaming and deleting a handle
 * also update links and the open settings panel in the same batch. Without a writable list, edits
 * do nothing.
 */
import { createEvent, sendEvent } from "#/base/callable-event";
import { batch, derive, type Readable } from "#/base/cell";
import { equalData, sameItems } from "#/base/equality";
import { nextFreeName } from "#/base/free-name";
import { DisposableBag } from "#/base/lifetime";
import { filterPreserving, mapPreserving } from "#/base/preserving";
import type { HandleRowStore } from "#/pages/flow/handles/handle-row-store";
import { nameRefusal } from "#/pages/flow/handles/name-refusal";
import type { HandleGroup, InputHandleDef } from "#/pages/flow/model/handle-definition";
import { schemaOfNewHandle } from "#/pages/flow/model/handle-defs";
import type {
  GroupedHandleList,
  HandleIndexId,
  HandleIndexRef,
  HandleRole,
} from "#/pages/flow/model/handle-list";
import { copyTranslation } from "#/pages/flow/model/translations/copy-translation";
import type { PackageTranslations } from "#/pages/flow/model/translations/package-translations";
import { translationKeyOf } from "#/pages/flow/model/translations/translation-tables";
import { stripCustomWidget } from "#/pages/flow/model/widget-schema";
import { asBuiltinExecutor } from "../executors";
import type { DropPlace, HandleCarrier } from "./handle-carrier";
import {
  groupsOf,
  handlesOf,
  isMeant,
  moveEntry,
  toIndexId,
  withDroppedHandle,
  withNewHandle,
} from "./handle-entries";
import type { Entries$, HandleSectionSource } from "./handle-section-source";
import { SectionMemory } from "./section-memory";
import { SectionRows, settingsOf } from "./section-rows";
import { type HandleSectionType, type SectionRules, sectionRules } from "./section-rules";
import type { SectionStore } from "./section-store";

/** A section of handles: what a node, a block or a flow takes or gives. */
export class HandleSectionStore implements SectionStore, HandleCarrier, GroupedHandleList<HandleRowStore> {
  readonly type: HandleSectionType;
  readonly role: HandleRole;
  readonly canEditGroups: boolean;
  readonly translations: PackageTranslations;
  readonly $: GroupedHandleList<HandleRowStore>["$"];
  readonly uiState$: SectionStore["uiState$"];
  /** Those whose editor a package brings: they have sections of their own. */
  readonly widgetHandles$: Readable<readonly HandleRowStore[]>;
  readonly hasError$: Readable<boolean>;
  readonly onDidHandleIndexChange = createEvent<readonly HandleIndexId[]>();

  readonly #source: HandleSectionSource;
  readonly #rules: SectionRules;
  readonly #memory: SectionMemory;
  readonly #rows: SectionRows;
  readonly #bag = new DisposableBag();

  constructor(type: HandleSectionType, source: HandleSectionSource) {
    const { additional, defs$, role } = source;
    this.type = type;
    this.role = role;
    this.translations = source.translations;
    this.#source = source;
    this.#rules = sectionRules[type];
    // The group methods write through #mainList, which exists for an author alone, so other roles
    // could not change a group anyway.
    this.canEditGroups = role === "author" && type !== "value";
    this.#memory = new SectionMemory(source.uiState, source.foldedGroups$);
    this.uiState$ = this.#memory.uiState$;
    this.#rows = this.#bag.add(new SectionRows(this.#rules, source, this.#memory));
    this.hasError$ = this.#rows.hasError$;
    this.widgetHandles$ = this.#rows.widgetHandles$;
    // Reads with .value, so the derives that call it track both lists. Additional handles count
    // even while takesAdditional is false, which keeps their names taken.
    const allDefs = () => [...(defs$.value ?? []), ...handlesOf(additional?.defs$.value)];
    this.$ = {
      handles: this.#rows.handles$,
      allHandleNames: derive(
        () => [
          ...(source.slotHandleNames$?.value ?? []),
          ...handlesOf(allDefs()).map(({ handle }) => handle),
        ],
        sameItems,
      ),
      allGroupNames: derive(() => groupsOf(defs$.value), sameItems),
      connected: this.#rows.connected$,
      groupCollapsed: derive(() => new Set(Object.keys(this.#memory.groups$.value))),
      takesAdditional: derive(() => role !== "guest" && Boolean(additional?.setting$.value)),
    };
    // Compared item by item, so an edit that yields the same ids in the same order doesn't have to
    // raise the event.
    const index$ = derive(() => allDefs().map(toIndexId), sameItems);
    this.#bag.add(this.onDidHandleIndexChange);
    this.#bag.add(index$.subscribe((ids) => sendEvent(this.onDidHandleIndexChange, ids)));
  }
  /**
   * Anyone but an author adds to the additional list by default. An author falls back to it when
   * the section has no list of its own, while an explicit true never falls back to the main list.
   */
  addNewHandle(additional = this.role !== "author"): void {
    const list$ = additional ? this.#additionalList() : (this.#mainList() ?? this.#additionalList());
    if (!list$) return;
    const entries = list$.peek() ?? [];
    // The name must be free among the names of both lists and of the slot, not just in the target
    // list. The executor is copied from the last handle of the target list and stays undefined
    // when that is empty.
    const def: InputHandleDef = {
      handle: nextFreeName(this.#rules.nameBase, this.$.allHandleNames.peek()),
      json_schema: schemaOfNewHandle(entries),
      executor_name: handlesOf(entries).at(-1)?.executor_name,
    };
    list$.set(withNewHandle(entries, def));
  }

  /**
   * False means that the new name was refused. A handle that stands in no editable list gives true
   * with nothing changed.
   */
  renameHandle(name: string, newName: string): boolean {
    if (nameRefusal(newName, this.$.allHandleNames.peek())) return false;
    const { inputsFrom$, showSettings$, onDidRename } = this.#source;
    const list$ = this.#listOf(name);
    if (!list$) return true;
    // Links, fold memory and the panel all refer to a handle by its name, so they have to change
    // together with the entry. Outside a batch, a reader could meet the new name in one place and
    // the old one in another.
    batch(() => {
      this.#memory.renameHandle(name, newName);
      inputsFrom$?.set(
        mapPreserving(inputsFrom$.peek(), (link) =>
          link.handle === name ? { ...link, handle: newName } : link,
        ),
      );
      list$.set(
        mapPreserving(list$.peek(), (entry) =>
          isMeant(entry, name) ? { ...entry, handle: newName } : entry,
        ),
      );
      // The panel still holds the old name here, which is why it is compared with that. Left as it
      // is, an open panel would point to a handle that is gone.
      if (this.#showsSettingsOf(name)) showSettings$.set(settingsOf(this.#rules, this.#source, newName));
      // The last argument is true when the handle stands in the additional list.
      onDidRename?.(name, newName, list$ !== this.#source.defs$);
    });
    return true;
  }

  deleteHandle(name: string): void {
    const { inputsFrom$, showSettings$, onDidDelete } = this.#source;
    const list$ = this.#listOf(name);
    if (!list$) return;
    batch(() => {
      inputsFrom$?.set(filterPreserving(inputsFrom$.peek(), ({ handle }) => handle !== name));
      list$.set(filterPreserving(list$.peek(), (entry) => !isMeant(entry, name)));
      // Closes whichever panel is open, without comparing its handle.
      showSettings$.set(undefined);
      onDidDelete?.(name, list$ !== this.#source.defs$);
    });
  }

  /**
   * Moves within the list that holds the entry, never from one list to the other. The assertion
   * holds because #listOf only returns a list in which it found the entry.
   */
  moveHandle(ref: HandleIndexRef, index: number): void {
    const list$ = this.#listOf(ref);
    list$?.set(moveEntry(list$.peek()!, ref, index));
  }

  onDragStart(name: string): void {
    if (this.#showsSettingsOf(name)) this.#source.showSettings$.set(undefined);
  }

  /**
   * Puts a new group at the end of the main list with the handle as its first member: adding a
   * group for b in [a, b, c] gives [a, c, group, b]. A handle from the additional list moves to
   * the main one this way.
   */
  addGroup(handle: string): void {
    const list$ = this.#listOf(handle);
    const main$ = this.#mainList();
    const def = handlesOf(list$?.peek()).find((own) => own.handle === handle);
    if (!list$ || !main$ || !def) return;
    const group = nextFreeName("Group", this.$.allGroupNames.peek());
    batch(() => {
      // Must come before the next line, which peeks again: when both are the same list, it then
      // appends to the one without the handle instead of doubling it.
      list$.set(list$.peek()!.filter((entry) => entry !== def));
      main$.set([...(main$.peek() ?? []), { group }, def]);
    });
  }

  /**
   * Removes just the heading. Membership follows from position, so without g2 the list [g1, a, g2,
   * b] becomes [g1, a, b], and b now stands under g1.
   */
  deleteGroup(group: string): void {
    const main$ = this.#mainList();
    if (!main$) return;
    this.#memory.forgetGroup(group);
    main$.set(filterPreserving(main$.peek(), (entry) => !isMeant(entry, { group })));
  }

  renameGroup(group: string, newName: string): void {
    const main$ = this.#mainList();
    if (!main$ || nameRefusal(newName, this.$.allGroupNames.peek())) return;
    // Moves the fold state to the new name, since it is kept by group name and a folded group
    // would otherwise open.
    this.#memory.renameGroup(group, newName);
    this.#changeGroup(group, { group: newName });
  }

  /** Whoever may change the block keeps it there for all, too. */
  toggleGroup(group: string): void {
    // The memory flips for every role, but #changeGroup writes to the definition only where there
    // is a main list.
    this.#changeGroup(group, { collapsed: this.#memory.toggleGroup(group) });
  }

  row(name: string): HandleRowStore | undefined {
    return this.#rows.all$.peek().find((row) => row.name === name);
  }

  /**
   * Reads from the row rather than from a list, so handles that can't be edited here can be
   * grabbed too. The result has the shape that dropHandle takes.
   */
  grabHandle(name: string): InputHandleDef | undefined {
    const row = this.row(name);
    return (
      row && {
        handle: name,
        json_schema: row.context.schema$.peek(),
        kind: row.kind$.peek(),
        nullable: row.context.nullable$.peek() || undefined,
        description: row.source.description$?.peek(),
        executor_name: asBuiltinExecutor(row.source.executorName$?.peek()),
        value: row.context.value$?.peek(),
      }
    );
  }

  /**
   * Returns the name under which the handle landed, which can differ from the dragged one, or
   * undefined when no list can take it.
   */
  dropHandle(dragged: InputHandleDef, from: PackageTranslations, place: DropPlace = {}): string | undefined {
    const list$ = this.#mainList() ?? this.#additionalList();
    if (!list$) return undefined;
    const { inputsFrom$, translations, executorName$ } = this.#source;
    const { addsPackageWidgets, holdsValues, nameBase, scope } = this.#rules;
    // A package's editor survives in a section with values if the handle goes to the main list or
    // the rules allow it on additions. Outputs hold no values, so there it is stripped.
    const keepsWidget = holdsValues && (addsPackageWidgets || list$ === this.#mainList());
    const names = this.$.allHandleNames.peek();
    // A taken name is replaced by one built on nameBase, not on the old name: a second "url"
    // dropped on inputs is named after "input".
    const handle = names.includes(dragged.handle) ? nextFreeName(nameBase, names) : dragged.handle;
    const { value, ...type } = dragged;
    // The value is split off first because it has one home: the definition if the section has no
    // link list, otherwise an entry in that list. A section without values drops it.
    const def: InputHandleDef = {
      ...type,
      handle,
      json_schema: keepsWidget ? type.json_schema : stripCustomWidget(type.json_schema),
      description: copyTranslation(type.description, from.tables, translations.tables),
      executor_name: executorName$ ? undefined : type.executor_name,
      ...(holdsValues && !inputsFrom$ && { value }),
    };
    batch(() => {
      // In a slot the entry is written even without a value; elsewhere an undefined value leaves
      // no entry.
      if (holdsValues && inputsFrom$ && (value !== undefined || scope === "slot")) {
        inputsFrom$.set([...(inputsFrom$.peek() ?? []), { handle, value }]);
      }
      list$.set(withDroppedHandle(list$.peek() ?? [], def, place.anchor, place.atStart ?? false));
    });
    return handle;
  }

  /** Gives a handle the type of another one, or defines it so. */
  assignHandleDef(handle: string, def: InputHandleDef): void {
    const list$ = this.#mainList();
    if (!list$) return;
    const { kind, nullable, description } = def;
    const json_schema = this.#rules.holdsValues ? def.json_schema : stripCustomWidget(def.json_schema);
    // Undefined fields overwrite as well, so a definition without nullable clears it on a known
    // handle, while its value and executor stay. A translation key is dropped because no tables
    // come along to resolve it.
    const own = {
      json_schema,
      kind,
      nullable,
      description: translationKeyOf(description) ? undefined : description,
    };
    const entries = list$.peek() ?? [];
    const isKnown = entries.some((entry) => isMeant(entry, handle));
    list$.set(
      isKnown
        ? entries.map((entry) => (isMeant(entry, handle) ? { ...entry, ...own } : entry))
        : [...entries, { handle, ...own }],
    );
  }

  dispose(): void {
    this.#bag.dispose();
  }

  #mainList(): Entries$ | undefined {
    return this.role === "author" ? this.#source.defs$ : undefined;
  }

  #additionalList(): Entries$ | undefined {
    return this.$.takesAdditional!.peek() ? this.#source.additional?.defs$ : undefined;
  }

  /** The list in which an entry stands, if it can be edited. */
  #listOf(ref: HandleIndexRef): Entries$ | undefined {
    const lists = [this.#mainList(), this.#additionalList()];
    // The main list is searched first and wins if both hold the name.
    return lists.find((list$) => list$?.peek()?.some((entry) => isMeant(entry, ref)));
  }

  #changeGroup(group: string, change: Partial<HandleGroup>): void {
    const main$ = this.#mainList();
    main$?.set(
      mapPreserving(main$.peek(), (entry) => (isMeant(entry, { group }) ? { ...entry, ...change } : entry)),
    );
  }

  #showsSettingsOf(name: string): boolean {
    // Compared by content, as settingsOf builds a new object on each call.
    return equalData(this.#source.showSettings$.peek(), settingsOf(this.#rules, this.#source, name));
  }
}

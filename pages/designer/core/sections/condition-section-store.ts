/*
 * Turns two writable lists, the ordered cases and the optional default, into the rows of one
 * section and writes edits back to them. Nothing is copied: a row knows only its name and looks
 * its case up by it on each read, so the source stays the one place where cases live. Every edit
 * of a case ends in #changeCases, which lets only an author through. Renames and deletions also
 * touch the remembered folds, the open settings or the links, and therefore run in one batch.
 * Cases and default share one set of names, with the default at the end.
 */
import { createEvent, sendEvent } from "#/base/callable-event";
import { batch, cell, derive, deriveWritable, type Readable, type Writable } from "#/base/cell";
import { deriveChildren } from "#/base/derive-children";
import { equalData, sameItems } from "#/base/equality";
import { nextFreeName } from "#/base/free-name";
import { DisposableBag } from "#/base/lifetime";
import { ConditionExpressions } from "#/pages/flow/handles/condition-expressions";
import { nameRefusal } from "#/pages/flow/handles/name-refusal";
import { textOfPath } from "#/pages/flow/handles/schema-path";
import type { ConditionHandleDef, DefaultConditionHandleDef } from "#/pages/flow/model/condition";
import type { InputHandleDef } from "#/pages/flow/model/handle-definition";
import type { HandleIndexId, HandleIndexRef, HandleRole } from "#/pages/flow/model/handle-list";
import type { PackageTranslations } from "#/pages/flow/model/translations/package-translations";
import type { ConditionCase, ConditionList } from "../condition-list";
import { edgeKindOfSchema } from "../edge-kind";
import type { DropPlace, HandleCarrier } from "./handle-carrier";
import { isMeant } from "./handle-entries";
import { SectionMemory } from "./section-memory";
import type { SectionStore, ShowSettings } from "./section-store";

const rootPath = textOfPath([]);

/** So many expressions are in sight at first: others may send thousands, and each takes long to draw. */
const mostExpressions = 60;

interface ConditionSectionSource {
  readonly role: HandleRole;
  readonly cases$: Writable<readonly ConditionHandleDef[] | undefined>;
  readonly default$: Writable<DefaultConditionHandleDef | undefined>;
  readonly inputs$: Readable<readonly InputHandleDef[] | undefined>;
  /** The cases with links that lead somewhere. */
  readonly connected$: Readable<readonly string[]>;
  readonly showSettings$: Writable<ShowSettings | undefined>;
  readonly translations: PackageTranslations;
  readonly uiState: unknown;
  readonly onDidRename: (name: string, newName: string) => void;
  readonly onDidDelete: (name: string) => void;
}

/** The cases of a condition node, each with an output of its own, and the one that takes what is left. */
export class ConditionSectionStore implements SectionStore, HandleCarrier, ConditionList {
  readonly type = "conditions";
  readonly role: HandleRole;
  readonly translations: PackageTranslations;
  readonly $: ConditionList["$"];
  readonly uiState$: SectionStore["uiState$"];
  readonly hasError$: Readable<boolean> = derive(() => false);
  readonly onDidHandleIndexChange = createEvent<readonly HandleIndexId[]>();

  readonly #source: ConditionSectionSource;
  readonly #memory: SectionMemory;
  /** The cases that begin folded, whatever has been stored. */
  readonly #further$: Readable<readonly string[]>;
  readonly #bag = new DisposableBag();

  constructor(source: ConditionSectionSource) {
    const { cases$, default$ } = source;
    // Derived from the whole list, because whether a case begins folded depends on how many
    // expressions stand before it.
    this.#further$ = derive(() => furtherCases(cases$.value ?? []), sameItems);
    this.role = source.role;
    this.translations = source.translations;
    this.#source = source;
    // Set before the children are derived, since #createCase reads both the source and the memory.
    this.#memory = new SectionMemory(source.uiState);
    this.uiState$ = this.#memory.uiState$;
    const names = () => (cases$.value ?? []).map(({ handle }) => handle);
    const cases = deriveChildren(names, (name) => this.#createCase(name));
    // A list of one or none, so that the default's row comes and goes with its name just as those
    // of the cases do.
    const last = deriveChildren(
      () => (default$.value ? [default$.value.handle] : []),
      (name) => this.#createDefault(name),
    );
    this.$ = {
      handles: derive(() => [...cases.value, ...last.value], sameItems),
      allHandleNames: derive(
        () => [...names(), ...(default$.value ? [default$.value.handle] : [])],
        sameItems,
      ),
    };
    // Compared item by item, so that editing a description or an expression sends no event; only a
    // name that comes, goes, changes or moves does.
    const index$ = derive(() => this.$.allHandleNames.value.map((name) => `h:${name}` as const), sameItems);
    this.#bag.add(this.onDidHandleIndexChange);
    this.#bag.add(index$.subscribe((ids) => sendEvent(this.onDidHandleIndexChange, ids)));
  }

  addNewHandle(after?: string): void {
    this.#changeCases((cases) => {
      // Without `after`, or with the default's name, nothing is found and the case goes to the end
      // of the cases. The default is kept in a list of its own, so it still comes after it.
      const index = cases.findIndex(({ handle }) => handle === after);
      return cases.toSpliced(index < 0 ? cases.length : index + 1, 0, { handle: this.#freeName("case") });
    });
  }

  renameHandle(name: string, newName: string): boolean {
    const { default$, showSettings$, onDidRename } = this.#source;
    const names = this.$.allHandleNames.peek();
    // The names include the default's, so a case can't take that one either. False means that
    // nothing at all was changed.
    if (this.role !== "author" || !names.includes(name) || nameRefusal(newName, names)) return false;
    batch(() => {
      // #createCase asks the memory by name, so the folds have to stand under the new name before
      // a row is built for it.
      this.#memory.renameHandle(name, newName);
      if (default$.peek()?.handle === name) default$.set({ ...default$.peek()!, handle: newName });
      else this.#changeCase(name, { handle: newName });
      // Open settings are recorded by name and would otherwise point to a handle that is gone.
      // #isOpen must be asked with the old name, as the record still holds that one.
      if (this.#isOpen(name)) showSettings$.set({ scope: "condition", handle: newName });
      onDidRename(name, newName);
    });
    return true;
  }

  deleteHandle(name: string): void {
    const { default$, showSettings$, onDidDelete } = this.#source;
    if (this.role !== "author") return;
    batch(() => {
      if (default$.peek()?.handle === name) default$.set(undefined);
      else this.#changeCases((cases) => cases.filter(({ handle }) => handle !== name));
      // Closes the settings whichever handle they show, not just those of the deleted one.
      showSettings$.set(undefined);
      onDidDelete(name);
    });
  }

  /** The default stays the last. */
  moveHandle(ref: HandleIndexRef, index: number): void {
    // A reference to a group has no handle; it leaves the name undefined, which matches no case,
    // so the order stays as it is. The default's name isn't found among the cases either.
    const name = typeof ref === "string" ? ref : "handle" in ref ? ref.handle : undefined;
    this.#changeCases((cases) => {
      const from = cases.findIndex(({ handle }) => handle === name);
      // The index counts in the list from which the case has already been taken: of a, b, c,
      // moving a to 1 leaves b, c and gives b, a, c. An index past the end puts the case last.
      return from < 0 ? cases : cases.toSpliced(from, 1).toSpliced(index, 0, cases[from]!);
    });
  }

  toggleDefaultHandle(): void {
    const { default$, onDidDelete } = this.#source;
    if (this.role !== "author") return;
    const former = default$.peek();
    batch(() => {
      default$.set(former ? undefined : { handle: this.#freeName("default") });
      // Links are told only when a default goes; a new one has none yet.
      if (former) onDidDelete(former.handle);
    });
  }

  /** Through a case leaves what comes in first. */
  grabHandle(name: string): InputHandleDef | undefined {
    const row = this.$.handles.peek().find((own) => typeof own === "object" && own.name === name);
    if (typeof row !== "object") return undefined;
    // The type is that of the node's first input, without its value, which belongs to that input
    // alone. Without inputs only the name and the description are left.
    const { value: _value, ...type } = this.#source.inputs$.peek()?.[0] ?? {};
    return { ...type, handle: name, description: row.description$.peek() };
  }

  dropHandle(
    { handle }: InputHandleDef,
    _from: PackageTranslations,
    { anchor, atStart }: DropPlace = {},
  ): string | undefined {
    if (this.role !== "author") return undefined;
    const names = this.$.allHandleNames.peek();
    // Of the dragged handle only the name is used, since a case has no type of its own. If the
    // name is taken, a free one made from "case" replaces it, and the caller learns it from the
    // answer.
    const name = names.includes(handle) ? this.#freeName("case") : handle;
    this.#changeCases((cases) => {
      // An anchor that isn't a case, such as the default, counts as none: the new case then goes
      // to the start or the end, as `atStart` says.
      const index = cases.findIndex((own) => anchor !== undefined && isMeant(own, anchor));
      return cases.toSpliced(index < 0 ? (atStart ? 0 : cases.length) : index + 1, 0, { handle: name });
    });
    return name;
  }

  onDragStart(name: string): void {
    if (this.#isOpen(name)) this.#source.showSettings$.set(undefined);
  }

  dispose(): void {
    this.#bag.dispose();
  }

  #createCase(name: string): ConditionCase {
    const { cases$, inputs$ } = this.#source;
    // Reads give undefined once the case is gone. The comparison by content keeps a field quiet
    // when another case, or another field of this one, is edited, although each edit sets a new
    // list.
    const field = <Key extends keyof ConditionHandleDef>(key: Key): Writable<ConditionHandleDef[Key]> =>
      deriveWritable(
        () => cases$.value?.find(({ handle }) => handle === name)?.[key] as ConditionHandleDef[Key],
        (value) => this.#changeCase(name, { [key]: value }),
        equalData,
      );
    const { collapsed$ } = this.#memory.of(name);
    // Kept for as long as this row lives and never stored. It is needed because an empty memory
    // can't tell a case that was unfolded by hand from one that was never touched. A case from
    // #further$ begins folded with nothing stored; unfolding sets this to true and clears the
    // memory, so both conditions above fail and it opens.
    const isUnfolded$ = cell(false);
    return {
      ...this.#common(name, field("description")),
      test: {
        logical$: field("logical"),
        expressions: new ConditionExpressions(
          field("expressions"),
          derive(() => inputs$.value ?? []),
        ),
        collapsed$: deriveWritable(
          () =>
            collapsed$.value[rootPath] === true ||
            (!isUnfolded$.value && this.#further$.value.includes(name)),
          (isFolded) => {
            isUnfolded$.set(!isFolded);
            collapsed$.set(isFolded ? { [rootPath]: true } : {});
          },
        ),
      },
    };
  }

  #createDefault(name: string): ConditionCase {
    const { default$ } = this.#source;
    const description$ = deriveWritable(
      () => default$.value?.description,
      (description) => {
        // Without this check, a late edit would create a default that has a description but no
        // handle.
        if (default$.peek()) default$.set({ ...default$.peek()!, description });
      },
    );
    return this.#common(name, description$);
  }

  #common(name: string, description$: Writable<string | undefined>): Omit<ConditionCase, "test"> {
    const { connected$, inputs$, showSettings$, translations } = this.#source;
    return {
      name,
      description$,
      displayDescription$: translations.display$(description$),
      isSettingsOpen$: deriveWritable(
        () => equalData(showSettings$.value, { scope: "condition", handle: name }),
        (isOpen) => showSettings$.set(isOpen ? { scope: "condition", handle: name } : undefined),
      ),
      isConnected$: derive(() => connected$.value.includes(name)),
      // Through each case leaves what comes in first.
      edgeKind$: derive(() => {
        const first = inputs$.value?.[0];
        return edgeKindOfSchema(first?.json_schema, first?.executor_name);
      }),
    };
  }

  #isOpen(name: string): boolean {
    return equalData(this.#source.showSettings$.peek(), { scope: "condition", handle: name });
  }

  #freeName(base: string): string {
    return nextFreeName(base, this.$.allHandleNames.peek());
  }

  #changeCase(name: string, change: Partial<ConditionHandleDef>): void {
    this.#changeCases((cases) => cases.map((own) => (own.handle === name ? { ...own, ...change } : own)));
  }

  #changeCases(edit: (cases: readonly ConditionHandleDef[]) => readonly ConditionHandleDef[]): void {
    const { cases$ } = this.#source;
    // A missing list counts as empty, so the first case that is added creates it. For other roles
    // `edit` isn't even called.
    if (this.role === "author") cases$.set(edit(cases$.peek() ?? []));
  }
}

function furtherCases(cases: readonly ConditionHandleDef[]): readonly string[] {
  // The room is used up from the first case on, so the order of the cases matters. With 40, 30 and
  // 5 expressions it goes to 20, -10 and -15: the second and third cases begin folded. Exactly 60
  // still fit, and once the room is below zero every later case folds, even one without
  // expressions.
  let room = mostExpressions;
  return cases.filter(({ expressions = [] }) => (room -= expressions.length) < 0).map(({ handle }) => handle);
}

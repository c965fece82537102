import { batch, derive, type Readable, untracked, type Writable } from "#/base/cell";
import { equalData } from "#/base/equality";
import { type Disposable, DisposableBag } from "#/base/lifetime";
import type { SchemaAnswer } from "../model/schema-check/check-by-schema";
import { isOpenKind, widgetKindOf } from "../model/widget-kind";
import { createWidgetSchema } from "../model/widget-schema";
import { type FormerValues, followSchema, type HandleState } from "./follow-schema";
import { canEditValue, changeView, type HandleContext, overridesOf, setOverrides } from "./handle-context";
import { handleError, type HandleRowError } from "./handle-error";
import { answerAbout, type HandleQuestion, questionAbout } from "./handle-question";
import {
  absent$,
  type HandleSource,
  type HandleSurroundings,
  no$,
  ownCell,
  typeOfHandle,
} from "./handle-source";
import { LatestAnswer } from "./latest-answer";
import { RowRoom } from "./row-room";
import { withOverride } from "./schema-override";
import { SchemaText } from "./schema-text";
import { SchemaWidgetStore } from "./schema-widget-store";
import { ValueWidgetStore } from "./value-widget-store";

/** What a list says of a handle before anybody looks at it. */
interface ListedHandle {
  readonly name: string;
  /** The node adds it to those of its block. */
  readonly isAdditional?: boolean;
  readonly openSource: () => HandleSource;
}

interface OpenedRow {
  readonly source: HandleSource;
  readonly context: HandleContext;
  readonly kind$: Writable<string | undefined>;
  readonly isConnected$: Readable<boolean>;
  readonly isFed$: Readable<boolean>;
  readonly widget: ValueWidgetStore;
  readonly bag: DisposableBag;
}

/**
 * One handle of a list: what it takes, what it holds, and what is wrong with that. All of it is made when somebody first
 * looks at the row: hundreds of nodes may run a block with thousands of handles.
 */
export class HandleRowStore implements Disposable {
  readonly name: string;
  readonly isAdditional: boolean;

  readonly #openSource: () => HandleSource;
  readonly #surroundings: HandleSurroundings;
  #opened: OpenedRow | undefined;
  #isDisposed = false;
  #formerValues: FormerValues | undefined;
  #answers: LatestAnswer<HandleQuestion, SchemaAnswer> | undefined;
  #error$: Readable<HandleRowError | undefined> | undefined;
  #schemaWidget: SchemaWidgetStore | undefined;
  #schemaText: SchemaText | undefined;

  constructor({ name, isAdditional = false, openSource }: ListedHandle, surroundings: HandleSurroundings) {
    this.name = name;
    this.isAdditional = isAdditional;
    this.#openSource = openSource;
    this.#surroundings = surroundings;
  }

  /** What the list says of the handle. Its type is read here, where it may be fixed. */
  get source(): HandleSource {
    return this.#open().source;
  }

  get context(): HandleContext {
    return this.#open().context;
  }

  get kind$(): Writable<string | undefined> {
    return this.#open().kind$;
  }

  /** A link leads to it, or from it. */
  get isConnected$(): Readable<boolean> {
    return this.#open().isConnected$;
  }

  /** Its value comes by a link, so its own doesn't count. */
  get isFed$(): Readable<boolean> {
    return this.#open().isFed$;
  }

  /** The value, as a tree. */
  get widget(): ValueWidgetStore {
    return this.#open().widget;
  }

  /** What keeps the value from being used, for who can change it. */
  get error$(): Readable<HandleRowError | undefined> {
    const isAsked = this.context.value$ && canEditValue(this.context);
    return (this.#error$ ??= isAsked ? derive(() => this.#findError(), equalData) : absent$);
  }

  /** The type, as a tree for its author. */
  get schemaWidget(): SchemaWidgetStore {
    return (this.#schemaWidget ??= SchemaWidgetStore.ofWhole(this.context.schema$));
  }

  /** The type as JSON. Whoever opens it disposes it. */
  openSchemaText(): SchemaText {
    const unfinished = this.#schemaText?.unfinished;
    return (this.#schemaText = new SchemaText(this.context.schema$, this.#surroundings, unfinished));
  }

  /** Lets the handle be left empty on purpose, or no longer. An empty one follows. */
  allowNull(isAllowed: boolean): void {
    const { nullable$, value$ } = this.context;
    batch(() => {
      nullable$.set(isAllowed);
      if (isAllowed && value$?.peek() === undefined) value$?.set(null);
      if (!isAllowed && value$?.peek() === null) value$.set(undefined);
    });
  }

  dispose(): void {
    this.#isDisposed = true;
    this.#opened?.bag.dispose();
  }

  #open(): OpenedRow {
    if (!this.#opened) {
      untracked(() => {
        this.#opened = this.#makeCells();
        if (canEditValue(this.#opened.context) && !this.#isDisposed) this.#followEdits();
      });
    }
    return this.#opened!;
  }

  #makeCells(): OpenedRow {
    const surroundings = this.#surroundings;
    const source = this.#openSource();
    const { kind$, ...type } = typeOfHandle(source);
    const isConnected$ = source.isConnected$ ?? no$;
    const context: HandleContext = {
      ...type,
      role: source.role,
      value$: source.value$,
      defaultValue$: source.defaultValue$,
      schemaOverrides$: source.schemaOverrides$ ?? ownCell(undefined),
      collapsed$: source.collapsed$ ?? ownCell({}),
      height$: source.height$ ?? ownCell({}),
      rowRoom: surroundings.rowRoom ?? new RowRoom(),
      vault: surroundings.vault,
      isSettingsOpen$: source.isSettingsOpen$,
    };
    return {
      source,
      context,
      kind$,
      isConnected$,
      isFed$: source.isFed$ ?? isConnected$,
      widget: new ValueWidgetStore(context, [], type.schema$, source.value$),
      bag: new DisposableBag(),
    };
  }

  /** Keeps the value in line with its schema, whoever changes that, and asks about it anew. */
  #followEdits(): void {
    const { schema$, value$ } = this.context;
    // One subscription for all of it: a node may have hundreds of handles.
    const state$ = derive(
      () => ({
        schema: schema$.value,
        value: value$?.value,
        overrides: overridesOf(this.context),
        question: this.#question(),
      }),
      equalData,
    );
    this.#open().bag.add(
      state$.subscribe((state, former) => {
        if (!equalData(state.schema, former.schema)) this.#followSchema(former, state);
        if (!equalData(state.question, former.question)) this.#ask(state.question);
        this.#adoptList();
      }),
    );
    const { question, value } = state$.peek();
    if (question) this.#ask(question);
    // Whoever lists handles may be computing the list, and nothing may be written meanwhile.
    if (Array.isArray(value)) queueMicrotask(() => this.#adoptList());
  }

  #question(): HandleQuestion | undefined {
    const { language$ } = this.#surroundings;
    return this.context.value$ && questionAbout(this.widget, this.isFed$, language$);
  }

  #ask(question: HandleQuestion | undefined): void {
    this.#ensureAnswers().ask(question);
  }

  #ensureAnswers(): LatestAnswer<HandleQuestion, SchemaAnswer> {
    return (this.#answers ??= this.#open().bag.add(
      new LatestAnswer((question) => answerAbout(question, this.#surroundings)),
    ));
  }

  #findError(): HandleRowError | undefined {
    const { vault, pathExists } = this.#surroundings;
    const question = this.#question();
    return handleError({
      schema: this.context.schema$.value,
      value: this.context.value$!.value,
      nullable: this.context.nullable$.value,
      isConnected: this.isFed$.value,
      vault,
      pathExists: question?.path === undefined ? undefined : pathExists.get(question.path),
      answer: (question && this.#ensureAnswers().answer$.value) ?? {},
    });
  }

  #followSchema(former: HandleState, state: HandleState): void {
    this.#formerValues ??= new Map();
    const { value, overrides, viewChanges } = followSchema(former, state, this.#formerValues);
    batch(() => {
      this.context.value$?.set(value);
      setOverrides(this.context, overrides);
      for (const change of viewChanges) changeView(this.context, change);
    });
  }

  /** Where anything may stand, a list is edited as one. */
  #adoptList(): void {
    if (this.#isDisposed || !Array.isArray(this.context.value$?.peek())) return;
    const override = this.widget.overrideSchema$.peek();
    if (!isOpenKind(this.widget.schemaWidgetType$.peek()) || !isOpenKind(widgetKindOf(override?.schema)))
      return;
    const entry = { ...override, schema: createWidgetSchema("array") };
    setOverrides(this.context, withOverride(overridesOf(this.context), [], entry));
  }
}

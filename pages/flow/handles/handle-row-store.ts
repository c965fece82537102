import { batch, derive, type Readable, type Writable } from "#/base/cell";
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

/** One handle of a list: what it takes, what it holds, and what is wrong with that. */
export class HandleRowStore implements Disposable {
  readonly name: string;
  /** What the list says of the handle. Its type is read here, where it may be fixed. */
  readonly source: HandleSource;
  readonly context: HandleContext;
  readonly kind$: Writable<string | undefined>;
  /** A link leads to it, or from it. */
  readonly isConnected$: Readable<boolean>;
  /** Its value comes by a link, so its own doesn't count. */
  readonly isFed$: Readable<boolean>;
  /** The value, as a tree. */
  readonly widget: ValueWidgetStore;

  readonly #surroundings: HandleSurroundings;
  readonly #bag = new DisposableBag();
  #formerValues: FormerValues | undefined;
  #answers: LatestAnswer<HandleQuestion, SchemaAnswer> | undefined;
  #error$: Readable<HandleRowError | undefined> | undefined;
  #schemaWidget: SchemaWidgetStore | undefined;
  #schemaText: SchemaText | undefined;

  constructor(source: HandleSource, surroundings: HandleSurroundings) {
    const { kind$, ...type } = typeOfHandle(source);
    this.name = source.name;
    this.source = source;
    this.#surroundings = surroundings;
    this.kind$ = kind$;
    this.isConnected$ = source.isConnected$ ?? no$;
    this.isFed$ = source.isFed$ ?? (source.dotSide === "out" ? no$ : this.isConnected$);
    this.context = {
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
    this.widget = new ValueWidgetStore(this.context, [], type.schema$, source.value$);
    if (canEditValue(this.context)) this.#followEdits();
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
    this.#bag.dispose();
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
    this.#bag.add(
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
    return (this.#answers ??= this.#bag.add(
      new LatestAnswer((question) => answerAbout(question, this.#surroundings)),
    ));
  }

  #findError(): HandleRowError | undefined {
    const { vault, pathExists$ } = this.#surroundings;
    const question = this.#question();
    return handleError({
      schema: this.context.schema$.value,
      value: this.context.value$!.value,
      nullable: this.context.nullable$.value,
      isConnected: this.isFed$.value,
      vault,
      pathExists: question?.path === undefined ? undefined : pathExists$.value[question.path],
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
    if (this.#bag.disposed || !Array.isArray(this.context.value$?.peek())) return;
    const override = this.widget.overrideSchema$.peek();
    if (!isOpenKind(this.widget.schemaWidgetType$.peek()) || !isOpenKind(widgetKindOf(override?.schema)))
      return;
    const entry = { ...override, schema: createWidgetSchema("array") };
    setOverrides(this.context, withOverride(overridesOf(this.context), [], entry));
  }
}

import { batch, cell, derive, observe, type Readable, type Writable } from "#/base/cell";
import { equalData } from "#/base/equality";
import { errorMessageOf } from "#/base/error-message";
import { isRecord } from "#/base/is-record";
import { tryStringifyJson } from "#/base/json";
import { type Disposable, DisposableBag } from "#/base/lifetime";
import type { JsonSchema } from "../model/handle-definition";
import type { HandleSurroundings } from "./handle-source";
import { LatestAnswer } from "./latest-answer";

type Surroundings = Pick<HandleSurroundings, "checkBySchema" | "language$">;

/** A schema as JSON that people edit. What they write reaches the schema once it is one. */
export class SchemaText implements Disposable {
  readonly text$: Writable<string>;
  /** Why the text is no schema. */
  readonly fault$: Readable<string | undefined>;

  readonly #schema$: Writable<JsonSchema | undefined>;
  readonly #surroundings: Surroundings;
  readonly #bag = new DisposableBag();
  /** What the text says. It keeps its form until somebody else changes the schema. */
  #said: unknown;

  /** It goes on with what was left unfinished, if anything was. */
  constructor(
    schema$: Writable<JsonSchema | undefined>,
    surroundings: Surroundings,
    unfinished = textOf(schema$.peek()),
  ) {
    this.#schema$ = schema$;
    this.#surroundings = surroundings;
    this.#said = schema$.peek();
    this.text$ = cell(unfinished);
    const answers = this.#bag.add(new LatestAnswer((text: string) => this.#take(text)));
    this.#bag.add(observe(this.text$, (text) => answers.ask(text)));
    this.fault$ = derive(() => answers.answer$.value || undefined);
    this.#bag.add(
      schema$.subscribe((schema) => {
        if (equalData(schema, this.#said)) return;
        this.#said = schema;
        this.text$.set(textOf(schema));
      }),
    );
  }

  /** What was written and is no schema yet, as long as the schema is still the one that it was to replace. */
  get unfinished(): string | undefined {
    return equalData(this.#schema$.peek(), this.#said) ? this.text$.peek() : undefined;
  }

  /** What was written last still counts, if it is a schema. */
  dispose(): void {
    this.#bag.dispose();
    void this.#take(this.text$.peek());
  }

  /** Answers what is wrong with a text, or writes the schema. */
  async #take(text: string): Promise<string> {
    // Who only looks writes nothing, not even an empty schema where there is none.
    if (text === textOf(this.#said as JsonSchema | undefined)) return "";
    let schema: unknown;
    try {
      schema = JSON.parse(text);
    } catch (error) {
      return errorMessageOf(error);
    }
    const { checkBySchema, language$ } = this.#surroundings;
    const language = language$.peek();
    const { schemaFault, valueFault } = await checkBySchema(
      isRecord(schema)
        ? { schema, values: [], language }
        : { schema: { type: "object" }, values: [schema], language },
    );
    const fault = schemaFault ?? valueFault;
    if (fault) return fault;
    // A newer text, or schema, will say it better.
    if (this.text$.peek() !== text || !equalData(this.#schema$.peek(), this.#said)) return "";
    const next = schema as JsonSchema;
    const isReordered = equalData(next, this.#said) && textOf(next) !== textOf(this.#said as JsonSchema);
    this.#said = next;
    batch(() => {
      // People see fields in their order, which cells take for no change.
      if (isReordered) this.#schema$.set({});
      this.#schema$.set(next);
    });
    return "";
  }
}

function textOf(schema: JsonSchema | undefined): string {
  return tryStringifyJson(schema ?? {}) ?? "{}";
}

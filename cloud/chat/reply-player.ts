import type {
  AskUserQuestionAnswer,
  AskUserQuestionItem,
  ChatPart,
  ChatPartOf,
  TodoItem,
} from "#/contracts/chat-data/part";
import type { Clock } from "../service";
import type { Step } from "./reply-script";
import type { ReplyWriter } from "./reply-writer";

/** What a tool call takes unless its script says otherwise. */
const toolMilliseconds = 900;
/** Some 60 deltas a second. */
const deltaMilliseconds = 16;
/** Pieces of a text as a model writes them: short words with the blanks before them, or one or two Chinese characters. */
const wordPieces = /\s*(?:\p{Script=Han}{1,2}|[^\s\p{Script=Han}]{1,8})|\s+$/gu;

export type UserAnswer =
  | { readonly type: "success"; readonly payload: AskUserQuestionAnswer[] }
  | { readonly type: "error"; readonly error: string };

/** The message is refused: the client's call fails with this text. */
export class Refusal extends Error {}

interface Stage {
  readonly writer: ReplyWriter;
  readonly clock: Clock;
  readonly signal: AbortSignal;
  /** Fills the places that a script leaves open in a text. */
  readonly fill: (text: string) => string;
  readonly askUser: (request: ChatPartOf<"request">) => Promise<UserAnswer>;
  readonly changeWorkflow: (() => void) | undefined;
  /** Answers what refers to the figure. */
  readonly saveFigure: (figureId: string, spec: Record<string, unknown>) => unknown;
}

/** Plays the steps of a script into one reply, at the speed of a real service. */
export class ReplyPlayer {
  readonly #stage: Stage;
  /** The sub-agent that takes the steps. */
  #agentId: string | undefined;
  #todos: TodoItem[] = [];
  /** The thing to do that is being done. */
  #todoKey: string | undefined;
  #answers = "";
  #isOver = false;

  constructor(stage: Stage) {
    this.#stage = stage;
  }

  async play(steps: readonly Step[]): Promise<void> {
    for (const step of steps) {
      if (this.#isOver) return;
      await this.#take(step);
    }
  }

  async #take(step: Step): Promise<void> {
    if ("text" in step) {
      await this.#say({ kind: "text", id: newId(), text: step.text.repeat(step.times) }, step.pace);
    } else if ("thinking" in step) {
      const { thinking: text, title } = step;
      await this.#say({ kind: "thinking", id: newId(), text, ...(title && { title }) }, 1);
    } else if ("tool" in step) {
      const { tool: toolName, input, metadata, output, errorText, later } = step;
      const status = errorText ? "error" : "complete";
      const end = { after: toolMilliseconds, status, output, errorText };
      await this.#unfold(
        { kind: "tool-call", id: newId(), toolName, status: "running", input, metadata },
        later ?? [end],
      );
    } else if ("part" in step) {
      await this.#unfold(step.part as ChatPart, step.later);
    } else if ("todos" in step) {
      this.#putTodos(
        step.todos.map(({ key, ...titles }) => ({ id: key, todoKey: key, ...titles, status: "not-started" })),
      );
    } else if ("todo" in step) {
      this.#beginTodo(step.todo ?? undefined);
    } else if ("ask" in step) {
      await this.#ask(step.ask, step.refused);
    } else if ("task" in step) {
      await this.#delegate(step.task, step.steps);
    } else if ("figure" in step) {
      const output = this.#stage.saveFigure(step.figure, step.spec);
      await this.#take({ tool: "structured_output", input: { figureId: step.figure }, output });
    } else if ("workflow" in step) {
      this.#stage.changeWorkflow?.();
    } else if ("wait" in step) {
      await this.#wait(step.wait);
    } else if ("error" in step) {
      this.#put({ kind: "error", errorText: step.error });
      this.#isOver = true;
    } else {
      throw new Refusal(step.refuse);
    }
  }

  /** Lets a part grow to its text; at a pace of 10 each delta holds ten words. */
  async #say(whole: ChatPartOf<"text" | "thinking">, pace: number): Promise<void> {
    const part = this.#put({ ...whole, text: "" });
    const { text } = this.#fill(whole);
    const pieces = text.match(wordPieces) ?? [];
    for (let index = 0; index < pieces.length; index += pace) {
      await this.#wait(deltaMilliseconds);
      this.#stage.writer.grow(part, pieces.slice(index, index + pace).join(""));
    }
    this.#put({ ...part, text, done: true });
  }

  /** Puts a part and then, one after the other, what becomes of it. */
  async #unfold(part: ChatPart, changes: readonly { readonly after: number }[]): Promise<void> {
    let current = this.#put(part);
    for (const { after, ...change } of changes) {
      await this.#wait(after);
      current = this.#put({ ...current, ...change } as ChatPart);
    }
  }

  async #ask(questions: AskUserQuestionItem[], refused: readonly Step[]): Promise<void> {
    const request = this.#put({
      kind: "request",
      id: newId(),
      name: "ask_user_questions",
      arguments: { questions },
      done: false,
    });
    const answer = await this.#stage.askUser(request);
    if (answer.type === "success") {
      const { payload: result } = answer;
      this.#put({ ...request, done: true, status: "success", response: { status: "complete", result } });
      this.#answers = result.map((each) => [each.answer].flat().join(", ")).join("; ");
    } else {
      const { error } = answer;
      const status = error === "User Rejected" ? "cancelled" : "error";
      this.#put({ ...request, done: true, status, errorText: error, response: { status: "failed", error } });
      await this.play(refused);
      this.#isOver = true;
    }
  }

  async #delegate(description: string, steps: readonly Step[]): Promise<void> {
    const id = newId();
    this.#put({ kind: "sub-task-start", id, description });
    const caller = this.#agentId;
    this.#agentId = id;
    await this.play(steps);
    if (!this.#isOver) this.#put({ kind: "sub-task-complete", id, reason: "normal" });
    this.#agentId = caller;
  }

  /** Begins a thing to do, and so ends the one before. */
  #beginTodo(key: string | undefined): void {
    const done = this.#todoKey;
    this.#todoKey = undefined; // the list belongs to none of its items
    this.#putTodos(
      this.#todos.map((item) => {
        if (item.todoKey === key) return { ...item, status: "in-progress" };
        return item.todoKey === done ? { ...item, status: "completed" } : item;
      }),
    );
    this.#todoKey = key;
  }

  #putTodos(items: TodoItem[]): void {
    this.#todos = items;
    this.#put({ kind: "todo-list", id: "todos", items });
  }

  /** Sends a part with its open places filled. It tells who it is from and what it belongs to. */
  #put<Part extends ChatPart>(part: Part): Part {
    const owned = {
      ...this.#fill(part),
      ...(this.#agentId && { agentId: this.#agentId }),
      ...(this.#todoKey && { activeTodoKey: this.#todoKey }),
    };
    this.#stage.writer.put(owned);
    return owned;
  }

  /** Fills every text in the value, at any depth. */
  #fill<Value>(value: Value): Value {
    return JSON.parse(JSON.stringify(value), (_, inner: unknown) =>
      typeof inner === "string" ? this.#stage.fill(inner).replaceAll("{{answers}}", this.#answers) : inner,
    ) as Value;
  }

  async #wait(milliseconds: number): Promise<void> {
    const { clock, signal } = this.#stage;
    await clock.wait(milliseconds, signal);
    signal.throwIfAborted();
  }
}

/** Clients remember some parts by their id, so it must be new everywhere. */
function newId(): string {
  return crypto.randomUUID();
}

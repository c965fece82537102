import type { AskUserQuestionAnswer, ChatPart, ChatPartOf, TodoItem } from "#/contracts/chat-data/part";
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
  /** Answers what refers to the figure. */
  readonly saveFigure: (figureId: string, spec: Record<string, unknown>) => unknown;
}

/** Plays the steps of a script into one reply, at the speed of a real service. */
export class ReplyPlayer {
  readonly #stage: Stage;
  #todos: TodoItem[] = [];
  #todoKey: string | undefined;
  #answers = "";

  constructor(stage: Stage) {
    this.#stage = stage;
  }

  /** Tells whether the reply should go on: a question that the user leaves open ends it. */
  async play(steps: readonly Step[], agentId?: string): Promise<boolean> {
    for (const step of steps) {
      if (!(await this.#take(step, agentId))) return false;
    }
    return true;
  }

  async #take(step: Step, agentId: string | undefined): Promise<boolean> {
    const { writer } = this.#stage;
    /** Parts tell whose they are and what they belong to. */
    const put = <Part extends ChatPart>(part: Part): Part => {
      const owned = {
        ...part,
        ...(agentId && { agentId }),
        ...(this.#todoKey && { activeTodoKey: this.#todoKey }),
      };
      writer.put(owned);
      return owned;
    };

    if ("text" in step) {
      const part = put({ kind: "text", id: this.#newId("text"), text: "" });
      await this.#say(part, this.#fill(step.text.repeat(step.times)), step.pace);
    } else if ("thinking" in step) {
      const { title } = step;
      const part = put({ kind: "thinking", id: this.#newId("thinking"), text: "", ...(title && { title }) });
      await this.#say(part, this.#fill(step.thinking), 1);
    } else if ("tool" in step) {
      const { tool: toolName, input, output, errorText, metadata, later } = this.#fill(step);
      const end = { after: toolMilliseconds, status: errorText ? "error" : "complete", output, errorText };
      const part = {
        kind: "tool-call",
        id: this.#newId("call"),
        toolName,
        status: "running",
        input,
        metadata,
      } as const;
      await this.#unfold(put, part, later ?? [end]);
    } else if ("part" in step) {
      const { part, later } = this.#fill(step);
      await this.#unfold(put, part as ChatPart, later);
    } else if ("todos" in step) {
      this.#todos = step.todos.map(({ key, ...titles }) => ({
        id: key,
        todoKey: key,
        ...titles,
        status: "not-started",
      }));
      this.#putTodos();
    } else if ("todo" in step) {
      const done = this.#todoKey;
      this.#todoKey = step.todo ?? undefined;
      this.#todos = this.#todos.map((item) => {
        if (item.todoKey === step.todo) return { ...item, status: "in-progress" };
        return item.todoKey === done ? { ...item, status: "completed" } : item;
      });
      this.#putTodos();
    } else if ("ask" in step) {
      return this.#ask(put, step, agentId);
    } else if ("task" in step) {
      const id = this.#newId("agent");
      put({ kind: "sub-task-start", id, description: step.task });
      if (!(await this.play(step.steps, id))) return false;
      writer.put({ kind: "sub-task-complete", id, agentId: id, reason: "normal" });
    } else if ("figure" in step) {
      const output = this.#stage.saveFigure(step.figure, step.spec);
      const input = { figureId: step.figure };
      return this.#take({ tool: "structured_output", input, output }, agentId);
    } else if ("wait" in step) {
      await this.#wait(step.wait);
    } else if ("error" in step) {
      put({ kind: "error", errorText: this.#fill(step.error) });
      return false;
    } else {
      throw new Refusal(this.#fill(step.refuse));
    }
    return true;
  }

  /** Lets a part grow to a text. */
  async #say(part: ChatPartOf<"text" | "thinking">, text: string, pace: number): Promise<void> {
    const { writer } = this.#stage;
    const pieces = text.match(wordPieces) ?? [];
    for (let index = 0; index < pieces.length; index += pace) {
      await this.#wait(deltaMilliseconds);
      writer.grow(part, pieces.slice(index, index + pace).join(""));
    }
    writer.put({ ...part, text, done: true });
  }

  /** Puts a part and then, one after the other, what becomes of it. */
  async #unfold(
    put: (part: ChatPart) => void,
    part: ChatPart,
    changes: readonly { readonly after: number }[],
  ): Promise<void> {
    let current = part;
    put(current);
    for (const { after, ...change } of changes) {
      await this.#wait(after);
      current = { ...current, ...change } as ChatPart;
      put(current);
    }
  }

  async #ask(
    put: (part: ChatPart) => void,
    { ask: questions, refused }: Extract<Step, { ask: unknown }>,
    agentId: string | undefined,
  ): Promise<boolean> {
    const request: ChatPartOf<"request"> = {
      kind: "request",
      id: this.#newId("question"),
      name: "ask_user_questions",
      arguments: { questions },
      done: false,
    };
    put(request);
    const answer = await this.#stage.askUser(request);
    if (answer.type === "success") {
      put({
        ...request,
        done: true,
        status: "success",
        response: { status: "complete", result: answer.payload },
      });
      this.#answers = answer.payload.map((each) => [each.answer].flat().join(", ")).join("; ");
      return true;
    }
    const { error } = answer;
    const status = error === "User Rejected" ? "cancelled" : "error";
    put({ ...request, done: true, status, errorText: error, response: { status: "failed", error } });
    await this.play(refused, agentId);
    return false;
  }

  #putTodos(): void {
    this.#stage.writer.put({ kind: "todo-list", id: "todos", items: this.#todos });
  }

  /** Every text in the value, at any depth, with its open places filled. */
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

  #newId(kind: string): string {
    return `${kind}-${crypto.randomUUID()}`;
  }
}

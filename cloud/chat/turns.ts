/*
 * Takes a user's message, stores it beside an empty reply, and lets a script write that reply
 * while clients follow the conversation's stream. `answer` picks the script and checks the balance
 * first, then stops the reply that still runs in the same conversation, and after that stores,
 * plays and registers the new turn. The map of running turns is what the methods share: an entry
 * stays until its turn has ended, and finding or stopping a reply goes through it. When a turn
 * ends, by success, failure or stop, it is charged by what was written, and the clients get the
 * closing summary if the conversation still exists.
 */
import type { ChatMessageRecord } from "#/contracts/chat-data/message";
import type { AttachmentRef, ChatPart } from "#/contracts/chat-data/part";
import type { User } from "#/contracts/users";
import { Wallets } from "../billing/wallets";
import type { CloudContext } from "../service";
import { type ChatStreams, shutDownMessage } from "./chat-streams";
import { toWire } from "./conversation-stream";
import { Conversations } from "./conversations";
import { fillPlaces } from "./reply-places";
import { Refusal, ReplyPlayer } from "./reply-player";
import { isPicture, type Question, ReplyScripts } from "./reply-scripts";
import { ReplyWriter } from "./reply-writer";
import { StructuredOutputs } from "./structured-outputs";
import { Turn } from "./turn";

/** Before the first word, as long as a model thinks. */
const firstWordAfter = 600; // milliseconds

export interface UserInput extends Question {
  readonly user: User;
  readonly conversationId: string;
  readonly userMessageId: string;
  readonly model?: string | undefined;
}

/**
 * `ended` settles after the closing work in `answer`, so whoever has awaited it finds the entry
 * gone from the map and the charge made.
 */
interface RunningTurn {
  readonly turn: Turn;
  readonly ended: Promise<void>;
}

/** The replies that are being written, one a conversation at most. */
export class Turns {
  readonly #context: CloudContext;
  readonly #streams: ChatStreams;
  readonly #conversations: Conversations;
  readonly #outputs: StructuredOutputs;
  readonly #wallets: Wallets;
  /**
   * Keyed by user and conversation, as in `userId/conversationId`, so equal conversation ids of
   * two users don't meet.
   */
  readonly #running = new Map<string, RunningTurn>();
  #scripts: ReplyScripts | undefined;

  constructor(context: CloudContext, streams: ChatStreams) {
    this.#context = context;
    this.#streams = streams;
    this.#conversations = new Conversations(context);
    this.#outputs = new StructuredOutputs(context);
    this.#wallets = new Wallets(context.state, context.clock);
  }

  /** Read when they are first needed, so that the cloud starts quickly. */
  get scripts(): ReplyScripts {
    return (this.#scripts ??= new ReplyScripts());
  }

  /** Replies to a message, and settles when the reply has ended. A newer message ends it early. */
  async answer(input: UserInput): Promise<void> {
    const { user, conversationId } = input;
    const userId = user.uid;
    const script = this.scripts.choose(input);
    const [first] = script.steps;
    // Both refusals come before anything is stored or stopped: a refused message leaves no trace
    // in the conversation, and an earlier reply goes on. A refusal further down the script comes
    // out through `ended` instead.
    if (first && "refuse" in first) throw new Refusal(first.refuse);
    if (!this.#wallets.canPay(userId)) throw new Refusal("Payment required: insufficient balance");

    const key = `${userId}/${conversationId}`;
    // Looks again after each wait, because several newer messages may have waited for the same
    // reply. The first to resume registers its own turn, and the next one finds that turn here and
    // stops it in its turn. From the end of this loop to `#running.set` nothing is awaited, which
    // keeps it to one reply a conversation; an `await` in between would let two begin.
    for (let earlier; (earlier = this.#running.get(key));) {
      earlier.turn.abort("Cancelled by user.");
      await earlier.ended.catch(() => {}); // its own client hears of a failure
    }
    const messages = this.#conversations.messagesOf(userId, conversationId);
    // Has to be worked out before `#begin` stores the message, or every question would find itself
    // and count as repeated.
    const isRepeated = [...messages.values()].some((message) => isQuestion(message, input.text));
    const turn = this.#begin(input, messages);
    const player = new ReplyPlayer({
      writer: turn.writer,
      clock: this.#context.clock,
      signal: turn.signal,
      fill: fillPlaces(input, this.scripts, this.#context.settings),
      askUser: (request) => turn.askUser(request),
      changeWorkflow: input.changeWorkflow,
      saveFigure: (figureId, spec) => {
        const reference = this.#outputs.addFigure(userId, conversationId, figureId, spec);
        this.#publishHistory("historyUpdated", input); // tells clients where to find the figure
        return reference;
      },
    });
    const ended = turn
      .run(async () => {
        // The pause lies within `run`, so a stop during it ends the turn quietly like a stop
        // during the play itself.
        await this.#context.clock.wait(firstWordAfter, turn.signal);
        // A question asked before gets the script's `again` steps if it has them, otherwise the
        // usual ones.
        await player.play((isRepeated && script.again) || script.steps);
      })
      .finally(() => {
        // The entry goes first, so that a newer message waiting for `ended` finds the conversation
        // free.
        this.#running.delete(key);
        this.#charge(input, turn.writer.parts);
        if (!this.#conversations.of(userId).has(conversationId)) return; // deleted meanwhile
        this.#publishHistory("summary", input);
        this.#streams.of(userId, conversationId).endTurn();
      });
    // Runs before the `finally` above, which can't start until this synchronous stretch is over;
    // the entry is therefore never set after its own removal.
    this.#running.set(key, { turn, ended });
    return ended;
  }

  find(userId: string, conversationId: string): Turn | undefined {
    return this.#running.get(`${userId}/${conversationId}`)?.turn;
  }

  /** Clients that stop a reply name the message that it answers. */
  findByQuestion(userId: string, userMessageId: string): Turn | undefined {
    const turns = [...this.#running.values()].map(({ turn }) => turn);
    return turns.find(
      ({ userMessage }) => userMessage.userId === userId && userMessage.messageId === userMessageId,
    );
  }

  /**
   * Stops the replies without waiting for them; each entry is removed later by its own turn.
   */
  dispose(): void {
    for (const { turn } of this.#running.values()) turn.abort(shutDownMessage);
  }

  /** Stores the user's message and an empty reply, and tells the clients. */
  #begin(input: UserInput, messages: Map<string, ChatMessageRecord>): Turn {
    const { conversationId, userMessageId } = input;
    const userId = input.user.uid;
    const { clock, state } = this.#context;
    const now = clock.now();
    const common = { conversationId, userId, createdAt: now, updatedAt: now };
    // Counts the user messages stored so far, so the first gets 0 and the third gets 2. A message
    // that is already stored keeps its record, with the number it had.
    const turnId = [...messages.values()].filter(({ role }) => role === "user").length;
    const userMessage: ChatMessageRecord = messages.get(userMessageId) ?? {
      ...common,
      messageId: userMessageId,
      role: "user",
      parts: partsOf(input),
      metadata: { turnId },
    };
    const reply: ChatMessageRecord = {
      ...common,
      messageId: crypto.randomUUID(),
      role: "assistant",
      parts: [],
      metadata: { userMessageId },
    };
    for (const message of [userMessage, reply]) messages.set(message.messageId, message);
    this.#conversations.update(userId, conversationId, {});
    const stream = this.#streams.of(userId, conversationId);
    stream.beginTurn({ userMessageId, replyId: reply.messageId });
    state.save(); // what the user typed is safe before any client hears of it
    for (const message of [userMessage, reply]) stream.publish("message", toWire(message));
    return new Turn(userMessage, new ReplyWriter(messages, reply, stream, clock));
  }

  #charge({ user, model = "zavik-agent" }: UserInput, parts: readonly ChatPart[]): void {
    const text = JSON.stringify(parts);
    // Counts each picture once, however often the reply shows it. The match stops at a quotation
    // mark, `?` or `)`, so `/pictures/a.png` and `/pictures/a.png?w=100` are one. Without a match
    // the set is empty and the count 0.
    const pictures = new Set(text.match(/\/pictures\/[^"?)]+/g)).size;
    const reply = { source: "SERVICE_LLM", subject: model };
    // A fixed part and one by the length of the parts as JSON: 3000 characters cost 0.002 + 0.003
    // = 0.005. Two pictures add 0.09 as a payment of their own. Stopped and failed replies pay
    // too.
    this.#wallets.pay(user.uid, reply, 0.002 + text.length * 1e-6);
    const picture = { source: "SERVICE_MERIX_API", subject: "gpt-image-1" };
    if (pictures > 0) this.#wallets.pay(user.uid, picture, pictures * 0.045);
  }

  #publishHistory(name: "historyUpdated" | "summary", { user, conversationId }: UserInput): void {
    const { historyRecord: history = {} } = this.#conversations.get(user.uid, conversationId);
    this.#streams.of(user.uid, conversationId).publish(name, { history });
  }
}

/**
 * The text must be the same to the letter; other case or spacing makes it a new question.
 */
function isQuestion({ role, parts }: ChatMessageRecord, text: string): boolean {
  return role === "user" && parts.some((part) => part.kind === "text" && part.text === text);
}

/** Several pictures stand together; other files, and pictures within the text, each by themselves. */
function partsOf({ text, attachments = [] }: Question): ChatPart[] {
  // Two pictures without `display` become one part that holds both; a picture and a document
  // become two parts. The text follows as the last part in either case.
  const isGallery = attachments.length > 1 && attachments.every((each) => isPicture(each) && !each.display);
  const contents: (AttachmentRef | AttachmentRef[])[] = isGallery ? [[...attachments]] : [...attachments];
  return [...contents.map((content) => ({ kind: "attachment" as const, content })), { kind: "text", text }];
}

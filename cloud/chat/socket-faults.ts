import { z } from "zod";
import { type ChatMethodName, chatMethods } from "#/contracts/chat-socket";
import type { Control } from "../service";

const count = z.int().min(0);

const connectionFault = z.strictObject({
  /** Turns away so many attempts to connect. */
  refuse: count.default(0),
  /** Cuts every connection, at once or when so many further events have been sent. */
  cutAfter: count.optional(),
});

type EventFault = "lose" | "repeat" | "swap";
const eventFault = z.strictObject({
  /** What becomes of the next events: lost, sent twice, or sent in pairs the wrong way round. */
  fault: z.enum(["lose", "repeat", "swap"] satisfies EventFault[]),
  times: count.default(1),
});

type AnswerFault = z.output<typeof answerFault>;
const answerFault = z.strictObject({
  method: z.enum(Object.keys(chatMethods) as ChatMethodName[]),
  /** How many answers; 0 lifts the fault. */
  times: count.default(1),
  /** Milliseconds before the request is looked at. */
  delay: z.number().min(0).default(0),
  /** What is answered instead of doing what was asked. */
  error: z.strictObject({ code: z.int().default(-32000), message: z.string() }).optional(),
  result: z.json().optional(),
  /** The request is served, but the answer is lost. */
  silent: z.boolean().default(false),
  /** The connection breaks before the service gets the request, or when it has served it, instead of the answer. */
  cut: z.enum(["before", "after"]).optional(),
});

/** What goes wrong on demand between the chat service and its clients. */
export class SocketFaults {
  /** How many events a stream can replay. */
  replayableEvents = 5000;
  #refusals = 0;
  #eventsBeforeCut = Infinity;
  #event: z.output<typeof eventFault> | undefined;
  readonly #answers = new Map<string, AnswerFault>();
  readonly #cut: () => void;

  /** `cut` breaks all connections. */
  constructor(control: Control, cut: () => void) {
    this.#cut = cut;
    control.fault("chat-connections", connectionFault, ({ refuse, cutAfter = Infinity }) => {
      this.#refusals = refuse;
      this.#eventsBeforeCut = cutAfter;
      if (cutAfter === 0) cut();
    });
    control.fault("chat-events", eventFault, (fault) => {
      this.#event = fault;
    });
    control.fault("chat-answers", answerFault, (fault) => {
      if (fault.times > 0) this.#answers.set(fault.method, { ...fault });
      else this.#answers.delete(fault.method);
    });
    control.fault("chat-replay", z.strictObject({ events: count }), ({ events }) => {
      this.replayableEvents = events;
    });
  }

  /** Tells whether an attempt to connect is turned away. */
  refusesConnection(): boolean {
    return this.#refusals > 0 && this.#refusals-- > 0;
  }

  /** What becomes of the event that is about to be sent. */
  takeEventFault(): EventFault | undefined {
    if (--this.#eventsBeforeCut === 0) setImmediate(this.#cut); // after this event has left
    return this.#event && this.#event.times-- > 0 ? this.#event.fault : undefined;
  }

  takeAnswerFault(method: string): AnswerFault | undefined {
    const fault = this.#answers.get(method);
    if (fault && --fault.times === 0) this.#answers.delete(method);
    return fault;
  }

  /** Tells whether clients have been told that there is no such method. */
  isUnknown(method: ChatMethodName): boolean {
    return this.#answers.get(method)?.error?.code === -32601;
  }
}

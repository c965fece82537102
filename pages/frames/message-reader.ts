import type { FrameNews } from "#/pages/client/foreign-documents/foreign-document";

/** What the page hears within a second, and how many values at once. More would stop it. */
const most = { messages: 1000, values: 100_000, bytes: 20_000_000 };
const mostAtOnce = 10_000;

/** Reads what content from outside says, and passes on as much of it as the page can bear. */
export class MessageReader {
  #since = 0;
  #heard = { messages: 0, values: 0, bytes: 0 };
  #isOver = false;

  read(event: Pick<MessageEvent<unknown>, "data" | "timeStamp">): FrameNews | undefined {
    if (this.#isOver) return undefined;
    if (event.timeStamp - this.#since > 1000) {
      this.#since = event.timeStamp;
      this.#heard = { messages: 0, values: 0, bytes: 0 };
    }
    let values = 0;
    const count = (_name: string, value: unknown) => {
      if (++values > mostAtOnce) throw new RangeError("Too much at once");
      return value;
    };
    let text = "";
    try {
      text = JSON.stringify(event.data, count) ?? ""; // whatever its type says, it has no text for undefined
    } catch {} // JSON can't hold everything, and nobody needs the rest
    const heard = this.#heard;
    heard.messages++;
    heard.values += values;
    heard.bytes += text.length * (/[^\0-\xff]/.test(text) ? 2 : 1); // as a browser holds it
    this.#isOver =
      values > mostAtOnce ||
      heard.messages > most.messages ||
      heard.values > most.values ||
      heard.bytes > most.bytes;
    if (this.#isOver) return { kind: "flood" };
    return text ? { kind: "said", text } : undefined;
  }
}

import type { FrameNews } from "#/pages/client/foreign-document";

/** What the page hears within a second, and how many values at once. More would stop it. */
const most = { messages: 1000, values: 100_000, letters: 20_000_000 };
const mostAtOnce = 10_000;

/** Reads what content from outside says, and passes on as much of it as the page can bear. */
export class MessageReader {
  #since = 0;
  #heard = { messages: 0, values: 0, letters: 0 };
  #isOver = false;

  read(event: Pick<MessageEvent<unknown>, "data" | "timeStamp">): FrameNews | undefined {
    if (this.#isOver) return undefined;
    if (event.timeStamp - this.#since > 1000) {
      this.#since = event.timeStamp;
      this.#heard = { messages: 0, values: 0, letters: 0 };
    }
    let values = 0;
    let text: string | undefined;
    try {
      text = JSON.stringify(event.data, (_name, value: unknown) => {
        if (++values > mostAtOnce) throw new RangeError("Too much at once");
        return value;
      });
    } catch {} // JSON can't hold everything, and nobody needs the rest
    const heard = this.#heard;
    heard.messages++;
    heard.values += values;
    heard.letters += text?.length ?? 0;
    this.#isOver =
      values > mostAtOnce ||
      heard.messages > most.messages ||
      heard.values > most.values ||
      heard.letters > most.letters;
    if (this.#isOver) return { kind: "flood" };
    return text ? { kind: "said", text } : undefined;
  }
}

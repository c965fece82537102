/** What stands before a picture that the text itself holds. */
const beginning = /data:image\/[\w.+-]+;base64,/g;

/** Some of what it is made of. A pattern that took all of it at once would run out of memory at ten megabytes. */
const piece = /[\w+/=]{1,50000}/y;

const shortest = 100;

/** Where in a text the letters stand of which the pictures are made that it holds. */
export function* picturesIn(text: string): Generator<{ readonly start: number; readonly end: number }> {
  if (!text.includes(";base64,")) return;
  for (const { 0: words, index } of text.matchAll(beginning)) {
    const start = index + words.length;
    const end = endOfPicture(text, start);
    if (end - start >= shortest) yield { start, end };
  }
}

/** So many letters may pictures take that stand in a text again: it can name one that it holds thousands of times. */
const mostRepeated = 1_000_000;

/** Keeps the pictures that a text holds apart from its words: each may be longer than all of them, and says nothing. */
export class HeldPictures {
  readonly #pictures: string[] = [];
  /** No text can know it, and write a mark itself. */
  readonly #name = Math.random().toString(36).slice(2);
  /** Stands for a picture. None is written with a dash. */
  readonly #mark = new RegExp(`(?<=;base64,)-${this.#name}-(\\d+)-[^-]*-`, "g");
  /** What was read last: at its end a text that has grown is drawn anew. */
  #read = { text: "", isGrowing: false };
  #room = mostRepeated;
  readonly #shown = new Set<string>();
  /** How many pictures each part of the text has got back: they stay when it is drawn again. */
  readonly #counts = new WeakMap<object, number>();

  takeOut(text: string, isGrowing: boolean): string {
    if (!text.includes(";base64,")) return text;
    if (text !== this.#read.text || isGrowing !== this.#read.isGrowing) {
      this.#read = { text, isGrowing };
      this.#room = mostRepeated;
      this.#shown.clear();
    }
    this.#pictures.length = 0;
    let rest = "";
    let from = 0;
    for (const { start, end } of picturesIn(text)) {
      rest += text.slice(from, start);
      from = end;
      if (isGrowing && end === text.length) break; // it isn't whole yet
      const data = text.slice(start, end);
      rest += `-${this.#name}-${this.#pictures.push(data) - 1}-${data.length}${data.slice(-20)}-`;
    }
    return rest + text.slice(from);
  }

  /** `part` is the same whenever the same part of the text is drawn. */
  putBack(text: string, part: object): string {
    const most = this.#counts.get(part);
    let count = 0;
    const whole = text.replace(this.#mark, (found, number: string) => {
      const picture = this.#pictures[Number(number)];
      const hasRoom = most === undefined ? this.#takeRoom(number) : count < most;
      if (picture === undefined || !hasRoom) return found;
      count++;
      return picture;
    });
    this.#counts.set(part, count);
    return whole;
  }

  #takeRoom(number: string): boolean {
    if (this.#shown.has(number)) this.#room -= this.#pictures[Number(number)]?.length ?? 0;
    this.#shown.add(number);
    return this.#room >= 0;
  }
}

function endOfPicture(text: string, start: number): number {
  piece.lastIndex = start;
  for (let end = start; ; end = piece.lastIndex) if (!piece.test(text)) return end;
}

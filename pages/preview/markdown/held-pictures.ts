/** What stands before a picture that the text itself holds. */
const beginning = /data:image\/[\w.+-]+;base64,/g;

/** Some of what it is made of. A pattern that took all of it at once would run out of memory at ten megabytes. */
const piece = /[\w+/=]{1,50000}/y;

const shortest = 100;

/** Stands for one. No picture is written with a dash. */
const mark = /(?<=;base64,)-(\d+)-[^-]*-/g;

/** Keeps the pictures that a text holds apart from its words: each may be longer than all of them, and says nothing. */
export class HeldPictures {
  readonly #pictures: string[] = [];

  takeOut(text: string, isGrowing: boolean): string {
    if (!text.includes(";base64,")) return text;
    this.#pictures.length = 0;
    let rest = "";
    let from = 0;
    for (const { 0: words, index } of text.matchAll(beginning)) {
      const start = index + words.length;
      const end = endOfPicture(text, start);
      if (end - start < shortest) continue;
      rest += text.slice(from, start);
      from = end;
      if (isGrowing && end === text.length) break; // it isn't whole yet
      const data = text.slice(start, end);
      rest += `-${this.#pictures.push(data) - 1}-${data.length}${data.slice(-20)}-`;
    }
    return rest + text.slice(from);
  }

  putBack(text: string): string {
    return text.replace(mark, (found, number: string) => this.#pictures[Number(number)] ?? found);
  }
}

function endOfPicture(text: string, start: number): number {
  piece.lastIndex = start;
  for (let end = start; ; end = piece.lastIndex) if (!piece.test(text)) return end;
}

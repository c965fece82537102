import { picturesIn } from "#/pages/preview/markdown/held-pictures";

/** In letters. Shorter pictures stay in the field as they are. */
const shortest = 10_000;

/**
 * Keeps long pictures that a message's text holds out of its field, where a mark stands for each: nobody reads their millions
 * of letters, and the browser would lay them out with each key.
 */
export class FieldPictures {
  /** By names that no text from elsewhere can know. */
  readonly #pictures = new Map<string, string>();
  #last = { text: "", shown: "" };

  /** What the field shows of a text. */
  takeOut(text: string): string {
    if (text === this.#last.text) return this.#last.shown;
    let shown = "";
    let from = 0;
    for (const { start, end } of picturesIn(text)) {
      if (end - start < shortest) continue;
      shown += `${text.slice(from, start)}…${this.#nameOf(text.slice(start, end))}…`;
      from = end;
    }
    shown += text.slice(from);
    this.#last = { text, shown };
    return shown;
  }

  /** The text that is meant by what the field shows. */
  putBack(shown: string): string {
    const text = shown.replaceAll(/…(\w+)…/g, (mark, name: string) => this.#pictures.get(name) ?? mark);
    this.#last = { text, shown };
    return text;
  }

  /** Always the same one: where the field shows something else than before, it is written anew. */
  #nameOf(picture: string): string {
    for (const [name, known] of this.#pictures) if (known === picture) return name;
    const name = Math.random().toString(36).slice(2, 10);
    this.#pictures.set(name, picture);
    return name;
  }
}

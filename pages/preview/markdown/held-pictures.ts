/** What a picture is made of that stands in the text itself. */
const picture = /(?<=data:image\/[\w.+-]+;base64,)[\w+/=]{100,}/g;

/** Stands for one. No picture is written with a dash. */
const mark = /(?<=;base64,)-(\d+)-[^-]*-/g;

/** Keeps the pictures that a text holds apart from its words: each may be longer than all of them, and says nothing. */
export class HeldPictures {
  readonly #pictures: string[] = [];

  takeOut(text: string, isGrowing: boolean): string {
    if (!text.includes(";base64,")) return text;
    this.#pictures.length = 0;
    return text.replace(picture, (data, start: number) => {
      if (isGrowing && start + data.length === text.length) return ""; // it isn't whole yet
      return `-${this.#pictures.push(data) - 1}-${data.length}${data.slice(-20)}-`;
    });
  }

  putBack(text: string): string {
    return text.replace(mark, (found, number: string) => this.#pictures[Number(number)] ?? found);
  }
}

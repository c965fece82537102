/** Knows which text of a live file others have seen, and whether the page has edited the file since. */
export class TextVersions {
  /** Grows with each edit. */
  #revision = 0;
  #takenRevision = 0;
  #known: string | undefined;

  noteEdit(): void {
    this.#revision++;
  }

  /** The text after all edits, written only when there were any. */
  take(write: () => string): string | undefined {
    if (this.#takenRevision === this.#revision) return undefined;
    const text = write();
    this.#takenRevision = this.#revision;
    return text === this.#known ? undefined : (this.#known = text);
  }

  /** Hands a text from outside on to `read`, unless it is known already or the page has edited since this call. */
  expect(read: (text: string) => void): (text: string) => void {
    const revision = this.#revision;
    return (text) => {
      if (text === this.#known || this.#revision !== revision || this.#takenRevision !== revision) return;
      this.#known = text;
      read(text);
    };
  }
}

/** Stands for what somebody has typed that is no JSON, or isn't yet. It never leaves the form. */
export class UnreadableJson {
  readonly text: string;

  constructor(text: string) {
    this.text = text;
  }
}

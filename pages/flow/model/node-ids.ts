interface NewNodeId {
  /** The base and the number: "sum#2". */
  readonly id: string;
  readonly number: number;
}

/**
 * Numbers the new nodes of one flow, whatever their kind. A number never comes back, even when its node is gone: links
 * and side files may still speak of it.
 */
export class NodeIds {
  readonly #isInUse: (id: string) => boolean;
  readonly #lastNumbers = new Map<string, number>();
  readonly #gone = new Set<string>();

  constructor(isInUse: (id: string) => boolean) {
    this.#isInUse = isInUse;
  }

  /** Nodes have left, whoever had added them: in another window somebody may still be at work in one of them. */
  retire(ids: Iterable<string>): void {
    for (const id of ids) this.#gone.add(id);
  }

  /** A free id. The base may be an id itself, as that of a node that is copied. */
  next(base: string): NewNodeId {
    const name = withoutNumber(base);
    let number = this.#lastNumbers.get(name) ?? 0;
    do number++;
    while (this.#isInUse(`${name}#${number}`) || this.#gone.has(`${name}#${number}`));
    this.#lastNumbers.set(name, number);
    return { id: `${name}#${number}`, number };
  }
}

/**
 * The title of a node with the number of its id, in place of one that it may have had: "Channel#5" is a name of its own.
 * Nothing for no title.
 */
export function numberedTitle(title: string | undefined, number: number): string | undefined {
  return title && `${title.replace(/(?<!\s)\s+#\d+$/, "")} #${number}`;
}

/** The same for a pasted node, whose title may come from anywhere: any number at its end gives way, and none is added. */
export function renumberedTitle(title: string, number: number): string {
  return title.replace(/(?<!\s)\s*#\s*\d+$/, ` #${number}`);
}

function withoutNumber(name: string): string {
  return name.replace(/(?<!\s)\s*#\d+$/, "");
}

/** Reads the numbers and texts of a database's files one after the other. What isn't there throws. */
export class ByteReader {
  #at = 0;

  constructor(readonly bytes: Buffer) {}

  get isAtEnd(): boolean {
    return this.#at >= this.bytes.length;
  }

  take(length: number): Buffer {
    const end = this.#at + length;
    if (end > this.bytes.length) throw new Error("The file ends too early");
    const taken = this.bytes.subarray(this.#at, end);
    this.#at = end;
    return taken;
  }

  byte(): number {
    return this.take(1)[0]!;
  }

  /** Written in as few bytes as it needs, seven bits in each. */
  number(): number {
    let value = 0;
    for (let factor = 1; ; factor *= 128) {
      const byte = this.byte();
      value += (byte & 127) * factor;
      if (byte < 128) return value;
    }
  }

  /** Begins with its length. */
  text(): Buffer {
    return this.take(this.number());
  }
}

/** The counterpart of `ByteReader.number`. */
export function numberBytes(value: number): Buffer {
  const bytes: number[] = [];
  let rest = value;
  for (; rest >= 128; rest = Math.floor(rest / 128)) bytes.push((rest % 128) + 128);
  return Buffer.from([...bytes, rest]);
}

/** The counterpart of `ByteReader.text`. */
export function textBytes(text: Buffer): Buffer {
  return Buffer.concat([numberBytes(text.length), text]);
}

/**
 * How long the beginnings of a text are with which another one ends, the longest first. Finds them in one pass: to compare
 * each of them would take hours for a long text that repeats itself.
 */
export function* overlaps(text: string, next: string): Generator<number> {
  /** By the length of a beginning that fits: the next shorter one that does so, too. */
  const shorter = new Int32Array(next.length + 1);
  const lengthAfter = (length: number, letter: number) => {
    let fitting = length;
    while (fitting > 0 && next.charCodeAt(fitting) !== letter) fitting = shorter[fitting]!;
    return next.charCodeAt(fitting) === letter ? fitting + 1 : 0;
  };
  for (let end = 1; end < next.length; end++) {
    shorter[end + 1] = lengthAfter(shorter[end]!, next.charCodeAt(end));
  }
  let length = 0;
  for (let place = Math.max(0, text.length - next.length); place < text.length; place++) {
    length = lengthAfter(length, text.charCodeAt(place));
  }
  for (; length > 0; length = shorter[length]!) yield length;
}

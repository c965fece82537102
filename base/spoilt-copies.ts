import { isRecord } from "./is-record";

/** For tests of what takes data from outside: a value that almost nothing can take, not even as a text. */
const spoilt = { toString: 1 };

/** Copies of data, in each of which another field is spoilt, however deep it lies. */
export function spoiltCopies(data: unknown): readonly unknown[] {
  const copies: unknown[] = [spoilt];
  if (Array.isArray(data)) {
    data.forEach((item, index) => copies.push(...spoiltCopies(item).map((copy) => data.with(index, copy))));
  } else if (isRecord(data)) {
    for (const key of Object.keys(data))
      copies.push(...spoiltCopies(data[key]).map((copy) => ({ ...data, [key]: copy })));
  }
  return copies;
}

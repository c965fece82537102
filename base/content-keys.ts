import { equalData } from "./equality";

interface OutlineLimits {
  readonly values: number;
  readonly letters: number;
}

/** That tells most apart. */
const beginning: OutlineLimits = { values: 100, letters: 200 };
const whole: OutlineLimits = { values: Infinity, letters: Infinity };

/** Of so many that begin alike one is found by comparing it with each. */
const fewAlike = 20;

/**
 * Gives each value a key that it shares with those that `equalData` takes for the same. So one of thousands is found without
 * comparing it with each, and one of many megabytes, as a rule, without writing it out.
 */
export function contentKeys(): (value: unknown) => string {
  const known = new Map<string, unknown[]>();
  return (value) => {
    const outline = outlineOf(value, beginning);
    const alike = known.get(outline) ?? [];
    known.set(outline, alike);
    const place = alike.findIndex((each) => equalData(each, value));
    if (place >= 0) return `${place} ${outline}`;
    return alike.length < fewAlike ? `${alike.push(value) - 1} ${outline}` : outlineOf(value, whole);
  };
}

function outlineOf(value: unknown, limits: OutlineLimits): string {
  const values = [value];
  const outline: unknown[] = [];
  for (let index = 0; index < Math.min(values.length, limits.values); index++) {
    const next = values[index];
    if (typeof next !== "object" || next === null) {
      outline.push(typeof next === "string" ? next.slice(0, limits.letters) : next);
      continue;
    }
    const isList = Array.isArray(next);
    const names = isList
      ? []
      : Object.keys(next)
          .filter((name) => next[name as never] !== undefined)
          .toSorted();
    const length = isList ? next.length : names.length;
    outline.push(isList ? [length] : { length });
    if (length > limits.values) continue;
    if (isList) for (const item of next) values.push(item);
    else for (const name of names) values.push(name, next[name as never]);
  }
  return JSON.stringify(outline);
}

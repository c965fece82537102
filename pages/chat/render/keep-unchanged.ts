import { sameItems } from "#/base/equality";
import type { Bubble } from "./bubble";

/** Puts a former bubble in the place of each new one that shows the same, so that its view needn't draw again. */
export function keepUnchanged(former: readonly Bubble[], next: readonly Bubble[]): readonly Bubble[] {
  if (former.length === 0) return next;
  const formerByKey = new Map(former.map((bubble) => [bubble.key, bubble]));
  const kept = next.map((bubble) => {
    const before = formerByKey.get(bubble.key);
    if (!before) return bubble;
    const whole =
      "children" in bubble && "children" in before
        ? { ...bubble, children: keepUnchanged(before.children, bubble.children) }
        : bubble;
    return showsTheSame(before, whole) ? before : whole;
  });
  return sameItems(former, kept) ? former : kept;
}

function showsTheSame(a: Bubble, b: Bubble): boolean {
  const fields = Object.entries(a);
  return (
    fields.length === Object.keys(b).length &&
    fields.every(([name, value]) => {
      const other: unknown = b[name as keyof Bubble];
      return (
        Object.is(value, other) || (Array.isArray(value) && Array.isArray(other) && sameItems(value, other))
      );
    })
  );
}

import { isInUse } from "#/pages/client/foreign-documents/is-in-use";
import { giveTimeToSee } from "#/pages/client/unhurried";

/** While something glides, it moves more often. */
const restMs = 200;
/** Nothing glides for longer, but users scroll on. */
const glideMs = 1000;
/** The turn of a wheel shows in less. */
const turnMs = 60;

/**
 * Keeps what one reads in its place when a frame scrolls what is around it, as browsers let any document do. It could bring our
 * buttons under the pointer between two clicks, or hold a conversation so that nobody can leave it.
 */
export function keepPlaces(): void {
  /** Only a frame can scroll its holder, and does so whenever it scrolls anything else. */
  const holders = document.getElementsByClassName("holds-frame");
  /** Where all that has ever been scrolled stands. */
  const places = new WeakMap<Element, number>();
  /** Where the wheel is taking it. A frame that scrolls all the time would end each turn before it shows. */
  let turned = new Map<Element, number>();
  /** When the user has last let a frame scroll. */
  let letAt = -Infinity;
  /** When something has last moved because of it. */
  let movedAt = -Infinity;

  function hear({ target }: Event): void {
    for (const holder of holders) if (holder.scrollTop !== 0) takeBack(holder);
    const scrolled = target instanceof Element ? target : document.documentElement;
    if (scrolled.matches(".holds-frame")) return;
    places.set(scrolled, scrolled.scrollTop);
    const now = performance.now();
    if (now - movedAt > restMs || now - letAt > glideMs) return;
    movedAt = now;
    giveTimeToSee(document.body);
  }

  function takeBack(holder: Element): void {
    holder.scrollTop = 0;
    // Its buttons may lead to another part of it, and so does the Tab key.
    const frame = holder.firstElementChild;
    if (frame && isInUse(frame)) {
      letAt = movedAt = performance.now();
      return;
    }
    letAt = -Infinity;
    for (const element of withAllAround(holder.parentElement)) {
      // Also where it still stands there, since it may have begun to glide.
      element.scrollTop = turned.get(element) ?? places.get(element) ?? 0;
      places.set(element, element.scrollTop);
    }
  }

  function followWheel({ target, deltaY }: WheelEvent): void {
    const turn = new Map<Element, number>();
    for (const element of withAllAround(target as Element)) {
      const place = places.get(element);
      if (place !== undefined) turn.set(element, place + deltaY);
    }
    turned = turn;
    setTimeout(() => turn.clear(), turnMs);
  }

  document.addEventListener("scroll", hear, true);
  document.addEventListener("wheel", followWheel, { capture: true, passive: true });
}

function* withAllAround(element: Element | null) {
  for (let each = element; each; each = each.parentElement) yield each;
}

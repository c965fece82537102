import { cell } from "#/base/cell";
import { useValue } from "./use-value";

/** Makes a hook that tells whether the window fits a media query. Thousands of pictures may ask: they share one listener. */
export function mediaHook(query: string): () => boolean {
  const media = matchMedia(query);
  const matches$ = cell(media.matches);
  media.addEventListener("change", () => matches$.set(media.matches));
  return () => useValue(matches$);
}

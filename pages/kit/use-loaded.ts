import { useEffect, useState } from "react";
import type { CachedLoader } from "#/base/cached-loader";

interface Loaded<Value> {
  /** The newest value there is, if there is one: an old one serves until a newer one has come. */
  readonly value: Value | undefined;
  /** Why there is no newer one. */
  readonly error?: unknown;
}

/** What a loader has for a key. It is asked again when the view opens, if the value is no longer fresh by then. */
export function useLoaded<Key, Value>(loader: CachedLoader<Key, Value>, key: Key): Loaded<Value> {
  const [answer, setAnswer] = useState<Loaded<Value> & { readonly key: Key }>();
  useEffect(() => {
    let isWanted = true;
    const take = (loaded: Loaded<Value>) => {
      if (isWanted) setAnswer({ ...loaded, key });
    };
    loader.get(key).then(
      (value) => take({ value }),
      (error: unknown) => {
        console.warn("[useLoaded] nothing newer could be loaded", error);
        take({ value: loader.peek(key), error });
      },
    );
    return () => {
      isWanted = false;
    };
  }, [loader, key]);
  return answer?.key === key ? answer : { value: loader.peek(key) };
}

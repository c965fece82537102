import { useCallback, useEffect, useState } from "react";
import type { CachedLoader } from "#/base/cached-loader";

interface Loaded<Value> {
  /** The newest value there is, if there is one: an old one serves until a newer one has come. */
  readonly value: Value | undefined;
  /** Why there is no newer one. */
  readonly error?: unknown;
  readonly retry: () => void;
}

/** What a loader has for a key. It is asked again when the view opens, if the value is no longer fresh by then. */
export function useLoaded<Key, Value>(loader: CachedLoader<Key, Value>, key: Key): Loaded<Value> {
  const [answer, setAnswer] = useState<Omit<Loaded<Value>, "retry"> & { readonly key: Key }>();
  const [tries, setTries] = useState(1);
  useEffect(() => {
    let isWanted = true;
    const take = (loaded: Omit<Loaded<Value>, "retry">) => {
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
  }, [loader, key, tries]);
  const retry = useCallback(() => {
    setAnswer(undefined);
    setTries((former) => former + 1);
  }, []);
  const { value, error } = answer?.key === key ? answer : { value: loader.peek(key) };
  return { value, error, retry };
}

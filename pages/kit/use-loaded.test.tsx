/*
 * Runs useLoaded against a real CachedLoader whose clock and answers are moved by hand, so that
 * three views in turn meet a fresh value, a failed reload and a newer value.
 */
import { act, renderHook } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { CachedLoader } from "#/base/cached-loader";
import { useLoaded } from "./use-loaded";

test("a view shows the value at hand until a newer one has come, also when none comes", async () => {
  vi.spyOn(console, "warn").mockImplementation(() => {});
  let now = 0;
  const answers: { readonly resolve: (value: string) => void; readonly reject: (error: Error) => void }[] =
    [];
  const loader = new CachedLoader<string, string>(
    () => new Promise((resolve, reject) => answers.push({ resolve, reject })),
    { freshMs: () => 10, now: () => now },
  );
  const open = () => renderHook(({ name }) => useLoaded(loader, name), { initialProps: { name: "a" } });

  const first = open();
  first.rerender({ name: "b" });
  // The view is at "b" by now, so this answer must not show there; the loader keeps it for the
  // return to "a".
  await act(async () => answers[0]!.resolve("a1"));
  expect(first.result.current.value).toBeUndefined();
  first.rerender({ name: "a" });
  expect(first.result.current.value).toBe("a1");
  first.unmount();

  // "a1" is now 10 ms old and no longer fresh, so opening loads again: answers 0 and 1 were for
  // "a" and "b", this is 2.
  now = 10;
  const second = open();
  expect(second.result.current.value).toBe("a1");
  await act(async () => answers[2]!.reject(new Error("offline")));
  expect(second.result.current).toMatchObject({ value: "a1", error: new Error("offline") });
  second.unmount();

  const third = open();
  await act(async () => answers[3]!.resolve("a2"));
  expect(third.result.current).toMatchObject({ value: "a2" });
  third.unmount();
});

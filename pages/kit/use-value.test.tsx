/*
 * Logs each drawing of a row that reads one name from a map and a shared count, so that a missing
 * or needless drawing changes the final list.
 */
import { act, render } from "@testing-library/react";
import { useMemo } from "react";
import { expect, test } from "vitest";
import { batch, cell, derive } from "#/base/cell";
import { ReactiveMap } from "#/base/reactive-map";
import { useValue } from "./use-value";

test("a view draws once a batch, only for what it reads, and follows another cell when it gets one", () => {
  const names = new ReactiveMap([
    ["a", "Ada"],
    ["b", "Ben"],
  ]);
  const count$ = cell(1);
  const drawn: string[] = [];
  function Row({ id }: { readonly id: string }) {
    const name = useValue(useMemo(() => derive(() => names.get(id)), [id]));
    drawn.push(`${name} ${useValue(count$)}`);
    return null;
  }
  const { rerender, unmount } = render(<Row id="a" />);
  act(() => names.set("b", "Bob"));
  act(() =>
    batch(() => {
      // Three changes, one drawing: "Alan 3". The count of 2 never reaches the view.
      names.set("a", "Alan");
      count$.set(2);
      count$.set(3);
    }),
  );
  rerender(<Row id="b" />);
  // The row reads "b" by now, so this must add nothing to the list.
  act(() => names.set("a", "Ann"));
  act(() => names.set("b", "Bo"));
  unmount();
  expect(drawn).toEqual(["Ada 1", "Alan 3", "Bob 3", "Bo 3"]);
});

/*
 * Checks that a long list is drawn in steps until its end, and that lists inside a list share what
 * is drawn at once.
 */
import { render, waitFor } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { InSteps } from "./in-steps";

test("whoever goes to the end of a long list has come past each item once", async () => {
  const items = Array.from({ length: 250 }, (_, index) => `${index}`);
  vi.stubGlobal(
    "IntersectionObserver",
    class {
      constructor(private readonly look: (entries: readonly object[]) => void) {}
      /**
       * Reports each observed element as visible, but from a timer, so the first hundred can be
       * counted before more follow.
       */
      observe = () => setTimeout(() => this.look([{ isIntersecting: true }]));
      disconnect() {}
    },
  );
  const { container } = render(<InSteps items={items} draw={(item) => <p key={item}>{item}</p>} />);
  const shown = () => Array.from(container.querySelectorAll("p"), ({ textContent }) => textContent);
  expect(shown()).toHaveLength(100);
  await waitFor(() => expect(shown()).toEqual(items));
});

// Five lists may each draw their full 100. With a hundred lists the share is 100 / (100 / 10) = 10
// items each, which makes 1000.
test.each([
  [5, 100, 500], // what people send is there at once
  [100, 100, 1000],
])("of %i lists with %i items each, %i items are drawn at once", (lists, length, drawn) => {
  const items = Array.from({ length }, (_, index) => index);
  const inner = <InSteps items={items} draw={(item) => <p key={item} />} />;
  const draw = (list: number) => <div key={list}>{inner}</div>;
  const { container } = render(<InSteps holdsLists items={items.slice(0, lists)} draw={draw} />);
  expect(container.querySelectorAll("p")).toHaveLength(drawn);
});

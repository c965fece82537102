import { cleanup, render, waitFor } from "@testing-library/react";
import { afterEach, expect, test, vi } from "vitest";
import { InSteps } from "./in-steps";

afterEach(() => {
  cleanup();
  vi.unstubAllGlobals();
});

test("whoever goes to the end of a long list has come past each item once", async () => {
  const items = Array.from({ length: 250 }, (_, index) => `${index}`);
  vi.stubGlobal(
    "IntersectionObserver",
    class {
      constructor(private readonly look: (entries: readonly object[]) => void) {}
      observe = () => setTimeout(() => this.look([{ isIntersecting: true }]));
      disconnect() {}
    },
  );
  const { container } = render(<InSteps items={items} draw={(item) => <p key={item}>{item}</p>} />);
  const shown = () => Array.from(container.querySelectorAll("p"), ({ textContent }) => textContent);
  expect(shown()).toHaveLength(100);
  await waitFor(() => expect(shown()).toEqual(items));
});

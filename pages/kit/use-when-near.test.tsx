/*
 * Plays the browser's part with a stubbed IntersectionObserver, to show that a changed value waits
 * for the element to come near.
 */
import { render, waitFor } from "@testing-library/react";
import { useRef } from "react";
import { expect, test, vi } from "vitest";
import { useWhenNear } from "./use-when-near";

test("what is out of sight keeps its value until one comes near", async () => {
  let look!: (isIntersecting: boolean) => void;
  vi.stubGlobal(
    "IntersectionObserver",
    class {
      constructor(tell: (entries: readonly object[]) => void) {
        look = (isIntersecting) => tell([{ isIntersecting }]);
      }
      observe() {}
      disconnect() {}
    },
  );
  function View({ theme }: { readonly theme: string }) {
    const place = useRef<HTMLParagraphElement>(null);
    return <p ref={place}>{useWhenNear(place, theme)}</p>;
  }
  const { container, rerender } = render(<View theme="light" />);
  // Only now do the known and the newest value differ, so this creates the observer and sets
  // `look`, which can't be called earlier.
  rerender(<View theme="dark" />);
  look(false);
  expect(container.textContent).toBe("light");
  look(true);
  await waitFor(() => expect(container.textContent).toBe("dark"));
});

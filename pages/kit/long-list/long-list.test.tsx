/*
 * Renders a thousand rows in a window with a simulated layout and waits for the only one that has
 * any text.
 */
import { render, screen } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { LongList } from "./long-list";

test("what lies behind a thousand rows without a height is found", async () => {
  vi.spyOn(HTMLElement.prototype, "clientHeight", "get").mockReturnValue(600);
  vi.spyOn(HTMLElement.prototype, "getBoundingClientRect").mockImplementation(function (this: HTMLElement) {
    // An empty row measures 0 instead of the guessed 100, so each measuring lets further rows into
    // the 600 pixels.
    return new DOMRect(0, 0, 100, this.textContent ? 30 : 0);
  });
  const rows = Array.from({ length: 1000 }, (_, index) => ({ key: String(index) }));
  render(
    <LongList rows={rows} heightGuess={100} drawRow={({ key }) => (key === "999" ? "the last one" : "")} />,
  );
  expect(await screen.findByText("the last one")).toBeTruthy();
});

/*
 * Renders many texts before their typesetter has loaded, and checks that the formulas come in
 * several turns.
 */
import { render, waitFor } from "@testing-library/react";
import { expect, test, vi } from "vitest";

test("formulas that have waited for what sets them are set one text after the other", async () => {
  vi.resetModules(); // tests of other files may have loaded what sets them
  const { ChatMarkdown } = await import("../chat-markdown");
  let now = 0;
  // Each reading takes 10 ms, so the 50 ms of a turn are over after a few, however fast the
  // machine.
  vi.spyOn(performance, "now").mockImplementation(() => (now += 10));
  const texts = Array.from({ length: 100 }, (_, index) => <ChatMarkdown key={index} content="$a^2$" />);
  const { container } = render(texts);
  const countSet = () => container.querySelectorAll("math").length;
  // Zero fails, which makes waitFor try again.
  const first = await waitFor(() => countSet() || expect.fail("none is set"), { timeout: 10_000 });
  expect(first).toBeLessThan(20);
  await waitFor(() => expect(countSet()).toBe(100), { timeout: 20_000 });
});

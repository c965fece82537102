import { screen } from "@testing-library/react";
import { afterEach, expect, test } from "vitest";
import { leaveUser, press, renderForUser } from "#/pages/session/render-for-user";
import { ResultData } from "./result-data";

afterEach(leaveUser);

test("of a long text in a result one sees the beginning, and all of it when one wants more", async () => {
  const text = "All about tea. ".repeat(2000);
  await renderForUser(<ResultData data={{ text }} />);
  const length = () => screen.getByRole("definition").textContent.length;
  expect(length()).toBeLessThan(text.length);
  await press(/Show more/);
  expect(length()).toBe(text.length);
  // A word without end in Arabic would hold the page up for a minute in one piece.
  const pieces = [...screen.getByRole("definition").querySelectorAll("span")];
  expect(Math.max(...pieces.map((piece) => piece.textContent.length))).toBe(5000);
});

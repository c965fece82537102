/*
 * Draws results as a signed-in user would see them, and measures the page: how much shows at
 * first, and how much after "Show more". The numbers follow from limits in the components, so
 * changing those means changing the tests.
 */
import { screen } from "@testing-library/react";
import { afterEach, expect, onTestFinished, test } from "vitest";
import { replaceDeployment } from "#/pages/client/deployment";
import { leaveUser, press, renderForUser } from "#/pages/session/render-for-user";
import { ResultData } from "./result-data";
import { RunResult } from "./run-result";

afterEach(leaveUser);

test("of a long text in a result one sees the beginning, and all of it when one wants more", async () => {
  // 15 characters 2000 times make 30,000, more than the 20,000 that show at first.
  const text = "All about tea. ".repeat(2000);
  await renderForUser(<ResultData data={{ text }} />);
  const length = () => screen.getByRole("definition").textContent.length;
  expect(length()).toBeLessThan(text.length);
  await press(/Show more/);
  // Exactly equal, because the button and its words have left the page by now.
  expect(length()).toBe(text.length);
  // A word without end in Arabic would hold the page up for a minute in one piece.
  const pieces = [...screen.getByRole("definition").querySelectorAll("span")];
  expect(Math.max(...pieces.map((piece) => piece.textContent.length))).toBe(5000);
});

test("a hundred trees in a result share what is drawn at once", async () => {
  // 50 rows of 18 numbers are 900 values, and a hundred such trees 90,000, far more than the
  // elements allowed below.
  const tree = Array.from({ length: 50 }, () => Array(18).fill(1));
  const data = Object.fromEntries(Array.from({ length: 100 }, (_, index) => [`tree ${index}`, tree]));
  const { container } = await renderForUser(<ResultData data={data} />);
  expect(container.querySelectorAll("*").length).toBeLessThan(5000);
});

test("of a run that has made many files one sees the first, and all of them when one wants more", async () => {
  onTestFinished(replaceDeployment({ endpoints: {} }));
  // Five more than the 20 files that show at first.
  const pages = Array.from({ length: 25 }, (_, index) => `https://tea.example/${index}`);
  await renderForUser(<RunResult data={{ pages }} />);
  const shown = () => screen.getAllByRole("link").length;
  expect(shown()).toBe(20);
  await press("Show more");
  expect(shown()).toBe(25);
});

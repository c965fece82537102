/*
 * Checks what answers show besides plain words: films, sounds, code, spreadsheets, tables,
 * diagrams, formulas and charts. Tests either open a chat and ask for a script by message, or hand
 * ready parts to `openAnswers`. Much of it loads late, so the tests poll the page for the state
 * they expect, and they read playing times and sizes from the elements themselves rather than
 * trust the look of a button.
 */
import { expect, test } from "vitest";
import { openAnswers } from "./open-answers";
import { openChat } from "./open-chat";
import { say } from "./say";

test("films and sounds play, also those that the page may not read, and their players come with them", async () => {
  const { cloud, page, answer } = await openChat();
  await cloud.fault("answer", {
    path: "/samples/*",
    times: 100,
    delay: 500, // one has begun them by then
    headers: { "access-control-allow-origin": null },
  });
  // Requests for the code of the players, known by parts of their addresses. An answer without
  // film or sound has to leave this empty.
  const players: string[] = [];
  page.on("request", (request) => {
    if (/audio-player|video-|describe-tracks/.test(request.url())) players.push(request.url());
  });
  await say(page, "hello");
  // The answer has to have come this far before the list is looked at; an empty list would
  // otherwise mean no more than that it was too early.
  await answer.getByText("spreadsheet").waitFor();
  expect(players).toEqual([]);

  await say(page, "/script song");
  await answer.getByRole("button", { name: "Play", exact: true }).first().click();
  const sound = answer.locator("audio");
  const secondsOf = (media: typeof sound) =>
    media.evaluate((element) => (element as HTMLMediaElement).currentTime);
  // Time that moves on in the element shows that the sound really plays, not just that the button
  // was pressed.
  await expect.poll(() => secondsOf(sound)).toBeGreaterThan(0.2);

  // A looping sound can't run out by itself, so when it is paused at the end, the start of the
  // video is what has paused it.
  await sound.evaluate((element) => ((element as HTMLAudioElement).loop = true));
  const isPaused = () => page.locator("audio").evaluate((element) => (element as HTMLAudioElement).paused);

  await cloud.fault("answer", { times: 0 });
  await say(page, "/script film");
  await answer.getByText("213 KB • avc1.42c01e, Opus • 640 x 360").waitFor();
  await answer.getByTitle("lake.mp4").click({ button: "right" });
  await page.getByRole("menuitem", { name: "Copy" }).click();
  await page.getByText("Copied").waitFor();
  await answer.getByRole("button", { name: "Play video" }).click();
  await expect.poll(() => secondsOf(page.getByRole("dialog").locator("video"))).toBeGreaterThan(0.2);
  expect(await isPaused()).toBe(true); // two at once are noise
});

test("a sound plays on while one reads what is far from it", async () => {
  const answers = Array.from({ length: 250 }, (_, index) => [
    { kind: "text" as const, text: `Tea ${index}` },
  ]);
  const page = await openAnswers(...answers); // fewer would all stay drawn
  await say(page, "/script song");
  await page.getByRole("button", { name: "Play", exact: true }).first().click();
  // The wheel turns what is under the pointer, so the pointer is first put on the last of the 250
  // answers. A negative distance then scrolls up, away from the sound.
  await page.getByText("Tea 249", { exact: true }).hover();
  await page.mouse.wheel(0, -8000);
  // The locator is strict: with two sounds in the page it would throw rather than read one of
  // them.
  const seconds = () =>
    page.locator("audio").evaluate((element) => (element as HTMLAudioElement).currentTime);
  // Read after the scrolling, so that a further second can only be time played while the sound was
  // far away.
  const before = await seconds();
  await expect.poll(seconds).toBeGreaterThan(before + 1);
});

test("code has its colours, and a spreadsheet that couldn't be read at first is paged through to its end", async () => {
  const { cloud, page, answer } = await openChat();
  await say(page, "/script code");
  await answer.locator(".hljs-keyword", { hasText: "export" }).first().waitFor();
  // The fault is used up after two answers, so the reading that the button starts gets through.
  await cloud.fault("answer", { path: "/samples/*", times: 2, status: 503 });
  await say(page, "/script spreadsheet");
  await answer.getByRole("button", { name: "Retry" }).click();
  await answer.getByText("Total 7 columns, 365 rows").waitFor();
  expect(await answer.locator("tbody tr").count()).toBe(100);
  // Pages hold 100 rows, so three steps lead from the first page to the fourth, where 365 − 300 =
  // 65 rows are left.
  for (let step = 0; step < 3; step++) await answer.getByRole("button", { name: "Next page" }).click();
  // The last date has to be there before the rows are counted, or those of the page before could
  // be counted.
  await answer.getByText("2026-12-31").waitFor();
  expect(await answer.locator("tbody tr").count()).toBe(65);
});

test("an answer of many pieces shows all its tables", async () => {
  const weeks = Array.from({ length: 8 }, (_, index) => `Week ${index + 1}`);
  // Each week gives two parts, 16 in all, and each preview uses the same key, `sold`. The tables
  // must therefore be told apart by their parts, not by their keys.
  const parts = weeks.flatMap((week) => [
    { kind: "text" as const, text: `What we sold in ${week.toLowerCase()}:` },
    {
      kind: "preview" as const,
      previews: { sold: { type: "table", data: { columns: [week], rows: [[9]] } } },
    },
  ]);
  const page = await openAnswers(parts);
  await expect.poll(() => page.getByRole("columnheader").allInnerTexts()).toEqual(weeks);
});

test("the words of a wide diagram stay large enough to read", async () => {
  // Fifteen arrows join sixteen boxes, 0 to 15, in one row from left to right, which makes the
  // diagram very wide.
  const steps = Array.from({ length: 15 }, (_, step) => `${step}[A step] --> ${step + 1}`).join("\n");
  const page = await openAnswers([{ kind: "text", text: `\`\`\`mermaid\nflowchart LR\n${steps}\n\`\`\`` }]);
  // The share of its own size at which a picture is drawn: one 3000 pixels wide that takes up 1800
  // gives 0.6. `toBeCloseTo` allows less than 0.005 to either side.
  const scaleOf = ({ width, naturalWidth }: HTMLImageElement) => width / naturalWidth;
  const diagram = page.getByRole("article").last().locator("img");
  await expect.poll(() => diagram.evaluate(scaleOf)).toBeCloseTo(0.6);
});

test("a formula is copied as its source, and a chart that says no size of its own is as large as what is drawn in it", async () => {
  const { page, answer } = await openChat();
  await say(page, "/script formulas");
  // People draw the pointer past the end of an answer, into the field below it.
  const { x, y } = (await answer.getByText(/14 years\.$/).boundingBox())!;
  // The button goes down at the left edge of the paragraph, just below its top, and comes up over
  // the input field, so the selection starts in the answer and ends outside it.
  await page.mouse.move(x, y + 5);
  await page.mouse.down();
  await page.getByPlaceholder("Describe your request here…").hover();
  await page.mouse.up();
  await page.keyboard.press("Control+c");
  const copied = () => page.evaluate(() => navigator.clipboard.readText());
  await expect
    .poll(async () => (await copied()).trim())
    .toMatch(/^So daily .*\$t\$: the money doubles after about \$\\frac\{70\}\{5\} = 14\$ years\.$/);

  const chart =
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 800 400"><rect width="9" height="9"/></svg>';
  // The same drawing with a size of its own, 20 × 20, while `chart` has nothing but a view box of
  // 800 × 400.
  const sign = chart.replace("viewBox", 'width="20" height="20" viewBox');
  const address = (drawing: string) => `data:image/svg+xml;base64,${btoa(drawing)}`;
  await say(page, `![sales](${address(chart)})\n\nIts mark is ![mark](${address(sign)}).`);
  const drawn = answer.getByRole("button", { name: "sales", exact: true });
  // 300 pixels is the width that browsers fall back to for a picture without one, so a larger
  // width has to come from somewhere else.
  await expect.poll(async () => (await drawn.boundingBox())?.width).toBeGreaterThan(300);
  for (const image of [drawn.locator("img"), answer.getByAltText("mark", { exact: true })]) {
    const ground = () => image.evaluate((element) => getComputedStyle(element).backgroundColor);
    await expect.poll(ground).toBe("rgb(255, 255, 255)"); // it is black, as the page can be
  }
});

import { fireEvent, screen } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { renderInEnglish } from "#/pages/kit/render-in-english";
import { JsonViewer, type JsonViewerOptions } from "./json-viewer";

function show(data: unknown, options: JsonViewerOptions = {}): string {
  const { container } = renderInEnglish(<JsonViewer data={data} {...options} />);
  return container.textContent;
}
const numbers = (count: number) => Array.from({ length: count }, (_, index) => index);
const keys = (count: number) => Object.fromEntries(numbers(count).map((index) => [`k${index}`, 1]));

test.each([
  [{ a: null, b: [1], "": true }, '{a:null,b:[...],"":true}'],
  [keys(11), "{...}"],
  ["x".repeat(298), `"${"x".repeat(298)}"`],
  ["x".repeat(299), `"${"x".repeat(299)}Copy|Show more`],
  ["${{ZV_SECRET:Custom,Mail,7}}", "Custom,Mail,7"],
  [`\${{ZV_SECRET:${"x".repeat(2000)}}}`, `${"x".repeat(990)}…${"x".repeat(10)}`],
  [{ __ZAVIK_TYPE__: "zavik/var", value: { executor: "python" } }, "Variable…"],
])("%j is shown as %j", (data, text) => expect(show(data)).toBe(text));

test("a long list opens in groups whose entries keep their places", () => {
  expect(show(numbers(120), { shouldExpandNode: (level) => level === 0 })).toBe(
    "[120 items[0 ~ 49][50 ~ 99][100 ~ 119]]",
  );
  fireEvent.click(screen.getByText("100 ~ 119"));
  expect(document.body.textContent).toMatch(/\[100:100,101:101.*119:119\]\]$/);
});

test("the path of a file that lies on this machine leads there, whatever line it names", () => {
  const reveal = vi.fn();
  const revealInOS = (path: string) => (path.includes("/music/") ? () => reveal(path) : undefined);
  show(["/zavik-driver/music/a.csv:3:1", "/zavik-driver/elsewhere/b.csv", "/music/c.csv"], { revealInOS });
  fireEvent.click(screen.getByRole("button", { name: "Reveal in OS" }));
  expect(reveal.mock.calls).toEqual([["/zavik-driver/music/a.csv"]]);
});

test("links and secrets lead on, a cut link to its whole address", () => {
  const onLinkClick = vi.fn();
  const onZVTagClick = vi.fn();
  const address = "https://example.com/a/b";
  show([address, "${{ZV_SECRET:a,b,c}}", "${{ZV_CREDENTIAL:d,e,f}}"], {
    onLinkClick,
    onZVTagClick,
    stringTruncateLength: 12,
  });
  fireEvent.click(screen.getByText("https://exa"));
  for (const text of ["a,b,c", "d,e,f"]) fireEvent.click(screen.getByText(text));
  expect(onLinkClick.mock.calls).toEqual([[address]]);
  expect(onZVTagClick.mock.calls.map(([, text]) => text)).toEqual(["a,b,c", "d,e,f"]);
});

test("of a text with thousands of links those are drawn that one comes to", () => {
  const text = numbers(5000)
    .map((index) => `https://example.com/${index}`)
    .join("\n");
  show(text, { onLinkClick: vi.fn() });
  fireEvent.click(screen.getByText("Show more"));
  expect(document.querySelectorAll("button").length).toBeLessThan(200);
});

import { act, fireEvent, waitFor } from "@testing-library/react";
import { expect, onTestFinished, test, vi } from "vitest";
import { replaceDeployment } from "#/pages/client/deployment";
import { click, stopClock, wait } from "#/pages/client/test-presses";
import { renderInEnglish } from "#/pages/kit/render-in-english";
import { AuthorMarkdown } from "./author-markdown";
import { ChatMarkdown } from "./chat-markdown";

function show(content: string) {
  return renderInEnglish(<ChatMarkdown content={content} />);
}

const link =
  '<a href="https://a.test/" title="https://a.test/" target="_blank" rel="noopener noreferrer">a</a>';

test.each([
  // Links and pictures lead to the web, and nowhere else.
  ["[a](https://a.test/)", `<p>${link}</p>`],
  ["[a](mailto:a@b.test?subject=c)", '<p><a href="mailto:a@b.test?subject=c" title="a@b.test">a</a></p>'],
  ["[a](mailto:a@b.test?attach=/etc/passwd)", "<p>a</p>"],
  ["[a](javascript:alert(1)) [b](data:text/html,b) [c](file:///c) [d](//d.test)", "<p>a b c d</p>"],
  ["![a](file:///etc/passwd)", "<div>a</div>"],
  ["![a](javascript:alert(1))", "<div>a</div>"],
  ["见（https://a.test/）。", `<p>见（${link.replace(">a<", ">https://a.test/<")}）。</p>`],
  // Of markup only the harmless part remains.
  ['<a href="https://a.test/" onclick="alert(1)" style="position: fixed" id="root">a</a>', `<p>${link}</p>`],
  ['<p class="x" onmouseover="alert(1)">a <b>b</b></p>', "<p>a <b>b</b></p>"],
  ['a<img src="x" onerror="alert(1)">', "<div>a</div>"],
  ["<p>\n<b>a</b>\n<i>b</i>\n</p>", "<p><b>a</b>\n<i>b</i></p>"],
  ["<p>\n<b>\n\na", "<p><b></b></p><p>a</p>"],
  ["a<script>alert(1)</script>", "<p>a</p>"],
  ["<style>* { display: none }</style>\n\na", "<p>a</p>"],
  ['<iframe srcdoc="b"></iframe>a', "a"],
  ['<form action="https://a.test/"><input name="password"><button>Send</button></form>', ""],
  ['<svg onload="alert(1)"><a href="javascript:alert(1)">a</a></svg>', "<p></p>"],
  ['<base href="https://a.test/"><meta http-equiv="refresh" content="0;url=https://a.test/">', ""],
  [
    `${"<ruby>".repeat(4)}茶${"<rt>a</rt></ruby>".repeat(4)}`,
    "<p><ruby><ruby>茶aa<rt>a</rt></ruby><rt>a</rt></ruby></p>",
  ],
  // What only looks like markup, or like marks, is text.
  ["a List<Item> of `<b>`", "<p>a List&lt;Item&gt; of <code>&lt;b&gt;</code></p>"],
  ["set <your-key> first", "<p>set &lt;your-key&gt; first</p>"],
  ["the <title> of a page", "<p>the &lt;title&gt; of a page</p>"],
  ["convert <input> <output>", "<p>convert &lt;input&gt; &lt;output&gt;</p>"],
  ["if a<b and c>d, 2*3*4 is 24", "<p>if a&lt;b and c&gt;d, 2*3*4 is 24</p>"],
  ["<details open>\n<summary>a</summary>\n</details>", "<details><summary>a</summary></details>"],
  ["in $PATH: export PATH=$HOME/bin", "<p>in $PATH: export PATH=$HOME/bin</p>"],
  ["from $3 to $5, 3~5 days or 7~9", "<p>from $3 to $5, 3~5 days or 7~9</p>"],
  ["what __init__ does", "<p>what __init__ does</p>"],
  ["2. b\n4. d", '<ol start="2"><li>b</li><li value="4">d</li></ol>'],
  // The first digits of long numbers were cut off.
  ["99. a\n100. b", '<ol start="99" style="padding-left: calc(3ch + 0.6em);"><li>a</li><li>b</li></ol>'],
  ["$HOME/$USER, ${HOME}/bin:$PATH", "<p>$HOME/$USER, ${HOME}/bin:$PATH</p>"],
  ["A$$AP", "<p>A$$AP</p>"],
  ["$AAPL上涨，$MSFT下跌", "<p>$AAPL上涨，$MSFT下跌</p>"],
  [
    "[1]: 《茶经》\n[^2]: Tea\n[3]: b.md\n[4]:\u00A0https://a.test/",
    "<p>[1]: 《茶经》</p><p><sup>2</sup> Tea</p>",
  ],
  [String.raw`\[[a](https://a.test/)\], see \[1\]`, `<p>[${link}], see [1]</p>`],
  // Notes and what names them. A pattern such as "[^abc]" is neither.
  [
    "a[^1], b[^c] or [^abc]\n\n[^1]: *d*\ne\n[^c]: f",
    "<p>a<sup>1</sup>, b<sup>c</sup> or [^abc]</p><p><sup>1</sup> <em>d</em><br>e</p><p><sup>c</sup> f</p>",
  ],
  [
    "> [!NOTE]  \n> a\n\n> [!Tip]\n>\n> b\n\n> [!note] c",
    "<blockquote><p><strong>Note</strong><br>a</p></blockquote><blockquote><p><strong>Tip</strong><br></p><p>b</p></blockquote><blockquote><p>[!note] c</p></blockquote>",
  ],
  ["多半是**水太烫。**泡得太久", "<p>多半是<strong>水太烫。</strong>泡得太久</p>"],
  ["**运行 `a*`：**安装", "<p><strong>运行 <code>a*</code>：</strong>安装</p>"],
])("%s", (markdown, markup) => {
  expect(show(markdown).container.firstElementChild!.firstElementChild!.innerHTML).toBe(markup);
});

test.each([
  ['colspan="3" rowspan="2"', 3, 2],
  ['colspan="900" rowspan="65534"', 1, 1],
])("a cell with %s has %i columns and %i rows", (spans, colSpan, rowSpan) => {
  const { container } = show(`<table><tr><td ${spans}>a</td></tr></table>`);
  expect(container.querySelector("td")).toMatchObject({ colSpan, rowSpan });
});

const sum = String.raw`$x_1^2 + \frac{a}{b}$`;
const integral = String.raw`$\int \frac{1}{\sqrt{a^2 - x^2}} \, dx = \arcsin \frac{x}{a} + C$`;

// One of these takes 70 elements, and thousands of them held the page up.
test.each([
  ["in a list of rules", `- ${sum}\n`, true],
  ["in a list of integrals", `- ${integral}\n`, true],
  ["among words", `where after some more steps we see that ${sum}, `, true],
  ["that fill lines", `and ${sum} `, false],
])("formulas %s", async (_place, text, isDetailed) => {
  const { container } = show(text.repeat(90));
  await waitFor(() => expect(container.querySelectorAll("math")).toHaveLength(90));
  expect(container.querySelectorAll(".katex-html")).toHaveLength(isDetailed ? 90 : 0);
});

// The Tab key goes through all elements of the page: a second went by with 200,000 of them.
test("of thousands of formulas those are drawn that one comes near", async () => {
  const { container } = show(
    String.raw`where $\pi$ tells ${"how it goes on ".repeat(8)}`.repeat(5).concat("\n\n").repeat(400),
  );
  await waitFor(() => expect(container.textContent!.length).toBeGreaterThan(250_000), { timeout: 20_000 });
  expect(container.querySelectorAll("math").length).toBeLessThan(1000);
});

// An answer can have a thousand texts, each of them short. To leave three hundred thousand elements took half a second.
test("a page that is full draws further texts only where one sees them", () => {
  const all = vi.spyOn(document, "getElementsByTagName").mockReturnValue({ length: 60_000 } as never);
  onTestFinished(() => all.mockRestore());
  const { container } = show("Green **tea**");
  expect([container.textContent, container.querySelector("strong")]).toEqual(["Green **tea**", null]);
});

test("the addresses of a file lead on from where it lies", () => {
  const text = "[a](./a.md) [b](/b) [c](https://c.test/) [d](javascript:d) [e](#e)";
  const { container } = renderInEnglish(
    <ChatMarkdown content={text} base="https://a.test/files/README.md" />,
  );
  const links = Array.from(container.querySelectorAll<HTMLAnchorElement>("a[href]"), ({ href }) => href);
  expect(links).toEqual(["https://a.test/files/a.md", "https://a.test/b", "https://c.test/"]);
});

test.each([
  ["#data", 0],
  ["#%E4%B8%AD%E6%96%87-data", 1],
  ["#-set-up-a-b", 2],
  ["#data-1", 3],
  ["#top", 4],
  ["#start", 5],
  ["#old-news", 6],
])("a link to %s leads there", (address, index) => {
  const folded = `<details>\n\n## Old news\n\n</details>`;
  const { container, getByRole } = show(
    `[a](${address})\n# Data\n## 中文 data\n## 🚀 Set *up*: a/b\n# Data\n\n<a name="top"></a>\n\n<h2 id="start">Tea</h2>\n\n${folded}`,
  );
  const shown: Element[] = [];
  Element.prototype.scrollIntoView = function (this: Element) {
    shown.push(this);
  };
  fireEvent.click(getByRole("link"));
  expect(shown).toEqual([container.querySelectorAll("h1, h2, p > span")[index]]);
  expect(shown[0]!.closest("details:not([open])")).toBeNull();
});

test("equations are numbered throughout a text, and named by their labels before and after them", async () => {
  const equation = (name: string) => String.raw`\begin{equation} a \label{${name}} \end{equation}`;
  const rows = String.raw`\begin{align} a &= \begin{cases} b \\ c \end{cases} \\ d \notag \\ e \label{e} \\ f \tag{*} \label{f} \end{align}`;
  const named = String.raw`\eqref{last}, $\ref{e}$, \eqref{f}, \eqref{g}`;
  const text = [named, equation("first"), ...Array(30).fill("a"), rows, "$$a \\label{last}$$"].join("\n\n");
  const { container } = show(text);
  await waitFor(() => expect(container.querySelectorAll("math")).toHaveLength(3));
  expect(container.querySelector("p")!.textContent).toBe(String.raw`(4), 3, (*), \eqref{g}`);
  expect(container.querySelector("annotation")!.textContent).toContain(String.raw`\label{first}`);
  const last = [...container.querySelectorAll("math")].at(-1)!.closest<HTMLElement>("[style*=counter]")!;
  expect(last.style.counterReset).toContain("katexEqnNo 3");
});

test("an author's short codes are emojis where one is named, but not in code", async () => {
  const text = "<b>:rocket:</b>:+1: :heart: :brew: `:rocket:` 9:100:5";
  const { container } = renderInEnglish(<AuthorMarkdown content={text} />);
  await waitFor(() => expect(container.textContent).toBe("🚀👍 ❤️ :brew: :rocket: 9:100:5"));
  expect(show(text).container.textContent).toContain(":heart:");
});

test.each([
  ["One\nline, and 一\n行", "<p>One\nline, and 一行</p>"],
  ["Two  \nlines, and __options__", "<p>Two<br>lines, and <strong>options</strong></p>"],
  ['<h1 align="center">Tea</h1>', '<h1 style="text-align: center;">Tea</h1>'],
  ['a <span style="color: red; position: fixed">b</span>', '<p>a <span style="color: red;">b</span></p>'],
  [
    '<p style="font-size: 9000px; background: url(https://a.test/)">a</p>',
    '<p style="font-size: 3em;">a</p>',
  ],
])("what an author writes, such as %j, looks as files do", (text, markup) => {
  const { container } = renderInEnglish(<AuthorMarkdown content={text} />);
  expect(container.firstElementChild!.firstElementChild!.innerHTML).toBe(markup);
});

test("one sees all that one has written, markup too", () => {
  const written =
    '<p>\n\nWhat does `<br>`, &nbsp; or <b>bold</b> do?\n\n<script>alert(1)</script>\n\n[tea]: http://a.test/ "Tea"';
  const { container } = renderInEnglish(<ChatMarkdown content={written} showsMarkup />);
  expect(container.textContent).toBe(
    '<p>What does <br>, &nbsp; or <b>bold</b> do?<script>alert(1)</script>[tea]: http://a.test/ "Tea"',
  );
});

test("pictures that stand in a text are shown where they stand, each once it is whole", () => {
  onTestFinished(replaceDeployment({ endpoints: {} }));
  const sources = ["a", "b"].map((letter) => `data:image/gif;base64,R0lGODlhAQABAAAA${letter.repeat(400)}`);
  const text = sources.map((source) => `One: ![picture](${source})`).join("\n\n");
  const { container, rerender } = show("");
  const shown = () => Array.from(container.querySelectorAll("img"), ({ src }) => src);
  rerender(<ChatMarkdown content={text.slice(0, -50)} isGrowing />);
  expect(shown()).toEqual(sources.slice(0, 1));
  rerender(<ChatMarkdown content={text} />);
  expect(shown()).toEqual(sources);
});

test("of hundreds of pictures those are drawn that one comes near", () => {
  onTestFinished(replaceDeployment({ endpoints: {} }));
  const picture = "![tea](data:image/png;base64,iVBORw0KGgo=)";
  expect(show(`${picture} `.repeat(3)).container.querySelectorAll("img")).toHaveLength(3);
  expect(show(`${picture} `.repeat(300)).container.querySelectorAll("img")).toHaveLength(0);
  expect(show(`${picture}\n\n`.repeat(300)).container.querySelectorAll("img").length).toBeLessThan(150);
});

test.each(["> ", "- ", "*_a"])("%j, ten thousand times, is text, and code stays code", async (marks) => {
  const text = `${marks.repeat(10_000)}a`;
  const { container } = show(`${text}\n\n\`\`\`\n${marks.repeat(50)}\n\`\`\``);
  await waitFor(() => expect(container.textContent!.includes(text)).toBe(true));
  await waitFor(() => expect(container.querySelector("pre")?.textContent).toBe(marks.repeat(50)));
});

const answer = `# Tea[^1]

Most tea goes **wrong** in *one* of \`three\` places, says the [tea article](https://a.test/tea):

- **the _water_** costs $5 or $7,
- [x] the pot

Two lines\r
of __some text__ <audio src="a.mp3"></audio> here

| Tea | Water |
| --- | ---: |
| Green | **75 °C** |

1. First
2. ~~Never~~ <b>boil</b> it

   for long

---

\`\`\`ts
const tea = "**green**";
\`\`\`

[^1]: *Camellia* sinensis, see tea@a.test.

> The end &amp; no more.`;

test("code is copied as it is written, without what stands around it", async () => {
  const write = vi.spyOn(navigator.clipboard, "writeText").mockResolvedValue();
  const { getByRole } = show("Try:\n\n```ts\nlet tea;\n  tea = 1;\n```");
  fireEvent.click(getByRole("button", { name: "Copy" }));
  await waitFor(() => expect(write).toHaveBeenCalledWith("let tea;\n  tea = 1;"));
});

test("a command is shown and copied as it runs, whatever turns its letters round", async () => {
  const write = vi.spyOn(navigator.clipboard, "writeText").mockResolvedValue();
  const command = "a \u2067\u2066; b\u2069 \u2066# c\u2069\u2069\u200F";
  const { container, getByRole } = show(`\`${command}\`\n\n\`\`\`\n${command}\n\`\`\``);
  const shown = Array.from(container.querySelectorAll("code"), ({ textContent }) => textContent);
  expect(shown).toEqual(["a ; b # c", "a ; b # c"]);
  fireEvent.click(getByRole("button", { name: "Copy" }));
  await waitFor(() => expect(write).toHaveBeenCalledWith(shown[1]));
});

test("a press that moves the text brings no button under the next one", () => {
  onTestFinished(replaceDeployment({ endpoints: {} }));
  stopClock();
  const { container, getByRole, getByText } = show(
    "[Here](#there)\n\n[![a](https://a.test/hurried)](#there)",
  );
  const load = () => act(() => click(getByRole("button", { name: /a\.test/ })));
  wait(5000);
  click(getByText("Here"));
  load();
  expect(container.querySelector("img")).toBeNull();
  wait(1000);
  load();
  expect(container.querySelector("img")).not.toBeNull();
});

test("what has been shown of a growing text keeps its place and its look", () => {
  const { container, rerender } = show("");
  const steps: string[][] = [];
  for (let length = 1; length <= answer.length; length++) {
    rerender(<ChatMarkdown content={answer.slice(0, length)} isGrowing />);
    steps.push(look(container));
  }
  rerender(<ChatMarkdown content={answer} />);
  const end = look(container);
  const takenBack = steps.findIndex((step) => step.some((text, index) => !end[index]!.startsWith(text)));
  expect(answer.slice(0, takenBack + 1)).toBe("");
});

/** The elements in their order, and all words. */
function look(container: Element): string[] {
  const names = Array.from(container.querySelectorAll("*"), ({ localName }) => `${localName} `);
  return [names.join(""), container.textContent!.replaceAll(/\s/g, "")];
}

test("a picture that leads to a video becomes its player when the user wants it, and no other address gets a frame", () => {
  onTestFinished(replaceDeployment({ endpoints: {} }));
  const linked = (address: string) => `[![a](https://a.test/a.png)](${address})`;
  const addresses = [
    "https://www.youtube.com/watch?v=abc_12",
    "https://a.test/?https://www.youtube.com/watch?v=b",
  ];
  const frame = '<iframe src="//player.bilibili.com/player.html?aid=1&bvid=BV1a" onload="alert(1)"></iframe>';
  const { container, getByRole } = show([...addresses.map(linked), frame].join("\n\n"));
  expect(container.querySelector("iframe")).toBeNull();
  fireEvent.click(getByRole("button", { name: /www\.youtube\.com/ }));
  fireEvent.click(getByRole("button", { name: /player\.bilibili\.com/ }));
  const frames = Array.from(container.querySelectorAll("iframe"), ({ src }) => src);
  expect(frames).toEqual([
    "https://www.youtube.com/embed/abc_12",
    "https://player.bilibili.com/player.html?bvid=BV1a",
  ]);
});

test("films and sounds load when the user wants them, and don't begin by themselves", async () => {
  onTestFinished(
    replaceDeployment({ endpoints: { PROD: { cloudStoragePublicDomain: "https://own.test" } } }),
  );
  const films = // the last one may load, but not before one comes near it
    '<video src="file:///b.mp4"></video>\n\n<video src="https://own.test/c.mp4"></video>';
  const text = `<video autoplay><source src="https://a.test/tea.mp4"></video>\n\n<audio autoplay src="https://a.test/tea.ogg"></audio>\n\n${films}`;
  const { container, getAllByRole } = show(text);
  const players = () => [...container.querySelectorAll<HTMLMediaElement>("video, audio")];
  expect(players()).toEqual([]);
  for (const button of getAllByRole("button", { name: /a\.test/ })) fireEvent.click(button);
  await waitFor(() => expect(players()).toHaveLength(2));
  expect(players().map(({ src, autoplay }) => [src, autoplay])).toEqual([
    ["https://a.test/tea.mp4", false],
    ["https://a.test/tea.ogg", false],
  ]);
});

test("texts that grow at the same time are drawn one after the other", async () => {
  let now = 0;
  vi.spyOn(performance, "now").mockImplementation(() => (now += 10));
  const texts = Array.from({ length: 100 }, (_, index) => <ChatMarkdown key={index} content="a" isGrowing />);
  const { container } = renderInEnglish(texts);
  expect(container.textContent.length).toBeLessThan(10);
  await waitFor(() => expect(container.textContent.length).toBe(100), { timeout: 20_000 });
});

test("of a hundred long texts that come at once, each waits for its turn", async () => {
  const content = `${"Green tea. ".repeat(500)}END`;
  const texts = Array.from({ length: 100 }, (_, index) => <ChatMarkdown key={index} content={content} />);
  const { container } = renderInEnglish(texts);
  const countDrawn = () => container.textContent.split("END").length - 1;
  expect(countDrawn()).toBeLessThan(20);
  await waitFor(() => expect(countDrawn()).toBe(100), { timeout: 10_000 });
});

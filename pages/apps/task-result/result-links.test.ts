/*
 * Runs linksIn over a table of a title, a value and the links expected from it. The comparison
 * also covers their order and that none comes twice.
 */
import { expect, test } from "vitest";
import { linksIn } from "./result-links";

const stored = "/zavik-driver/zavik-storage/my photos/lake.png";

test.each<[string, unknown, string[]]>([
  [
    "deep inside, in order and once",
    { a: [{ b: "https://a.b/1.pdf?x=1" }], c: "https://a.b/1.pdf?x=1 http://c.d" },
    ["https://a.b/1.pdf?x=1", "http://c.d"],
  ],
  [
    "up to what ends an address",
    'see <a href="https://a.b/c">it</a> [https://d.e/f]',
    ["https://a.b/c", "https://d.e/f"],
  ],
  [
    "up to the end of a sentence or of brackets",
    "![图](https://a.b/c.png)，见 https://d.e/f_(g)、https://l.m/n。 See https://h.i/j. [k](/zavik-driver/zavik-storage/（k）.png)",
    [
      "https://a.b/c.png",
      "https://d.e/f_(g)",
      "https://l.m/n",
      "https://h.i/j",
      "/zavik-driver/zavik-storage/（k）.png",
    ],
  ],
  ["one of the user's files, though its name has spaces", [stored], [stored]],
  [
    "what would run, or lies on a machine",
    ["javascript:alert(1)", "data:text/html,x", "file:///etc/passwd", "/zavik-driver/other/x", "https://"],
    [],
  ],
  ["what is no text", [null, 0, false, undefined, {}], []],
  ["very many values", Array<number>(200_000).fill(0), []],
])("finds links: %s", (_, value, links) => expect(linksIn(value)).toEqual(links));

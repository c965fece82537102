/*
 * Checks what a link's query asks for and what stays in the query afterwards, since the call
 * changes the query it is given.
 */
import { expect, test } from "vitest";
import { takeLinkRequest } from "./link-request";

test.each([
  {
    link: "prompt=+Draw+a+cat+&initialPrompt=b&workflow=p1",
    asks: { prompt: " Draw a cat " },
    rest: "workflow=p1",
  },
  { link: "prompt=++&initialPrompt=b", asks: { prompt: "b" }, rest: "" },
  { link: "tool=%40zavik%2Fpdf-tools&prompt=+", asks: { tool: "@zavik/pdf-tools" }, rest: "prompt=+" },
  { link: "tool=https%3A%2F%2Fevil.test%2Fx", asks: {}, rest: "" },
  { link: "tool=..%2F..%2Fetc", asks: {}, rest: "" },
  { link: "tool=&prompt=+&workflow=", asks: undefined, rest: "tool=&prompt=+&workflow=" },
])("$link", ({ link, asks, rest }) => {
  const query = new URLSearchParams(link);
  // A refused tool is answered as undefined, which toEqual accepts as missing, yet it still leaves
  // the query.
  expect([takeLinkRequest(query), query.toString()]).toEqual([asks, rest]);
});

/*
 * Puts one rule, made from invented settings, through a table of answers. Each row gives an
 * address, a status and headers, and the judgement expected of them. Most rows differ in few
 * points, so a failure hints at the condition that has changed.
 */
import { expect, test } from "vitest";
import { pictureRule } from "./picture-rule";

const endpoints = { cloudStoragePublicDomain: "https://files.test", connectorBaseURL: "https://act.test" };
/**
 * Both deployments get the same endpoints, so the rows hold for either.
 */
const judge = pictureRule({ endpoints: { DEV: endpoints, PROD: endpoints } } as never, "app://page");

test.each([
  ["https://a.test/x", 200, {}, "shown"],
  ["https://a.test/x", 200, { "content-length": undefined }, "shownWhole"],
  ["https://files.test/x", 200, { "content-length": undefined }, "shown"],
  ["https://files.test/x", 200, { "content-length": "50000001" }, "shownWhole"],
  ["https://a.test/x", 404, { "content-length": "50000001" }, "shownWhole"],
  ["https://a.test/x", 200, { "Content-Encoding": "gzip" }, "shownWhole"],
  ["https://a.test/x", 200, { "content-encoding": "aws-chunked" }, "shown"],
  ["https://files.test/x", 200, { "content-encoding": "br" }, "shown"],
  ["https://a.test/x", 200, { "Content-Type": "image/svg+xml" }, "read"],
  ["app://page/x.svg", 200, { "Content-Type": "image/svg+xml" }, "shown"],
  ["https://a.test/x", 301, { "Content-Encoding": "gzip", Location: "/y" }, "shown"],
  ["https://a.test/x", 302, { Location: "https://act.test/pay" }, "refused"],
  ["https://a.test/x", 302, { Location: "http://192.168.1.1/restart" }, "refused"],
  ["http://192.168.1.1/x", 302, { Location: "/y" }, "shown"],
])("%s, answered with %i and %j, is %s", (url, status, headers, judgement) => {
  // A row is laid over a length of 1000, so it names a length only where that matters. With
  // undefined the header is dropped, as if the server had told none.
  const all = Object.entries({ "content-length": "1000", ...headers });
  const lists = Object.fromEntries(all.flatMap(([name, value]) => (value ? [[name, [value]]] : [])));
  expect(judge({ url, status, headers: lists })).toBe(judgement);
});

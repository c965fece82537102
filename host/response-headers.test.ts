/*
 * Feeds made-up answers to one header rule and compares the complete result, so a header too many
 * fails as well as one missing. The first test covers a service, the second the object store; the
 * host name tells them apart.
 */
import { expect, test } from "vitest";
import { responseHeaderRule } from "./response-headers";

const rule = responseHeaderRule("app://zavik-ai", "objects.test");

/**
 * The status is 403, so a 200 in the result can only come from the rule.
 */
function answer(url: string, headers: Record<string, string[]>, method = "GET") {
  return rule({ url, method, status: 403, headers });
}

test("a service answers the pages' origin, and its cookies return from there", () => {
  // The first cookie loses its own SameSite and Secure and the second path; the last has no name
  // and value, and stays as it is.
  const cookies = ["zavik-token=a=b; Path=/; SameSite=Lax; HttpOnly; path=/x; Secure", "plain=1", " ; ;"];
  const headers = {
    "access-control-allow-origin": ["https://other.test"],
    "set-cookie": cookies,
    ETag: ["1"],
  };
  // The store's domain stands only in the query here, which must not count.
  expect(answer("https://api.maker.test/x?y=.objects.test", headers)).toEqual({
    headers: {
      ETag: ["1"],
      "Access-Control-Allow-Origin": ["app://zavik-ai"],
      "Access-Control-Allow-Credentials": ["true"],
      "Access-Control-Allow-Methods": ["GET,POST,PUT,PATCH,DELETE,OPTIONS"],
      "Access-Control-Allow-Headers": [
        "Authorization,Content-Type,Accept,Origin,X-Requested-With,Cache-Control,Pragma,If-None-Match,X-Api-Request-Id",
      ],
      "set-cookie": [
        "zavik-token=a=b; Path=/; HttpOnly; SameSite=None; Secure",
        "plain=1; SameSite=None; Secure",
        " ; ;",
      ],
    },
  });
});

test("the object store answers every origin, and its preflights succeed", () => {
  // ETag is exposed already and must not appear twice.
  const headers = { "access-control-expose-headers": ["x-id", "ETag"], "Set-Cookie": ["a=b"] };
  const changed = {
    "Access-Control-Allow-Origin": ["*"],
    "Access-Control-Allow-Methods": ["GET,POST,PUT,PATCH,DELETE,OPTIONS"],
    "Access-Control-Allow-Headers": ["*"],
    "Access-Control-Max-Age": ["86400"],
    "access-control-expose-headers": ["x-id", "ETag"],
    "Set-Cookie": ["a=b"],
  };
  expect(answer("https://bucket.objects.test/x", headers)).toEqual({ headers: changed });
  expect(answer("https://bucket.objects.test/x", headers, "OPTIONS")).toEqual({
    headers: changed,
    status: 200,
  });
});

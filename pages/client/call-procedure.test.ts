import { afterEach, expect, test, vi } from "vitest";
import { callProcedure } from "./call-procedure";
import { replaceDeployment } from "./deployment";

afterEach(() => vi.unstubAllGlobals());

test("files that are saved while the page goes outlive it, as far as browsers let them", async () => {
  const restore = replaceDeployment({ endpoints: { PROD: { chatDataServiceURL: "http://data/rpc" } } });
  const requests: RequestInit[] = [];
  vi.stubGlobal("fetch", async (_url: string, options: RequestInit) => {
    requests.push(options);
    return Response.json({});
  });
  for (const visibilityState of ["visible", "hidden"]) {
    vi.stubGlobal("document", { visibilityState });
    for (const text of ["short", "long ".repeat(50_000)]) {
      await callProcedure("updateProjectFiles", { projectId: "project", upsert: { "/a": text } });
    }
  }
  expect(requests.map(({ keepalive }) => keepalive)).toEqual([false, false, true, false]);
  restore();
});

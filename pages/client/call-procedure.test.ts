import { expect, test, vi } from "vitest";
import { callProcedure } from "./call-procedure";
import { replaceDeployment } from "./deployment";

test("what people have written outlives the page that sends it, as far as browsers let it", async () => {
  const restore = replaceDeployment({ endpoints: { PROD: { chatDataServiceURL: "http://data/rpc" } } });
  const requests: RequestInit[] = [];
  vi.stubGlobal("fetch", async (_url: string, options: RequestInit) => {
    requests.push(options);
    return Response.json({});
  });
  for (const text of ["short", "long ".repeat(50_000)]) {
    await callProcedure("updateProjectFiles", { projectId: "project", upsert: { "/a": text } });
  }
  expect(requests.map(({ keepalive }) => keepalive)).toEqual([true, false]);
  restore();
});

import { expect, test, vi } from "vitest";
import { callProcedure } from "#/pages/client/call-procedure";
import type { CallProcedure } from "#/pages/client/call-procedure";
import { replaceDeployment } from "#/pages/client/deployment";
import { procedureReaders } from "#/pages/client/records/procedures";
import { chatDataOperations } from "./data-operations";

test.each([
  { pages: "0+100 95+100 190+47", found: 237 },
  { pages: "0+100 95+5", found: 100 },
  // Several of a long list are asked for at once.
  { pages: "0+100 95+100 190+100 285+100 380+70 450+0 450+0", found: 450 },
  // A service that knows no pages answers the same ones again.
  { pages: "0+100 0+100", found: 100 },
  // A full page stays one, though nobody can read all of it.
  { pages: "0+100 95+42", odd: [5, 105], found: 135 },
  // Three of the first page are deleted before the second one is asked for.
  { pages: "0+100 98+40", found: 138 },
])("lists conversations that come as $pages whole", async ({ pages, odd = [], found }) => {
  const answers = pages
    .split(" ")
    .map((page) => page.split("+").map(Number) as [first: number, size: number]);
  const asked: unknown[] = [];
  const call = async (_: string, page: unknown) => {
    const [first, size] = answers[asked.push(page) - 1]!;
    return procedureReaders.listConversations(
      Array.from({ length: size }, (_each, index) => first + index).map((number) =>
        odd.includes(number) ? null : { conversationId: `c${number}` },
      ),
    );
  };
  const listed = [];
  for await (const part of chatDataOperations(call as unknown as CallProcedure).listConversations())
    listed.push(...part);
  expect(listed).toHaveLength(found);
  expect(asked).toEqual(answers.map((_, index) => ({ limit: 100, skip: 95 * index })));
});

test("a procedure's input goes into the body, or into the address of the few that are read", async () => {
  const restore = replaceDeployment({ endpoints: { PROD: { chatDataServiceURL: "http://data.test/rpc/" } } });
  const fetch = vi.fn(async (_url: string, _options: RequestInit) => new Response("[]"));
  vi.stubGlobal("fetch", fetch);
  await callProcedure("listSkillPackages", {});
  await callProcedure("getProjectFiles", { projectId: "a b", filesVersion: undefined });
  restore();
  expect(fetch.mock.calls.map(([url, { method, body }]) => [url, method, body])).toEqual([
    ["http://data.test/rpc/listSkillPackages", "POST", "{}"],
    ["http://data.test/rpc/getProjectFiles?projectId=a+b", undefined, undefined],
  ]);
});

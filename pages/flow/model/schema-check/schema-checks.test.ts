/*
 * Calls `checkBySchema` directly, without a worker, to pin down which faults it tells and in what
 * language. `SchemaChecks` gets an `ask` of the test's own, so that failures come in a known
 * order.
 */
import { expect, test, vi } from "vitest";
import { checkBySchema } from "./check-by-schema";
import { SchemaChecks } from "./schema-checks";

const check = (schema: object, values: readonly unknown[], language = "en") =>
  checkBySchema({ schema: { ...schema }, values, language });

// The two schemas named "twice" must stay in one run: the second compiles only because the first
// was removed from the library. An empty list of values has the schema alone checked.
test.each([
  [{ type: "string", minLength: 3 }, ["ab"], { valueFault: "data must NOT be shorter than 3 characters" }],
  [{ type: "string", "ui:widget": "a::b", format: "unknown" }, ["ab"], {}],
  [{ type: "string", format: "email" }, ["ab"], { valueFault: 'data must match format "email"' }],
  [{ $schema: "https://json-schema.org/draft/2020-12/schema", type: "number" }, [1], {}],
  [
    { $ref: "https://example.com/a" },
    [1],
    { schemaFault: expect.stringContaining("can't resolve") as string },
  ],
  [{ $id: "twice", type: "number" }, [1], {}],
  [{ $id: "twice", type: "string" }, [1], { valueFault: "data must be string" }],
  [
    { type: "string", pattern: "(" },
    ["("],
    { schemaFault: expect.stringContaining("Invalid regular") as string },
  ],
  [{ type: "strin" }, [], { schemaFault: expect.stringContaining("must be equal to one of") as string }],
])("the schema %j finds with %j what is wrong, if anything is", (schema, values, answer) => {
  expect(check(schema, values)).toEqual(answer);
});

test("people read of faults in their language", () => {
  // The first case above has the same schema, so a validator kept from there must still answer in
  // the new language.
  expect(check({ type: "string", minLength: 3 }, ["ab"], "zh-CN").valueFault).toMatch(/不/);
  expect(check({ type: "strin" }, [], "zh-CN").schemaFault).toMatch(/必|应/);
});

test("a schema that has taken too long holds nobody up again; a worker that fails once is asked again", async () => {
  vi.spyOn(console, "warn").mockReturnValue();
  const faults = [new DOMException("", "TimeoutError"), new Error("The worker could not start")];
  const ask = vi.fn(() =>
    faults.length > 0 ? Promise.reject(faults.shift()!) : Promise.resolve({ valueFault: "no" }),
  );
  const checks = new SchemaChecks(ask);
  const checkType = (type: string) => checks.check({ schema: { type }, values: [1], language: "en" });
  // "a" meets the timeout and is remembered as slow, "b" meets the other error and is not. The
  // third check therefore answers without asking, and the fourth asks again and gets the real
  // answer.
  expect([await checkType("a"), await checkType("b"), await checkType("a"), await checkType("b")]).toEqual([
    {},
    {},
    {},
    { valueFault: "no" },
  ]);
});

/*
 * Checks how the choice of skills is read, switched, sent with messages and kept in step with the
 * account. An in-memory storage stands for the browser's and a mocked `callProcedure` for the
 * account; without one, the choice stays local. Since the class starts loading in its constructor,
 * the recorded calls begin with `getUserConfig`.
 */
import { expect, test, vi } from "vitest";
import { MemoryStorage } from "#/base/memory-storage";
import type { CallProcedure } from "#/pages/client/call-procedure";
import { ConnectionError } from "#/pages/client/connection-error";
import type { BuiltInSkillsConfig } from "#/pages/client/records/skill";
import { BuiltInSkillsChoice, isSkillEnabled } from "./built-in-skills-choice";

const always = "image-generation";

function choose(stored: string | null, callProcedure?: CallProcedure) {
  const storage = new MemoryStorage(stored === null ? [] : [["zavik-chat-built-in-skills:ann", stored]]);
  return new BuiltInSkillsChoice({ userId: "ann", callProcedure, storage });
}

// Unset, unreadable and effectively empty choices mean that all skills may be used, so nothing is
// sent. In the last row the 7 is dropped as it is no string, and the skill that can't be switched
// off is added.
test.each<{ stored: string | null; sent: BuiltInSkillsConfig | undefined }>([
  { stored: null, sent: undefined },
  { stored: "[", sent: undefined },
  { stored: `{"mode":"exclude","skillNames":["${always}"]}`, sent: undefined },
  { stored: '{"mode":"include","skillNames":["a",7]}', sent: { mode: "include", skillNames: ["a", always] } },
])(
  "the stored choice $stored is sent as $sent, a skill for one turn only there, once and unless it is given up",
  ({ stored, sent }) => {
    const choice = choose(stored);
    choice.selectForNextTurn(" b ", "posters");
    expect(choice.takeForMessage()).toEqual(sent);
    expect(choice.takeForMessage("posters")).toEqual({ mode: "include", skillNames: ["b", always] });
    expect(choice.takeForMessage("posters")).toEqual(sent);
    // Without an id the skill is meant for a conversation that has none yet; giving it up brings
    // the stored choice back.
    choice.selectForNextTurn("b");
    choice.forgetNextTurn();
    expect(choice.takeForMessage()).toEqual(sent);
  },
);

test("the account's choice comes in and is not sent back, and what the user has switched meanwhile lies on it", async () => {
  const builtInSkills = { mode: "exclude", skillNames: ["a"] };
  const call = vi.fn(async () => ({ builtInSkills }));
  const untouched = choose(null, call as unknown as CallProcedure);
  const touched = choose(null, call as unknown as CallProcedure);
  const chosen = { mode: "exclude", skillNames: ["a", "b"] };
  // Switched before the load has answered, so that answer is ignored. The save fetches the
  // account's choice itself, finds "a" off and lays "b" on it.
  touched.toggle("b", false);
  await vi.waitFor(() => expect(untouched.$.config$.value).toEqual(builtInSkills));
  await vi.waitFor(() => expect(touched.$.config$.value).toEqual(chosen));
  // The first two calls are the loads of both instances. Just the touched one goes on to fetch
  // again and update.
  expect(call.mock.calls.slice(2)).toEqual([
    ["getUserConfig", {}],
    ["updateUserConfig", { updates: { builtInSkills: chosen } }],
  ]);
});

test("a choice that the service can't take now reaches it later", async () => {
  vi.useFakeTimers();
  const call = vi.fn(async (procedure: string) => {
    // The count includes the current call. Updates are calls 3, 5 and 7, so two fail and the third
    // gets through.
    if (procedure === "updateUserConfig" && call.mock.calls.length < 7) throw new ConnectionError();
    return {};
  });
  const chosen = { mode: "exclude", skillNames: ["a"] };
  choose(null, call as unknown as CallProcedure).toggle("a", false);
  await vi.runAllTimersAsync();
  const saving = [
    ["getUserConfig", {}],
    ["updateUserConfig", { updates: { builtInSkills: chosen } }],
  ];
  expect(call.mock.calls).toEqual([["getUserConfig", {}], ...saving, ...saving, ...saving]);
});

test("windows that switch skills off keep each other's choice", () => {
  const options = { userId: "ann", storage: new MemoryStorage() };
  // Both exist before either switches, so `second` has to read the storage again to keep "a".
  const [first, second] = [new BuiltInSkillsChoice(options), new BuiltInSkillsChoice(options)];
  first.toggle("a", false);
  second.toggle("b", false);
  expect(second.takeForMessage()).toEqual({ mode: "exclude", skillNames: ["a", "b"] });
});

// An `exclude` list that runs empty turns into `all`. In the last row "a" comes back at the end,
// because switching it on appends it.
test.each<BuiltInSkillsConfig[]>([
  [{ mode: "all" }, { mode: "exclude", skillNames: ["a"] }, { mode: "all" }],
  [
    { mode: "exclude", skillNames: ["b"] },
    { mode: "exclude", skillNames: ["b", "a"] },
    { mode: "exclude", skillNames: ["b"] },
  ],
  [
    { mode: "include", skillNames: ["a"] },
    { mode: "include", skillNames: [always] },
    { mode: "include", skillNames: [always, "a"] },
  ],
])("of %j, one skill switched off leaves %j, and on again %j", (before, off, on) => {
  const choice = choose(JSON.stringify(before));
  const toggle = (name: string, enabled: boolean) => {
    choice.toggle(name, enabled);
    return choice.$.config$.value;
  };
  // The middle step tries to switch off the fixed skill and must change nothing.
  expect([toggle("a", false), toggle(always, false), toggle("a", true)]).toEqual([off, off, on]);
});

// These choices are passed as they are, not normalized first, so `isSkillEnabled` has to let the
// fixed skill through by itself.
test.each<[BuiltInSkillsConfig, string[]]>([
  [{ mode: "all" }, ["a", "b", "image-generation"]],
  [{ mode: "include", skillNames: ["a"] }, ["a", "image-generation"]],
  [{ mode: "exclude", skillNames: ["a", "image-generation"] }, ["b", "image-generation"]],
])("with %j these are on: %j", (config, enabled) => {
  const skills = ["a", "b", "image-generation"];
  expect(skills.filter((name) => isSkillEnabled(config, name))).toEqual(enabled);
});

import type { Readable } from "#/base/cell";
import { deepEqual } from "#/base/equality";
import { tryParseJson } from "#/base/json";
import { type PersistedCell, persistedCell, type TextStorage } from "#/base/persisted-cell";
import { fieldsOf } from "#/base/read-fields";
import { retry } from "#/base/retry";
import { TaskQueue } from "#/base/task-queue";
import type { CallProcedure } from "#/pages/client/call-procedure";
import type { BuiltInSkillsConfig } from "#/pages/client/records/skill";
import { mayPass } from "#/pages/client/request";

interface BuiltInSkillsChoiceOptions {
  readonly userId: string;
  /** Absent for a guest, whose choice stays on this machine. */
  readonly callProcedure?: CallProcedure;
  readonly storage?: TextStorage;
}

/** No choice switches these off. */
const alwaysEnabledSkills = ["image-generation"];

const patience = { tries: 8, pauseMs: 1000, maxPauseMs: 30_000, retryable: mayPass };

/** Which of the built-in skills the user's messages may use: kept on this machine, and with the account. */
export class BuiltInSkillsChoice {
  readonly $: { readonly config$: Readable<BuiltInSkillsConfig> };

  readonly #config$: PersistedCell<BuiltInSkillsConfig>;
  readonly #callProcedure: CallProcedure | undefined;
  /** Sent one after the other, so that the last choice wins. */
  readonly #updates = new TaskQueue();
  /** What the user has switched on or off here and the account doesn't know yet. */
  readonly #switched = new Map<string, boolean>();
  #isChosenHere = false;
  /** The skills of single messages by their conversations, of which the next one has no id. */
  readonly #forNextTurn = new Map<string | undefined, string>();

  constructor({ userId, callProcedure, storage }: BuiltInSkillsChoiceOptions) {
    this.#callProcedure = callProcedure;
    this.#config$ = persistedCell<BuiltInSkillsConfig>({
      key: `zavik-chat-built-in-skills:${userId}`,
      read: (text) => parseConfig(text && tryParseJson(text)),
      write: (config) => JSON.stringify(config),
      equal: deepEqual,
      storage,
    });
    this.$ = { config$: this.#config$ };
    void this.#load();
  }

  toggle(skillName: string, enabled: boolean): void {
    // Another window may have switched other skills.
    this.#config$.set(switchSkills(this.#config$.readStored(), [[skillName, enabled]]));
    const call = this.#callProcedure;
    if (!call) return;
    this.#isChosenHere = true;
    this.#switched.set(skillName, enabled);
    this.#updates
      .enqueue(() => retry(() => this.#save(call), patience)) // otherwise the next page would take the former choice back
      .catch((error: unknown) => console.error("[ChatStore] update built-in skills config", error));
  }

  /** Lets the next message of a conversation use this skill alone, whatever is chosen otherwise. */
  selectForNextTurn(skillName: string, conversationId?: string): void {
    this.#forNextTurn.set(conversationId, skillName.trim());
  }

  /** The user has thrown away the message for which a skill was chosen. */
  forgetNextTurn(conversationId?: string): void {
    this.#forNextTurn.delete(conversationId);
  }

  /** What to send with a message; nothing when it may use all skills. */
  takeForMessage(conversationId?: string): BuiltInSkillsConfig | undefined {
    const chosen = this.#forNextTurn.get(conversationId);
    this.forgetNextTurn(conversationId);
    const config = chosen
      ? normalizeBuiltInSkillsConfig({ mode: "include", skillNames: [chosen] })
      : this.#config$.peek();
    return config.mode === "all" ? undefined : config;
  }

  /** The account takes only a whole choice, and another machine may have switched other skills. */
  async #save(call: CallProcedure): Promise<void> {
    const switched = new Map(this.#switched);
    const { builtInSkills = this.#config$.peek() } = await call("getUserConfig", {});
    const config = switchSkills(builtInSkills, switched);
    await call("updateUserConfig", { updates: { builtInSkills: config } });
    for (const [name, enabled] of switched) {
      if (this.#switched.get(name) === enabled) this.#switched.delete(name);
    }
    this.#config$.set(switchSkills(config, this.#switched));
  }

  async #load(): Promise<void> {
    try {
      const stored = await this.#callProcedure?.("getUserConfig", {});
      // What the user has chosen meanwhile is newer.
      if (!stored?.builtInSkills || this.#isChosenHere) return;
      this.#config$.set(normalizeBuiltInSkillsConfig(stored.builtInSkills));
    } catch (error) {
      console.error("[ChatStore] load built-in skills config", error);
    }
  }
}

/** Such a skill needs no switch. */
export const isAlwaysOnSkill = (name: string): boolean => alwaysEnabledSkills.includes(name);

/** Tells whether the user's messages may use a skill. */
export function isSkillEnabled(config: BuiltInSkillsConfig, name: string): boolean {
  if (config.mode === "all" || isAlwaysOnSkill(name)) return true;
  return config.skillNames.includes(name) === (config.mode === "include");
}

/** The same choice with some skills switched on or off. */
function switchSkills(
  config: BuiltInSkillsConfig,
  switched: Iterable<readonly [name: string, enabled: boolean]>,
): BuiltInSkillsConfig {
  let next = config;
  for (const [name, enabled] of switched) next = switchSkill(next, name, enabled);
  return normalizeBuiltInSkillsConfig(next);
}

function switchSkill(config: BuiltInSkillsConfig, name: string, enabled: boolean): BuiltInSkillsConfig {
  if (isSkillEnabled(config, name) === enabled) return config;
  const { mode, skillNames } = config.mode === "all" ? { mode: "exclude" as const, skillNames: [] } : config;
  const isListed = enabled === (mode === "include");
  const others = skillNames.filter((other) => other !== name);
  return { mode, skillNames: isListed ? [...others, name] : others };
}

/** Anything unreadable counts as all skills. */
function parseConfig(value: unknown): BuiltInSkillsConfig {
  const { mode, skillNames } = fieldsOf(value);
  if ((mode !== "include" && mode !== "exclude") || !Array.isArray(skillNames)) return { mode: "all" };
  return normalizeBuiltInSkillsConfig({
    mode,
    skillNames: skillNames.filter((name): name is string => typeof name === "string"),
  });
}

/** The same choice with the skills that are always on. */
function normalizeBuiltInSkillsConfig(config: BuiltInSkillsConfig): BuiltInSkillsConfig {
  if (config.mode === "all") return { mode: "all" };
  const { mode } = config;
  if (mode === "include") {
    return { mode, skillNames: [...new Set([...config.skillNames, ...alwaysEnabledSkills])] };
  }
  const skillNames = config.skillNames.filter((name) => !alwaysEnabledSkills.includes(name));
  return skillNames.length > 0 ? { mode, skillNames } : { mode: "all" };
}

import { onTestFinished, vi } from "vitest";
import { type TestCloud, startTestCloud } from "#/cloud/test-cloud";
import { signInTo } from "#/cloud/test-sign-in";
import { deploymentGlobal } from "#/contracts/deployment";
import { ConnectionError } from "#/pages/client/connection-error";
import { RequestError } from "#/pages/client/request-error";

/** Something that a page asks for. */
export interface Use {
  readonly name: string;
  /** Answers what there is to see then: the entries of a list, or one thing. */
  readonly see: () => Promise<readonly unknown[]>;
  /** Where an answer can't do without these, people are told that it can't be read. Lists leave such an entry out. */
  readonly needs?: readonly string[];
}

interface SpoiledAnswer {
  /** What was changed, such as "messages.0.parts=null". */
  readonly change: string;
  readonly path: string;
  readonly text: string;
  /** It says now that there is nothing. */
  readonly isEmptied?: boolean;
}

/** So many entries of a list are spoilt; the others are like them. */
const fewEntries = 20;

/** A cloud for the pages' own code, with a user signed in, whose answers a test can keep and spoil. */
export class SpoiltCloud {
  /** What was asked, by path, and what was answered in turn. */
  #answers = new Map<string, string[]>();
  /** Answers from memory, with this one spoilt. */
  #spoilt: { readonly asked: string; readonly turn: number; readonly text: string } | undefined;
  #turns = new Map<string, number>();
  readonly asked = new Set<string>();
  /** Answers that the local cloud doesn't have, by the last part of the address. */
  readonly given = new Map<string, unknown>();
  #bugs: unknown[] = [];

  static async start(uid = "alex"): Promise<SpoiltCloud> {
    const cloud = await startTestCloud();
    return new SpoiltCloud(cloud, await signInTo(cloud.settings.webAppURL, uid));
  }

  private constructor(
    readonly cloud: TestCloud,
    cookie: string,
  ) {
    const { fetch } = globalThis;
    const page = globalThis as { [deploymentGlobal]?: unknown };
    page[deploymentGlobal] = cloud.settings;
    globalThis.fetch = async (url, options) => {
      const asked = new URL(url instanceof Request ? url.url : url).pathname;
      const turn = this.#turns.get(asked) ?? 0;
      this.#turns.set(asked, turn + 1);
      if (this.#spoilt) {
        const answers = this.#answers.get(asked);
        const isMeant = this.#spoilt.asked === asked && this.#spoilt.turn === turn;
        return new Response(isMeant ? this.#spoilt.text : (answers?.[turn] ?? answers?.at(-1)));
      }
      const headers = new Headers(options?.headers);
      headers.set("Cookie", cookie);
      const name = asked.split("/").at(-1)!;
      this.asked.add(name);
      const response = this.given.has(name)
        ? Response.json(this.given.get(name))
        : await fetch(url, { ...options, headers });
      const text = await response.text();
      if (response.ok && text) this.#answers.set(asked, [...(this.#answers.get(asked) ?? []), text]);
      return new Response(text || null, response);
    };
    // Every failure is logged. One of the program itself stands for something that isn't shown.
    const log = (...logged: unknown[]) => {
      this.#bugs.push(...logged.filter((each) => each instanceof TypeError));
    };
    const logs = (["warn", "error"] as const).map((level) =>
      vi.spyOn(console, level).mockImplementation(log),
    );
    onTestFinished(() => {
      for (const each of logs) each.mockRestore();
      globalThis.fetch = fetch;
      delete page[deploymentGlobal];
    });
  }

  /** Spoils each field of each answer in turn, and tells what got lost by it. */
  async findLosses({ name, see, needs = [] }: Use): Promise<string[]> {
    this.#answers = new Map();
    this.#turns = new Map();
    const { length } = await see();
    const losses = length > 0 ? [] : [`${name}: there is nothing to see`];
    for (const [asked, answers] of this.#answers) {
      for (const [turn, answer] of answers.entries()) {
        for (const { change, path, text, isEmptied } of spoil(answer)) {
          this.#turns = new Map();
          this.#bugs = [];
          this.#spoilt = { asked, turn, text };
          const seen = await see().catch((error: unknown) => error);
          const isTold = [seen, (seen as Error).cause].some(
            (each) => each instanceof RequestError || each instanceof ConnectionError,
          );
          const isFine = Array.isArray(seen)
            ? path !== "" && (isEmptied || seen.length >= length - 1)
            : isTold && ["", ...needs].includes(path);
          if (isFine && this.#bugs.length === 0) continue;
          losses.push([name, asked, change, String(seen), ...this.#bugs].join("; "));
        }
      }
    }
    this.#spoilt = undefined;
    return losses;
  }
}

/** A number that JSON can hold, and no calendar. */
const endless = "1e999";

/** What is no answer at all, and the answer with one field changed or gone, for every field. */
function* spoil(answer: string): Iterable<SpoiledAnswer> {
  for (const text of ['"odd"', "<html>", '{ "success": false }']) yield { path: "", change: text, text };
  const whole: unknown = JSON.parse(answer);
  for (const keys of pathsIn(whole)) {
    const path = keys.join(".");
    for (const change of ["null", "odd", "gone", "endless"] as const) {
      const copy: unknown = JSON.parse(answer);
      const last = keys.at(-1)!;
      const owner = keys
        .slice(0, -1)
        .reduce((value, key) => value[key] as never, copy as Record<string, unknown>);
      const isEmptied = Array.isArray(owner[last]) && change !== "odd";
      if (change === "endless" && typeof owner[last] !== "number") continue;
      if (change === "gone") delete owner[last];
      else if (change === "endless") owner[last] = endless;
      else owner[last] = change === "null" ? null : typeof owner[last] === "string" ? 7 : "odd";
      const text = JSON.stringify(copy).replace(`"${endless}"`, endless);
      yield { path, change: `${path} ${change}`, text, isEmptied };
    }
  }
}

function pathsIn(value: unknown): string[][] {
  if (typeof value !== "object" || value === null) return [];
  return Object.entries(value)
    .slice(0, Array.isArray(value) ? fewEntries : Infinity)
    .flatMap(([key, field]) => [[key], ...pathsIn(field).map((path) => [key, ...path])]);
}

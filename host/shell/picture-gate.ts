import { LruMap } from "#/base/lru-map";
import { withHeaders } from "./headers";
import type { Headers, PictureRule } from "./shell";

interface GateOptions {
  readonly rule: PictureRule;
  /** Whether the shell can read a picture before the page shows it. */
  readonly readsAhead: boolean;
}

/** Judges what a page's main frame gets by the rule for pictures, and lets the page read those that it has asked for. */
export class PictureGate {
  readonly #options: GateOptions;
  /** Where these lie, and what has led there. */
  readonly #asked = new LruMap<string, true>(1000);

  constructor(options: GateOptions) {
    this.#options = options;
  }

  /** Takes the kind of the request, in lower case as browsers name it. What may be read is so whatever its host says. */
  judge(kind: string, response: Parameters<PictureRule>[0]): "shown" | "shownWhole" | "readable" | "refused" {
    const { url } = response;
    const isRead = kind === "xhr" && this.#asked.has(url);
    if (!isRead && kind !== "image" && kind !== "media") return "shown";
    const judgement = this.#options.rule(response);
    if (judgement === "refused") return "refused";
    if (isRead) return "readable";
    if (kind === "media") return judgement === "read" ? "refused" : "shown";
    this.#asked.set(url, true); // one that is shown may turn out to be vast, or to move
    const mustRead = judgement === "read" || (judgement === "shownWhole" && !this.#options.readsAhead);
    return mustRead ? "refused" : judgement;
  }
}

export const readable = (headers: Headers) => withHeaders(headers, { "Access-Control-Allow-Origin": "*" });

import { LruMap } from "#/base/lru-map";
import { withHeaders } from "./headers";
import type { Headers, PictureRule } from "./shell";

interface GateOptions {
  readonly rule: PictureRule;
  /** Whether the shell can read a picture before the page shows it. */
  readonly readsAhead: boolean;
}

/** Judges what a page's main frame gets by the rule for pictures, and lets the page read those that it may not show unread. */
export class PictureGate {
  readonly #options: GateOptions;
  /** Where such pictures lie, and what has led there. */
  readonly #unread = new LruMap<string, true>(1000);

  constructor(options: GateOptions) {
    this.#options = options;
  }

  /** Takes the kind of the request, in lower case as browsers name it. What may be read is so whatever its host says. */
  judge(kind: string, response: Parameters<PictureRule>[0]): "shown" | "shownWhole" | "readable" | "refused" {
    const { url, status } = response;
    const isRead = kind === "xhr" && this.#unread.has(url);
    if (!isRead && kind !== "image" && kind !== "media") return "shown";
    const judgement = this.#options.rule(response);
    if (judgement === "refused") return "refused";
    if (isRead) return "readable";
    if (kind === "media") return judgement === "read" ? "refused" : "shown";
    const mustRead = judgement === "read" || (judgement === "shownWhole" && !this.#options.readsAhead);
    if (mustRead || (status >= 300 && status < 400)) this.#unread.set(url, true);
    return mustRead ? "refused" : judgement;
  }
}

export const readable = (headers: Headers) => withHeaders(headers, { "Access-Control-Allow-Origin": "*" });

import { readdirSync, readFileSync } from "node:fs";
import { basename, join } from "node:path";
import { parse } from "yaml";
import { z } from "zod";
import type { AttachmentRef } from "#/contracts/chat-data/part";
import type { Localized } from "../localized";
import { sourceFolder } from "../source-folder";
import { ReplyScript } from "./reply-script";

type ReplyLanguage = keyof Localized;

interface NamedScript extends Record<ReplyLanguage, ReplyScript> {
  readonly name: string;
}

export interface Question {
  readonly text: string;
  readonly attachments?: readonly AttachmentRef[];
  readonly wantsResearch?: boolean;
  /** Changes the workflow that the conversation is about, if it is about one. */
  readonly changeWorkflow?: (() => void) | undefined;
  /** The client's language, for texts that show none. */
  readonly language?: string;
}

/** All replies that have been written beforehand. */
export class ReplyScripts {
  readonly #scripts: readonly NamedScript[];

  constructor(folder = sourceFolder("chat/replies")) {
    const files = readdirSync(folder).filter((file) => file.endsWith(".yaml"));
    this.#scripts = files.toSorted().map((file) => readScript(join(folder, file)));
  }

  /** The reply for a message. The name of a script calls for it, else the longest phrase that fits does. */
  choose(question: Question): ReplyScript {
    const text = question.text.trim().toLowerCase();
    const byName = this.#scripts.find(({ name }) => name === text.replace(/^\/script /, ""));
    const script =
      byName ??
      (question.changeWorkflow ? this.#otherwise("workflow") : undefined) ??
      (question.wantsResearch ? this.#otherwise("research") : undefined) ??
      this.#byPhrase(text) ??
      this.#otherwise(question.attachments?.some(isPicture) ? "picture" : "any");
    return script[languageOf(question)];
  }

  /** What one could say to see replies of a kind, as a markdown list. */
  suggestions(kind: string, language: ReplyLanguage): string {
    const offers = this.#scripts.flatMap((script) => script[language].try ?? []);
    const colon = language === "en" ? ": " : "：";
    return offers
      .filter((offer) => offer.kind === kind)
      .map(({ say, shows }) => `- “${say}”${colon}${shows}`)
      .join("\n");
  }

  #byPhrase(text: string): NamedScript | undefined {
    const hits = this.#scripts.flatMap((script) =>
      script.en.match.filter((phrase) => holdsPhrase(text, phrase)).map((phrase) => ({ phrase, script })),
    );
    return hits.toSorted((a, b) => b.phrase.length - a.phrase.length)[0]?.script;
  }

  #otherwise(kind: ReplyScript["otherwise"]): NamedScript {
    const script = this.#scripts.find(({ en }) => en.otherwise === kind);
    if (!script) throw new Error(`No reply is written for messages of the kind "${kind}"`);
    return script;
  }
}

export function languageOf({ text, language }: Question): ReplyLanguage {
  if (/\p{Script=Han}/u.test(text)) return "zh";
  return /\p{Script=Latin}/u.test(text) || !language?.startsWith("zh") ? "en" : "zh";
}

function readScript(path: string): NamedScript {
  const content: unknown = parse(readFileSync(path, "utf8"), { merge: true });
  const inLanguage = (language: ReplyLanguage) => {
    const result = ReplyScript.safeParse(translate(content, language));
    if (!result.success) throw new Error(`${path} is no reply: ${z.prettifyError(result.error)}`);
    return result.data;
  };
  return { name: basename(path, ".yaml"), en: inLanguage("en"), zh: inLanguage("zh") };
}

/** Wherever a script gives a value in both languages, one of them remains. */
function translate(value: unknown, language: ReplyLanguage): unknown {
  if (Array.isArray(value)) return value.map((item) => translate(item, language));
  if (typeof value !== "object" || value === null) return value;
  const entries = Object.entries(value);
  if (entries.length === 2 && "en" in value && "zh" in value) return translate(value[language], language);
  return Object.fromEntries(entries.map(([key, inner]) => [key, translate(inner, language)]));
}

/** Latin words must stand alone; Chinese has no blanks to tell them apart. */
function holdsPhrase(text: string, phrase: string): boolean {
  if (!/^[a-z0-9 -]+$/.test(phrase)) return text.includes(phrase);
  const wordsOf = (value: string) => ` ${value.replaceAll(/[^a-z0-9]+/g, " ")} `;
  return wordsOf(text).includes(wordsOf(phrase));
}

export function isPicture({ url, path = url ?? "" }: AttachmentRef): boolean {
  return /\.(jpe?g|png|gif|bmp|webp)(?:[?#]|$)/i.test(path);
}

import { derive, type Readable, type Writable } from "#/base/cell";
import { searchedPart } from "#/base/foreign-text/text-search";
import { mapPreserving } from "#/base/preserving";
import type { HandleGroup } from "../handle-definition";
import { TranslationFile } from "./translation-file";
import {
  freeTranslationKey,
  otherTableLanguage,
  type TableLanguage,
  tableLanguageOf,
  tableLanguageOfText,
  translateFrom,
  translationKeyOf,
  type TranslationTables,
} from "./translation-tables";

type TranslateText = (text: string, from: TableLanguage, to: TableLanguage) => Promise<string | undefined>;

/**
 * The texts of a package in both languages. Its manifests name them as "%key%". What is read here inside `derive` follows
 * the language and the texts.
 */
export class PackageTranslations {
  readonly language$: Readable<string>;
  readonly files: Readonly<Record<TableLanguage, TranslationFile>>;
  readonly tables: TranslationTables;

  constructor(packageDir: string, language$: Readable<string>, editable: boolean) {
    const open = (language: TableLanguage) =>
      new TranslationFile(`${packageDir}/zv-locales/${language}.json`, editable);
    this.language$ = language$;
    this.files = { en: open("en"), "zh-CN": open("zh-CN") };
    this.tables = { en: this.files.en.table$, "zh-CN": this.files["zh-CN"].table$ };
  }

  /** What people see of a text in a manifest: a reference without a text shows as it is. */
  display(text: string | undefined, fallback?: string, language?: string): string | undefined {
    const key = translationKeyOf(text);
    if (key === undefined) return text || fallback;
    return translateFrom(this.tables, language ?? this.language$.value, key) ?? text;
  }

  display$(text$: Readable<string | undefined>, language?: string): Readable<string | undefined> {
    return derive(() => this.display(text$.value, undefined, language));
  }

  /** Handles with the descriptions that people see. */
  displayHandleDefs<Def extends { readonly description?: string } | HandleGroup>(
    defs: readonly Def[] | undefined,
  ): readonly Def[] | undefined {
    return mapPreserving(defs, (def) => {
      if (!("description" in def)) return def;
      const description = this.display(def.description);
      return description === def.description ? def : { ...def, description };
    });
  }

  /** The English of some texts, for searching. */
  detail(...texts: readonly (string | undefined)[]): string {
    const english = texts.map((text) => {
      const key = translationKeyOf(text);
      return searchedPart((key !== undefined && translateFrom(this.tables, "en", key)) || text || "");
    });
    return english.filter(Boolean).join(" ");
  }

  /** Keeps a new text in the table of its own language and answers its key; nothing for a blank one. Fails where it can't be kept. */
  add(text: string, wantedKey?: string): string | undefined {
    if (!text.trim()) return undefined;
    const table$ = this.tables[tableLanguageOfText(text, this.language$.peek())];
    const key = freeTranslationKey(this.tables, wantedKey || keyFor(text));
    setText(table$, key, text);
    return key;
  }

  /** Changes what people see in a field: the text behind its reference, or else the field itself. */
  setField(
    field$: Writable<string | undefined>,
    text: string | undefined,
    language = this.language$.peek(),
  ): void {
    const key = translationKeyOf(field$.peek());
    if (key === undefined) field$.set(text);
    else setText(this.tables[tableLanguageOf(language)], key, text);
  }

  /** Has a text translated that stands in one language only. */
  async fillTranslation(key: string, translate: TranslateText, signal?: AbortSignal): Promise<void> {
    for (const to of ["en", "zh-CN"] as const) {
      const from = otherTableLanguage(to);
      const source = this.tables[from].peek();
      if (!Object.hasOwn(source, key) || Object.hasOwn(this.tables[to].peek(), key)) continue;
      const text = await translate(source[key]!, from, to);
      if (text && !signal?.aborted) setText(this.tables[to], key, text);
      return;
    }
  }

  /** Forgets texts that nobody refers to any more. */
  remove(keys: ReadonlySet<string>): void {
    for (const table$ of [this.tables.en, this.tables["zh-CN"]]) {
      const texts = Object.entries(table$.peek());
      const kept = texts.filter(([key]) => !keys.has(key));
      if (kept.length < texts.length) table$.set(Object.fromEntries(kept));
    }
  }
}

function setText(table$: TranslationTables["en"], key: string, text: string | undefined): void {
  const others = Object.entries(table$.peek());
  // A text that is changed keeps its place.
  const known = others.find(([own]) => own === key);
  if (known && text !== undefined) known[1] = text;
  else if (known) others.splice(others.indexOf(known), 1);
  else if (text !== undefined) others.push([key, text]);
  table$.set(Object.fromEntries(others));
}

/** A short name for a text: its English words. */
function keyFor(text: string): string {
  const words = text
    .toLowerCase()
    .replaceAll(/[^a-z0-9_]+/g, "-")
    .replace(/^-/, "")
    .slice(0, 64)
    .replace(/-+$/, "");
  return words && words !== "__proto__" ? words : "key";
}

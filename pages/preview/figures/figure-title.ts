import { shownLine } from "#/base/foreign-text/shown-line";
import { fieldsOf, textOf } from "#/base/read-fields";
import type { Fields } from "./fields";

/** What a chart is called, in one line and without markup; nothing where it has no title. */
export function chartTitle({ title }: Fields): string | undefined {
  const text = textOf(fieldsOf(title).text) ?? "";
  const plain = text.replaceAll(/<br\s*\/?>/gi, " ").replaceAll(/<[^<>]*>/g, "");
  return shownLine(plain.replaceAll(/\s+/g, " ").trim()) || undefined;
}

/** A name for the file of a picture. */
export function figureFileName(title: string): string {
  const name = title.replaceAll(/[\\/:*?"<>|]/g, "-").replaceAll(/[\s_]+/g, "_");
  return name.replaceAll(/^[-_.]+|(?<![-_.])[-_.]+$/g, "") || "figure";
}

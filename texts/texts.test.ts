import { expect, test } from "vitest";
import { pageSource } from "./page-source";
import { type TextSource, textsIn } from "./text-source";
import { placeholder } from "./translate";

const tables = import.meta.glob<TextSource>("./source/tables/*.ts", { eager: true, import: "default" });
const sources = Object.entries<TextSource>({ "./page-source.ts": pageSource, ...tables });

// Their wording depends on the language, so the other one has nothing to say.
const inEnglishOnly = ["designer.copySuccess@1"];
const inChineseOnly = ["chat.toolWords.sub", "chat.toolWords.subagent"];

test.each(sources)("%s says the same in both languages", (_, source) => {
  const english = textsIn("en", source);
  const chinese = textsIn("zh-CN", source);
  const faults = Object.keys(source).flatMap((key) => {
    const en = english[key];
    const zh = chinese[key];
    if (en === undefined) return inChineseOnly.includes(key) ? [] : `${key} has no English text`;
    if (zh === undefined) return inEnglishOnly.includes(key) ? [] : `${key} has no Chinese text`;
    if (!zh.trim() || (!en.trim() && key !== "chat.step-suffix")) return `${key} is empty`;
    return String(placeholdersOf(en)) === String(placeholdersOf(zh)) ? [] : `${key} has other placeholders`;
  });
  expect(faults).toEqual([]);
});

test("texts that are joined to others keep the space at their ends", () => {
  const joined =
    /^(chat\.scenario\..+\.slot\.(prefix|middle\d?|separator)|chatWeb\.builtInSkills\.usePrompt)$/;
  const joinedInEnglish = /^chat\.step-prefix$/;
  const trimmed = [
    ...Object.entries(textsIn("en", pageSource)).filter(
      ([key]) => joined.test(key) || joinedInEnglish.test(key),
    ),
    ...Object.entries(textsIn("zh-CN", pageSource)).filter(([key]) => joined.test(key)),
  ].filter(([, text]) => text === text.trim());
  expect(trimmed).toEqual([]);
});

function placeholdersOf(text: string): string[] {
  return [...text.matchAll(placeholder)].map(([, name]) => name!).toSorted();
}

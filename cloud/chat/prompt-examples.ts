/*
 * Lists the example prompts in the languages a client asks for. The texts are constants that hold
 * both languages side by side; each request turns them into flat records, one for each example and
 * language, and cuts the page out of these at the end. Cover pictures are only addresses here and
 * get painted when someone fetches them.
 */
import type { z } from "zod";
import type { PromptExample, PromptExampleQuery } from "#/contracts/chat-data/prompt-example";
import type { DeploymentSettings } from "#/contracts/deployment";
import { pageOf } from "../chat-data/owned-records";
import type { Localized } from "../localized";
import { pictureAddress } from "./pictures";

/**
 * Date.UTC counts months from 0, so this is in January. A fixed time keeps the records the same
 * from one request to the next.
 */
const writtenAt = Date.UTC(2026, 0, 12);

/** What the chat's first page offers to begin with. Each prompt has a reply of its own. */
const examples: readonly { title: Localized; description: Localized; prompt: Localized }[] = [
  {
    title: { en: "A quiet lake at dusk", zh: "黄昏的湖" },
    description: { en: "One sentence becomes a picture.", zh: "一句话变成一幅画。" },
    prompt: {
      en: "Draw a quiet lake at dusk, with hills in the mist",
      zh: "画一幅黄昏时分的静谧湖景，远山笼罩在薄雾中",
    },
  },
  {
    title: { en: "A weekend in Kyoto", zh: "京都周末" },
    description: { en: "Two calm days, planned step by step.", zh: "一步步规划从容的两天。" },
    prompt: {
      en: "Plan a weekend in Kyoto for two people who like to walk",
      zh: "为两个喜欢散步的人计划一个京都周末",
    },
  },
  {
    title: { en: "Cool cities", zh: "清凉城市" },
    description: { en: "A report from many sources.", zh: "综合多方来源的报告。" },
    prompt: {
      en: "Research how cities cool down without air conditioning",
      zh: "研究一下城市如何不靠空调降温",
    },
  },
  {
    title: { en: "Sales at a glance", zh: "销售一目了然" },
    description: { en: "Numbers become a chart you can read.", zh: "让数字变成看得懂的图表。" },
    prompt: { en: "Draw a chart of monthly sales for a small bakery", zh: "画一张小面包店的月度销售图表" },
  },
  {
    title: { en: "Three covers", zh: "三张封面" },
    description: { en: "Several pictures in one go.", zh: "一次生成多张图片。" },
    prompt: { en: "Make three cover pictures for a travel journal", zh: "为旅行日志做三张封面图片" },
  },
  {
    title: { en: "Sorting, explained", zh: "讲解排序" },
    description: { en: "Code with words around it.", zh: "有讲解的代码。" },
    prompt: {
      en: "Write a function that groups a list, and explain it",
      zh: "写一个给列表分组的函数，并讲解一下",
    },
  },
];

/**
 * `enabled` counts as true when it is left out, and what remains of the query after the filters
 * goes to pageOf.
 */
export function listPromptExamples(
  settings: DeploymentSettings,
  { lang, enabled = true, ...page }: z.output<typeof PromptExampleQuery>,
): PromptExample[] {
  // Every example is enabled, so a query for disabled ones finds nothing.
  if (!enabled) return [];
  // Without a language both are listed, all the English records before the Chinese ones.
  const languages = lang ? [lang] : (["en", "zh-CN"] as const);
  const all = languages.flatMap((language) =>
    examples.map(({ title, description, prompt }, index) => {
      // The texts are keyed by "zh" while the query says "zh-CN"; whatever isn't "en" gets the
      // Chinese text.
      const key = language === "en" ? "en" : "zh";
      // The id joins position and language, as in "example-1-en" and "example-1-zh", so moving an
      // example in the list changes its id. The cover is named after the English title in both
      // languages, which gives both the same picture. The sort order starts again at 0 for each
      // language.
      return {
        exampleId: `example-${index + 1}-${key}`,
        lang: language,
        title: title[key],
        description: description[key],
        coverUrl: pictureAddress(settings, title.en, 640, 400),
        imageUrls: [],
        prompt: prompt[key],
        enabled: true,
        sortOrder: index,
        createdAt: writtenAt,
        updatedAt: writtenAt,
      };
    }),
  );
  // Paging comes last, over the joined list, so one page can hold the end of the English records
  // and the start of the Chinese.
  return pageOf(all, page);
}

/*
 * Holds the ready-made agents as plain data, with each text in English and Chinese. A small
 * builder turns pairs of texts into entries, and Agents maps each entry to one AgentRecord per
 * language, adding the owner, times and prompt there. The order of the arrays matters: lists are
 * paged in it, and for official agents the position becomes quickAccessOrder.
 */
import type { Localized } from "../localized";

/** An agent that the service offers to everybody. Adding one here is all it takes. */
export interface CatalogueAgent {
  /**
   * The base of an agent's id rather than the id that clients see: Agents appends the language, so
   * "researcher" becomes "researcher-en" and "researcher-zh-CN". It must be unique across both
   * arrays, because a lookup returns the first match and findPublic puts community entries ahead
   * of official ones. Renaming it breaks the link from forks made earlier: their upstream still
   * holds the old id, and syncing them then ends in a 404.
   */
  readonly id: string;
  readonly icon: string;
  readonly name: Localized;
  /**
   * More than a label: the prompt is built from name and description, as in "Planner: Breaks a big
   * thing into days and steps you can tick off." Rewording it therefore changes the agent's prompt
   * too.
   */
  readonly description: Localized;
  /**
   * May be empty. The community entries pass none, so their records carry an empty list.
   */
  readonly startMessages: readonly Localized[];
  /**
   * Left out means false. Only the official list reads it; on a community entry it would have no
   * effect. The order that goes with it counts every official entry, flagged or not:
   * "chart-maker", third in the array, gets 2, and an entry inserted before it would make that 3.
   */
  readonly quickAccess?: boolean;
}

/**
 * Every pair is English first, then Chinese. Both are plain strings, so the type checker can't
 * notice a swapped pair. Start messages come last as a rest parameter, so an entry may have none.
 * There is no parameter for quickAccess: an entry that needs it spreads the result and adds the
 * field.
 */
function agent(
  id: string,
  icon: string,
  name: [en: string, zh: string],
  description: [en: string, zh: string],
  ...startMessages: [en: string, zh: string][]
): CatalogueAgent {
  // Takes a single parameter, so it can be handed to map directly; the index that map passes as
  // well is ignored.
  const both = ([en, zh]: [string, string]): Localized => ({ en, zh });
  return {
    id,
    icon,
    name: both(name),
    description: both(description),
    startMessages: startMessages.map(both),
  };
}

/** Made by the service's own people. */
export const officialAgents: readonly CatalogueAgent[] = [
  {
    ...agent(
      "image-studio",
      ":carbon:image:#A074C4:",
      ["Image studio", "图像工坊"],
      [
        "Turns a sentence into a picture, and a picture into a better one.",
        "一句话生成图片，也能把图片改得更好。",
      ],
      ["Draw a quiet lake at dusk", "画一幅黄昏时分的静谧湖景"],
      ["Make three cover pictures for a travel journal", "为旅行日志做三张封面图片"],
    ),
    quickAccess: true,
  },
  {
    ...agent(
      "researcher",
      ":carbon:search-advanced:#3D8BFF:",
      ["Researcher", "研究员"],
      ["Reads widely, compares sources and hands you a report.", "广泛阅读、比对来源，交给你一份报告。"],
      ["Research how cities cool down without air conditioning", "研究一下城市如何不靠空调降温"],
    ),
    quickAccess: true,
  },
  {
    ...agent(
      "chart-maker",
      ":carbon:chart-line:#2FAE79:",
      ["Chart maker", "图表助手"],
      [
        "Reads your numbers and draws the chart that tells their story.",
        "读懂你的数字，画出最能说明问题的图表。",
      ],
      ["Draw a chart of monthly sales", "画一张月度销售图表"],
    ),
    quickAccess: true,
  },
  agent(
    "code-companion",
    ":carbon:code:#E38B29:",
    ["Code companion", "编程伙伴"],
    ["Explains, writes and reviews code, one small step at a time.", "讲解、编写和审查代码，一步一个脚印。"],
    ["Write a function that groups a list", "写一个给列表分组的函数"],
  ),
  agent(
    "planner",
    ":carbon:calendar:#D6568C:",
    ["Planner", "计划师"],
    ["Breaks a big thing into days and steps you can tick off.", "把大事拆成一天天、一步步，逐项完成。"],
    ["Plan a weekend in Kyoto", "计划一个京都周末"],
  ),
];

/** Shared by users of the marketplace. */
export const communityAgents: readonly CatalogueAgent[] = [
  agent(
    "plain-words",
    ":carbon:pen:",
    ["Plain words", "说人话"],
    ["Rewrites anything so that a neighbour would understand it.", "把任何内容改写得连邻居都能听懂。"],
  ),
  agent(
    "kind-editor",
    ":carbon:document:",
    ["Kind editor", "温和编辑"],
    ["Marks what works in your text before it mends the rest.", "先指出你文章的亮点，再帮你修改。"],
  ),
  agent(
    "sous-chef",
    ":carbon:restaurant:",
    ["Sous-chef", "二厨"],
    ["Cooks with what is left in your fridge.", "用冰箱里剩下的食材做菜。"],
  ),
  agent(
    "tutor",
    ":carbon:education:",
    ["Patient tutor", "耐心家教"],
    ["Asks the next small question instead of giving the answer.", "不直接给答案，而是问出下一个小问题。"],
  ),
  agent(
    "interpreter",
    ":carbon:translate:",
    ["Interpreter", "口译员"],
    ["Translates tone as well as words.", "既翻译词句，也传达语气。"],
  ),
  agent(
    "letter-writer",
    ":carbon:email:",
    ["Letter writer", "写信人"],
    ["Writes the e-mail you have put off for a week.", "帮你写那封拖了一周的邮件。"],
  ),
  agent(
    "growth-notes",
    ":carbon:growth:",
    ["Growth notes", "增长笔记"],
    ["Finds the one number your small shop should watch.", "找出小店最该关注的那个数字。"],
  ),
  agent(
    "liner-notes",
    ":carbon:music:",
    ["Liner notes", "唱片说明"],
    ["Tells the story behind a piece of music.", "讲述一段音乐背后的故事。"],
  ),
  agent(
    "minutes",
    ":carbon:notebook:",
    ["Minutes", "会议纪要"],
    ["Turns a messy meeting into decisions and owners.", "把混乱的会议整理成结论和负责人。"],
  ),
  agent(
    "what-if",
    ":carbon:idea:",
    ["What if", "如果"],
    ["Takes an idea and pushes it five steps further.", "把一个想法再往前推五步。"],
  ),
  agent(
    "slide-doctor",
    ":carbon:presentation-file:",
    ["Slide doctor", "幻灯片医生"],
    ["One thought a slide, and no more than seven slides.", "一页一个观点，最多七页。"],
  ),
  agent(
    "palette",
    ":carbon:paint-brush:",
    ["Palette", "调色板"],
    ["Finds colours that agree with each other and with you.", "找到彼此协调、也合你心意的颜色。"],
  ),
  agent(
    "garden-diary",
    ":carbon:wheat:",
    ["Garden diary", "园艺日记"],
    ["Knows what to sow this week where you live.", "知道你所在地这周该播种什么。"],
  ),
  agent(
    "first-aid",
    ":carbon:health-cross:",
    ["First questions", "就诊提问"],
    ["Prepares your questions for the doctor.", "帮你准备好要问医生的问题。"],
  ),
  agent(
    "slow-runner",
    ":carbon:running:",
    ["Slow runner", "慢跑者"],
    ["Builds a running plan that forgives a bad week.", "制定允许你偷懒一周的跑步计划。"],
  ),
  agent(
    "shopping-sense",
    ":carbon:shopping-cart:",
    ["Shopping sense", "理性购物"],
    ["Asks three questions before you buy it.", "下单之前先问你三个问题。"],
  ),
  agent(
    "next-book",
    ":carbon:book:",
    ["Next book", "下一本书"],
    ["Recommends one book, never a list.", "只推荐一本书，从不列清单。"],
  ),
  agent(
    "rehearsal",
    ":carbon:user-speaker:",
    ["Rehearsal", "彩排"],
    ["Plays the other side of a hard conversation.", "在艰难的谈话中扮演对方。"],
  ),
  agent(
    "game-master",
    ":carbon:game-console:",
    ["Game master", "主持人"],
    ["Runs a small adventure in ten replies.", "用十次回复带你玩一场小冒险。"],
  ),
  agent(
    "house-manual",
    ":carbon:home:",
    ["House manual", "家居手册"],
    ["Explains the machine that has just stopped working.", "讲解刚刚罢工的那台电器。"],
  ),
  agent(
    "thank-you",
    ":carbon:favorite:",
    ["Thank you", "感谢信"],
    ["Finds the right words for a card.", "为贺卡找到合适的话。"],
  ),
  agent(
    "far-away",
    ":carbon:earth:",
    ["Far away", "远方"],
    ["Describes a place so that you can smell it.", "把一个地方描述得仿佛闻得到气味。"],
  ),
  agent(
    "household-budget",
    ":carbon:currency:",
    ["Household budget", "家庭账本"],
    ["Sorts a month of spending into three heaps.", "把一个月的开销分成三类。"],
  ),
  agent(
    "interviewer",
    ":carbon:microphone:",
    ["Interviewer", "采访者"],
    ["Interviews your grandparents with you.", "陪你一起采访爷爷奶奶。"],
  ),
];

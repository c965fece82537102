/*
 * Holds the packages of the registry as constant data and looks them up by name and version. The
 * blocks written out here have no `run`; each of their outputs carries a sample instead, while the
 * packages spread in at the end of `catalogue` compute theirs. `olderVersions` is derived from
 * `catalogue` when the module loads, so it has to stand below it. `findPackage` searches both
 * lists, newest versions first, and that order is what makes "latest" work.
 */
import { buildingPackages } from "./building-packages";
import {
  type CataloguePackage,
  file,
  handle,
  longText,
  number,
  oneOf,
  resultFile,
  text,
} from "./catalogue-package";

/**
 * The blocks of the image studio share this one object as their input, so a change to its handle,
 * schema or texts reaches all of them, and code that alters it in place for one block would alter
 * it for the others. It has no `value`, so nothing stands there until the user gives a picture.
 */
const picture = handle("image", file, "The picture", "图片");

/** The newest version of each package. Adding one here is all it takes. */
export const catalogue: readonly CataloguePackage[] = [
  {
    name: "image-studio",
    version: "2.3.0",
    icon: ":carbon:image:#A074C4:",
    title: { en: "Image studio", zh: "图像工坊" },
    description: {
      en: "Cut out, resize and brand product pictures in one go.",
      zh: "一次完成商品图的抠图、缩放和加水印。",
    },
    downloads: 48210,
    updatedAt: "2026-05-18",
    skillApplies: { en: "The user wants to edit pictures they have.", zh: "用户想编辑已有的图片。" },
    blocks: [
      {
        name: "remove-background",
        icon: ":carbon:cut-out:",
        title: { en: "Remove background", zh: "去除背景" },
        description: { en: "Keeps the subject and clears the rest.", zh: "保留主体，清除其余部分。" },
        inputs: [picture],
        outputs: [resultFile("hills-dawn.png")],
      },
      {
        name: "resize-image",
        icon: ":carbon:fit-to-screen:",
        title: { en: "Resize image", zh: "调整尺寸" },
        description: { en: "Scales a picture to a width.", zh: "按宽度缩放图片。" },
        inputs: [picture, handle("width", number, "Width in pixels", "宽度（像素）")],
        outputs: [resultFile("hills-morning.png")],
      },
      {
        name: "add-watermark",
        icon: ":carbon:stamp:",
        title: { en: "Add watermark", zh: "添加水印" },
        description: { en: "Writes a text over a corner of the picture.", zh: "在图片一角写上文字。" },
        inputs: [picture, handle("text", text, "The watermark's text", "水印文字")],
        outputs: [resultFile("sea-dusk.png")],
      },
    ],
  },
  {
    name: "pdf-toolkit",
    version: "1.8.2",
    icon: ":carbon:document-pdf:#CC3E44:",
    title: { en: "PDF toolkit", zh: "PDF 工具箱" },
    description: {
      en: "Merge and split documents, and get their text out.",
      zh: "合并、拆分文档，并提取其中的文字。",
    },
    downloads: 39874,
    updatedAt: "2026-04-02",
    skillApplies: { en: "The user works with PDF documents.", zh: "用户需要处理 PDF 文档。" },
    blocks: [
      {
        name: "merge-documents",
        icon: ":carbon:document-add:",
        title: { en: "Merge documents", zh: "合并文档" },
        description: { en: "Puts two documents into one.", zh: "把两份文档合成一份。" },
        inputs: [
          handle("first", file, "The first document", "第一份文档"),
          handle("second", file, "What follows it", "接在后面的文档"),
        ],
        outputs: [resultFile("report.md")],
      },
      {
        name: "extract-text",
        icon: ":carbon:text-scale:",
        title: { en: "Extract text", zh: "提取文字" },
        description: { en: "Reads the text, also of scanned pages.", zh: "读取文字，扫描页也可以。" },
        inputs: [handle("document", file, "The document", "文档")],
        outputs: [
          {
            ...handle("text", longText, "Its text", "文档中的文字"),
            sample: "The contract runs for twelve months and renews by itself.",
          },
        ],
      },
    ],
  },
  {
    name: "spreadsheet",
    version: "3.0.1",
    icon: ":carbon:table:#8DC149:",
    title: { en: "Spreadsheet", zh: "电子表格" },
    description: { en: "Read tables, clean them up and draw them.", zh: "读取、整理表格并绘制图表。" },
    downloads: 35102,
    updatedAt: "2026-05-30",
    skillApplies: { en: "The user has figures in a table.", zh: "用户有表格数据。" },
    blocks: [
      {
        name: "clean-table",
        icon: ":carbon:clean:",
        title: { en: "Clean table", zh: "整理表格" },
        description: { en: "Drops empty and repeated rows.", zh: "删除空行和重复行。" },
        inputs: [handle("table", file, "The table", "表格")],
        outputs: [resultFile("sales.csv")],
      },
      {
        name: "draw-chart",
        icon: ":carbon:chart-line:",
        title: { en: "Draw chart", zh: "绘制图表" },
        description: { en: "Draws one column against another.", zh: "用两列数据绘制图表。" },
        inputs: [
          handle("table", file, "The table", "表格"),
          handle("kind", oneOf("line", "bar", "scatter"), "Kind of chart", "图表类型"),
        ],
        outputs: [
          { ...handle("chart", file, "The chart as a picture", "图表图片"), sample: "city-spring.png" },
        ],
      },
    ],
  },
  {
    name: "web-reader",
    version: "1.4.0",
    icon: ":carbon:globe:#519ABA:",
    title: { en: "Web reader", zh: "网页阅读器" },
    description: {
      en: "Turns web pages into clean text and pictures.",
      zh: "把网页变成干净的文字和图片。",
    },
    downloads: 28455,
    updatedAt: "2026-03-11",
    blocks: [
      {
        name: "read-page",
        icon: ":carbon:book:",
        title: { en: "Read page", zh: "读取网页" },
        description: { en: "Gives the article without what surrounds it.", zh: "只保留正文，去掉周围内容。" },
        inputs: [handle("address", text, "The page's address", "网页地址")],
        outputs: [
          {
            ...handle("article", longText, "The article as markdown", "Markdown 格式的正文"),
            sample: "# A walk along the coast\n\nThe path begins behind the harbour.",
          },
        ],
      },
      {
        name: "take-screenshot",
        icon: ":carbon:screen:",
        title: { en: "Take screenshot", zh: "网页截图" },
        description: { en: "Photographs the whole page.", zh: "截取整个网页。" },
        inputs: [handle("address", text, "The page's address", "网页地址")],
        outputs: [resultFile("city-morning.png")],
      },
    ],
  },
  {
    name: "translator",
    version: "2.1.4",
    icon: ":carbon:translate:#E37933:",
    title: { en: "Translator", zh: "翻译助手" },
    description: {
      en: "Translates texts and subtitles, and keeps their layout.",
      zh: "翻译文本和字幕，保留原有排版。",
    },
    downloads: 26790,
    updatedAt: "2026-05-07",
    skillApplies: { en: "The user needs a text in another language.", zh: "用户需要另一种语言的文本。" },
    blocks: [
      {
        name: "translate-text",
        icon: ":carbon:translate:",
        title: { en: "Translate text", zh: "翻译文本" },
        description: { en: "Translates into the language you choose.", zh: "翻译成所选的语言。" },
        inputs: [
          handle("text", longText, "The text", "原文"),
          handle("language", oneOf("English", "中文", "日本語", "Español"), "Into this language", "目标语言"),
        ],
        outputs: [
          { ...handle("translation", longText, "The translation", "译文"), sample: "早上好，祝你旅途愉快！" },
        ],
      },
    ],
  },
  {
    name: "@voices/speech-tools",
    version: "0.9.6",
    icon: ":carbon:microphone:#F55385:",
    title: { en: "Speech tools", zh: "语音工具" },
    description: {
      en: "Writes down what was said in a recording.",
      zh: "把录音中的话写成文字。",
    },
    downloads: 15233,
    updatedAt: "2026-02-20",
    blocks: [
      {
        name: "write-down",
        icon: ":carbon:microphone:",
        title: { en: "Write down a recording", zh: "录音转文字" },
        description: { en: "Tells speakers apart and marks the times.", zh: "区分说话人并标注时间。" },
        inputs: [handle("recording", file, "The recording", "录音")],
        outputs: [
          {
            ...handle("text", longText, "What was said", "录音内容"),
            sample: "00:00 Anna: Shall we begin?\n00:03 Ben: Yes, let's.",
          },
        ],
      },
    ],
  },
  {
    name: "shop-copywriter",
    version: "1.0.5",
    icon: ":carbon:shopping-cart:#CBCB41:",
    title: { en: "Shop copywriter", zh: "电商文案" },
    description: {
      en: "Titles, selling points and descriptions for products.",
      zh: "为商品撰写标题、卖点和详情。",
    },
    downloads: 9641,
    updatedAt: "2026-04-27",
    skillApplies: { en: "The user sells something and needs words for it.", zh: "用户需要商品文案。" },
    blocks: [
      {
        name: "write-listing",
        icon: ":carbon:pen:",
        title: { en: "Write listing", zh: "撰写商品详情" },
        description: { en: "Writes a listing from a few notes.", zh: "根据几条要点写出商品详情。" },
        inputs: [handle("notes", longText, "What is special about it", "商品特点")],
        outputs: [
          {
            ...handle("listing", longText, "The listing as markdown", "Markdown 格式的详情"),
            sample: "**Keeps tea hot for six hours.** Steel inside, oak outside.",
          },
        ],
      },
    ],
  },
  {
    name: "mail-merge",
    version: "1.2.1",
    icon: ":carbon:email:#519ABA:",
    title: { en: "Mail merge", zh: "邮件合并" },
    description: { en: "One letter, many names.", zh: "一封信，多位收件人。" },
    downloads: 7310,
    updatedAt: "2025-12-03",
    maintainer: "alex",
    blocks: [
      {
        name: "fill-letter",
        icon: ":carbon:email:",
        title: { en: "Fill letter", zh: "填写信件" },
        description: { en: "Puts each row of a table into the letter.", zh: "把表格的每一行填入信件。" },
        inputs: [
          handle("letter", longText, "The letter with {names} in braces", "信件，用 {名称} 标出变量"),
          handle("table", file, "The table", "表格"),
        ],
        outputs: [resultFile("report.md")],
      },
    ],
  },
  {
    name: "weather",
    version: "0.4.0",
    icon: ":carbon:partly-cloudy:#7494A3:",
    title: { en: "Weather", zh: "天气" },
    description: { en: "The weather of the next days, anywhere.", zh: "查询任何地方未来几天的天气。" },
    downloads: 5127,
    updatedAt: "2025-11-19",
    blocks: [
      {
        name: "forecast",
        icon: ":carbon:partly-cloudy:",
        title: { en: "Forecast", zh: "天气预报" },
        description: { en: "Three days, in a sentence each.", zh: "三天的天气，每天一句话。" },
        inputs: [handle("place", text, "A town", "城市")],
        outputs: [
          {
            ...handle("forecast", longText, "The forecast", "预报内容"),
            sample: "Sunny, then a shower in the evening. 晴，傍晚有阵雨。",
          },
        ],
      },
    ],
  },
  {
    name: "screen-recorder",
    version: "1.1.0",
    icon: ":carbon:video:#7494A3:",
    title: { en: "Screen recorder", zh: "屏幕录制" },
    description: { en: "Films what happens on a Mac.", zh: "录制 Mac 上的操作。" },
    downloads: 2214,
    updatedAt: "2026-01-15",
    platforms: [{ os: "darwin", cpu: "arm64" }],
    blocks: [
      {
        name: "record-screen",
        icon: ":carbon:video:",
        title: { en: "Record screen", zh: "录制屏幕" },
        description: { en: "Films the whole screen.", zh: "录制整个屏幕。" },
        inputs: [handle("seconds", number, "For how long", "时长（秒）")],
        outputs: [resultFile("lake.mp4")],
      },
    ],
  },
  ...buildingPackages,
];

/** What people may still have in their projects. */
const olderVersions: readonly CataloguePackage[] = catalogue
  .filter(({ name }) => name === "image-studio")
  .map((newest) => ({ ...newest, version: "2.2.0", blocks: newest.blocks.slice(0, 2) }));

export function findPackage(name: string, version = "latest"): CataloguePackage | undefined {
  // For "latest" the first entry with the name wins, so `catalogue` has to come before
  // `olderVersions`; the other way round, the image studio would come back as 2.2.0, without its
  // watermark block. Asking for "image-studio" in "2.2.0" passes over the 2.3.0 entry, whose
  // version differs, and stops at the older one. That one is cut from the newest by taking its
  // first two blocks, so putting a new block ahead of them in `catalogue` would also change what
  // 2.2.0 contains.
  return [...catalogue, ...olderVersions].find(
    (each) => each.name === name && (version === "latest" || each.version === version),
  );
}

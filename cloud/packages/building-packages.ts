/*
 * Defines packages whose blocks compute their outputs instead of giving samples. Each `run`
 * receives its inputs as unknown values and passes them through `itemsOf` or `textOf`, so that a
 * single value works where a list is expected and a number where a text is. The functions keep no
 * state and start no process or model; what they return is keyed by the handles of the outputs, so
 * renaming a handle means changing its `run` as well.
 */
import { type CataloguePackage, handle, list, longText, number, oneOf, text } from "./catalogue-package";

/** Small blocks that really work, to build flows from. */
export const buildingPackages: readonly CataloguePackage[] = [
  {
    name: "array",
    version: "1.1.0",
    icon: ":carbon:list:#519ABA:",
    title: { en: "Lists", zh: "列表" },
    description: { en: "Take lists apart and put them together.", zh: "拆分和合并列表。" },
    downloads: 52018,
    updatedAt: "2026-05-21",
    blocks: [
      {
        name: "join",
        icon: ":carbon:link:",
        title: { en: "Join texts", zh: "合并文本" },
        description: { en: "Makes one text of a list.", zh: "把列表合成一段文本。" },
        inputs: [
          handle("items", list, "The texts", "文本列表"),
          { ...handle("separator", text, "What comes between them", "分隔符"), value: ", " },
        ],
        outputs: [handle("text", longText, "All of them", "合并后的文本")],
        // The items ["a", 2] with ", " give "a, 2". A single value comes back alone, and a missing
        // list gives an empty text.
        run: ({ items, separator }) => ({ text: itemsOf(items).join(textOf(separator)) }),
      },
      {
        name: "split",
        icon: ":carbon:split:",
        title: { en: "Split text", zh: "拆分文本" },
        description: { en: "Makes a list of a text.", zh: "把文本拆成列表。" },
        inputs: [
          handle("text", longText, "The text", "文本"),
          { ...handle("separator", text, "Where to cut", "分隔符"), value: "\n" },
        ],
        outputs: [
          handle("items", list, "The parts", "各部分"),
          handle("count", number, "How many there are", "数量"),
        ],
        // The input is renamed because `text` is already the imported schema.
        run({ text: whole, separator }) {
          // Empty parts stay and are counted: "a\nb\n" cut at line breaks gives "a", "b" and an
          // empty text, so the count is 3.
          const items = textOf(whole).split(textOf(separator));
          return { items, count: items.length };
        },
      },
      {
        name: "pick",
        icon: ":carbon:select-01:",
        title: { en: "Pick item", zh: "选取一项" },
        description: { en: "Takes one item of a list.", zh: "从列表中取出一项。" },
        inputs: [
          handle("items", list, "The list", "列表"),
          {
            ...handle(
              "place",
              { type: "integer" },
              "Counted from 1; the last one without",
              "从 1 开始；留空取最后一项",
            ),
            value: null,
            nullable: true,
          },
          {
            ...handle(
              "table",
              { contentMediaType: "zavik/var" },
              "Or a table from a script",
              "或脚本中的表格",
            ),
            value: null,
            nullable: true,
          },
        ],
        outputs: [{ ...handle("item", {}, "The item", "选中的项"), nullable: true }],
        run({ items, place }) {
          // Users count from 1 and arrays from 0, so place 1 becomes index 0. An empty place
          // becomes -1, which `at` takes as the last item.
          const index = typeof place === "number" ? place - 1 : -1;
          // Place 3 of a list with two items finds nothing and gives null, which the output allows
          // by being nullable.
          return { item: itemsOf(items).at(index) ?? null };
        },
      },
    ],
  },
  {
    name: "llm",
    version: "3.2.0",
    icon: ":carbon:machine-learning-model:#A074C4:",
    title: { en: "Language models", zh: "大语言模型" },
    description: { en: "Ask a model in the middle of a flow.", zh: "在流程中向模型提问。" },
    downloads: 61240,
    updatedAt: "2026-06-02",
    blocks: [
      {
        name: "ask",
        icon: ":carbon:chat:",
        title: { en: "Ask", zh: "提问" },
        description: { en: "Answers a question about its inputs.", zh: "根据输入回答问题。" },
        inputs: [
          handle("question", longText, "Names inputs in {{braces}}", "用 {{名称}} 引用输入"),
          { ...handle("model", oneOf("quick", "thorough"), "The model", "模型"), value: "quick" },
          {
            ...handle("key", { contentMediaType: "zavik/secret" }, "A key of your own", "自己的密钥"),
            value: null,
            nullable: true,
          },
        ],
        outputs: [handle("answer", longText, "The answer", "回答")],
        takesMoreInputs: true,
        // Whatever isn't the question lands in `inputs`, including those that a node adds for
        // itself, so the question can name them.
        run({ question, ...inputs }) {
          // With a `city` of "Rome", "{{ city }} or {{town}}" becomes "Rome or {{town}}": names
          // without an input stay as written. Using a function keeps "$" in a value from being
          // read as a replacement pattern, and braces inside inserted values are not filled in
          // again.
          const asked = textOf(question).replaceAll(/{{\s*([\w-]+)\s*}}/g, (place, name: string) =>
            Object.hasOwn(inputs, name) ? textOf(inputs[name]) : place,
          );
          return { answer: `You asked: ${asked}` };
        },
      },
    ],
  },
  {
    name: "shell",
    version: "1.0.3",
    icon: ":carbon:terminal:#7494A3:",
    title: { en: "Command line", zh: "命令行" },
    description: { en: "Run a command in the cloud.", zh: "在云端运行命令。" },
    downloads: 30177,
    updatedAt: "2026-01-30",
    blocks: [
      {
        name: "run",
        icon: ":carbon:terminal:",
        title: { en: "Run command", zh: "运行命令" },
        description: { en: "Gives what the command prints.", zh: "返回命令的输出。" },
        inputs: [handle("command", longText, "The command", "命令")],
        outputs: [handle("output", longText, "What it prints", "输出")],
        run({ command }) {
          // The `s` flag lets the text run over several lines. Without a match the empty array
          // leaves `words` undefined.
          const [, words] = /^\s*echo\s+(.*)$/s.exec(textOf(command)) ?? [];
          // Compared with undefined because "echo " followed by nothing is a valid command that
          // prints an empty text.
          if (words === undefined) throw new Error("The local cloud runs no command but echo");
          // Quotes go only if the same kind stands at both ends. Nothing else of shell syntax is
          // interpreted: "echo hi | wc" prints "hi | wc".
          return { output: words.replace(/^(["'])(.*)\1$/s, "$2") };
        },
      },
    ],
  },
];

function itemsOf(value: unknown): readonly unknown[] {
  // Lists pass through as they are, null and undefined become an empty list, and any other value
  // becomes a list of one.
  return Array.isArray(value) ? value : value === undefined || value === null ? [] : [value];
}

function textOf(value: unknown): string {
  // Texts stay without quotes, 3 becomes "3", and an object becomes its JSON. `JSON.stringify`
  // gives undefined for undefined, which ends as an empty text here.
  return typeof value === "string" ? value : (JSON.stringify(value) ?? "");
}

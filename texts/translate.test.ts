import { expect, test } from "vitest";
import { createPageI18n, type PageTextKey } from "./page-texts";
import editMenu from "./source/tables/edit-menu";
import { tableTranslate } from "./table-translate";
import { createTranslate } from "./translate";

test("looks texts up by key, context and arguments", async () => {
  const { t: en } = await createPageI18n("en");
  const { t: zh } = await createPageI18n("zh-CN");
  const cases = [
    [en("cancel"), "Cancel"],
    [zh("cancel"), "取消"],
    [en("designer.copySuccess", { "@": 1 }), "Copied 1 block"],
    [en("designer.copySuccess", { "@": 3 }), "Copied 3 blocks"],
    [zh("designer.copySuccess", { "@": 1 }), "已复制 1 个区块"],
    [en("chat.welcome.prompt-views", { count: 0, "@": 0 }), "0 views"],
    [en("chat.welcome.prompt-views", { count: 1, "@": 1 }), "1 view"],
    [en("chat.step-suffix"), ""],
    [en.slotted("chatWeb.loginContent"), "By continuing, you agree to our {{terms}} and {{privacy}}."],
    [en.find("chat.tools", "fs_read"), "Read File"],
    [en.find("chat.tools", "constructor"), undefined],
    [en.find("chat.toolWords", "sub"), undefined],
    [zh.find("chat.toolWords", "sub"), "子"],
    [tableTranslate(editMenu, "zh-TW")("cut"), "剪切"],
    [tableTranslate(editMenu, "fr")("cut"), "Cut"],
  ];
  for (const [text, expected] of cases) expect(text).toBe(expected);
});

test("fills in each argument as it stands, and names the missing one", () => {
  const t = createTranslate<{ note: { en: "{{a}} and {{b}}"; zh: "" } }>({
    note: "{{a}} and {{b}} and {{c}}",
  });
  expect(t("note", { a: "{{b}}", b: "$&" })).toBe("{{b}} and $& and c");
  // A sign that turns letters round would reach the words behind it, too.
  expect(t("note", { a: "\u202Egnp.exe", b: "b" })).toBe("gnp.exe and b and c");
});

test("wrong keys and missing arguments fail the type check", async () => {
  const { t } = await createPageI18n("en");
  // @ts-expect-error there is no such key
  t("billing.nothing");
  // @ts-expect-error the argument is missing
  t("billing.coverage");
  // @ts-expect-error the argument has another name
  t("billing.coverage", { day: 7 });
  // @ts-expect-error the wording depends on "@"
  t("designer.copySuccess");
  const key: PageTextKey = "cancel";
  t(key);
  // @ts-expect-error this text needs an argument
  t("billing.coverage" satisfies PageTextKey);
  // @ts-expect-error there is no such group
  t.find("chat.nothing", "name");
});

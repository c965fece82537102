/*
 * Checks the words that describeToolCall gives to a tool call, with the page's real texts in
 * English and Chinese. The table sends each tool name and input through nameOf once per language,
 * so that a row holds both expected names. The last test compares the whole result for a connector
 * action, whose words come from its metadata.
 */
import { expect, test } from "vitest";
import type { ChatPartOf } from "#/pages/client/records/part";
import { createPageI18n } from "#/texts/page-texts";
import { call } from "../test-conversation";
import { describeToolCall } from "./tool-call-title";

const { t: english } = await createPageI18n("en");
const { t: chinese } = await createPageI18n("zh-CN");
/**
 * The status can be fixed here because it only chooses the text of the activity, not the name.
 */
const nameOf = (tool: ChatPartOf<"tool-call">, t = english) =>
  describeToolCall({ call: tool, status: "running" }, t).name;

// Words are joined without spaces only if each has Chinese characters: "take" and "screenshot"
// both do, while "info" stays "Info" and brings the spaces back. "github" keeps its only word
// although it is a prefix, and "__" leaves no words, so the raw name stands. "constructor" would
// find an inherited member if a lookup took any property of an object.
test.each([
  // Titles that no catalogue holds.
  ["github", undefined, "GitHub", "GitHub"],
  ["browser_take_screenshot", undefined, "Take Screenshot", "获取截图"],
  ["getUserInfo", undefined, "Get User Info", "获取 用户 Info"],
  ["__", undefined, "__", "__"],
  ["constructor", { constructor: 1 }, "Constructor", "Constructor"],
  // The detail that tells most.
  ["bash", { command: "x".repeat(60) }, `Run Command ${"x".repeat(50)}...`, `运行命令 ${"x".repeat(50)}...`],
  ["fs_read", { path: "/a/b/notes.md" }, "Read File notes.md", "读取文件 notes.md"],
  ["jina_request", { url: "https://example.com:8080/" }, "Fetch Webpage example.com", "抓取网页 example.com"],
  ["other_tool", { input: { name: "inner" }, name: "outer" }, "Other Tool inner", "Other 工具 inner"],
  [
    "zavik_execute_block",
    { packageName: "p", blockName: "b" },
    "Workflow Capability p -> b",
    "工作流能力 p -> b",
  ],
  [
    "zavik_upload",
    { path: String.raw`C:\files\report-final-version-2024-quarterly-summary.pdf` },
    "Upload report-final-ve...ly-summary.pdf",
    "上传 report-final-ve...ly-summary.pdf",
  ],
  [
    "todo_update",
    { id: 3, status: "in_progress" },
    "Update Task Step 3 → In Progress",
    "更新任务 第 3 步 → 进行中",
  ],
  ["skill_read_resource", { path: "skills/image-generation/SKILL.md" }, "Image Generation", "图片生成"],
  ["skill_read_resource", { path: "SKILL.md" }, "Skill Instructions", "技能说明"],
])("%s with %j is called %s", (toolName, input, inEnglish, inChinese) => {
  const tool = call(toolName, { input });
  expect([nameOf(tool), nameOf(tool, chinese)]).toEqual([inEnglish, inChinese]);
});

test("an action of a connector tells how it stands", () => {
  const metadata = {
    type: "connector_execute_poll",
    status: "running",
    state: "queued",
    actionId: "mail.send",
  };
  const waiting = call("connector_execute_action", { metadata });
  // The metadata's "running" picks the waiting text, and its state goes in brackets. The bubble's
  // own status, "error", changes nothing but the activity.
  expect(describeToolCall({ call: waiting, status: "error" }, english)).toEqual({
    title: "Connected Capability",
    name: "Waiting for connector action mail.send (queued)",
    activity: "Waiting for connector action mail.send (queued) did not finish",
  });
});

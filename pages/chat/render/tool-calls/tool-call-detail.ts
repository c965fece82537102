import { isRecord } from "#/base/is-record";
import { fieldsOf } from "#/base/read-fields";
import { readAddress } from "#/base/web-address";
import type { PageTranslate } from "#/texts/page-texts";
import { type ToolCall } from "../../data/conversations/messages/tool-output";

/** Reads the first of some fields of a tool's input that holds a text or a number. */
type Read = (...names: readonly string[]) => string | undefined;

/** The fields that tell most about a call of a tool. */
const fieldsByTool: ReadonlyMap<string, readonly string[]> = new Map([
  ["jina_query", ["query"]],
  ["jina_request", ["url"]],
  ["bash", ["command"]],
  ["zavik_search_packages", ["query", "keyword"]],
  ["zavik_download_package", ["packageName"]],
  ["zavik_download", ["url"]],
  ["zavik_list_blocks", ["packageName"]],
  ["zavik_show_block_information", ["blockName"]],
  ["mcp_use_tool", ["toolName"]],
  ["mcp_show_tool_information", ["toolName"]],
  ["mcp_show_server_description", ["serverName"]],
  ["remote_connect", ["host"]],
  ["fc_read_script_code", ["node_id", "nodeId"]],
  ["fc_write_script_code", ["node_id", "nodeId"]],
  ["fc_list_code_dependencies", ["language"]],
  ["enter_planning_mode", []],
  ["exit_planning_mode", []],
]);

/** The same for tools that aren't listed. */
const commonFields =
  "filePath path url query command toolName serverName host language node_id nodeId element repo_full_name repository_full_name repo branch_name branchName componentName name".split(
    " ",
  );

const shorteners: ReadonlyMap<string, (value: string) => string> = new Map([
  ["filePath", lastSegment],
  ["path", lastSegment],
  ["url", shortenUrl],
  ["command", shortenCommand],
]);

/** Details that are put together from several fields. */
const composers: ReadonlyMap<string, (read: Read, t: PageTranslate) => string | undefined> = new Map([
  ["zavik_upload", uploadedFile],
  ["fc_add_code_dependencies", changedDependencies],
  ["fc_remove_code_dependencies", changedDependencies],
  ["zavik_execute_block", executedBlock],
  ["todo_update", updatedStep],
]);

const skillTools: ReadonlySet<string> = new Set([
  "skill_invoke",
  "skill_read_resource",
  "skill_resource_read",
]);

/** The title of a tool call with the one detail of its input that tells most, or the title alone. */
export function describeInput({ toolName, input }: ToolCall, title: string, t: PageTranslate): string {
  const read = readerOf(input);
  // A skill is known by its own name.
  if (skillTools.has(toolName)) return skillName(read, t) || title;
  const compose = composers.get(toolName);
  const detail = compose ? compose(read, t) : mainField(toolName, read);
  return detail ? `${title.trimEnd()} ${detail}` : title;
}

/** Some tools pass the input on that they were given, in a record of its own. */
function readerOf(input: unknown): Read {
  const records = [fieldsOf(input).input, input].filter(isRecord);
  return (...names) => {
    for (const name of names) {
      const value = records.map((record) => record[name]).find(isTelling);
      if (value !== undefined) return String(value);
    }
    return undefined;
  };
}

function isTelling(value: unknown): value is string | number {
  return typeof value === "number" || (typeof value === "string" && value !== "");
}

function mainField(toolName: string, read: Read): string | undefined {
  const names = toolName.startsWith("fs")
    ? ["filePath", "path"]
    : (fieldsByTool.get(toolName) ?? commonFields);
  const name = names.find((each) => read(each) !== undefined);
  const value = name && read(name);
  return value && (shorteners.get(name)?.(value) ?? value);
}

function uploadedFile(read: Read): string | undefined {
  const path = read("path", "filePath");
  return path && shortenFileName(lastSegment(path));
}

function changedDependencies(read: Read): string {
  return [read("language"), read("dependency_names", "dependencies", "names")].filter(Boolean).join(" ");
}

function executedBlock(read: Read): string | undefined {
  const [packageName, blockName] = [read("packageName"), read("blockName")];
  return packageName && blockName ? `${packageName} -> ${blockName}` : blockName;
}

function updatedStep(read: Read, t: PageTranslate): string | undefined {
  const [id, status] = [read("id"), read("status")];
  if (!id) return undefined;
  const step = [t("chat.step-prefix").trim(), id, t("chat.step-suffix").trim()].filter(Boolean).join(" ");
  if (!status) return step;
  return `${step} → ${t.find("chat.todo-status", status.trim().replaceAll("_", "-")) ?? status}`;
}

function skillName(read: Read, t: PageTranslate): string | undefined {
  const name =
    read("skill", "skillName", "skill_name", "name") ??
    folderOfSkill(read("path", "filePath", "resourcePath", "uri", "url"));
  const id = name?.trim();
  return id && (t.find("chat.scenario", id) ?? id);
}

/** A skill is the folder that holds its "SKILL.md". */
function folderOfSkill(path = ""): string | undefined {
  const segments = path
    .trim()
    .split(/[\\/]+/)
    .filter(Boolean);
  return segments[segments.findIndex((segment) => segment.toLowerCase() === "skill.md") - 1];
}

function lastSegment(path: string): string {
  return path.split(/[\\/]/).at(-1) || path;
}

function shortenUrl(url: string): string {
  const address = readAddress(url);
  if (!address) return url;
  const { hostname, pathname } = address;
  return hostname + (pathname === "/" ? "" : pathname);
}

function shortenCommand(command: string): string {
  return command.length > 50 ? `${command.slice(0, 50)}...` : command;
}

/** Keeps the extension, and both ends of a name that is long without it. */
function shortenFileName(name: string): string {
  if (name.length <= 40) return name;
  const dot = name.lastIndexOf(".");
  return dot > 25
    ? `${name.slice(0, 15)}...${name.slice(dot - 10)}`
    : `${name.slice(0, 20)}...${name.slice(-15)}`;
}

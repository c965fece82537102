import { isRecord } from "#/base/is-record";
import { tryParseJson } from "#/base/json";

// Tools answer in many shapes. These readers take any value and fail on none.

/** What is read of a tool call. */
export interface ToolCall {
  readonly toolName: string;
  readonly input?: unknown;
  readonly output?: unknown;
  readonly metadata?: unknown;
}

/** Some tools put their output into a record of their own. */
export function unwrapToolOutput(value: unknown): unknown {
  return isRecord(value) && "output" in value ? value.output : value;
}

/** Reads JSON as a model writes it: alone, or as a block between lines of three backticks. */
export function parseFencedJson(text: string): unknown {
  const [, block = text] = /^\s*```[^\n]*\n(.*\S)\s*```\s*$/s.exec(text) ?? [];
  return tryParseJson(block);
}

import { groupBy } from "#/base/group-by";
import { isRecord } from "#/base/is-record";
import { oncePerObject } from "#/base/once-per-object";
import { fieldsOf, listOf, textOf } from "#/base/read-fields";
import type { HistoryRecord } from "#/pages/client/records/conversation";
import type { StructuredOutputRecord } from "#/pages/client/records/structured-output";
import type { ChatBackend } from "../../transport/chat-backend";
import { type FigureEnvelope, parseFigureSpec } from "./figure-spec";

// The service's tools return typed values. A tool call holds such a value whole, or refers to one that the service keeps.

const structuredOutputTools: ReadonlySet<string> = new Set([
  "structured_output",
  "structured_output_from_file",
  "structured_output_patch",
  "structured_output_get",
]);

/** Contracts whose payload is a figure. */
const figureContracts: ReadonlySet<string> = new Set(["plotly_figure_json_v1", "plotly_figure_json_v2"]);

export type StructuredOutput = Pick<
  StructuredOutputRecord,
  "outputId" | "contract" | "payload" | "baseOutputId" | "rawPayload"
>;

/** Reads what the service keeps. */
export type StructuredOutputReader = Pick<
  ChatBackend,
  "getStructuredOutput" | "getStructuredOutputByFigureId"
>;

export function isStructuredOutputTool(toolName: string): boolean {
  return structuredOutputTools.has(toolName);
}

/** Tells whether an output is a figure, held whole or referred to. */
export function isFigureOutput(value: unknown): value is OutputRef {
  return isOutputRef(value) && figureContracts.has(value.contract);
}

type OutputRef = Pick<StructuredOutput, "outputId" | "contract"> & { readonly figureId?: unknown };

function isOutputRef(value: unknown): value is OutputRef {
  return isRecord(value) && typeof value.outputId === "string" && typeof value.contract === "string";
}

function isInline(value: unknown): value is StructuredOutput {
  return isOutputRef(value) && "payload" in value;
}

/** Finds the value of a tool call's output without asking the service: in the output, or in the conversation's history. */
export function lookupStructuredOutput(
  output: unknown,
  historyRecord: HistoryRecord | undefined,
): StructuredOutput | undefined {
  return isInline(output) ? output : historyEntries(output, historyRecord).find(isInline);
}

/** The value of a tool call's output. Of a figure it is the newest version, which may have been changed since. */
export async function resolveStructuredOutput(
  output: unknown,
  historyRecord: HistoryRecord | undefined,
  reader: StructuredOutputReader | undefined,
): Promise<StructuredOutput | undefined> {
  const { structuredOutputStoreId: storeId } = historyRecord ?? {};
  const figureId = getStructuredOutputFigureId(output, historyRecord);
  const newest = storeId && figureId && (await reader?.getStructuredOutputByFigureId(storeId, figureId));
  if (newest) return newest;

  const found = lookupStructuredOutput(output, historyRecord);
  if (found || !storeId || !isOutputRef(output)) return found;
  const stored = await reader?.getStructuredOutput(storeId, output.outputId);
  return stored?.outputId === output.outputId && stored.contract === output.contract ? stored : undefined;
}

/** The id that all versions of a figure share; nothing for an output that is no figure, or has none. */
export function getStructuredOutputFigureId(
  output: unknown,
  historyRecord: HistoryRecord | undefined,
): string | undefined {
  if (!isFigureOutput(output)) return undefined;
  const found = lookupStructuredOutput(output, historyRecord);
  const sources = [found && figureOf(found), output, ...historyEntries(output, historyRecord)];
  return sources.map((source) => textOf(fieldsOf(source).figureId)).find((figureId) => figureId?.trim());
}

/** Read once, whoever asks: its text may have megabytes. */
export const figureOf = oncePerObject(({ payload }: StructuredOutput): FigureEnvelope | undefined =>
  parseFigureSpec(payload),
);

const keyOf = ({ outputId, contract }: OutputRef): string => JSON.stringify([outputId, contract]);

/** What the history tells of an output. */
function historyEntries(output: unknown, historyRecord: HistoryRecord | undefined): readonly OutputRef[] {
  if (!isOutputRef(output) || !historyRecord) return [];
  return entriesByOutput(historyRecord).get(keyOf(output)) ?? [];
}

/** Thousands may ask for theirs. */
const entriesByOutput = oncePerObject(({ structuredOutputs }: HistoryRecord) =>
  groupBy(listOf(structuredOutputs).filter(isOutputRef), keyOf),
);

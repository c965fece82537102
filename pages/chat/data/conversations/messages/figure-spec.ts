import { isRecord } from "#/base/is-record";
import type { FigureSpec } from "#/contracts/chat-data/figure";
import { parseFencedJson } from "./tool-output";

export interface FigureEnvelope {
  readonly mode: "full";
  /** The same for every version of a figure. */
  readonly figureId?: string;
  readonly spec: FigureSpec;
}

/** Reads the payload of a figure contract: a figure, or an envelope around it, as a record or as JSON text. */
export function parseFigureSpec(payload: unknown): FigureEnvelope | undefined {
  const value = typeof payload === "string" ? parseFencedJson(payload) : payload;
  if (isFigureSpec(value)) return { mode: "full", spec: value };
  if (!isRecord(value) || value.mode !== "full" || !isFigureSpec(value.spec)) return undefined;
  const { figureId, spec } = value;
  if (figureId === undefined) return { mode: "full", spec };
  return typeof figureId === "string" ? { mode: "full", figureId, spec } : undefined;
}

function isFigureSpec(value: unknown): value is FigureSpec {
  if (!isRecord(value) || typeof value.version !== "string" || !isRecord(value.figure)) return false;
  const { data, layout, frames = [] } = value.figure;
  return Array.isArray(data) && isRecord(layout) && Array.isArray(frames);
}

/*
 * Brings errors, records and texts into one shape: a message, with a code and a status where they
 * can be read. Texts may carry JSON behind a prefix, objects are read by their fields, and both
 * ways end in `payload`, which leaves out a code or status of the wrong type.
 */
import { isRecord } from "#/base/is-record";
import { tryParseJson } from "#/base/json";
import { toText } from "#/base/read-options";

/** What a failure of any origin tells. */
export interface ErrorPayload {
  readonly code?: string;
  readonly message: string;
  readonly status?: number;
}

/** Reads an error, a record or a text of the form "CODE: message"; nothing for any other value. */
export function parseErrorPayload(value: unknown): ErrorPayload | undefined {
  if (typeof value === "string") return parseText(value.trim());
  if (typeof value !== "object" || value === null) return undefined;
  const fields = value as Record<string, unknown>;
  const message =
    value instanceof Error ? value.message : firstPresent(fields, ["message", "error", "statusText", "code"]);
  return payload(fields["code"], typeof message === "string" ? message : toText(value), fields["status"]);
}

function parseText(text: string): ErrorPayload {
  // The code may hold no space, so "E_BUSY: try later" is split, but "Error 5: no" stays whole.
  const [, prefix, rest] = /^([A-Za-z][A-Za-z0-9_]*):\s*(?!\s)(.*)$/.exec(text) ?? [];
  const body = rest ?? text;
  const parsed = tryParseJson(body);
  if (!isRecord(parsed)) return payload(prefix, body);
  const { code, status } = parsed;
  const message = firstPresent(parsed, ["message", "error", "code"]);
  // A code within the JSON wins over the prefix: `E1: {"code":"E2","message":"no"}` gives E2 and
  // "no".
  return payload(
    typeof code === "string" ? code : prefix,
    typeof message === "string" ? message : body,
    status,
  );
}

function payload(code: unknown, message: string, status?: unknown): ErrorPayload {
  const number = typeof status === "string" ? Number(status) : status;
  return {
    ...(typeof code === "string" && { code }),
    message,
    ...(Number.isFinite(number) && { status: number as number }),
  };
}

function firstPresent(fields: Readonly<Record<string, unknown>>, names: readonly string[]): unknown {
  // An empty text counts as present, so an empty `message` still hides a filled `error`.
  return names.map((name) => fields[name]).find((field) => field !== undefined && field !== null);
}

import type { Reply } from "./frames";

/** An error on the wire, with its own fields beside these. */
interface ErrorRecord {
  readonly name: string;
  readonly message: string;
  readonly stack: string;
  readonly [field: string]: unknown;
}

/** The service or the method that a call names doesn't exist. */
export class ServiceNotFoundError extends Error {
  override readonly name = "ServiceNotFoundError";

  constructor(service: string, method: string) {
    super(`Method: ${method} not found in service: ${service}`);
  }
}

/** Errors of these kinds arrive as what they were; all others as a plain error that keeps its name. */
const errorKinds = new Map<string, { readonly prototype: Error }>([
  ["EvalError", EvalError],
  ["RangeError", RangeError],
  ["ReferenceError", ReferenceError],
  ["SyntaxError", SyntaxError],
  ["TypeError", TypeError],
  ["URIError", URIError],
  ["AggregateError", AggregateError],
  ["DOMException", DOMException],
  ["ServiceNotFoundError", ServiceNotFoundError],
]);

/** Turns whatever was thrown into a value that every transport carries. */
export const serializeError = (thrown: unknown): unknown =>
  // A reply without an error would tell of a success.
  plainCopy(thrown, new Set()) ?? plainCopy(new Error("Failed without an error"), new Set());

/** The result of a call. Throws its error if it has one, with the place where it came from as the cause. */
export function resultOf({ result, error }: Reply, origin: string): unknown {
  // Some transports deliver what is absent as null.
  if (error === undefined || error === null) return result;
  const thrown = rebuild(error);
  if (thrown instanceof Error)
    define(thrown, "cause", new Error(`[zavik-connection]: invoke error on ${origin}`));
  throw thrown;
}

/** Some transports carry text, where data that is shared would double with each level. So each piece is copied once. */
function plainCopy(value: unknown, copied: Set<object>): unknown {
  if (typeof value === "bigint") return String(value);
  if (typeof value === "function" || typeof value === "symbol") return undefined;
  if (typeof value !== "object" || value === null) return value;
  if (ArrayBuffer.isView(value) || value instanceof ArrayBuffer) return "[binary]";
  if (copied.has(value)) return "[circular]";
  copied.add(value);
  if (Array.isArray(value)) return value.map((inner) => plainCopy(inner, copied));
  const isError = value instanceof Error;
  // Of an error these may not be enumerable, and some kinds hold them in their prototype.
  const hidden = isError ? ["code", "cause", "errors"].filter((name) => name in value) : [];
  const names = new Set([...Object.keys(value), ...hidden]);
  const fields = Array.from(names, (name) => [name, plainCopy(value[name as never], copied)]);
  const { name, message, stack = "" } = value as Error;
  return { ...Object.fromEntries(fields), ...(isError && { name, message, stack }) };
}

function rebuild(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(rebuild);
  if (!isErrorRecord(value)) return value;
  const error = new Error(value.message);
  const kind = errorKinds.get(value.name);
  if (kind) Object.setPrototypeOf(error, kind.prototype);
  for (const [name, field] of Object.entries(value)) define(error, name, rebuild(field));
  return error;
}

function isErrorRecord(value: unknown): value is ErrorRecord {
  const { name, message, stack } = (value ?? {}) as Partial<ErrorRecord>;
  return [name, message, stack].every((text) => typeof text === "string");
}

/** Assigning would fail on the fields that some kinds can only read, and "__proto__" would change the kind. */
function define(error: Error, name: string, value: unknown): void {
  const enumerable = !["name", "message", "stack", "cause", "errors"].includes(name);
  Object.defineProperty(error, name, { value, enumerable, configurable: true, writable: true });
}

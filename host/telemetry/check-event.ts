/*
 * Decides whether a telemetry event may be sent, by holding it against the schema for its name.
 * Each property is checked first, then whether one is missing, and last the size of the whole; the
 * first failure found is the answer.
 */
import { type PropertySchema, telemetryEventSchemas } from "#/contracts/host/telemetry-events";

interface Refusal {
  /**
   * The key is absent where the refusal concerns the whole event: an unknown name or too large a
   * size.
   */
  readonly kind:
    | "unknown_event"
    | "forbidden_key"
    | "unknown_key"
    | "invalid_value_type"
    | "enum_violation"
    | "value_too_large"
    | "missing_required_key"
    | "event_too_large";
  readonly eventName: string;
  readonly key?: string;
}

/**
 * A Map finds no inherited names, so an event called "constructor" is unknown.
 */
const schemas = new Map<string, Readonly<Record<string, PropertySchema>>>(
  Object.entries(telemetryEventSchemas),
);

/** What could name a person, a place or a text of theirs is refused whatever the schemas say. */
const forbiddenKeys = new Set(
  [
    "$identify $set $set_once account_id account_name user_id userid user_name username email nickname auth_id token",
    "cwd path file_path file_name filename host hostname url url_host ip",
    "error_message message stack stack_trace input prompt query title window_title",
  ].flatMap((names) => names.split(" ")),
);

/**
 * Both limits count UTF-8 bytes, and a size equal to the limit still passes.
 */
const maxValueBytes = 1024;
const maxEventBytes = 4096;

/** Answers why an event may not leave the machine, or nothing when it may. */
export function checkEvent(
  eventName: string,
  properties: Readonly<Record<string, unknown>>,
): Refusal | undefined {
  const schema = schemas.get(eventName);
  if (!schema) return { kind: "unknown_event", eventName };
  for (const [key, value] of Object.entries(properties)) {
    // The forbidden names come first, so that a schema can't allow one by listing it.
    const kind = forbiddenKeys.has(key)
      ? "forbidden_key"
      : Object.hasOwn(schema, key)
        ? checkValue(schema[key]!, value)
        : "unknown_key";
    if (kind) return { kind, eventName, key };
  }
  const missing = Object.keys(schema).find((key) => !Object.hasOwn(properties, key));
  if (missing) return { kind: "missing_required_key", eventName, key: missing };
  // Measured as JSON, because escapes lengthen it: 1000 NUL characters pass as a value but take
  // 6000 bytes here.
  const whole = JSON.stringify({ event: eventName, properties });
  return Buffer.byteLength(whole) > maxEventBytes ? { kind: "event_too_large", eventName } : undefined;
}

/**
 * A schema is either the name of a type or a list of the strings allowed. NaN and infinities are
 * refused, since JSON would turn them into null.
 */
function checkValue(schema: PropertySchema, value: unknown): Refusal["kind"] | undefined {
  const type = typeof schema === "string" ? schema : "string";
  if (typeof value !== type || (type === "number" && !Number.isFinite(value))) return "invalid_value_type";
  if (typeof value !== "string") return undefined;
  if (typeof schema !== "string" && !schema.includes(value)) return "enum_violation";
  return Buffer.byteLength(value) > maxValueBytes ? "value_too_large" : undefined;
}

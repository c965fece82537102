/**
 * Holds the catalogue of reportable events and derives the types of their properties from it, so
 * that the table is the one place to edit. A property is described by the name of a primitive type
 * or by a list of permitted texts. There `as const` keeps each description literal, which the
 * mapped types need to tell one from another, and `satisfies` checks the table's shape without
 * widening it.
 */
export type PropertySchema = "boolean" | "number" | "string" | readonly string[];

const updateTrigger = ["app_start", "manual", "missing_asset_retry"] as const;

/**
 * Shared by the failures of check, download and apply: a category added here becomes permitted in
 * all three.
 */
const updateErrorCategory = [
  "missing_asset_404",
  "network",
  "timeout",
  "checksum",
  "signature",
  "not_installed",
  "cancelled",
  "version_not_changed",
  "unknown",
] as const;

/** All that the program ever reports. Each property is required, and no other is allowed; a list names its values. */
export const telemetryEventSchemas = {
  app_launched: {
    is_first_run: "boolean",
    startup_ms: "number",
    launched_via: ["icon", "protocol", "unknown"],
  },
  app_quit: {
    session_duration_ms: "number",
    reason: ["user", "auto_update", "system", "unknown"],
  },
  signin_started: { method: ["browser"] },
  signin_succeeded: { method: ["browser"] },
  signin_failed: {
    method: ["browser"],
    error_category: ["auth_id_missing", "network", "verify_failed", "unknown"],
  },
  app_update_check_started: { trigger: updateTrigger },
  app_update_check_finished: {
    trigger: updateTrigger,
    update_available: "boolean",
    target_version: "string",
    duration_ms: "number",
    artifact_bytes: "number",
    blockmap_bytes: "number",
    differential_candidate: "boolean",
  },
  app_update_check_failed: {
    trigger: updateTrigger,
    error_category: updateErrorCategory,
    duration_ms: "number",
  },
  app_update_download_started: {
    from_version: "string",
    target_version: "string",
    artifact_bytes: "number",
    blockmap_bytes: "number",
    differential_candidate: "boolean",
  },
  app_update_download_finished: {
    from_version: "string",
    target_version: "string",
    artifact_bytes: "number",
    downloaded_bytes: "number",
    duration_ms: "number",
  },
  app_update_download_failed: {
    from_version: "string",
    target_version: "string",
    error_category: updateErrorCategory,
    duration_ms: "number",
    downloaded_bytes: "number",
  },
  app_update_download_cancelled: {
    target_version: "string",
    percent_bucket: ["0", "25", "50", "75", "100"],
    downloaded_bytes: "number",
  },
  app_update_restart_requested: {
    from_version: "string",
    target_version: "string",
    pending_restart_duration_ms: "number",
  },
  app_update_apply_succeeded: {
    from_version: "string",
    target_version: "string",
    pending_restart_duration_ms: "number",
  },
  app_update_apply_failed: {
    from_version: "string",
    target_version: "string",
    error_category: updateErrorCategory,
  },
} as const satisfies Record<string, Record<string, PropertySchema>>;

export type TelemetryEvent = keyof typeof telemetryEventSchemas;

/**
 * Looks up the event's entry and turns each description into the type of its value: for
 * "app_quit", `session_duration_ms` becomes a number and `reason` one of its four texts.
 */
export type TelemetryProperties<Event extends TelemetryEvent> = {
  readonly [Key in keyof (typeof telemetryEventSchemas)[Event]]: PropertyValue<
    (typeof telemetryEventSchemas)[Event][Key]
  >;
};

/**
 * A bare "string" means any text, so a single permitted text must stand in a list: ["browser"]
 * yields "browser". For a list, `infer` gives the union of its members. A description that fits no
 * branch yields `never`, which no value satisfies.
 */
type PropertyValue<Schema> = Schema extends "boolean"
  ? boolean
  : Schema extends "number"
    ? number
    : Schema extends "string"
      ? string
      : Schema extends readonly (infer Value)[]
        ? Value
        : never;

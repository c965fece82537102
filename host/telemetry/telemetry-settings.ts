/*
 * Works out from two environment variables and a settings file whether telemetry is enabled, and
 * if not, why. The variables are checked first, so the file is read only when neither forbids it.
 * Nothing is remembered between calls: `status` sees what `write` has stored.
 */
import fs from "node:fs/promises";
import { tryParseJson } from "#/base/json";
import { WholeFile } from "#/base/whole-file";
import type { TelemetryStatus } from "#/contracts/host/telemetry";

export type Environment = Readonly<Record<string, string | undefined>>;

/** The user's choice whether to send telemetry. The environment can forbid it, but not allow it. */
export class TelemetrySettings {
  readonly #file: WholeFile;
  readonly #environment: Environment;

  constructor(folder: string, environment: Environment) {
    this.#file = new WholeFile(folder, "settings.json", fs);
    this.#environment = environment;
  }

  async status(): Promise<TelemetryStatus> {
    if (isEnvFlagSet(this.#environment["DO_NOT_TRACK"])) return disabledBy("do_not_track");
    if (isEnvFlagSet(this.#environment["ZAVIK_AI_TELEMETRY_DISABLED"])) return disabledBy("env_var");
    return (await this.#isChosen()) ? { enabled: true } : disabledBy("settings");
  }

  write(enabled: boolean): Promise<void> {
    return this.#file.write(JSON.stringify({ enabled }, undefined, 2));
  }

  /** A file that can't be understood may hold a refusal, so it counts as one. */
  async #isChosen(): Promise<boolean> {
    let text: string | undefined;
    try {
      text = await this.#file.read();
    } catch (error) {
      console.warn("[telemetry] settings file unreadable; failing closed (disabled)", error);
      return false;
    }
    // No file means that the user hasn't chosen yet, which counts as consent.
    if (text === undefined) return true;
    const settings = tryParseJson(text) as { readonly enabled?: unknown } | null | undefined;
    // Only a real boolean is a choice. The text "yes" is refused, and so are `null` and `true` as
    // whole files, which are valid JSON without the field.
    if (typeof settings?.enabled === "boolean") return settings.enabled;
    const fault = settings === undefined ? "invalid JSON" : "malformed";
    console.warn(`[telemetry] settings file ${fault}; failing closed (disabled)`);
    return false;
  }
}

const disabledBy = (disabledReason: "do_not_track" | "env_var" | "settings"): TelemetryStatus => ({
  enabled: false,
  disabledReason,
});

/**
 * An unset variable becomes the empty text and so isn't set. " No " is trimmed and lowered to
 * "no", which isn't either, while "yes" is.
 */
const isEnvFlagSet = (value = "") => !["", "0", "false", "no"].includes(value.trim().toLowerCase());

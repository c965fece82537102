import { errorMessageOf } from "#/base/error-message";
import type { TelemetryProperties } from "#/contracts/host/telemetry-events";
import type { UpdateContext } from "./update-context";

type Category = TelemetryProperties<"app_update_check_failed">["error_category"];

/** The first that fits counts. */
const categories: readonly (readonly [RegExp, Category])[] = [
  [/404|not found/i, "missing_asset_404"],
  [/timeout|timed out/i, "timeout"],
  [/sha512|checksum|hash/i, "checksum"],
  [/signature|signed/i, "signature"],
  [/enotfound|econnrefused|network/i, "network"],
  [/cancel/i, "cancelled"],
];

export const updateErrorCategory = (error: unknown): Category =>
  categories.find(([pattern]) => pattern.test(errorMessageOf(error)))?.[1] ?? "unknown";

/** A release may stand in the feed before its files have reached every server: until then there is no update. */
export function isMissingAsset(error: unknown): boolean {
  const message = errorMessageOf(error);
  return message.includes("404") && /download|status|http|not\s*found/i.test(message);
}

export const isCancellation = (error: unknown): boolean =>
  /cancell?ed|cancellation/i.test(errorMessageOf(error));

/** Logs a failure, shows it and passes it on. */
export function failUpdate({ show }: Pick<UpdateContext, "show">, what: string, error: unknown): never {
  const message = errorMessageOf(error);
  console.error(`[Updater] ${what}:`, message);
  show({ status: "error", error: message });
  throw error;
}

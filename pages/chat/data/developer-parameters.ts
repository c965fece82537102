import { isRecord } from "#/base/is-record";
import { tryParseJson } from "#/base/json";
import { pageStorage } from "#/base/page-storage";

/** What a developer may set by hand for the pages of one machine, as JSON under "DEV_ZV_PARAMS". */
interface DeveloperParameters {
  /** The folder that the chat's tools may use. */
  readonly storagePath: string;
  /** Sends the chat's socket through a proxy on this machine. */
  readonly chatProxy: boolean;
}

export function readDeveloperParameters(storage = pageStorage("localStorage")): DeveloperParameters {
  const stored = tryParseJson(storage?.getItem("DEV_ZV_PARAMS") ?? "");
  const { storagePath, chatProxy } = isRecord(stored) ? stored : {};
  return {
    storagePath: typeof storagePath === "string" && storagePath ? storagePath : "/zavik-driver/zavik-storage",
    chatProxy: Boolean(chatProxy),
  };
}

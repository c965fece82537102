import { tryParseJson } from "#/base/json";
import { pageStorage } from "#/base/page-storage";
import { fieldsOf } from "#/base/read-fields";
import { isDesktopApp } from "./desktop";

/** What a developer may set by hand for the pages of one machine, as JSON under "DEV_ZV_PARAMS". */
interface DeveloperParameters {
  /** The folder that the chat's tools may use. */
  readonly storagePath: string;
  /** Through it a page in a browser reaches services that answer no page from a developer's machine. */
  readonly proxy?: { readonly http: string; readonly socket: string };
}

const proxy = { http: "http://127.0.0.1:5113/proxy/", socket: "ws://127.0.0.1:5113/ws-proxy/" };

export function readDeveloperParameters(
  storage = pageStorage("localStorage"),
  isDevelopment = import.meta.env?.DEV,
): DeveloperParameters {
  const stored = tryParseJson(storage?.getItem("DEV_ZV_PARAMS") ?? "");
  const { storagePath, chatProxy } = fieldsOf(stored);
  return {
    storagePath: typeof storagePath === "string" && storagePath ? storagePath : "/zavik-driver/zavik-storage",
    // What users send never takes a way around.
    proxy: isDevelopment && !isDesktopApp && chatProxy ? proxy : undefined,
  };
}

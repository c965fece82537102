import { session, systemPreferences } from "electron";
import { isWebAddress } from "#/base/web-address";
import { addressMatcher } from "./address-patterns";
import { isAnonymous } from "./anonymous-media";
import { PictureGate, readable } from "./picture-gate";
import type { HeaderRule, PermissionRequest, ShellSession } from "./shell";

const sameSiteNames = {
  no_restriction: "None",
  lax: "Lax",
  strict: "Strict",
  unspecified: undefined,
} as const;

let changeHeaders: HeaderRule = () => undefined;
let pictures = new PictureGate({ rule: () => "shown", readsAhead: false });

/** A session has one listener for all of them: another would take its place. */
function followResponses(): void {
  const urls = ["http://*/*", "https://*/*"];
  session.defaultSession.webRequest.onHeadersReceived({ urls }, (details, answer) => {
    const { url, method, statusCode: status, responseHeaders: headers = {}, resourceType, frame } = details;
    // What a frame asks for is its own matter. Of some pictures nobody knows who has asked.
    const isOfPage = resourceType === "xhr" ? frame?.parent === null : !frame?.parent;
    const judgement = isOfPage ? pictures.judge(resourceType, { url, status, headers }) : "shown";
    if (judgement === "refused") return answer({ cancel: true });
    const change =
      changeHeaders({ url, method, status, headers }) ??
      (judgement === "readable" ? { headers: readable(headers) } : undefined);
    answer({
      ...(change && { responseHeaders: change.headers as Record<string, string[]> }),
      ...(change?.status && { statusLine: `HTTP/1.1 ${change.status}` }),
    });
  });
}

/** The cookies, requests and permissions of the pages. */
export const electronSession: ShellSession = {
  async cookies() {
    const cookies = await session.defaultSession.cookies.get({});
    return cookies.map(({ name, value, domain = "", path: folder = "/", sameSite, ...rest }) => ({
      name,
      value,
      domain,
      path: folder,
      secure: !!rest.secure,
      httpOnly: !!rest.httpOnly,
      ...(sameSiteNames[sameSite] && { sameSite: sameSiteNames[sameSite] }),
      ...(rest.expirationDate && { expires: rest.expirationDate }),
    }));
  },
  clearCookies: () => session.defaultSession.clearStorageData({ storages: ["cookies"] }),
  clearCache: () => session.defaultSession.clearCache(),
  flushCookies: () => session.defaultSession.cookies.flushStore(),
  flushStorage: async () => session.defaultSession.flushStorageData(),
  // Node's own fetch knows neither the system's proxy nor its certificates, but alone reads what an address itself holds.
  fetch: (url, { signal }) =>
    isWebAddress(url)
      ? session.defaultSession.fetch(url, { signal, credentials: "omit", cache: "no-store" })
      : fetch(url, { signal }),
  onHeadersReceived(addresses, rule) {
    const isMeant = addressMatcher(addresses);
    changeHeaders = (response) => (isMeant(response.url) ? rule(response) : undefined);
    followResponses();
  },
  onPictureReceived(rule) {
    pictures = new PictureGate({ rule, readsAhead: false });
    followResponses();
  },
  refuseMedia(isRefused) {
    const filter = { urls: ["http://*/*", "https://*/*"], types: ["media" as const] };
    session.defaultSession.webRequest.onBeforeSendHeaders(filter, ({ url, requestHeaders }, answer) =>
      answer({ cancel: !isAnonymous(requestHeaders) && isRefused(url) }),
    );
  },
  onPermissionRequest(grants) {
    const decide = (permission: string, url: string) =>
      URL.canParse(url) && grants({ permission, origin: originOf(url) } satisfies PermissionRequest);
    // Most parts of the browser first check, and ask only when the check refused.
    session.defaultSession.setPermissionCheckHandler((_page, permission, origin, { mediaType }) =>
      decide(mediaType === "audio" ? "microphone" : permission, origin),
    );
    session.defaultSession.setPermissionRequestHandler((_page, permission, answer, details) => {
      // One request may be for the camera too.
      const isMicrophone =
        permission === "media" && "mediaTypes" in details && details.mediaTypes?.join() === "audio";
      // A frame without an origin can have an address of ours. Of files Electron never says that the page itself asks.
      const isOfPage = details.isMainFrame || permission === "fileSystem";
      const isGranted = isOfPage && decide(isMicrophone ? "microphone" : permission, details.requestingUrl);
      if (!isGranted || !isMicrophone || process.platform !== "darwin") return answer(isGranted);
      // macOS asks its user as well, and records nothing but silence until then.
      void systemPreferences.askForMediaAccess("microphone").then(answer);
    });
  },
};

/** `URL` tells no origin for a scheme that it doesn't know. */
function originOf(address: string): string {
  const { protocol: scheme, host } = new URL(address);
  return `${scheme}//${host}`;
}

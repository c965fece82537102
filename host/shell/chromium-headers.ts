import { NullPrototypeObject } from "#/base/null-prototype-object";
import { addressMatcher } from "./address-patterns";
import { isAnonymous } from "./anonymous-media";
import type { DevToolsSession, Params } from "./devtools";
import { PictureGate, readable } from "./picture-gate";
import type { Cookie, Headers, HeaderRule, PictureRule } from "./shell";
import { sendWhole } from "./whole-picture";

/** Whether a paused request waits to be sent, and not for its answer to be read. */
export const isRequestStage = (event: Params) =>
  event["responseStatusCode"] === undefined && event["responseErrorReason"] === undefined;

interface ResponseRules {
  /** Of the responses whose headers the host may change. */
  readonly addresses: readonly string[];
  readonly rule: HeaderRule;
  readonly pictureRule: PictureRule;
  /** Of films and sounds that are asked for with cookies, by their addresses. */
  readonly isRefusedMedia: (url: string) => boolean;
}

/** Lets the host change the headers of a page's responses, and refuse pictures and films, before the page sees them. */
export class ResponseHeaders {
  readonly #page: DevToolsSession;
  readonly #isMeant: (url: string) => boolean;
  readonly #rule: HeaderRule;
  readonly #pictures: PictureGate;
  readonly #isRefusedMedia: (url: string) => boolean;
  readonly #arrivedCookies = new Map<string, string[]>();
  readonly #awaitedCookies = new Map<string, (cookies: string[]) => void>();

  constructor(page: DevToolsSession, { addresses, rule, pictureRule, isRefusedMedia }: ResponseRules) {
    this.#page = page;
    this.#isMeant = addressMatcher(addresses);
    this.#rule = rule;
    this.#pictures = new PictureGate({ rule: pictureRule, readsAhead: true });
    this.#isRefusedMedia = isRefusedMedia;
  }

  async start(): Promise<void> {
    this.#page.on("Network.responseReceivedExtraInfo", ({ requestId, headers }) => {
      const cookies = Object.entries<string>(headers).flatMap(([name, value]) =>
        isSetCookie(name) ? value.split("\n") : [],
      );
      const take = this.#awaitedCookies.get(requestId);
      if (take) take(cookies);
      else this.#arrivedCookies.set(requestId, cookies);
    });
    this.#page.on("Network.loadingFinished", ({ requestId }) => this.#arrivedCookies.delete(requestId));
    this.#page.on("Network.loadingFailed", ({ requestId }) => this.#arrivedCookies.delete(requestId));
    this.#page.on("Fetch.requestPaused", (event) => {
      const isMedia = event["resourceType"] === "Media";
      const done = !isRequestStage(event) ? this.#answer(event) : isMedia && this.#ask(event);
      if (done) done.catch(() => {}); // the page has gone, and the request with it
    });
    // Else the browser asks for a password, and holds the whole window until it has an answer.
    this.#page.on("Fetch.authRequired", ({ requestId, authChallenge: { source } }) => {
      const authChallengeResponse = { response: source === "Proxy" ? "Default" : "CancelAuth" };
      this.#page.send("Fetch.continueWithAuth", { requestId, authChallengeResponse }).catch(() => {});
    });
    await this.#page.followRequests();
  }

  async #ask({ requestId, request }: Params): Promise<void> {
    const isRefused = !isAnonymous(request.headers) && this.#isRefusedMedia(request.url);
    if (isRefused) await this.#refuse(requestId);
    else await this.#page.send("Fetch.continueRequest", { requestId });
  }

  async #refuse(requestId: string): Promise<void> {
    await this.#page.send("Fetch.failRequest", { requestId, errorReason: "BlockedByClient" });
  }

  async #answer(event: Params): Promise<void> {
    const { requestId, request, responseStatusCode: status, resourceType } = event;
    const { url } = request;
    const hasFailed = event["responseErrorReason"] !== undefined;
    const headers = new NullPrototypeObject<string[]>();
    for (const { name, value } of event["responseHeaders"] ?? []) (headers[name] ??= []).push(value);
    const judgement = hasFailed
      ? "shown"
      : this.#pictures.judge(resourceType.toLowerCase(), { url, status, headers });
    if (judgement === "refused") return this.#refuse(requestId);
    if (judgement === "shownWhole") return sendWhole(this.#page, event);
    if (!hasFailed && this.#isMeant(url)) return this.#change(event, headers);
    if (judgement === "readable") return this.#continue(event, readable(headers));
    await this.#page.send("Fetch.continueRequest", { requestId });
  }

  async #change(event: Params, headers: Record<string, string[]>): Promise<void> {
    const { networkId, request, responseStatusCode } = event;
    // The paused response carries no cookies, they come with an event of their own. A preflight sets none.
    if (request.method !== "OPTIONS") headers["Set-Cookie"] = await this.#cookiesOf(networkId);
    const change = this.#rule({
      url: request.url,
      method: request.method,
      status: responseStatusCode,
      headers,
    });
    const changed = change?.headers ?? headers;
    // The browser ignores cookies in changed headers, so they go into its store first.
    const cookies = Object.entries(changed)
      .filter(([name]) => isSetCookie(name))
      .flatMap(([, values]) => values.map((value) => parseCookie(value, new URL(request.url))));
    for (const cookie of cookies) {
      // One that the browser refuses is lost, as it would be without us.
      await this.#page.devtools.browser.send("Storage.setCookies", { cookies: [cookie] }).catch(() => {});
    }
    await this.#continue(event, changed, change?.status);
  }

  async #continue({ requestId, responseStatusCode }: Params, headers: Headers, status?: number) {
    await this.#page.send("Fetch.continueResponse", {
      requestId,
      responseCode: status ?? responseStatusCode,
      responseHeaders: Object.entries(headers).flatMap(([name, values]) =>
        values.map((value) => ({ name, value })),
      ),
    });
  }

  #cookiesOf(networkId: string): Promise<string[]> {
    const arrived = this.#arrivedCookies.get(networkId);
    this.#arrivedCookies.delete(networkId);
    if (arrived) return Promise.resolve(arrived);
    return new Promise((resolve) => {
      const take = (cookies: string[]) => {
        clearTimeout(timer);
        this.#awaitedCookies.delete(networkId);
        resolve(cookies);
      };
      const timer = setTimeout(take, 500, []); // an answer from the cache has no such event
      this.#awaitedCookies.set(networkId, take);
    });
  }
}

const isSetCookie = (name: string) => name.toLowerCase() === "set-cookie";

const sameSiteNames = new Map([
  ["none", "None"],
  ["lax", "Lax"],
  ["strict", "Strict"],
] as const);

function parseCookie(text: string, url: URL): Cookie {
  const [pair = "", ...rest] = text.split(";").map((part) => part.trim());
  const attributes = new Map(
    rest.map((part) => {
      const [name = "", value = ""] = part.split("=", 2);
      return [name.toLowerCase(), value];
    }),
  );
  const sameSite = sameSiteNames.get(attributes.get("samesite")?.toLowerCase() as "none");
  const equals = pair.indexOf("=");
  const age = attributes.get("max-age");
  const expires = age ? Date.now() / 1000 + Number(age) : Date.parse(attributes.get("expires") ?? "") / 1000;
  return {
    name: pair.slice(0, equals),
    value: pair.slice(equals + 1),
    domain: attributes.get("domain") ?? url.hostname,
    path: attributes.get("path") ?? "/",
    secure: attributes.has("secure"),
    httpOnly: attributes.has("httponly"),
    ...(Number.isFinite(expires) && { expires: Math.max(expires, 1) }),
    ...(sameSite && { sameSite }),
  };
}

/*
 * Builds the checkout address from a purchase and the advertising keys found in the page's query
 * and cookies. Keys that are always there are written first, then the optional ones that have a
 * value. A caller may pass its own cookie text and address; otherwise those of the live page are
 * read at the time of the call.
 */
import { decodeUrlText } from "#/base/url-path";
import { billingPageUrl } from "./billing-page-url";
import { backendEndpoints } from "./endpoints";

interface SubscriptionCheckoutOptions {
  readonly clientPlatform: string;
  readonly plan: string;
  /** The address to return to. */
  readonly redirect: string;
  readonly userId?: string;
}

/** Where the advertising keys come from. */
interface AttributionContext {
  readonly cookie: string;
  readonly currentUrl?: string;
}

/** The address of the subscription checkout, for the browser to open. */
export function buildSubscriptionCheckoutUrl(
  options: SubscriptionCheckoutOptions,
  context: AttributionContext = livePage(),
): string {
  // Without a current address, as outside a page, the return address stands in, both for
  // `source_page` and as the place to look for click ids.
  const source = context.currentUrl ?? options.redirect;
  const url = new URL(`${backendEndpoints.consoleServerURL}/api/user/subscriptions/page`);
  const keys = {
    payment_type: "subscription",
    redirect: billingPageUrl(options.redirect),
    source_page: billingPageUrl(source),
    client_platform: options.clientPlatform,
    plan: options.plan,
  };
  for (const [key, value] of Object.entries(keys)) url.searchParams.set(key, value);
  const optional = { user_id: options.userId, ...attribution(source, parseCookies(context.cookie)) };
  // `set` would write undefined or null as those very words, so a key without a value is left out.
  for (const [key, value] of Object.entries(optional)) if (value) url.searchParams.set(key, value);
  return url.href;
}

function attribution(source: string, cookies: ReadonlyMap<string, string>) {
  const query = URL.canParse(source) ? new URL(source).searchParams : new URLSearchParams();
  const client = cookies.get("_ga")?.split(".") ?? [];
  // The plain `_ga` cookie lacks the second underscore and doesn't match. From
  // `GS1.1.1700000000.5` the session id is `1700000000`, the first part that is nothing but nine
  // or more digits.
  const session = [...cookies].find(([name]) => name.startsWith("_ga_"))?.[1];
  return {
    gclid: query.get("gclid") || cookies.get("_gcl_aw")?.split(".").at(-1),
    gbraid: query.get("gbraid"),
    wbraid: query.get("wbraid"),
    ga_client_id: client.length < 4 ? undefined : client.slice(-2).join("."),
    ga_session_id: session?.split(".").find((part) => /^\d{9,}$/.test(part)),
  };
}

function parseCookies(text: string): Map<string, string> {
  const cookies = new Map<string, string>();
  for (const piece of text.split(";")) {
    const [name = "", ...rest] = piece.split("=");
    // A value may itself hold `=`: `a=b=c` gives `b=c` under `a`. Pieces without a name are
    // skipped, and of two with the same name the later one stays.
    if (name.trim()) cookies.set(name.trim(), decodeUrlText(rest.join("=").trim()));
  }
  return cookies;
}

function livePage(): AttributionContext {
  return { cookie: globalThis.document?.cookie ?? "", currentUrl: globalThis.location?.href };
}

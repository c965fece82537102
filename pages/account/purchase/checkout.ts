import { recordReader, textOf } from "#/base/read-fields";
import { isWebAddress } from "#/base/web-address";
import { billingPageUrl } from "#/pages/client/billing-page-url";
import { backendEndpoints } from "#/pages/client/endpoints";
import { openInNewTab } from "#/pages/client/open-in-new-tab";
import { fetchJson } from "#/pages/client/request";
import { RequestError } from "#/pages/client/request-error";

/** What the payment pages are told about where their user comes from. */
export const clientPlatform = "zavik-ai";

/** The address at which credits are paid. Without one to return to, the checkout ends where it is. */
export async function fetchTopUpUrl(priceCode: string, returnTo?: string): Promise<string | undefined> {
  const query = new URLSearchParams({ price: priceCode });
  if (returnTo) query.set("redirect", billingPageUrl(returnTo));
  query.set("client_platform", clientPlatform);
  const { data } = await fetchJson(
    `${backendEndpoints.consoleServerURL}/api/user/web_top_up_url?${query}`,
    recordReader({ data: textOf }),
    {
      toError: ({ status, text }) => new RequestError(`Failed to get top-up URL: ${status} ${text}`, status),
    },
  );
  return data;
}

/** Opens a payment page outside the application, in the system's browser if there is a way to it. */
export async function openPurchaseUrl(
  address: string | undefined,
  openExternal?: (url: string) => Promise<void>,
): Promise<void> {
  if (!isWebAddress(address)) throw new RequestError("The payment service has answered without an address");
  if (openExternal) await openExternal(address);
  else openInNewTab(address);
}

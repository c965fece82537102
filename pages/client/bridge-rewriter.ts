import { deployment } from "./deployment";
import { backendEndpoints } from "./endpoints";

type AddressRewriter = <Input>(input: Input) => Input | string;

let rewriter: AddressRewriter | undefined;

/** Tells whether this page is the web chat application in production, whose requests go through a bridge host. */
export function isWebChatHost(): boolean {
  return (globalThis.location?.hostname ?? "") === deployment().webChatHostname;
}

/** Sends requests for the cloud's services through the bridge host. Decided once, at the first call. */
export function getBridgeUrlRewriter(): AddressRewriter {
  rewriter ??= isWebChatHost() && backendEndpoints.bridgeHostname ? rewriteToBridge : (input) => input;
  return rewriter;
}

/** Other domains than the services' own pass unchanged, and so does what is no absolute address. */
export function rewriteToBridge<Input>(input: Input): Input | string {
  if (typeof input !== "string" && !(input instanceof URL)) {
    console.warn("[bridge] only addresses can be rewritten", input);
    return input;
  }
  let url: URL;
  try {
    url = new URL(input);
  } catch (error) {
    console.warn("[bridge] not an absolute address", input, error);
    return input;
  }
  if (!url.hostname.endsWith(`.${deployment().productionDomain}`)) return input;
  url.searchParams.set("x_zavik_target", url.host);
  url.hostname = backendEndpoints.bridgeHostname;
  return url.href;
}

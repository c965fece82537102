import { readDeveloperParameters } from "./developer-parameters";

/** `fetch`, through the developer's proxy where there is one. @public */
export const devProxyFetch: typeof fetch = (target, options) => {
  const { proxy } = readDeveloperParameters();
  const isOutside = typeof target === "string" && target.startsWith("https://");
  return fetch(proxy && isOutside ? proxy.http + target : target, options);
};

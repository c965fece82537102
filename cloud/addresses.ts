import type { BackendEndpoints, DeploymentSettings } from "#/contracts/deployment";

/**
 * Each service has a port of its own on this machine. The order gives the fixed ports, and clients store addresses: new
 * roles go to the end.
 */
export const roles = [
  "control",
  "api",
  "web-application",
  "chat-data",
  "pod-allocator",
  "chat-router",
  "search",
  "registry",
  "cloud-tasks",
  "tools",
  "object-store",
  "usage",
  "console-server",
  "console",
  "vault",
  "connectors",
  "releases",
  "telemetry",
  "icons",
  "speech",
  "prompt-feed",
  "package-hub",
  "package-assets",
  "product-site",
  "map-data",
  "language-models",
  "package-index",
  "tunnel",
] as const;
export type Role = (typeof roles)[number];

/** The shells' own pages: Electron's, and those of the Chromium that stands in for it. */
const desktopOrigins = ["app://zavik-ai", "http://zavik-ai.localhost"];

export function deploymentSettings(portOf: (role: Role) => number): DeploymentSettings {
  const url = (role: Role) => `http://127.0.0.1:${portOf(role)}`;
  const endpoints: BackendEndpoints = {
    registryURL: url("registry"),
    apiURL: url("api"),
    llmBaseURL: url("language-models"),
    merixApiURL: url("tools"),
    consoleServerURL: url("console-server"),
    consoleURL: url("console"),
    pypiSearchURL: url("package-index"),
    packageAssetsURL: url("package-assets"),
    vaultServiceURL: url("vault"),
    frpServerURL: `127.0.0.1:${portOf("tunnel")}`,
    frpQueryURL: `${url("tunnel")}/query`,
    searchURL: url("search"),
    chatDataServiceURL: `${url("chat-data")}/rpc`,
    cloudTaskURL: url("cloud-tasks"),
    connectorBaseURL: url("connectors"),
    insightServerURL: url("usage"),
    podAllocatorURL: `${url("pod-allocator")}/route`,
    chatRouterWsURL: `ws://127.0.0.1:${portOf("chat-router")}/ws`,
    cloudStoragePublicDomain: url("object-store"),
    bridgeHostname: "",
    connectionURL: url("connectors"),
  };
  return {
    endpoints: { DEV: endpoints, PROD: endpoints },
    webAppURL: url("web-application"),
    productSiteURL: url("product-site"),
    releaseURL: url("releases"),
    downloadURL: `${url("product-site")}/download`,
    mobileAppURL: `${url("product-site")}/mobile-app`,
    telemetry: { url: url("telemetry"), key: "local-cloud" },
    pageOrigins: [...desktopOrigins, url("web-application")],
    watchedAddresses: [], // the services know the pages' origins
    webChatHostname: "chat.invalid", // nothing relays requests on this machine
    productionDomain: "invalid",
    speechProxyURL: url("speech"),
    promptFeedURL: url("prompt-feed"),
    iconLookupURL: url("icons"),
    packageHubURL: url("package-hub"),
    mapDataURL: url("map-data"),
    // The plot renderer's own, which answer only where there is a network.
    chartMapURLs: [
      "https://cdn.plot.ly",
      "https://basemaps.cartocdn.com",
      ...["", "-a", "-b", "-c", "-d"].map((name) => `https://tiles${name}.basemaps.cartocdn.com`),
    ],
    profilePath: "/v1/users/profile",
  };
}

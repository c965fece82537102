/** The base addresses of the cloud's services. None ends in "/": callers append paths that begin with one. */
export interface BackendEndpoints {
  registryURL: string;
  apiURL: string;
  llmBaseURL: string;
  merixApiURL: string;
  consoleServerURL: string;
  consoleURL: string;
  pypiSearchURL: string;
  packageAssetsURL: string;
  vaultServiceURL: string;
  /** Host and port, without a scheme. */
  frpServerURL: string;
  frpQueryURL: string;
  searchURL: string;
  /** Ends in "/rpc". */
  chatDataServiceURL: string;
  cloudTaskURL: string;
  connectorBaseURL: string;
  insightServerURL: string;
  /** Ends in "/route". */
  podAllocatorURL: string;
  /** A web-socket address that ends in "/ws". */
  chatRouterWsURL: string;
  cloudStoragePublicDomain: string;
  /** A bare host name, or empty where requests need no relay. */
  bridgeHostname: string;
  connectionURL: string;
}

/**
 * Everything that differs from one installation of the cloud to another. Read when a program starts; no other module
 * names a host.
 */
export interface DeploymentSettings {
  readonly endpoints: { readonly DEV: BackendEndpoints; readonly PROD: BackendEndpoints };
  /** The web application: its launcher signs users in, and browsers return to it. */
  readonly webAppURL: string;
  /** The product's public site, with its terms, privacy and download pages. */
  readonly productSiteURL: string;
  /** The host that serves update feeds under "/release/apps/zavik-ai". */
  readonly releaseURL: string;
  /** Serves the newest installers, under paths such as "/zavik-ai/win32/x64". */
  readonly downloadURL: string;
  /** The mobile application's page in its store. */
  readonly mobileAppURL: string;
  /** Where telemetry goes; none, and nothing is sent. */
  readonly telemetry?: { readonly url: string; readonly key: string };
  /** Page origins that the services answer with credentials. */
  readonly pageOrigins: readonly string[];
  /** Services that don't know the pages' origin, as address patterns: the host completes their headers. */
  readonly watchedAddresses: readonly string[];
  /** The domain under which the object-storage provider gives each bucket a host. */
  readonly objectStorageDomain?: string;
  /** The host name at which the web chat application runs in production, and the domain of its services. */
  readonly webChatHostname: string;
  readonly productionDomain: string;
  readonly speechProxyURL: string;
  readonly promptFeedURL: string;
  readonly iconLookupURL: string;
  readonly packageHubURL: string;
  readonly mapDataURL: string;
  /**
   * Addresses at which the plot renderer finds base maps and the outlines of countries; without them charts have plain
   * ground, and none of the world.
   */
  readonly chartMapURLs?: readonly string[];
  /**
   * Hosts whose addresses lead to images or videos, though they don't end like the names of such files. Pages ask any other
   * of the services for such things without the user's cookies, and only where it lets them read the answer.
   */
  readonly mediaHosts?: {
    readonly images: readonly string[];
    readonly videos: readonly string[];
    /** What lies below "/pdf/" there is a PDF document, whatever it is called. */
    readonly papers?: readonly string[];
  };
  /** Where the profile of the signed-in user is read, relative to `apiURL`. */
  readonly profilePath: string;
}

/** The global under which a page finds the settings before its own code runs. */
export const deploymentGlobal = "__ZAVIK_DEPLOYMENT__";

/** The script that a page loads first. Whoever serves the pages answers it under "/deployment.js". */
export function deploymentScript(settings: DeploymentSettings): string {
  return `globalThis.${deploymentGlobal} = ${JSON.stringify(settings)};\n`;
}

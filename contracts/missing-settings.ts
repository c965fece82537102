import type { BackendEndpoints, DeploymentSettings } from "./deployment";

type Holds = (value: unknown) => boolean;
/** All that isn't optional: the compiler sees that none is left out. */
type Needed<Settings> = {
  readonly [
    Name in keyof Settings as undefined extends Settings[Name] ? never : Name
  ]: Settings[Name] extends string | readonly string[] ? Holds : Needed<Settings[Name]>;
};

const text: Holds = (value) => typeof value === "string" && value !== "";
const textOrEmpty: Holds = (value) => typeof value === "string";
const texts: Holds = (value) => Array.isArray(value) && value.every(text);

const endpoints: Needed<BackendEndpoints> = {
  registryURL: text,
  apiURL: text,
  llmBaseURL: text,
  merixApiURL: text,
  consoleServerURL: text,
  consoleURL: text,
  pypiSearchURL: text,
  packageAssetsURL: text,
  vaultServiceURL: text,
  frpServerURL: text,
  frpQueryURL: text,
  searchURL: text,
  chatDataServiceURL: text,
  cloudTaskURL: text,
  connectorBaseURL: text,
  insightServerURL: text,
  podAllocatorURL: text,
  chatRouterWsURL: text,
  cloudStoragePublicDomain: text,
  bridgeHostname: textOrEmpty,
  connectionURL: text,
};

const needed: Needed<DeploymentSettings> = {
  endpoints: { DEV: endpoints, PROD: endpoints },
  webAppURL: text,
  productSiteURL: text,
  releaseURL: text,
  downloadURL: text,
  mobileAppURL: text,
  pageOrigins: texts,
  watchedAddresses: texts,
  webChatHostname: text,
  productionDomain: text,
  speechProxyURL: text,
  promptFeedURL: text,
  iconLookupURL: text,
  packageHubURL: text,
  mapDataURL: text,
  profilePath: text,
};

/** Names what deployment settings lack, or have in another form, such as "endpoints.PROD.apiURL". */
export function missingSettings(settings: unknown): string[] {
  return missingIn(settings, needed, "");
}

function missingIn(value: unknown, parts: object, place: string): string[] {
  const fields = Object(value) as Record<string, unknown>;
  return Object.entries(parts).flatMap(([name, part]: [string, Holds | object]) => {
    const field = fields[name];
    if (typeof part !== "function" && field instanceof Object)
      return missingIn(field, part, `${place}${name}.`);
    return typeof part === "function" && part(field) ? [] : `${place}${name}`;
  });
}

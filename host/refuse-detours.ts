import type { DeploymentSettings } from "#/contracts/deployment";
import { leadsToActingService } from "#/contracts/own-services";
import type { PictureRule } from "./shell/shell";

/**
 * Refuses a picture whose server sends the page on to one of our services: that would take the request, which has the user's
 * cookies, for the user's wish.
 */
export function detoursRefused(settings: DeploymentSettings): PictureRule {
  return ({ url, headers }) => {
    const [place] = Object.entries(headers).find(([name]) => name.toLowerCase() === "location")?.[1] ?? [];
    if (place === undefined || !URL.canParse(place, url)) return true;
    return leadsToActingService(settings, url) || !leadsToActingService(settings, new URL(place, url).href);
  };
}

import type { DeploymentSettings } from "#/contracts/deployment";
import { leadsToStorage } from "#/contracts/own-services";
import type { PictureRule } from "./shell/shell";

/**
 * Refuses a stranger's picture that comes compressed. Pixels are so by themselves, and a few kilobytes of such an answer can
 * fill the memory of the page. What is refused the pages read piece by piece, where they may.
 */
export function compressedRefused(settings: DeploymentSettings): PictureRule {
  return ({ url, headers }) =>
    !Object.keys(headers).some((name) => name.toLowerCase() === "content-encoding") ||
    leadsToStorage(settings, url);
}

import { deployment } from "./deployment";
import { encodePackageName } from "./package-name";

/** The page of a package on the public hub. What can't be a package's name leads to the hub itself. */
export function packageHubUrl(packageName: string): string {
  const { packageHubURL } = deployment();
  try {
    return `${packageHubURL}/package/${encodePackageName(packageName)}`;
  } catch {
    return packageHubURL;
  }
}

import type { Dispose } from "#/base/lifetime";
import { type BackendEndpoints, deploymentGlobal, type DeploymentSettings } from "#/contracts/deployment";

let replaced: DeploymentSettings | undefined;

/** The addresses of the cloud that this page belongs to. Whoever serves the page publishes them before its own code. */
export function deployment(): DeploymentSettings {
  const settings = replaced ?? (globalThis as { [deploymentGlobal]?: DeploymentSettings })[deploymentGlobal];
  if (!settings) {
    throw new Error(`The page found no deployment settings: "deployment.js" must load before its own script`);
  }
  return settings;
}

type Replacement = Partial<Omit<DeploymentSettings, "endpoints">> & {
  readonly endpoints?: { readonly [Table in "DEV" | "PROD"]?: Partial<BackendEndpoints> };
};

/** Puts other settings in place, as many as a test needs, until the answer is called. */
export function replaceDeployment(settings: Replacement): Dispose {
  replaced = settings as DeploymentSettings;
  return () => {
    replaced = undefined;
  };
}

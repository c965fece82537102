import type { BackendEndpoints } from "#/contracts/deployment";
import { deployment } from "./deployment";

/** The two tables of the cloud's base addresses. */
export const backendEndpointTables = {
  get DEV(): BackendEndpoints {
    return deployment().endpoints.DEV;
  },
  get PROD(): BackendEndpoints {
    return deployment().endpoints.PROD;
  },
};

let chosen = getEnvironmentLabel();

/**
 * The addresses that requests go to. Look them up at each request: a look-up reads the table that is chosen at that
 * moment.
 */
export const backendEndpoints: Readonly<BackendEndpoints> = new Proxy({} as BackendEndpoints, {
  get: (_, key) => backendEndpointTables[chosen][key as keyof BackendEndpoints],
});

/** Chooses the development or the production table for the whole page. */
export function setBackendEndpoints(isDev = false): void {
  chosen = isDev ? "DEV" : "PROD";
}

/** The environment for which the pages were built. */
function resolveBackendEnv(): "dev" | "prod" {
  const env = (globalThis as { __KESH_BACKEND_ENV__?: unknown }).__KESH_BACKEND_ENV__;
  return env === "dev" || env === "staging" ? "dev" : "prod";
}

/** The name of an environment's table. */
export function getEnvironmentLabel(env: string = resolveBackendEnv()): "DEV" | "PROD" {
  return env === "dev" || env === "staging" ? "DEV" : "PROD";
}

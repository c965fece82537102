import { backendEndpointTables } from "#/pages/client/endpoints";

/** Users register it at the other service as the place to which their own client returns. */
export const oauthCallbackUrl = (): string =>
  `${backendEndpointTables.PROD.vaultServiceURL}/v1/credential/oauth2/callback`;

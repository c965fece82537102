/*
 * Lets clients of the connection ask for apps by their providers. No state is kept: a call goes
 * straight to the connection endpoint, and the promise of the fetch is handed back as it is, so
 * its failure is the caller's too.
 */
import { ConnectionService } from "#/channel/connection-service";
import type { ServiceId } from "#/channel/service-id";
import { backendEndpoints } from "#/pages/client/endpoints";
import { fetchAppsByService } from "../connector-apps";

const connectorServiceId: ServiceId<ConnectorService> = "zv/service-connector";

interface ConnectorService {
  getAppsByService(providers: readonly string[]): Promise<Readonly<Record<string, unknown>> | undefined>;
}

export class WebConnectorService extends ConnectionService implements ConnectorService {
  constructor() {
    super(connectorServiceId);
  }

  getAppsByService(providers: readonly string[]): Promise<Readonly<Record<string, unknown>> | undefined> {
    return fetchAppsByService(backendEndpoints.connectionURL, providers);
  }
}

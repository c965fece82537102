/*
 * Answers which of the services a client asks about are connected, from one list that starts empty
 * and that each call of the `connectors` switch replaces as a whole.
 */
import { z } from "zod";
import { createRoutes } from "./http/routes";
import type { CloudContext, CloudService } from "./service";

/** Tells which outside services the user has connected: everybody the same ones. */
export function createConnectorService({ control }: CloudContext): CloudService {
  let connected: readonly string[] = [];
  control.fault("connectors", z.strictObject({ connected: z.array(z.string()) }), (settings) => {
    connected = settings.connected;
  });

  return createRoutes("connectors", {
    "GET /v1/apps/batch": ({ query }) => {
      // Services that aren't connected are left out without an error: asked for `a` and `b` with
      // `b` connected, `data` holds `b` alone.
      const found = query.getAll("service").filter((provider) => connected.includes(provider));
      return { json: { success: true, data: Object.fromEntries(found.map((name) => [name, { name }])) } };
    },
  });
}

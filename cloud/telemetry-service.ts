import { z } from "zod";
import { createRoutes } from "./http/routes";
import type { CloudService, CloudState } from "./service";

const batchSchema = z.object({ batch: z.array(z.looseObject({ uuid: z.string() })) });

/** Keeps the events that programs send, and shows them under its address. */
export function createTelemetryService(state: CloudState): CloudService {
  const events = state.collection<unknown>("telemetry-events");
  return createRoutes("telemetry", {
    "GET /": () => ({ json: [...events.values()] }),
    "POST /i/v1/analytics/events": async (request) => {
      for (const event of batchSchema.parse(await request.json()).batch) events.set(event.uuid, event);
      return { json: { results: {} } }; // nothing to send again
    },
  });
}

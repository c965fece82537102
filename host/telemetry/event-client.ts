import type { DeploymentSettings } from "#/contracts/deployment";

/** Sends events in batches, in the background. */
export interface EventClient {
  capture(event: {
    readonly distinctId: string;
    readonly event: string;
    readonly properties: Record<string, unknown>;
  }): void;
  /** Sends what it holds, for as long as the grace lasts. */
  shutdown(graceMs: number): Promise<void>;
}

export type CreateEventClient = (
  destination: NonNullable<DeploymentSettings["telemetry"]>,
) => Promise<EventClient>;

export const createEventClient: CreateEventClient = async ({ url, key }) => {
  // Loaded when the window is there: it would hold the start up.
  const { PostHog } = await import("posthog-node");
  return new PostHog(key, {
    host: url,
    flushAt: 20,
    flushInterval: 60_000,
    requestTimeout: 10_000,
    captureMaxRetries: 3,
    fetch: fetchPatiently,
    maxQueueSize: 1000,
    disableGeoip: true,
    isServer: false,
  });
};

/** The client would try three times within a second, in which no service recovers, and then drop the events. */
async function fetchPatiently(url: string, options: object): Promise<Response> {
  const response = await fetch(url, options);
  const headers = new Headers(response.headers);
  if (response.ok || headers.has("retry-after")) return response;
  headers.set("retry-after", "3");
  return new Response(response.body, { status: response.status, headers });
}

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
    maxQueueSize: 1000,
    disableGeoip: true,
    isServer: false,
  });
};

import type { ServiceId } from "#/channel/service-id";
import type { TelemetryEvent, TelemetryProperties } from "./telemetry-events";

export const telemetryServiceId: ServiceId<Telemetry> = "deva-diduded/telemetry-service";

export type TelemetryStatus =
  | { readonly enabled: true }
  | { readonly enabled: false; readonly disabledReason: "do_not_track" | "env_var" | "settings" };

export interface Telemetry {
  getStatus(): Promise<TelemetryStatus>;
  /** Switches telemetry on or off and remembers the choice. */
  setEnabled(enabled: boolean): Promise<void>;
  /** Reports an event of the catalogue. Never fails. */
  capture<Event extends TelemetryEvent>(event: Event, properties: TelemetryProperties<Event>): Promise<void>;
}

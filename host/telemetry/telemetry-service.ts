/*
 * Decides whether an event may leave this machine, and hands those that may to a client together
 * with facts about the program. The public methods here put their work into one queue, so the
 * remembered status, the id file and the client are changed in the order of the calls. An event
 * has to pass the status, the destination and the schema before an id or a client is made for it.
 * Switching off drops both, and the next event after switching on again makes new ones.
 */
import { randomUUID } from "node:crypto";
import fs from "node:fs/promises";
import path from "node:path";
import { TaskQueue } from "#/base/task-queue";
import { WholeFile } from "#/base/whole-file";
import { ConnectionService } from "#/channel/connection-service";
import type { DeploymentSettings } from "#/contracts/deployment";
import { type Telemetry, telemetryServiceId, type TelemetryStatus } from "#/contracts/host/telemetry";
import type { TelemetryEvent, TelemetryProperties } from "#/contracts/host/telemetry-events";
import type { ShellApp } from "../shell/shell";
import { checkEvent } from "./check-event";
import { createEventClient, type CreateEventClient, type EventClient } from "./event-client";
import { type Environment, TelemetrySettings } from "./telemetry-settings";

const shutdownGraceMs = 1500;

interface TelemetryOptions {
  readonly app: ShellApp;
  /** The revision that this program was built from. */
  readonly appCommit: string;
  /** Without one, nothing is sent. */
  readonly destination: DeploymentSettings["telemetry"];
  readonly environment?: Environment;
  readonly createClient?: CreateEventClient;
}

/**
 * Reports the few events of the catalogue, unless the user or the environment forbids it. Events carry a random id of
 * this installation, which goes when telemetry is switched off.
 */
export class TelemetryService extends ConnectionService implements Telemetry {
  readonly #app: ShellApp;
  readonly #appCommit: string;
  readonly #destination: DeploymentSettings["telemetry"];
  readonly #createClient: CreateEventClient;
  readonly #settings: TelemetrySettings;
  readonly #deviceId: WholeFile;
  /**
   * Kept only in memory and new for each service, unlike the id in `device-id`.
   */
  readonly #sessionId = randomUUID();
  /** One step at a time, so that no event can bring an id back that a switch-off has just deleted. */
  readonly #steps = new TaskQueue();
  /**
   * Undefined until a step needs it. From then on only `setEnabled` changes it, so an edit of the
   * settings file by hand goes unnoticed meanwhile.
   */
  #status: TelemetryStatus | undefined;
  #client: EventClient | undefined;

  constructor(options: TelemetryOptions) {
    super(telemetryServiceId);
    this.#app = options.app;
    this.#appCommit = options.appCommit;
    this.#destination = options.destination;
    this.#createClient = options.createClient ?? createEventClient;
    const folder = path.join(options.app.userDataPath, "telemetry");
    this.#settings = new TelemetrySettings(folder, options.environment ?? process.env);
    this.#deviceId = new WholeFile(folder, "device-id", fs);
  }

  getStatus(): Promise<TelemetryStatus> {
    return this.#steps.enqueue(() => this.#knownStatus());
  }

  setEnabled(enabled: boolean): Promise<void> {
    return this.#steps.enqueue(async () => {
      if (enabled) {
        await this.#settings.write(true);
        // Read back and not assumed, because the environment may still forbid it: with
        // `DO_NOT_TRACK=1` the file now says true, yet the status stays disabled.
        this.#status = await this.#settings.status();
        return;
      }
      // Off at once, even if the choice can't be written.
      this.#status = { enabled: false, disabledReason: "settings" };
      // Not awaited, so the grace of 1500 ms doesn't hold up the queue. The method clears the
      // client before it first waits and catches its own errors, so nothing is left to handle
      // here.
      void this.#shutDownClient(shutdownGraceMs);
      await this.#deleteDeviceId();
      // Comes last because its failure rejects the caller's promise. By then the status is off and
      // the deletion of the id has been tried.
      await this.#settings.write(false);
    });
  }

  capture<Event extends TelemetryEvent>(event: Event, properties: TelemetryProperties<Event>): Promise<void> {
    return this.#steps.enqueue(async () => {
      try {
        await this.#capture(event, properties);
      } catch (error) {
        console.warn("[telemetry] capture failed silently", error);
      }
    });
  }

  /** True until this installation has sent its first event. */
  isFirstRun(): Promise<boolean> {
    // Looks only at the id file, so the answer is true again after a switch-off has deleted the
    // id.
    return this.#steps.enqueue(async () => !(await this.#deviceId.read()));
  }

  /** Sends what waits, within the grace, once all earlier events are taken. */
  scheduleShutdown(graceMs = shutdownGraceMs): Promise<void> {
    return this.#steps.enqueue(() => this.#shutDownClient(graceMs));
  }

  async #capture(event: string, properties: Readonly<Record<string, unknown>>): Promise<void> {
    // Asked even without a destination, since the first look at the status also deletes the id of
    // an installation that is disabled.
    const { enabled } = await this.#knownStatus();
    if (!enabled || !this.#destination) return;
    const refusal = checkEvent(event, properties);
    // Checked before the id is touched, so a rejected event doesn't create one.
    if (refusal) {
      if (!this.#app.packaged) console.warn("[telemetry] event rejected by schema", refusal);
      return;
    }
    const distinctId = await this.#readOrMakeDeviceId();
    this.#client ??= await this.#createClient(this.#destination);
    // The event's own properties are spread last and win over a base property of the same name.
    this.#client.capture({
      distinctId,
      event,
      properties: { ...this.#baseProperties(distinctId), ...properties },
    });
  }

  async #knownStatus(): Promise<TelemetryStatus> {
    if (!this.#status) {
      this.#status = await this.#settings.status();
      // Telemetry may have been forbidden while the program wasn't running, by a variable for
      // example. An id from before must go then too.
      if (!this.#status.enabled) await this.#deleteDeviceId();
    }
    return this.#status;
  }

  async #shutDownClient(graceMs: number): Promise<void> {
    const client = this.#client;
    // Cleared before the wait, so that a later event gets a new client and not the one that is
    // closing.
    this.#client = undefined;
    try {
      await client?.shutdown(graceMs);
    } catch (error) {
      console.warn("[telemetry] best-effort shutdown failed", error);
    }
  }

  async #readOrMakeDeviceId(): Promise<string> {
    const stored = await this.#deviceId.read();
    if (stored) return stored;
    const made = randomUUID();
    // Written before it is used: if this fails, `capture` drops the event, and none is sent under
    // an id that the next start wouldn't know.
    await this.#deviceId.write(made);
    return made;
  }

  async #deleteDeviceId(): Promise<void> {
    try {
      await this.#deviceId.remove();
    } catch (error) {
      console.warn("[telemetry] failed to delete device id", error);
    }
  }

  #baseProperties(deviceId: string): Readonly<Record<string, unknown>> {
    // Of a system version such as "10.0.19045" only "10" is sent. An empty one yields an empty
    // first part, which becomes "unknown".
    const { version, systemVersion, shellVersion, locale, packaged, platform } = this.#app;
    return {
      distinct_id: deviceId,
      $process_person_profile: false,
      $geoip_disable: true,
      $ip: "",
      schema_version: 1,
      surface: "deva-diduded",
      app_version: version,
      app_commit: this.#appCommit,
      os: platform,
      os_version_major: systemVersion.trim().split(".")[0] || "unknown",
      arch: process.arch,
      shell_version: shellVersion,
      locale: locale || "unknown",
      is_packaged: packaged,
      app_session_id: this.#sessionId,
    };
  }
}

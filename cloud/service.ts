import type { IncomingHttpHeaders, IncomingMessage } from "node:http";
import type { Duplex, Readable } from "node:stream";
import type { z } from "zod";
import type { DeploymentSettings } from "#/contracts/deployment";
import type { User } from "#/contracts/users";

/**
 * One service of the cloud, at an address of its own. The server around it reads and writes HTTP, answers other origins
 * and preflights, applies faults, and saves the state before an answer leaves.
 */
export interface CloudService {
  readonly name: string;
  /** An `HttpError` thrown here becomes its status; a body that its schema refuses becomes a 400. */
  handle(request: CloudRequest): Promise<CloudResponse> | CloudResponse;
  /** A web socket asks to open. Its origin has been checked; its user has not. */
  upgrade?(request: IncomingMessage, socket: Duplex, head: Buffer): void;
  dispose?(): void;
}

export interface CloudRequest {
  readonly method: string;
  readonly path: string;
  readonly query: URLSearchParams;
  readonly headers: IncomingHttpHeaders;
  readonly user: User | undefined;
  json(): Promise<unknown>;
  bytes(): Promise<Buffer>;
}

export interface CloudResponse {
  /** 200 by default. */
  readonly status?: number;
  readonly headers?: Record<string, string | readonly string[]>;
  readonly json?: unknown;
  readonly body?: string | Buffer | Readable;
}

/** What every service is made from. */
export interface CloudContext {
  readonly state: CloudState;
  readonly control: Control;
  readonly clock: Clock;
  readonly settings: DeploymentSettings;
  /** The user whose cookies or token the request carries. */
  userOf(request: IncomingMessage): User | undefined;
}

export interface CloudState {
  /**
   * Records by id, in the order in which they came: one set for all, or one for each user. Setting a record saves it
   * within moments; one that was changed in place has to be set again.
   */
  collection<T>(name: string, userId?: string): Map<string, T>;
  /** Saves now. Call it before telling a client over a socket that something is done; HTTP answers see to it. */
  save(): void;
}

export interface Control {
  /**
   * Adds a switch: POST <control address>/faults/<name> checks its JSON body against the schema and applies it. What
   * `apply` returns is the answer.
   */
  fault<Schema extends z.ZodType>(
    name: string,
    schema: Schema,
    apply: (input: z.output<Schema>) => unknown,
  ): void;
}

/** Time as the services see it, so that tests can hurry it. */
export interface Clock {
  /** Milliseconds since the epoch. */
  now(): number;
  wait(milliseconds: number, signal?: AbortSignal): Promise<void>;
}

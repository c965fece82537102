import type { ServerResponse } from "node:http";
import { Readable } from "node:stream";
import { buffer } from "node:stream/consumers";
import { setTimeout as sleep } from "node:timers/promises";
import { z } from "zod";
import { literalPattern } from "#/base/literal-pattern";
import type { CloudResponse } from "../service";

export type AnswerFault = z.output<typeof answerFaultSchema>;
export const answerFaultSchema = z.strictObject({
  /** Which answers it spoils. A path may hold "*" for any text; what is left out fits everything. */
  service: z.string().optional(),
  method: z.string().toUpperCase().optional(),
  path: z.string().optional(),
  /** How many of them; 0 lifts the faults that were set for the same answers, or all. */
  times: z.number().int().nonnegative().default(1),
  /** Milliseconds before the request is looked at. */
  delay: z.number().nonnegative().default(0),
  /** With a status or a body the service never sees the request. */
  status: z.number().int().min(200).max(599).optional(),
  /** Text is sent as it stands, anything else as JSON. */
  body: z.json().optional(),
  /** Laid over the answer's own; null takes one away. */
  headers: z.record(z.string().toLowerCase(), z.string().nullable()).default({}),
  /** The service does its work, and the connection breaks after so many bytes of the answer. */
  cutAfter: z.number().int().nonnegative().optional(),
  bytesPerSecond: z.number().positive().optional(),
});

/** What the services answer wrongly, late or not at all on demand. Of several faults for one answer the oldest goes first. */
export class AnswerFaults {
  #faults: AnswerFault[] = [];

  set(fault: AnswerFault): void {
    if (fault.times > 0) {
      this.#faults.push({ ...fault });
      return;
    }
    this.#faults = this.#faults.filter(
      (other) =>
        (fault.service ?? other.service) !== other.service ||
        (fault.method ?? other.method) !== other.method ||
        (fault.path ?? other.path) !== other.path,
    );
  }

  /** The fault that is due for this request; it counts as used. */
  take(service: string, method: string, path: string): AnswerFault | undefined {
    const fault = this.#faults.find(
      (each) =>
        (each.service ?? service) === service &&
        (each.method ?? method) === method &&
        (each.path === undefined || fitsPath(each.path, path)),
    );
    if (fault && --fault.times === 0) this.#faults.splice(this.#faults.indexOf(fault), 1);
    return fault;
  }
}

function fitsPath(pattern: string, path: string): boolean {
  return new RegExp(`^${pattern.split("*").map(literalPattern).join(".*")}$`).test(path);
}

/** What is sent in the service's place, if the fault says so. */
export function answerInstead({ status, body }: AnswerFault): CloudResponse | undefined {
  if (status === undefined && body === undefined) return undefined;
  if (typeof body === "string") return { status, body, headers: { "content-type": "text/plain" } };
  return { status, json: body ?? { message: "A fault was asked for", success: false } };
}

/** Sends a body at the speed of the fault, and breaks off where it says. */
export async function sendSpoiled(
  response: ServerResponse,
  body: string | Buffer | Readable,
  { cutAfter, bytesPerSecond }: AnswerFault,
): Promise<void> {
  const whole = body instanceof Readable ? await buffer(body) : Buffer.from(body);
  const bytes = whole.subarray(0, cutAfter);
  const step = bytesPerSecond ? Math.ceil(bytesPerSecond / 10) : bytes.length;
  for (let sent = 0; sent < bytes.length && !response.destroyed; sent += step) {
    if (sent > 0) await sleep(100);
    await new Promise((resolve) => void response.write(bytes.subarray(sent, sent + step), resolve));
  }
  if (cutAfter === undefined) response.end();
  else response.destroy();
}

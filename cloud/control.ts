/*
 * Answers with the deployment's settings at the root and with a lease where leases are given, and
 * otherwise works the switches that other services register through `fault`. A switch is thrown by
 * a POST to its name under `/faults/`; anything else gets a 404 that lists the names there are.
 */
import type { z } from "zod";
import type { DeploymentSettings } from "#/contracts/deployment";
import { HttpError } from "./http/http-error";
import type { Leases } from "./leases";
import type { CloudRequest, CloudResponse, CloudService, Control } from "./service";

/** Tells where the cloud is, and sets what it should do wrong. */
export class ControlService implements CloudService, Control {
  readonly name = "control";
  readonly #settings: DeploymentSettings;
  readonly #leases: Leases | undefined;
  readonly #switches = new Map<string, (input: unknown) => unknown>();

  constructor(settings: DeploymentSettings, leases: Leases | undefined) {
    this.#settings = settings;
    this.#leases = leases;
  }

  fault<Schema extends z.ZodType>(
    name: string,
    schema: Schema,
    apply: (input: z.output<Schema>) => unknown,
  ): void {
    // The input is parsed before `apply` sees it, so a body that doesn't fit the schema throws and
    // changes nothing.
    this.#switches.set(name, (input) => apply(schema.parse(input)));
  }

  async handle(request: CloudRequest): Promise<CloudResponse> {
    if (request.method === "GET" && request.path === "/") return { json: this.#settings };
    if (this.#leases && request.method === "GET" && request.path === "/lease") return this.#leases.answer();
    const name = request.path.slice("/faults/".length);
    const apply = this.#switches.get(name);
    if (!apply || request.method !== "POST") {
      throw new HttpError(
        404,
        `POST one of ${[...this.#switches.keys()].map((key) => `/faults/${key}`).join(", ")}`,
      );
    }
    const bytes = await request.bytes();
    // An empty body counts as `{}`, and a switch that returns nothing is answered with success.
    return { json: (await apply(bytes.length > 0 ? await request.json() : {})) ?? { success: true } };
  }
}

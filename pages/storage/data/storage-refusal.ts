import { RequestError } from "#/pages/client/request-error";

/** The storage itself has refused something, or has failed. */
export class StorageRefusal extends RequestError {
  override readonly name = "StorageRefusal";

  constructor(
    message: string,
    status: number,
    code?: string,
    /** The storage tells its own time to those who seem to have another one. */
    readonly serverTime?: number,
  ) {
    super(message, status, code);
  }

  /** The storage answers with a document, where it does. */
  static fromAnswer({ status, text }: { readonly status: number; readonly text: string }): StorageRefusal {
    const fieldOf = (name: string) => new RegExp(`<${name}>([^<]*)`).exec(text)?.[1];
    const code = fieldOf("Code");
    return new StorageRefusal(
      `The storage refuses with status ${status}: ${fieldOf("Message") ?? code ?? ""}`,
      status,
      code,
      timeOf(fieldOf("ServerTime")),
    );
  }

  /** The keys have ended before their time: others may do. */
  get isForOldKeys(): boolean {
    return oldKeys.has(this.code);
  }

  override get mayPass(): boolean {
    return this.isForOldKeys || this.serverTime !== undefined || super.mayPass;
  }
}

const oldKeys = new Set<string | undefined>([
  "InvalidAccessKeyId",
  "InvalidSecurityToken",
  "SecurityTokenExpired",
]);

export function timeOf(text: unknown): number | undefined {
  const time = Date.parse(String(text));
  return Number.isNaN(time) ? undefined : time;
}

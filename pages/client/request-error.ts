/** A service has answered that it failed, or refused what it was asked. */
export class RequestError extends Error {
  override readonly name: string = "RequestError";

  constructor(
    message: string,
    /** Absent where it stands for a failure that had none. */
    readonly status?: number,
    /** The service's own name for what went wrong. */
    readonly code?: string,
    /** What the service itself says to people. */
    readonly explanation?: string,
  ) {
    super(message);
  }

  /** Tells whether the same request may work a moment later. */
  get mayPass(): boolean {
    const { status = 0 } = this;
    return [408, 425, 429].includes(status) || (status >= 500 && status < 600);
  }
}

/** The service has answered something else than it was asked for. */
export class UnreadableAnswerError extends RequestError {
  override readonly name = "UnreadableAnswerError";

  /** For the log: what was asked. */
  constructor(asked = "a service") {
    super(`The answer of ${asked} can't be read`);
  }

  override get mayPass(): boolean {
    return true;
  }
}

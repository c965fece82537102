/** Tells a server's clients apart: the id of a window, or a name within one page. */
export type ClientId = string | number;

/** One event on its way between a service and its clients. */
export interface EventFrame {
  readonly event: string;
  readonly data?: unknown;
}

/** An event from a client; the server's own transport says from which. */
export interface ClientEventFrame extends EventFrame {
  readonly clientId: ClientId;
}

/** The answer to a call. It is a failure as soon as `error` is set. */
export interface Reply {
  readonly result?: unknown;
  readonly error?: unknown;
}

/** The events that carry a call from a service to its client, and the answer. */
export const serverInvoke = "@ServerInvoke@";
export const serverInvokeResult = "@ServerInvokeResult@";

export interface ServerInvocation {
  readonly id: number;
  readonly method: string;
  readonly args: readonly unknown[];
}

// Some transports turn an absent argument into null; services tell the two apart.
const absentArgument = "\u200B#@zavik/connection/undefined#\u200B";

export const encodeArguments = (args: readonly unknown[]): unknown[] =>
  args.map((argument) => (argument === undefined ? absentArgument : argument));

export const decodeArguments = (args: readonly unknown[]): unknown[] =>
  args.map((argument) => (argument === absentArgument ? undefined : argument));

/** Does nothing, whatever it is given. @public */
export function noop(..._ignored: unknown[]): void {}

/** @public */
export async function asyncNoop(..._ignored: unknown[]): Promise<void> {}

/** Does nothing, whatever it is given. */
export function noop(..._ignored: unknown[]): void {}

export async function asyncNoop(..._ignored: unknown[]): Promise<void> {}

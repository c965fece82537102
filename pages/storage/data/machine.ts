/*
 * Bundles the services of a page into one object that its users receive as a parameter, so that
 * they depend on this shape and not on the imports behind it. A user may ask for just a part of
 * it.
 */
import { connectionReturns } from "#/pages/client/connection-returns";
import { KeptRecords } from "#/pages/client/kept-records";
import { openWindows, windowId } from "#/pages/client/open-windows";
import { awaitName, heldNames, takeName } from "#/pages/client/take-name";

/** What outlives a page, what its windows agree upon, and the way to the cloud. */
export interface Machine {
  readonly kept: KeptRecords;
  readonly takeName: typeof takeName;
  readonly awaitName: typeof awaitName;
  readonly heldNames: typeof heldNames;
  readonly windowId: string;
  readonly openWindows: typeof openWindows;
  readonly reconnect: (signal: AbortSignal) => Promise<void>;
}

export function thisMachine(): Machine {
  // Each call makes its own `KeptRecords`, while the functions and `windowId` are those of the
  // imported modules.
  return {
    kept: new KeptRecords(),
    takeName,
    awaitName,
    heldNames,
    windowId,
    openWindows,
    reconnect: (signal) => connectionReturns(signal),
  };
}

import type { SilenceLimit } from "#/base/silence-limit";
import { foreignPlace } from "./own-address";
import { askStrangerInTurn } from "./turns-of-strangers";

/** Asks for what lies at an address: our own services at once, and strangers in turn. */
export const askInTurn = <T>(address: string, ask: (limit?: SilenceLimit) => Promise<T>): Promise<T> =>
  foreignPlace(address) ? askStrangerInTurn(ask) : ask();

import { SilenceLimit } from "#/base/silence-limit";
import { TaskQueue } from "#/base/task-queue";
import { foreignPlace } from "./own-address";

const turns = new TaskQueue(20, { newestFirst: true });
const patienceMs = 30_000;

/**
 * Asks for what lies at an address. Strangers are asked a few at a time, the newest first, and may not be silent for long:
 * servers that never answer would hold all the connections that the browser has, and none of our services could be reached.
 */
export function askInTurn<T>(address: string, ask: (limit?: SilenceLimit) => Promise<T>): Promise<T> {
  if (!foreignPlace(address)) return ask();
  return turns.enqueue(async () => {
    const limit = new SilenceLimit(patienceMs);
    try {
      return await ask(limit);
    } finally {
      limit.dispose();
    }
  });
}

import { SilenceLimit } from "#/base/silence-limit";
import { TaskQueue } from "#/base/task-queue";

/** Whoever has asked for the older ones may be gone. */
const turns = new TaskQueue(20, { newestFirst: true });

/**
 * Strangers are asked a few at a time, and may not be silent for long: servers that never answer would hold all the connections
 * that the browser has, and none of our services could be reached.
 */
export function askStrangerInTurn<T>(
  ask: (limit: SilenceLimit) => Promise<T>,
  patienceMs = 30_000,
): Promise<T> {
  return turns.enqueue(async () => {
    const limit = new SilenceLimit(patienceMs);
    try {
      return await ask(limit);
    } finally {
      limit.dispose();
    }
  });
}

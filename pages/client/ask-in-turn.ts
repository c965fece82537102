import { TaskQueue } from "#/base/task-queue";
import { timeLimit } from "#/base/time-limit";
import { foreignPlace } from "./own-address";

const turns = new TaskQueue(20, { newestFirst: true });
const patienceMs = 30_000;

/**
 * Asks for what lies at an address. Strangers are asked a few at a time, the newest first, and have a limit of time: servers that
 * never answer would hold all the connections that the browser has, and none of our services could be reached.
 */
export function askInTurn<T>(address: string, ask: (limit?: AbortSignal) => Promise<T>): Promise<T> {
  return foreignPlace(address) ? turns.enqueue(() => ask(timeLimit(patienceMs))) : ask();
}

import { webStores } from "./web-stores";

type Forget = (userId: string) => Promise<void>;

const rooms: Forget[] = [];

/**
 * Each room tells how to remove what it keeps of a user on this machine, and does so where it registers its pages: that is
 * always loaded. What the service never took is to stay, and so may what tells nothing of the user.
 */
export function forgetAtSignOut(forget: Forget): void {
  rooms.push(forget);
}

/** Removes what this machine still knows of who has signed out. Load the page anew afterwards: its stores have ended. */
export async function forgetUser(): Promise<void> {
  // A store that still hears of an answer would write it down again.
  const userIds = webStores.disposeAll();
  const forgotten = userIds.flatMap((userId) => rooms.map((forget) => forget(userId)));
  for (const outcome of await Promise.allSettled(forgotten)) {
    if (outcome.status === "rejected") console.error("[session] something of the user stays", outcome.reason);
  }
}

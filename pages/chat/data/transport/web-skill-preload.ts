import type { Dispose } from "#/base/lifetime";
import type { ChatBackend } from "./chat-backend";
import { isMethodNotFoundError } from "./method-not-found";

/** Has the service make its skills ready after the first connection that allows it, so that the first answer needn't wait. */
export function bindWebSkillPreload(backend: Pick<ChatBackend, "onConnected" | "preloadSkills">): Dispose {
  let state: "open" | "running" | "settled" = "open";
  return backend.onConnected(async () => {
    if (state !== "open") return;
    state = "running";
    try {
      await backend.preloadSkills();
      state = "settled";
    } catch (error) {
      if (isMethodNotFoundError(error)) {
        state = "settled";
        console.warn("[web-skill-preload] preloadSkills is not supported by current backend", error);
      } else {
        state = "open";
        console.warn("[web-skill-preload] preloadSkills failed; will retry on next reconnect", error);
      }
    }
  });
}

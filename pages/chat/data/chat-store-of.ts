/*
 * Puts together one user's chat: the store, the disks its tools see, and the backend that both
 * talk to. The user's id decides on the backend: a guest gets a logged-out one, anyone else the
 * backend of their connection. Changed mount points go to the backend through the same choice.
 */
import { DisposableBag } from "#/base/lifetime";
import { callProcedure } from "#/pages/client/call-procedure";
import { readDeveloperParameters } from "#/pages/client/developer-parameters";
import { ANONYMOUS_USER_ID } from "#/pages/client/user-profile";
import { storePerUser, type WebStore } from "#/pages/session/web-store";
import { ChatStore } from "./chat-store";
import { MountedDisks } from "./mounted-disks";
import type { ChatBackend } from "./transport/chat-backend";
import { createChatBackend } from "./transport/chat-backend-gateway";
import { createLoggedOutChatBackend } from "./transport/logged-out-backend";
import { bindWebSkillPreload } from "./transport/web-skill-preload";

/** Where tools find the user's folder. */
const containerDirName = "zavik-storage";

/** One user's chat. A guest's stays on this machine. */
export const chatStoreOf = storePerUser("chatStore", (webStore) => {
  const { user, lang$ } = webStore;
  return new ChatStore({
    user,
    backend: backendOf(webStore),
    callProcedure,
    lang$,
    mountPoints$: mountedDisksOf(webStore).mountPoints$,
  });
});

/**
 * The developer's storage path serves as both host and container path. The backend is looked up
 * only when mount points are handed over, not while the disks are set up.
 */
export const mountedDisksOf = storePerUser("mountedDisks", (webStore) => {
  const { storagePath } = readDeveloperParameters();
  const fixed = { hostPath: storagePath, containerPath: storagePath, containerDirName };
  return new MountedDisks(webStore.user.uid, fixed, (mountPoints) =>
    backendOf(webStore).setMountPoints(mountPoints),
  );
});

/**
 * A guest never reaches `connectionOf`, so no connection is set up for one. Each call makes a
 * guest a new backend, so nothing may count on two calls sharing state.
 */
const backendOf = (webStore: WebStore): ChatBackend =>
  webStore.user.uid === ANONYMOUS_USER_ID ? createLoggedOutChatBackend() : connectionOf(webStore).backend;

const connectionOf = storePerUser("chatConnection", ({ user }) => {
  const bag = new DisposableBag();
  const { proxy } = readDeveloperParameters();
  const backend = bag.add(createChatBackend(user.uid, callProcedure, { proxyBaseUrl: proxy?.socket }));
  bag.add(bindWebSkillPreload(backend));
  // The bag ends the backend and the skill preload bound to it together.
  return { backend, dispose: () => bag.dispose() };
});

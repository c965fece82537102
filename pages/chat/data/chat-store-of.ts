import { cell } from "#/base/cell";
import { DisposableBag } from "#/base/lifetime";
import { callProcedure } from "#/pages/client/call-procedure";
import { readDeveloperParameters } from "#/pages/client/developer-parameters";
import { ANONYMOUS_USER_ID } from "#/pages/client/user-profile";
import { storePerUser } from "#/pages/session/web-store";
import { ChatStore } from "./chat-store";
import { createChatBackend } from "./transport/chat-backend-gateway";
import { createLoggedOutChatBackend } from "./transport/logged-out-backend";
import { bindWebSkillPreload } from "./transport/web-skill-preload";

/** Where tools find the user's folder. */
const containerDirName = "zavik-storage";

/** One user's chat. A guest's stays on this machine. */
export const chatStoreOf = storePerUser("chatStore", (webStore) => {
  const { user, lang$ } = webStore;
  const { storagePath } = readDeveloperParameters();
  const isGuest = user.uid === ANONYMOUS_USER_ID;
  return new ChatStore({
    user,
    backend: isGuest ? createLoggedOutChatBackend() : connectionOf(webStore).backend,
    callProcedure,
    lang$,
    mountPoints$: cell([{ hostPath: storagePath, containerPath: storagePath, containerDirName }]),
  });
});

const connectionOf = storePerUser("chatConnection", ({ user }) => {
  const bag = new DisposableBag();
  const { proxy } = readDeveloperParameters();
  const backend = bag.add(createChatBackend(user.uid, callProcedure, { proxyBaseUrl: proxy?.socket }));
  bag.add(bindWebSkillPreload(backend));
  return { backend, dispose: () => bag.dispose() };
});

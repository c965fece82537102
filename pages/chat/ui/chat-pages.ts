import { routes } from "#/pages/client/routes";
import type { PageRecord } from "#/pages/kit/page-record";
import { forgetAtSignOut } from "#/pages/session/forget-user";

forgetAtSignOut(async (userId) => (await import("./forget-chat")).forgetChat(userId));

export const chatPages: readonly PageRecord[] = [
  {
    // One path, so that the page stays when its first message makes a conversation.
    paths: [`${routes.conversation}?`],
    title: "chat.title",
    openToGuests: true,
    layout: "own",
    navigation: { group: "chat", icon: "i-hugeicons:edit-02", label: "chat.sider.new-conversation" },
    load: async () => (await import("./chat-page")).ChatPage,
  },
];

/*
 * Declares the chat's pages for the router and the navigation, and registers what to clear at
 * sign-out. The records hold only plain data and a loader, so importing this list doesn't pull in
 * the pages' own code.
 */
import { routes } from "#/pages/client/routes";
import type { PageRecord } from "#/pages/kit/page-record";
import { forgetAtSignOut } from "#/pages/session/forget-user";

// Registered as soon as this module is evaluated, so it also covers sessions in which no chat page
// was opened. The clearing code itself is imported only when the callback runs.
forgetAtSignOut(async (userId) => (await import("./forget-chat")).forgetChat(userId));

export const chatPages: readonly PageRecord[] = [
  {
    // One path, so that the page stays when its first message makes a conversation.
    paths: [`${routes.conversation}?`],
    title: "chat.title",
    openToGuests: true,
    layout: "own",
    navigation: { group: "chat", icon: "i-hugeicons:edit-02", label: "chat.sider.new-conversation" },
    // The import stays inside the function: a static one would bring the whole chat page into
    // whatever bundle reads this list.
    load: async () => (await import("./chat-page")).ChatPage,
  },
  {
    paths: [routes.skills, routes.skillsAlone],
    title: "chat.skills.title",
    layout: "chat",
    navigation: { group: "chat", icon: "i-hugeicons:puzzle" },
    load: async () => (await import("./skills/skills-page")).BuiltInSkillsPage,
  },
  {
    paths: [routes.gallery],
    title: "chat.sider.gallery",
    openToGuests: true,
    layout: "chat",
    navigation: { group: "chat", icon: "i-hugeicons:image-02" },
    load: async () => (await import("./gallery/gallery-page")).PageWebChatGallery,
  },
  {
    paths: [routes.imageGuide],
    title: "chat.sider.image-guide",
    openToGuests: true,
    layout: "chat",
    navigation: { group: "chat", icon: "i-hugeicons:robotic" },
    load: async () => (await import("./image-guide/image-guide-page")).PageWebChatImageGuide,
  },
  {
    paths: [`${routes.agent}?`],
    title: "chatAgent.title",
    layout: "application",
    navigation: { group: "work", icon: "i-hugeicons:headset" },
    load: async () => (await import("./agents/agents-page")).AgentsPage,
  },
];

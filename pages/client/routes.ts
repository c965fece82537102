import { encodePackageName } from "./package-name";

/** Where the application's pages are. A name behind a colon stands for any one segment. */
export const routes = {
  chat: "/chat",
  conversation: "/chat/:conversationId",
  gallery: "/chat/gallery",
  imageGuide: "/chat/connect",
  skills: "/chat/skills",
  /** The same page, outside the chat. */
  skillsAlone: "/skills",
  /** What else lies under the chat without being a conversation. */
  chatArea: "/chat/area",
  agents: "/agents",
  agent: "/agents/:agentId",
  invite: "/invite",
  try: "/try",
  tryPackage: "/try/:packageName",
  tryOwnedPackage: "/try/:owner/:packageName",
  applets: "/applets",
  secrets: "/secrets",
  /** Where the provider of a credential sends the browser back to. */
  credentialCallback: "/credential-callback",
  settings: "/settings",
  billing: "/billing",
  webIde: "/workflows",
  webIdeProject: "/workflows/:projectId",
  /** Answered by the web application itself. */
  signIn: "/sign-in",
  launcher: "/launcher",
} as const;

interface PageLocation {
  readonly pathname: string;
  readonly search: string;
  readonly hash: string;
}

/** What a page is told that can lead back to the chat. */
interface BackToChatState {
  readonly backToChatPath: string;
}

export const conversationPath = (conversationId: string): string =>
  `${routes.chat}/${encodeURIComponent(conversationId)}`;

/** The address of an agent, or of all agents when none is open. */
export const agentPath = (agentId: string | undefined): string =>
  agentId === undefined ? routes.agents : `${routes.agents}/${encodeURIComponent(agentId)}`;

export const webIdeProjectPath = (projectId: string): string =>
  `${routes.webIde}/${encodeURIComponent(projectId)}`;

/** Where a package is shown and tried out. */
export const tryPackagePath = (packageName: string): string =>
  `${routes.try}/${encodePackageName(packageName)}`;

/** The section to which a path belongs, such as the chat for a conversation. Any other path is one by itself. */
export function routeSection(path: string): string {
  if (liesAt(path, routes.skillsAlone)) return routes.skills;
  const { skills, chatArea, chat, webIde, billing, invite } = routes;
  const sections = [skills, chatArea, chat, webIde, billing, invite, routes.try];
  return sections.find((section) => liesAt(path, section)) ?? path;
}

/** Tells whether an address within the application leads to the chat: to a conversation, a new one or the gallery. */
export function isChatPath(value: unknown): value is string {
  if (typeof value !== "string") return false;
  const path = value.split(/[?#]/, 1)[0]!;
  return liesAt(path, routes.chat) && !liesAt(path, routes.skills) && !liesAt(path, routes.chatArea);
}

/** Tells whether a path is that of a conversation. */
export function isChatRoutePath(path: string): boolean {
  const { skills, gallery, imageGuide, chatArea } = routes;
  if ([skills, gallery, imageGuide, chatArea].some((other) => liesAt(path, other))) return false;
  return /^\/chat\/[^/]+\/?$/.test(path);
}

/** The absolute address, if it is one of this page's origin: a link from elsewhere may name any. */
export function sameOriginUrl(value: string | null | undefined, page = location.href): string | undefined {
  if (!value || !URL.canParse(value, page)) return undefined;
  const url = new URL(value, page);
  const { protocol, host } = new URL(page);
  return url.protocol === protocol && url.host === host ? url.href : undefined;
}

/** What a page that is opened from the chat gets as its navigation state. */
export function makeBackToChatState({ pathname, search, hash }: PageLocation): BackToChatState | undefined {
  return isChatPath(pathname) ? { backToChatPath: pathname + search + hash } : undefined;
}

/** Where the way back to the chat leads: to where one came from, or else to the current conversation. */
export function resolveBackToChatPath(from: {
  readonly stateBackToChatPath?: unknown;
  readonly currentConversationId?: string | undefined;
}): string {
  if (isChatPath(from.stateBackToChatPath)) return from.stateBackToChatPath;
  return from.currentConversationId ? conversationPath(from.currentConversationId) : routes.chat;
}

const liesAt = (path: string, parent: string): boolean => path === parent || path.startsWith(`${parent}/`);

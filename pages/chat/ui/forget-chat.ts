import { forgetStored, pageStorage } from "#/base/page-storage";
import { draftPrefix } from "#/pages/client/chat-drafts";
import { forgetCustomAgents } from "../data/agents/custom-agents";
import { ConversationCache } from "../data/conversations/conversation-cache";
import { cachedSessionToken } from "../data/image-guide-token";
import { forgetDisks } from "../data/mounted-disks";
import { forgetLoggedEvents } from "../data/transport/chat-local-wal";
import { senderDrafts } from "./sender/sender-drafts";

/** Removes titles, messages, drafts and agents of a user from this machine. A message that the service never took stays. */
export async function forgetChat(userId: string): Promise<void> {
  senderDrafts.clearAll();
  forgetStored(pageStorage("sessionStorage"), draftPrefix);
  forgetLoggedEvents(userId);
  forgetDisks(userId);
  cachedSessionToken(userId).clear();
  await Promise.all([new ConversationCache(userId).clear(), forgetCustomAgents(userId)]);
}

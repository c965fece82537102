import { forgetAgentDrafts } from "../data/agents/agent-edits";
import { forgetCustomAgents } from "../data/agents/custom-agents";
import { ConversationCache } from "../data/conversations/conversation-cache";
import { cachedSessionToken } from "../data/image-guide-token";
import { forgetDisks } from "../data/mounted-disks";
import { forgetLoggedEvents } from "../data/transport/chat-local-wal";
import { answerDrafts } from "./message-list/answer-drafts";
import { senderDrafts } from "./sender/sender-drafts";

/** Removes titles, messages, drafts and agents of a user from this machine. A message that the service never took stays. */
export async function forgetChat(userId: string): Promise<void> {
  senderDrafts.clearAll();
  answerDrafts.clearAll();
  forgetAgentDrafts();
  forgetLoggedEvents(userId);
  forgetDisks(userId);
  cachedSessionToken(userId).clear();
  await Promise.all([new ConversationCache(userId).clear(), forgetCustomAgents(userId)]);
}

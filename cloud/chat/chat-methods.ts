/*
 * Implements the methods that clients call over the chat socket, as a table from method name to
 * handler. Handlers that start or steer a reply first make the caller follow the conversation,
 * then hand over to Turns, which gives the reply; what the reply produces travels as stream
 * events. Sub-sessions are conversations with a parent, and their metadata decides whether input
 * also changes a project's workflow. An error thrown here becomes a JSON-RPC error in the
 * connection.
 */
import type { z } from "zod";
import { AttachmentRef } from "#/contracts/chat-data/part";
import type {
  ChatMethodName,
  chatMethods,
  ContainerMountPoint,
  ReplayedRange,
} from "#/contracts/chat-socket";
import type { User } from "#/contracts/users";
import { HttpError } from "../http/http-error";
import type { CloudContext } from "../service";
import type { ChatStreams } from "./chat-streams";
import { Conversations } from "./conversations";
import { generateText } from "./generated-text";
import type { Turns } from "./turns";

/** The client that calls a method. */
export interface Caller {
  readonly user: User;
  /** Sends it a conversation's events from now on and, with a cursor, those that it missed. */
  readonly follow: (conversationId: string, lastSeq?: number) => ReplayedRange;
}

/**
 * Handlers get params after parsing, hence the schema's output side; what they return is typed by
 * the input side of the result schema.
 */
type Params<Name extends ChatMethodName> = z.output<(typeof chatMethods)[Name]["params"]>;
type Result<Name extends ChatMethodName> = z.input<(typeof chatMethods)[Name]["result"]>;

export type ChatMethods = {
  [Name in ChatMethodName]: (params: Params<Name>, caller: Caller) => Result<Name> | Promise<Result<Name>>;
};

/** Changes the workflow of a project as a message says. */
type ChangeWorkflow = (userId: string, projectId: string, message: string) => void;

/** What the chat service does when it is asked to. Methods that no client calls are missing. */
export function createChatMethods(
  context: CloudContext,
  streams: ChatStreams,
  turns: Turns,
  changeWorkflow: ChangeWorkflow,
) {
  const conversations = new Conversations(context);
  // One collection for everybody, keyed by user id; setting mount points replaces the user's whole
  // list.
  const mountPoints = context.state.collection<ContainerMountPoint[]>("mount-points");

  return {
    ping: () => null,

    "chat.resumeStream": ({ cursors }, { user, follow }) => {
      // Cursors of conversations that this user doesn't have are left out of the answer, so one
      // stale cursor doesn't make the whole resume fail.
      const known = cursors.filter(({ conversationId }) => conversations.of(user.uid).has(conversationId));
      return { replayed: known.map(({ conversationId, lastSeq }) => follow(conversationId, lastSeq)) };
    },
    "chat.ackStream": () => null, // streams keep a fixed number of events, acknowledged or not

    "chat.completion": (
      { input: text, attachments, aiOptions, globalVariables, ...input },
      { user, follow },
    ) => {
      // Following comes before answering, so that the caller is subscribed when the first event of
      // the reply is published.
      follow(input.conversationId);
      return turns.answer({
        ...input,
        user,
        text,
        attachments: attachments?.map((attachment) => AttachmentRef.parse(attachment)),
        language: aiOptions?.language,
        model: aiOptions?.modelId,
        wantsResearch: globalVariables?.deepResearchMode === "open",
      });
    },
    "chat.resendMessage": ({ userMessage, conversationId, aiOptions }, { user, follow }) => {
      follow(conversationId);
      const messages = conversations.messagesOf(user.uid, conversationId);
      const ids = [...messages.keys()];
      // Everything after the resent message goes. With m1 to m4 stored, resending m2 removes m3
      // and m4. The has test matters for an unknown id: indexOf would give -1, the slice would
      // start at 0, and the whole conversation would be deleted.
      const later = messages.has(userMessage.id) ? ids.slice(ids.indexOf(userMessage.id) + 1) : [];
      for (const id of later) messages.delete(id);
      // Followers learn the first removed id, and are told before the new reply starts, so that
      // its events come after the clearing. Nothing is published when nothing was removed.
      if (later[0])
        streams.of(user.uid, conversationId).publish("clearMessages", { fromMessageId: later[0] });
      return turns.answer({
        user,
        conversationId,
        userMessageId: userMessage.id,
        text: userMessage.parts.flatMap((part) => (part.kind === "text" ? part.text : [])).join("\n"),
        attachments: userMessage.parts.flatMap((part) => (part.kind === "attachment" ? part.content : [])),
        language: aiOptions?.language,
        model: aiOptions?.modelId,
      });
    },
    "chat.continue": ({ conversationId, requestPart, payload }, { user, follow }) => {
      follow(conversationId);
      const turn = turns.find(user.uid, conversationId);
      // Only a running turn can take an answer, and only for a part of kind "request". Otherwise
      // the client gets this text as an error.
      if (!turn || requestPart.kind !== "request") throw new HttpError(409, "No reply waits for an answer");
      // Hands the payload to the waiting turn and returns nothing, so the client's answer is null
      // and the rest of the reply arrives as events.
      turn.answerUserQuestion(requestPart.id, payload);
    },
    "chat.abort": ({ messageId, abortMessage }, { user }) =>
      turns.findByQuestion(user.uid, messageId)?.abort(abortMessage),

    "chat.generateText": async ({ prompt }) => {
      await context.clock.wait(700);
      // Uses the same scripts as the replies in conversations, but creates no turn and publishes
      // no events.
      return generateText(prompt, turns.scripts);
    },

    "chat.setMountPoints": (input, { user }) => void mountPoints.set(user.uid, input.mountPoints),
    "chat.getMountPoints": (_, { user }) => mountPoints.get(user.uid) ?? [],

    // Replies need neither skills nor packages, so all are there at once.
    "chat.preloadSkills": () => ({ status: "ready" }),
    "chat.installPackage": () => null,
    "chat.refreshAllPackages": () => null,

    "chat.createSubSession": ({ mainConversationId, mode, projectId, title, ...input }, { user, follow }) => {
      const conversationId = input.conversationId ?? crypto.randomUUID();
      // An id from the client means that the conversation is taken as it is, and title, mode and
      // project are ignored. Without one, a new conversation is stored under a random id; mode
      // "flow-composer" makes it a "flow", any other mode a "chart".
      if (!input.conversationId) {
        conversations.create(user.uid, conversationId, {
          conversationId,
          parentConversationId: mainConversationId,
          subConversationType: mode === "flow-composer" ? "flow" : "chart",
          title,
          chatTools: [],
          metadata: { mode, projectId, timestamp: context.clock.now() },
        });
      }
      follow(conversationId);
      return { conversationId };
    },
    "chat.destroySubSession": ({ conversationId }, { user }) =>
      conversations.delete(user.uid, conversationId),
    "chat.subSessionInput": ({ conversationId, content, userMessageId }, { user, follow }) => {
      follow(conversationId);
      // Reads back what chat.createSubSession stored. Without metadata the mode is undefined, and
      // the turn gets no workflow change to make.
      const { mode, projectId } = conversations.get(user.uid, conversationId).metadata ?? {};
      // The workflow change is passed on as a function, so the turn decides when it runs.
      return turns.answer({
        user,
        conversationId,
        userMessageId,
        text: content,
        changeWorkflow:
          mode === "flow-composer" ? () => changeWorkflow(user.uid, projectId as string, content) : undefined,
      });
    },
    "chat.subSessionAbort": ({ conversationId, abortMessage = "" }, { user }) =>
      turns.find(user.uid, conversationId)?.abort(abortMessage),
  } satisfies Partial<ChatMethods>;
}

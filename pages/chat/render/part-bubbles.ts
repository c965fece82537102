import type { LivePart } from "../data/conversations/messages/chat-message";
import type { Bubble } from "./bubble";
import { answeredQuestionsOf } from "./questions/answered-questions";
import type { ReplyEnd } from "./reply-end";
import { attachmentBubbles, type BubbleFrame } from "./shared-bubbles";
import { toolCallBubble } from "./tool-calls/tool-call-bubble";

/** What the rules must know of the reply that a part stands in. */
export interface ReplyState {
  readonly userMessageId: string;
  /** It belongs to the turn that is being answered. */
  readonly isAnswered: boolean;
  /** Absent while it goes on. */
  readonly end: ReplyEnd | undefined;
}

/** By the class of anything else a reply could cover the window with it. */
const iconClass = /^i-[\w:-]+$/;

/** What a part of a reply shows by itself. */
export function partBubbles(part: LivePart, frame: BubbleFrame, reply: ReplyState): readonly Bubble[] {
  switch (part.kind) {
    case "text": {
      if (isEmpty(part)) return [];
      return [
        {
          ...frame,
          kind: "text",
          text$: part.text$,
          isGrowing: reply.isAnswered && !part.done && !reply.end,
        },
      ];
    }
    case "thinking": {
      if (part.done || reply.end) return [];
      const { text$, title, icon } = part;
      return [{ ...frame, kind: "thinking", text$, title, icon: iconClass.exec(icon ?? "")?.[0] }];
    }
    case "attachment":
      return attachmentBubbles(part.content, frame);
    case "request": {
      const answers = answeredQuestionsOf(part);
      return answers.length > 0 ? [{ ...frame, hasAvatar: false, kind: "answers", answers }] : [];
    }
    case "tool-call": {
      const bubble = toolCallBubble(part, frame, reply);
      return bubble ? [bubble] : [];
    }
    case "preview":
      return [{ ...frame, kind: "preview", previews: part.previews }];
    case "error":
      return [{ ...frame, kind: "error", errorText: part.errorText || "An error occurred" }];
    case "complete":
      return part.reason === "aborted"
        ? [{ ...frame, kind: "stopped", abortMessage: part.abortMessage }]
        : [];
    default:
      // Marks, and whatever a newer service may send.
      return [];
  }
}

/** Followed only until there is a text: the first token makes a bubble, the others only make it longer. */
export function isEmpty({ text$ }: Extract<LivePart, { kind: "text" | "thinking" }>): boolean {
  return text$.peek() === "" && text$.value === "";
}

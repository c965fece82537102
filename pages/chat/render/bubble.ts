import type { Readable } from "#/base/cell";
import type {
  AskUserQuestionAnswer,
  AttachmentRef,
  ChatPartOf,
  PreviewPayload,
  TodoStatus,
} from "#/pages/client/records/part";
import type { GeneratedImage } from "../data/conversations/messages/generated-images";
import type { DeepResearchGroup } from "../data/conversations/messages/part-groups";

/**
 * What one row of a conversation shows, or one row within a card that groups others: plain data, made by the rules and
 * drawn by the view of its `kind`. A bubble that hasn't changed stays the same object.
 */
export type Bubble =
  | TextBubble
  | UserTextBubble
  | ThinkingBubble
  | AttachmentBubble
  | AttachedImagesBubble
  | AnswersBubble
  | ToolCallBubble
  | PackageBubble
  | ImageGalleryBubble
  | PreviewBubble
  | GroupBubble
  | DeepResearchBubble
  | StoppedBubble
  | ErrorBubble
  | LoadingBubble;

interface AnyBubble {
  /** Tells the bubbles of a conversation apart, and stays while a bubble changes. */
  readonly key: string;
  readonly role: "user" | "assistant";
  /** Beside the first bubble of a reply stands the agent that gives it. */
  readonly hasAvatar: boolean;
}

/** What the assistant says, in markdown. */
export interface TextBubble extends AnyBubble {
  readonly kind: "text";
  /** Grows token by token. Only this bubble's view hears of it. */
  readonly text$: Readable<string>;
  /** More text is on its way. */
  readonly isGrowing: boolean;
}

/** What the user has written, with the images that stand within the text. */
export interface UserTextBubble extends AnyBubble {
  readonly kind: "user-text";
  readonly text: string;
  readonly images: readonly AttachmentRef[];
}

/** Goes when the thinking has ended. */
export interface ThinkingBubble extends AnyBubble {
  readonly kind: "thinking";
  readonly text$: Readable<string>;
  readonly title?: string;
  /** The class of an icon. */
  readonly icon?: string;
}

export interface AttachmentBubble extends AnyBubble {
  readonly kind: "attachment";
  readonly attachment: AttachmentRef;
}

export interface AttachedImagesBubble extends AnyBubble {
  readonly kind: "attached-images";
  readonly images: readonly AttachmentRef[];
}

/** What the user has answered to the assistant's questions. */
export interface AnswersBubble extends AnyBubble {
  readonly kind: "answers";
  readonly answers: readonly AnsweredQuestion[];
}

export interface AnsweredQuestion extends AskUserQuestionAnswer {
  readonly header?: string;
}

/** A tool at work, one that has failed, or one whose result is something to look at. All others are gone. */
export interface ToolCallBubble extends AnyBubble {
  /**
   * "image-action" makes or changes an image, "image-batch" several at once. "figure" refers to a chart, "cloud-task" to
   * work that goes on elsewhere. "tool-call" is every other call.
   */
  readonly kind: "tool-call" | "image-action" | "image-batch" | "figure" | "cloud-task";
  readonly call: ChatPartOf<"tool-call">;
  /** As it is shown. The call itself may still say that it runs after its reply has ended. */
  readonly status: ToolCallStatus;
  readonly errorText?: string;
  /** The question that is asked again when the user wants another attempt. */
  readonly userMessageId: string;
}

type ToolCallStatus = ChatPartOf<"tool-call">["status"];

/** A package of blocks that the assistant fetches. Once it is there, nothing more is to be seen of it. */
export interface PackageBubble extends AnyBubble {
  readonly kind: "package";
  readonly packageName: string;
  readonly status: Exclude<ToolCallStatus, "complete">;
  /** From 0 to 100, while it runs. */
  readonly progress?: number;
}

/** Finished images of one or more tool calls. */
interface ImageGalleryBubble extends AnyBubble {
  readonly kind: "image-gallery";
  readonly images: readonly GeneratedImage[];
}

export interface PreviewBubble extends AnyBubble {
  readonly kind: "preview";
  readonly previews: Readonly<Record<string, PreviewPayload>>;
}

/** Work that belongs together, in a card that folds. */
export interface GroupBubble extends AnyBubble {
  readonly kind: "planning" | "sub-task" | "todo";
  /** Absent where the group has no name of its own. */
  readonly title?: string;
  readonly status: TodoStatus;
  /** Drawn without their avatars. */
  readonly children: readonly Bubble[];
}

export interface DeepResearchBubble extends AnyBubble {
  readonly kind: "deep-research";
  readonly title?: string;
  readonly status: TodoStatus;
  readonly group: DeepResearchGroup;
}

/** The user or the service has stopped the reply. */
export interface StoppedBubble extends AnyBubble {
  readonly kind: "stopped";
  readonly abortMessage?: string;
}

export interface ErrorBubble extends AnyBubble {
  readonly kind: "error";
  readonly errorText: string;
}

/** More is on its way. */
export interface LoadingBubble extends AnyBubble {
  readonly kind: "loading";
}

import type { AiOptions, CompletionInput } from "#/contracts/chat-socket";
import type { AttachmentRef } from "#/pages/client/records/part";
import type { BuiltInSkillsConfig } from "#/pages/client/records/skill";
import type { ContainerMountPoint } from "../../transport/method-results";

/** A message that the user sends. */
export interface StartCompletionInput {
  /** Where it is sent; by default in the open conversation. */
  readonly conversationId?: string;
  /** What the model is asked. */
  readonly input: string;
  /** What the conversation shows in its place. */
  readonly displayInput?: string;
  readonly attachments?: readonly AttachmentRef[];
  /** False leaves the attachments out of the message that is shown. */
  readonly displayAttachments?: boolean;
  readonly retryOfUserMessageId?: string;
  readonly retryKind?: string;
  readonly selectedPackages?: readonly string[];
  readonly deepSearchEnabled?: boolean;
  /** Left out when all are allowed. */
  readonly builtInSkills?: BuiltInSkillsConfig;
}

interface CompletionContext {
  readonly conversationId: string;
  readonly userMessageId: string;
  readonly aiOptions: AiOptions;
  readonly mountPoints: readonly ContainerMountPoint[];
}

/** The message as the service takes it. */
export function toCompletionInput(
  { input, attachments = [], selectedPackages = [], deepSearchEnabled, builtInSkills }: StartCompletionInput,
  { conversationId, userMessageId, aiOptions, mountPoints }: CompletionContext,
): CompletionInput {
  return {
    userMessageId,
    input,
    ...(attachments.length > 0 && {
      attachments: attachments.map((attachment) => ({ ...attachment, role: "user" as const })),
    }),
    conversationId,
    aiOptions,
    ...(builtInSkills && { builtInSkills }),
    globalVariables: {
      selectedPackages: [...selectedPackages],
      allowedDirectoryPaths: mountPoints.map(({ containerPath }) => containerPath),
      jinaAccessLevel: "search-only",
      zavikAccessLevel: "full-access",
      deepResearchMode: deepSearchEnabled ? "open" : "disabled",
    },
  };
}

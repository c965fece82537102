import { createContext, useContext } from "react";
import type { Readable } from "#/base/cell";
import type { FigureSpec } from "#/contracts/chat-data/figure";
import type { ChatAgent } from "../data/transport/chat-agent";

/** What the messages of a conversation share, and what they ask of the page around them. */
export interface MessageContextValue {
  /** A reply is being written. */
  readonly isRunning$: Readable<boolean>;
  /** Who replies; nobody in a plain conversation. */
  readonly agent$: Readable<ChatAgent | undefined>;
  /** Puts the user's own names for folders into what the assistant says. */
  readonly toHostPaths$: Readable<(text: string) => string>;
  /** The figure that a tool has put out; nothing until it has been read. */
  readonly figureOf$: (outputId: string) => Readable<FigureSpec | "missing" | undefined>;
  /** Sends a message whose images have failed once more. */
  readonly retryImages: (userMessageId: string) => void;
  readonly viewUsage: () => void;
  readonly viewPackage: (packageName: string) => void;
  /** Absent where one can't sign in. */
  readonly signIn?: (() => void) | undefined;
}

/** Given by the page, around all messages. */
export const MessageContext = createContext<MessageContextValue | undefined>(undefined);

export function useMessageContext(): MessageContextValue {
  const value = useContext(MessageContext);
  if (!value) throw new Error("MessageContext not found");
  return value;
}

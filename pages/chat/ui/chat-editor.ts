import type { EditorPictures } from "./image-editor/editor-state";

/** What can be open beside a conversation. */
export type ChatEditor =
  | {
      readonly kind: "workflow";
      /** Absent for a new one. */
      readonly projectId?: string;
      readonly conversationId?: string;
    }
  | { readonly kind: "image"; readonly conversationId: string; readonly opened: EditorPictures };

/** How the chat makes room for an editor. @public */
export function chatEditorLayoutFor(kind: ChatEditor["kind"] | undefined) {
  return {
    /** The workflow's own conversation lies over the chat. */
    showScopedChat: kind === "workflow",
    narrowChatColumn: kind !== undefined,
  };
}

/** For how long an editor slides in and out. */
export const chatEditorTransitionMs = 320;

/** For the style of the chat's page. */
export const chatEditorCssVars = {
  "--chat-editor-min-chat-width": "320px",
  "--chat-editor-min-panel-width": "480px",
  "--chat-editor-transition-ms": `${chatEditorTransitionMs}ms`,
};

import type { EditorPictures } from "./image-editor/editor-state";

/** What can be open beside a conversation. */
export type ChatEditor =
  | {
      readonly kind: "workflow";
      readonly conversationId: string;
      /** Absent until the conversation's project is known. */
      readonly projectId?: string | undefined;
    }
  | { readonly kind: "image"; readonly conversationId: string; readonly opened: EditorPictures };

/** For how long an editor slides in and out. */
export const chatEditorTransitionMs = 320;

/** For the style of the chat's page. */
export const chatEditorCssVars = {
  "--chat-editor-min-chat-width": "320px",
  "--chat-editor-min-panel-width": "480px",
  "--chat-editor-transition-ms": `${chatEditorTransitionMs}ms`,
};

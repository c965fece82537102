/*
 * Lays out the chat page: the conversation panel, its top bar, and beside them an editor for a
 * picture or a workflow. The editor's state comes from one hook, and its open function is handed
 * both to the panel and to the picture offers, so pictures in messages can open the editor through
 * context. Two further hooks tie the store to the address and to a conversation's workflow.
 */
import { type CSSProperties, lazy, Suspense, useLayoutEffect, useMemo, useRef, useState } from "react";
import { useNavigate } from "react-router";
import { makeBackToChatState, routes, tryPackagePath } from "#/pages/client/routes";
import { useLayoutOutletContext } from "#/pages/kit/layout-outlet-context";
import { ChatTopBar } from "#/pages/kit/top-bar";
import { keepPlace } from "#/pages/kit/way-back";
import { PictureOffersContext } from "#/pages/preview/pictures/picture-offers";
import { useWebStore } from "#/pages/session/web-store-provider";
import { chatStoreOf } from "../data/chat-store-of";
import { MessageContext } from "../render/message-context";
import { AgentCreationPreview } from "./agents/agent-creation-preview";
import { chatEditorCssVars } from "./chat-editor";
import { ChatPanel } from "./chat-panel";
import { chatPictureOffers } from "./chat-picture-offers";
import { createMessageContext } from "./message-context";
import { ModelChoice } from "./top-bar/model-choice";
import { useChatAddress } from "./use-chat-address";
import { useChatEditor } from "./use-chat-editor";
import { useLoneWorkflow } from "./use-lone-workflow";
import { workflowSeat } from "./workflow-seat";
import styles from "./chat-page.module.css";

/**
 * Fetched when an image editor is first rendered. Until then the Suspense boundary around it shows
 * nothing.
 */
const ImageEditorColumn = lazy(() => import("./image-editor/image-editor-column"));

/** Where people talk with the assistant: a new conversation, or the one that the address names. */
export function ChatPage() {
  const chatStore = chatStoreOf(useWebStore());
  const navigate = useNavigate();
  // Missing when no layout provides the context. Messages then get no way to sign in, rather than
  // one that does nothing.
  const requireLogin = useLayoutOutletContext()?.requireLogin;
  const { editor, isClosing, open, close, nameProject } = useChatEditor();
  const isEditorOpen = editor !== undefined;
  const page = useRef<HTMLElement>(null);
  // The editor takes the keyboard right after this.
  useLayoutEffect(() => (isEditorOpen ? keepPlace(page.current!) : undefined), [isEditorOpen]);
  // State instead of a ref, because the workflow composer needs the element itself: setting it
  // renders the page again, and only then is the composer mounted with its column.
  const [chatColumn, setChatColumn] = useState<HTMLElement | null>(null);
  // Memoized so that the context value stays the same across renders. Otherwise each render of the
  // page, such as when an editor opens, would render all readers of the context again.
  const messageContext = useMemo(() => {
    // The location is read when the user leaves, not when the context is made, so the way back
    // leads to the conversation that is open at that moment.
    const leaveFor = (path: string) => void navigate(path, { state: makeBackToChatState(location) });
    return createMessageContext(chatStore, {
      viewUsage: () => leaveFor(routes.billing),
      viewPackage: (packageName) => leaveFor(tryPackagePath(packageName)),
      signIn: requireLogin && (() => requireLogin()),
    });
  }, [chatStore, navigate, requireLogin]);
  const pictureOffers = useMemo(() => chatPictureOffers(chatStore, open), [chatStore, open]);
  useChatAddress(chatStore);
  useLoneWorkflow(chatStore, nameProject);
  return (
    <MessageContext value={messageContext}>
      <PictureOffersContext value={pictureOffers}>
        <main ref={page} className={styles.page} style={chatEditorCssVars as CSSProperties}>
          <div
            className={styles.chat}
            data-editor={editor && (isClosing ? "closing" : "open")}
            data-covered={editor?.kind === "workflow" || undefined}
          >
            <ChatTopBar workspaceOpen={isEditorOpen}>
              <ModelChoice settings={chatStore.aiSettingsStore} />
            </ChatTopBar>
            <div className={styles.columns}>
              <ChatPanel
                chatStore={chatStore}
                onOpenWorkflow={
                  workflowSeat.Composer && ((conversationId) => open({ kind: "workflow", conversationId }))
                }
              />
              {!editor && <AgentCreationPreview chatStore={chatStore} />}
            </div>
            {editor?.kind === "workflow" && <div ref={setChatColumn} className={styles.workflowChat} />}
          </div>
          {editor && (
            <div key={editor.kind} className={styles.editor} data-closing={isClosing || undefined}>
              <Suspense>
                {editor.kind === "image" && (
                  <ImageEditorColumn {...editor} chatStore={chatStore} onClose={close} />
                )}
                {editor.kind === "workflow" && workflowSeat.Composer && chatColumn && (
                  <workflowSeat.Composer
                    key={editor.conversationId}
                    {...editor}
                    chatColumn={chatColumn}
                    onProject={nameProject}
                    onClose={close}
                  />
                )}
              </Suspense>
            </div>
          )}
        </main>
      </PictureOffersContext>
    </MessageContext>
  );
}

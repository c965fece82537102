import {
  type DragEvent,
  type KeyboardEvent,
  type ReactNode,
  type RefObject,
  useEffect,
  useRef,
  useState,
} from "react";
import type { Writable } from "#/base/cell";
import { isDesktopApp } from "#/pages/client/desktop";
import { Button } from "#/pages/kit/button";
import { isKeyboardFree, isSomebodyWriting } from "#/pages/kit/keyboard-holder";
import { toast } from "#/pages/kit/toast";
import { useFileDrop } from "#/pages/kit/use-file-drop";
import { useTranslate } from "#/pages/kit/use-translate";
import type { AISettingsStore } from "../../data/ai-settings-store";
import { dedupeAttachments } from "../../data/attachment-ref";
import type { SenderPrefill } from "../../data/conversations/conversation";
import { AISettingsDialog } from "../ai-settings/ai-settings-dialog";
import { AttachmentPanel } from "../attachments/attachment-panel";
import { CloudFiles } from "../attachments/cloud-files";
import { MountDisk } from "../attachments/mount-disk";
import { UploadFailure } from "../attachments/upload-failure";
import { useVoiceInput } from "../voice/use-voice-input";
import { isListening } from "../voice/voice-input";
import { acceptImageReference, hasImageReferenceDrag, readImageReferenceDrop } from "./image-reference-drag";
import { MessageField } from "./message-field";
import { senderDrafts } from "./sender-drafts";
import { canSend, filesOf, isPanelShown, messageOf, type SenderMessage } from "./sender-state";
import { SenderToolbar } from "./sender-toolbar";
import { SlotForm } from "./slot-form";
import { useSenderState } from "./use-sender-state";
import styles from "./chat-sender.module.css";

interface ChatSenderProps {
  /** Each conversation has a draft of its own, and so has the next one while there is none. */
  readonly conversationId: string | undefined;
  /** Takes the keyboard's focus whenever this changes. */
  readonly newConversationTick?: number;
  /** Answers whether the message was taken. If not, it stays in the sender with all that belongs to it. */
  readonly onSend: (message: SenderMessage) => boolean;
  /** The user has taken away all that was written. */
  readonly onEmptied?: () => void;
  /** Stops the reply that is being written. */
  readonly onStop: () => void;
  readonly isAnswering?: boolean;
  /** One can write already, but neither send nor attach anything. */
  readonly disabled?: boolean;
  readonly placeholder?: string;
  /** What is set here is taken into the sender, and from here. */
  readonly prefill$?: Writable<SenderPrefill | undefined>;
  /** Where files may be dropped; by default on the sender alone. */
  readonly dropArea?: RefObject<HTMLElement | null>;
  /** With whom one talks. */
  readonly agentId?: string | undefined;
  /** A sample message with places to fill in. */
  readonly slotConfig?: unknown;
  /** Further things that one click does. */
  readonly prompts?: readonly SenderPrompt[];
  readonly onNewConversation?: () => void;
  readonly onViewUsage?: () => void;
  /** Present for guests, who can write but not attach files. */
  readonly requireLogin?: (() => void) | undefined;
  /** Can be changed here, when present. */
  readonly aiSettings?: AISettingsStore | undefined;
  /** Ways to begin, over the sender. */
  readonly above?: ReactNode;
  /** Stands above the message, such as the tools that it may use. */
  readonly children?: ReactNode;
  /** With whom to talk, under the sender. */
  readonly below?: ReactNode;
}

interface SenderPrompt {
  readonly key: string;
  readonly description: string;
  readonly onClick: () => void;
}

/** Where the user writes. What is written lives here alone, so that no key redraws the conversation. */
export function ChatSender(props: ChatSenderProps) {
  return <Sender key={props.conversationId ?? ""} {...props} />;
}

function Sender(props: ChatSenderProps) {
  const { conversationId, newConversationTick, prefill$, agentId, slotConfig, requireLogin, aiSettings } =
    props;
  const t = useTranslate();
  const field = useRef<HTMLTextAreaElement>(null);
  const [state, dispatch, queue] = useSenderState({ conversationId, prefill$, agentId, slotConfig, field });
  const { slots, uploads, references, example } = state;
  const box = useRef<HTMLDivElement>(null);
  const filePicker = useRef<HTMLInputElement>(null);

  const voice = useVoiceInput({
    conversationId,
    field,
    text: state.text,
    dispatch,
    occasion: newConversationTick,
  });
  const isDictating = isListening(voice.state);
  const disabled = isDictating || (props.disabled ?? false);

  const hasSlots = slots.length > 0;
  useEffect(() => {
    // The sender beside a workflow may come when somebody writes there already.
    if (newConversationTick !== undefined || !isSomebodyWriting()) field.current?.focus();
  }, [newConversationTick, hasSlots]);

  const { onEmptied } = props;
  const writtenText = useRef("");
  useEffect(() => {
    if (writtenText.current && !state.text) onEmptied?.();
    writtenText.current = state.text;
  });

  /** A guest is asked to sign in first. */
  const asUser = (act: () => void) => (requireLogin ?? act)();
  const addFiles = (files: readonly File[]) => {
    if (requireLogin) return requireLogin();
    if (disabled || files.length === 0) return;
    queue.add(files);
    dispatch({ kind: "panel-opened" });
    field.current?.focus();
  };
  const isFileOver = useFileDrop(
    props.dropArea ?? box,
    ({ files }) => addFiles([...files]),
    hasImageReferenceDrag,
  );

  const isPanelOpen = isPanelShown(state);
  const attachedCount = uploads.length + references.length + filesOf(example).length;
  const chooseFiles = () => asUser(() => filePicker.current!.click());
  const [dialog, openDialog] = useState<"cloud-files" | "mount-disk" | "ai-settings">();
  const closeDialog = () => openDialog(undefined);
  const toggleAttachments = () => {
    if (!isPanelOpen && attachedCount === 0) {
      chooseFiles();
      if (requireLogin) return;
    }
    dispatch({ kind: "panel-toggled" });
  };

  const write = (text: string) => {
    dispatch({ kind: "text-changed", text });
    // Whoever writes needs no microphone. A clip waits for another try.
    if (voice.state.kind === "failed" && !voice.state.clip) voice.cancel();
  };

  const send = () => {
    if (disabled || !canSend(state)) return;
    if (props.isAnswering) return toast.error(t("chat.request-in-progress"));
    if (!props.onSend(messageOf(state))) return;
    senderDrafts.clear(conversationId);
    queue.clear();
    voice.cancel();
    dispatch({ kind: "sent" });
  };

  const takeImages = (event: DragEvent) => {
    if (disabled || !acceptImageReference(event)) return;
    dispatch({ kind: "prefilled", prefill: { attachments: readImageReferenceDrop(event.dataTransfer) } });
    field.current?.focus();
  };
  /** What is taken away by a click takes the focus with it. */
  const keepFocus = () =>
    requestAnimationFrame(() => {
      if (isKeyboardFree() && getSelection()!.isCollapsed) field.current?.focus();
    });
  const beginAnew = (event: KeyboardEvent) => {
    const isWanted = event.key.toLowerCase() === "j" && !event.shiftKey; // Caps Lock makes it a capital letter
    if (!isWanted || !(event.metaKey || event.ctrlKey)) return;
    event.preventDefault(); // a browser would show its downloads
    if (!isDictating) props.onNewConversation?.();
  };

  return (
    <>
      <div
        ref={box}
        className={styles.sender}
        onClick={keepFocus}
        onKeyDown={beginAnew}
        onDragOverCapture={disabled ? undefined : acceptImageReference}
        onDropCapture={takeImages}
      >
        {props.above}
        {props.prompts && props.prompts.length > 0 && (
          <div className={styles.prompts}>
            {props.prompts.map(({ key, description, onClick }) => (
              <Button key={key} small disabled={disabled} onClick={onClick}>
                {description}
              </Button>
            ))}
          </div>
        )}
        <div className={styles.box}>
          {isPanelOpen && (
            <AttachmentPanel
              uploads={uploads}
              references={dedupeAttachments([...references, ...filesOf(example)])}
              onChooseFiles={chooseFiles}
              onChooseCloudFiles={() => asUser(() => openDialog("cloud-files"))}
              onMountDisk={isDesktopApp ? () => asUser(() => openDialog("mount-disk")) : undefined}
              onRemove={(id) => {
                queue.remove([id]);
                dispatch({ kind: "attachment-removed", id });
              }}
            >
              <UploadFailure
                uploads={uploads}
                onViewUsage={props.onViewUsage}
                onRetry={() => {
                  queue.retryFailed();
                  dispatch({ kind: "panel-opened" });
                }}
                onRemove={() => queue.removeFailed()}
              />
            </AttachmentPanel>
          )}
          <div className={styles.above}>{props.children}</div>
          {hasSlots ? (
            <SlotForm
              slots={slots}
              onFill={(index, value) => dispatch({ kind: "slot-filled", index, value })}
              onRelease={() => dispatch({ kind: "slots-released" })}
              onSend={send}
            />
          ) : (
            <MessageField
              field={field}
              text={state.text}
              placeholder={props.placeholder ?? t("chat.sender.placeholder")}
              readOnly={isDictating}
              onChange={write}
              onSend={send}
              onPasteFiles={addFiles}
            />
          )}
          <SenderToolbar
            isPanelOpen={isPanelOpen}
            attachedCount={attachedCount}
            onToggleAttachments={toggleAttachments}
            disabled={disabled}
            canSend={!disabled && canSend(state)}
            onSend={send}
            isAnswering={props.isAnswering ?? false}
            onStop={props.onStop}
            onOpenSettings={aiSettings && (() => openDialog("ai-settings"))}
            voice={{ ...voice, start: () => asUser(voice.start) }}
          />
          {isFileOver && <div className={styles.dropHint}>{t("chat.sender.drop-file-here")}</div>}
        </div>
        {props.below}
        <input
          ref={filePicker}
          type="file"
          multiple
          hidden
          onChange={({ currentTarget }) => {
            addFiles([...currentTarget.files!]);
            currentTarget.value = ""; // so that the same file can be chosen again
          }}
        />
      </div>
      {/* Outside, for what happens in a dialog is no concern of the sender's. */}
      {dialog === "cloud-files" && <CloudFiles onChoose={addFiles} onClose={closeDialog} />}
      {dialog === "mount-disk" && <MountDisk files={uploads.map(({ file }) => file)} onClose={closeDialog} />}
      {dialog === "ai-settings" && aiSettings && (
        <AISettingsDialog settings={aiSettings} onClose={closeDialog} />
      )}
    </>
  );
}

import {
  type ActionDispatch,
  type RefObject,
  useEffect,
  useLayoutEffect,
  useMemo,
  useReducer,
  useState,
} from "react";
import { cell, type Writable } from "#/base/cell";
import { SharedStores } from "#/base/shared-stores";
import { isUnderWay, UploadQueue } from "#/pages/client/uploads/upload-queue";
import { isKeyboardFree } from "#/pages/kit/keyboard-holder";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import type { SenderPrefill } from "../../data/conversations/conversation";
import { uploadAttachment } from "../attachments/upload-attachment";
import { senderDrafts } from "./sender-drafts";
import { attachedFiles, openSender, reduceSender, type SenderEvent, type SenderState } from "./sender-state";
import { readSlots } from "./slot-template";

interface SenderSources {
  /** The same for the sender's whole life. */
  readonly conversationId: string | undefined;
  readonly prefill$: Writable<SenderPrefill | undefined> | undefined;
  readonly agentId: string | undefined;
  /** The agent's sample message. */
  readonly slotConfig: unknown;
  /** Takes the focus for what has come in. */
  readonly field: RefObject<HTMLElement | null>;
}

/**
 * The files on their way, by conversation. They go on when another sender takes the place of this one, as when an agent is
 * chosen, and while the conversation isn't open.
 */
const queues = new SharedStores<UploadQueue>();

const noPrefill$ = cell<SenderPrefill | undefined>(undefined);

/** The sender's state and uploads, with what belongs to it outside: the draft is kept, files are uploaded, a prefill is taken in. */
export function useSenderState({
  conversationId,
  prefill$ = noPrefill$,
  agentId,
  slotConfig,
  field,
}: SenderSources): [SenderState, ActionDispatch<[SenderEvent]>, UploadQueue] {
  const t = useTranslate();
  const key = conversationId ?? "";
  const [queue] = useState(() =>
    queues.acquire(key, () => {
      const interrupted = new UploadQueue(uploadAttachment);
      interrupted.addInterrupted(senderDrafts.load(conversationId).unfinishedFiles);
      return interrupted;
    }),
  );
  const [state, dispatch] = useReducer(reduceSender, undefined, () =>
    openSender(senderDrafts.load(conversationId), [...queue.uploads.values()]),
  );
  const { text, uploads, references, example } = state;

  // Before the next key can send the message.
  useLayoutEffect(() => senderDrafts.saveText(conversationId, text), [conversationId, text]);
  useLayoutEffect(() => {
    senderDrafts.saveAttachments(conversationId, attachedFiles({ uploads, references, example }));
  }, [conversationId, uploads, references, example]);

  useEffect(() => {
    const follow = () => dispatch({ kind: "uploads-changed", uploads: [...queue.uploads.values()] });
    const stop = queue.uploads.subscribe(follow);
    if (queue.uploads.size > 0) follow();
    return () => {
      stop();
      queues.release(key, [...queue.uploads.values()].some(isUnderWay));
    };
  }, [queue, key]);

  useEffect(() => dispatch({ kind: "agent-chosen", agentId }), [agentId]);

  const slots = useMemo(() => readSlots(slotConfig, t), [slotConfig, t]);
  useEffect(() => dispatch({ kind: "slots-offered", slots }), [slots]);

  const prefill = useValue(prefill$);
  useEffect(() => {
    if (!prefill) return;
    dispatch({ kind: "prefilled", prefill });
    prefill$.set(undefined);
    // What comes back by itself may find somebody who writes elsewhere by now.
    if (!prefill.isReturned || isKeyboardFree()) field.current?.focus();
  }, [prefill, prefill$, field]);

  return [state, dispatch, queue];
}

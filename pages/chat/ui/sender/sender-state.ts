import type { AttachmentRef } from "#/pages/client/records/part";
import type { Upload } from "#/pages/client/uploads/upload-queue";
import { attachmentIdentity, dedupeAttachments } from "../../data/attachment-ref";
import type { SenderPrefill } from "../../data/conversations/conversation";
import { fileNameOf } from "../attachments/upload-attachment";
import { insertTranscriptAtSelection, type TextSelection } from "../voice/insert-transcript";
import type { ChosenExample, SenderDraft } from "./sender-drafts";
import { type Slot, textOfSlots } from "./slot-template";

/** What the user hands over. */
export interface SenderMessage {
  readonly text: string;
  readonly attachments: readonly AttachmentRef[];
}

/** All that somebody is about to say in one conversation. */
export interface SenderState {
  readonly text: string;
  /** The agent's sample message, until the user writes one of their own. */
  readonly slots: readonly Slot[];
  readonly uploads: readonly Upload[];
  /** Files that are in the cloud already. */
  readonly references: readonly AttachmentRef[];
  /** The last one that was chosen. The next one's files take the place of its own. */
  readonly example: ChosenExample | undefined;
  /** The user has opened the attachments, or something has come to them. */
  readonly isPanelOpen: boolean;
}

export type SenderEvent =
  | { readonly kind: "text-changed"; readonly text: string }
  | { readonly kind: "dictated"; readonly transcript: string; readonly selection: TextSelection }
  | { readonly kind: "agent-chosen"; readonly agentId: string | undefined }
  | { readonly kind: "slots-offered"; readonly slots: readonly Slot[] }
  | { readonly kind: "slot-filled"; readonly index: number; readonly value: string }
  | { readonly kind: "slots-released" }
  | { readonly kind: "uploads-changed"; readonly uploads: readonly Upload[] }
  | { readonly kind: "attachment-removed"; readonly id: string }
  | { readonly kind: "prefilled"; readonly prefill: SenderPrefill }
  | { readonly kind: "panel-opened" }
  | { readonly kind: "panel-toggled" }
  | { readonly kind: "sent" };

/** A conversation begins with what was left in it. */
export function openSender(
  { text, attachments, example }: Omit<SenderDraft, "unfinishedFiles">,
  uploads: readonly Upload[] = [],
): SenderState {
  const elsewhere = new Set(uploads.flatMap(({ state }) => (state.kind === "done" ? state.result : [])));
  for (const each of filesOf(example)) elsewhere.add(attachmentIdentity(each)!);
  return {
    text,
    slots: [],
    uploads,
    references: attachments.filter((each) => !elsewhere.has(attachmentIdentity(each)!)),
    example,
    isPanelOpen: attachments.length + uploads.length > 0,
  };
}

export function reduceSender(state: SenderState, event: SenderEvent): SenderState {
  switch (event.kind) {
    case "text-changed":
      return { ...state, text: event.text, slots: [] };

    case "dictated": {
      const text = insertTranscriptAtSelection(state.text, event.transcript, event.selection);
      return { ...state, text, slots: [] };
    }

    case "agent-chosen": {
      const { text, example, references, uploads } = state;
      const isOthers = example?.agentId !== undefined && example.agentId !== event.agentId;
      // Whoever has changed the text has made the files their own, too.
      if (!isOthers || (text && text !== example.text)) return state;
      const isPanelOpen = references.length + uploads.length > 0;
      return { ...state, text: "", example: undefined, isPanelOpen };
    }

    case "slots-offered":
      // What the user has written or filled in stays. Without an agent it is a message like any other.
      return { ...state, slots: state.text && event.slots.length > 0 ? state.slots : event.slots };

    case "slot-filled": {
      const slots = state.slots.with(event.index, { ...state.slots[event.index]!, value: event.value });
      return { ...state, slots, text: textOfSlots(slots) };
    }

    case "slots-released":
      return { ...state, text: textOfSlots(state.slots), slots: [] };

    case "uploads-changed":
      return { ...state, uploads: event.uploads };

    case "attachment-removed": {
      const isOther = (reference: AttachmentRef) => attachmentIdentity(reference) !== event.id;
      return {
        ...state,
        references: state.references.filter(isOther),
        example: withFiles(state.example, filesOf(state.example).filter(isOther)),
      };
    }

    case "prefilled": {
      const { text, attachments = [], exampleOf, isReturned } = event.prefill;
      const isPanelOpen = state.isPanelOpen || attachments.length > 0;
      if (text === undefined || isReturned) {
        // Nothing gives way.
        const references = dedupeAttachments([...state.references, ...attachments]);
        const written = text && { text: [text, state.text].filter(Boolean).join("\n\n"), slots: [] };
        return { ...state, ...written, references, isPanelOpen };
      }
      // A message that comes back brings its files, which may still be here.
      const attached = new Set(attachmentsOf({ ...state, example: undefined }).map(attachmentIdentity));
      const files = attachments.filter((each) => !attached.has(attachmentIdentity(each)));
      const example = {
        agentId: exampleOf,
        text,
        attachments: attachments.length > 0 ? files : filesOf(state.example),
      };
      return { ...state, text, slots: [], example, isPanelOpen };
    }

    case "panel-opened":
      return { ...state, isPanelOpen: true };

    case "panel-toggled":
      return isPanelShown(state)
        ? { ...state, isPanelOpen: false, example: withFiles(state.example, []) }
        : { ...state, isPanelOpen: true };

    case "sent":
      return openSender({ text: "", attachments: [] });
  }
}

export function isPanelShown({ isPanelOpen, example, uploads }: SenderState): boolean {
  return isPanelOpen || filesOf(example).length > 0 || uploads.some(hasFailed);
}

/** Files on their way hold a message back, and so do those that have failed: the user decides what becomes of them. */
export function canSend(state: SenderState): boolean {
  return messageText(state).trim() !== "" && state.uploads.every(({ state: { kind } }) => kind === "done");
}

export function messageOf(state: SenderState): SenderMessage {
  return {
    text: messageText(state),
    attachments: attachmentsOf(state).map(({ url, path, display }) => ({
      ...(url ? { url } : { path }),
      ...(display && { display }),
    })),
  };
}

type Attached = Pick<SenderState, "uploads" | "references" | "example">;

/** The files that come back when the conversation is left and opened again. */
export function attachedFiles(state: Attached): Omit<SenderDraft, "text"> {
  return {
    example: state.example,
    attachments: attachmentsOf(state),
    unfinishedFiles: state.uploads.filter((upload) => upload.state.kind !== "done").map(({ file }) => file),
  };
}

/** The attachments that the cloud can read. */
function attachmentsOf({ uploads, references, example }: Attached): readonly AttachmentRef[] {
  const uploaded = uploads.flatMap(({ file, state }): AttachmentRef[] =>
    state.kind === "done"
      ? [{ url: state.result, name: fileNameOf(file), type: file.type, size: file.size }]
      : [],
  );
  return dedupeAttachments([...uploaded, ...references, ...filesOf(example)]);
}

export function filesOf(example: ChosenExample | undefined): readonly AttachmentRef[] {
  return example?.attachments ?? [];
}

function withFiles(example: ChosenExample | undefined, attachments: readonly AttachmentRef[]) {
  return example && { ...example, attachments };
}

function messageText({ text, slots }: SenderState): string {
  return text || textOfSlots(slots);
}

function hasFailed({ state }: Upload): boolean {
  return state.kind === "failed";
}
